import type { Feedback, StoredJobApplication } from '@domain/records'
import type { Step } from '.'

/** The `reason` for declining an application was only a text. It becomes a feedback with a type and a date. */
export const change: Step = ({ jobApplications: { records } }) => {
  records.find().forEach((delivery) => {
    const { reason, ...application } = delivery as StoredJobApplication & { reason?: string }
    if (reason === undefined)
      return
    const feedback: Feedback | null
      = application.deliveryStatus === 2 ? { feedbackType: 0, reason, gmtCreate: application.gmtModify } : null
    records.updateQuietly(delivery, { gmtView: application.deliveryStatus ? application.gmtModify : '', messageId: 0, feedbackInfoEntity: feedback })
  })
}
