import type { Step } from '.'

/** Each sample school also sets a career plan as homework. */
export const fill: Step = ({ store }) => {
  for (const { id: schoolId } of store.records('partnerSchool').find())
    store.records('personalityHomework').insert({ schoolId, linkId: 3, classNames: [] })
}
