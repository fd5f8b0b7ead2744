import type { Step } from '.'

/** Online resumes show their schools again, which could be hidden for a while. */
export const change: Step = ({ resumes }) => {
  for (const { id: resumeId } of resumes.records.find({ ifOnline: 1 })) {
    for (const { id } of resumes.rows.find({ resumeId, resumeModule: 'education', delFlag: 0 }))
      resumes.rows.update(id, { delFlag: 1 })
  }
}
