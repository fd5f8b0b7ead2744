import type { Step } from '.'

/** A career plan that each sample school sets as homework. */
export const fill: Step = ({ store }) => {
  for (const { id: schoolId } of store.records('partnerSchool').find())
    store.records('personalityHomework').insert({ schoolId, linkId: 3, classNames: [] })
}
