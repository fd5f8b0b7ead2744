import type { Step } from '.'

/** What deleted resumes said goes, as it does by now. Copies that tutors got stand in no list either, and stay. */
export const change: Step = ({ resumes, store, tutorWork }) => {
  const needed = new Set([
    ...tutorWork.records.find().flatMap(({ submitCvId, tutorSubmitCvId }) => [submitCvId, tutorSubmitCvId]),
    ...tutorWork.results.find().map(({ resumeId }) => resumeId),
    ...store.records('careerPlan').find({ status: 2 }).map(({ cvId }) => cvId),
  ])
  resumes.records.find({ delFlag: 0 }).filter(({ id }) => !needed.has(id)).forEach(({ id }) => resumes.empty([id]))
}
