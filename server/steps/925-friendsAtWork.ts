import type { Step } from '.'

const activityKinds = ['resume', 'articleInfo', 'questionInfo', 'jobsDelivery', 'courseRight'] as const

/**
 * Users now get a reward when an invited friend uses the app for the first time. Marks friends who have used it before,
 * as nobody is rewarded for them.
 */
export const change: Step = ({ invitations: { records }, store }) =>
  records.find()
    .filter(({ userId }) => activityKinds.some(kind => store.records(kind).count({ userId })))
    .forEach(({ id }) => records.update(id, { gmtUsed: '' }))
