import type { Step } from '.'

/** The spring advertisement was only shown in one year. Dates without a year repeat it every year. */
export const change: Step = ({ store }) => {
  const rules = store.records('adRule')
  rules.find({ title: '春招备战季', from: 0 }).forEach(({ id }) => rules.update(id, { gmtStart: '02-20', gmtEnd: '03-20' }))
}
