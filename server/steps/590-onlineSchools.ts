import type { Step } from '.'

/** For a while, the education section of online resumes could be hidden. Shows hidden ones again. */
export const change: Step = ({ resumes }) => {
  for (const { id: resumeId } of resumes.records.find({ ifOnline: 1 })) {
    for (const { id } of resumes.sections.find({ resumeId, resumeModule: 'education', delFlag: 0 }))
      resumes.sections.update(id, { delFlag: 1 })
  }
}
