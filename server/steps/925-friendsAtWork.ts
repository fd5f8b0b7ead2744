import type { Step } from '.'

const works = ['resume', 'articleInfo', 'questionInfo', 'jobsDelivery', 'courseRight'] as const

/** Friends who had done something here before that earned their inviters anything aren't waited for any more. */
export const change: Step = ({ invitations: { records }, store }) =>
  records.find()
    .filter(({ userId }) => works.some(kind => store.records(kind).count({ userId })))
    .forEach(({ id }) => records.update(id, { gmtUsed: '' }))
