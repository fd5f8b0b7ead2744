import type { Step } from '.'
import { newResume, onlineName } from '@domain/resumes/newResume'

/** What once was the online resume isn't called that any more. */
export const change: Step = ({ resumes }) => {
  for (const resume of resumes.records.find({ ifOnline: 0, resumeName: onlineName }))
    resumes.records.updateQuietly(resume, { resumeName: newResume.resumeName })
}
