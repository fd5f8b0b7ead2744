import type { Step } from '.'

/** The invitation to get ready for spring comes in each one, not only in that after the installation. */
export const change: Step = ({ store }) => {
  const rules = store.records('adRule')
  rules.find({ title: '春招备战季', from: 0 }).forEach(({ id }) => rules.update(id, { gmtStart: '02-20', gmtEnd: '03-20' }))
}
