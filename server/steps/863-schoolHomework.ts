import type { Step } from '.'

/** What schools can set that were put in before they could. */
export const change: Step = ({ store }) => {
  const homework = store.records('personalityHomework')
  for (const { id: schoolId } of store.records('partnerSchool').find()) {
    for (const linkId of [1, 2, 3] as const)
      homework.put({ schoolId, linkId }, {}, { classNames: [] })
  }
}
