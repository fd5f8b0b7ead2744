import type { Step } from '.'
import { newResume, onlineName } from '@domain/resumes/newResume'

/** Former online resumes were still named like the current one. Gives them the default name. */
export const change: Step = ({ resumes }) => {
  for (const resume of resumes.records.find({ ifOnline: 0, resumeName: onlineName }))
    resumes.records.updateQuietly(resume, { resumeName: newResume.resumeName })
}
