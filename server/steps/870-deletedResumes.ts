import type { Step } from '.'

/**
 * Deleting a resume now also deletes its content. Does this for resumes deleted earlier. Snapshots for tutors have the
 * `delFlag` 0, too, but are kept, as are resumes that a paid career report still needs.
 */
export const change: Step = ({ resumes, store, tutorWork }) => {
  const needed = new Set([
    ...tutorWork.records.find().flatMap(({ submitCvId, tutorSubmitCvId }) => [submitCvId, tutorSubmitCvId]),
    ...tutorWork.results.find().map(({ resumeId }) => resumeId),
    ...store.records('careerPlan').find({ status: 2 }).map(({ cvId }) => cvId),
  ])
  resumes.records.find({ delFlag: 0 }).filter(({ id }) => !needed.has(id)).forEach(({ id }) => resumes.empty([id]))
}
