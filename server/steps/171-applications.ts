import type { Feedback, StoredDelivery } from '@domain/records'
import type { Step } from '.'

/** Applications of before had a reason in words alone. */
export const change: Step = ({ applications: { records } }) => {
  records.find().forEach((delivery) => {
    const { reason, ...kept } = delivery as StoredDelivery & { reason?: string }
    if (reason === undefined)
      return
    const feedback: Feedback | null
      = kept.deliveryStatus === 2 ? { feedbackType: 0, reason, gmtCreate: kept.gmtModify } : null
    records.updateQuietly(delivery, { gmtView: kept.deliveryStatus ? kept.gmtModify : '', messageId: 0, feedbackInfoEntity: feedback })
  })
}
