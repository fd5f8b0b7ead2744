import type { Step } from '.'

/** Gives sample schools prepaid career reports for their students. */
export const fill: Step = ({ store }) => {
  for (const { id: schoolId } of store.records('partnerSchool').find())
    store.records('schoolRight').insert({ schoolId, work: 'careerReport', perYear: 300, perStudent: 2 })
}
