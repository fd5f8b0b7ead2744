import type { Step } from '.'

/** Adds the homework that schools can set, two tests and a career plan, to schools that were created without it. */
export const change: Step = ({ store }) => {
  const homework = store.records('personalityHomework')
  for (const { id: schoolId } of store.records('partnerSchool').find()) {
    for (const linkId of [1, 2, 3] as const)
      homework.put({ schoolId, linkId }, {}, { classNames: [] })
  }
}
