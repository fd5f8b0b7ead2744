import type { Step } from '.'

/** Who was invited no longer waits for an answer. */
export const change: Step = ({ applications: { interviews, records } }) => {
  for (const { deliveryId } of interviews.find({ gmtCancel: '' })) {
    const delivery = records.get(deliveryId)
    if (delivery?.deliveryStatus === 1)
      records.updateQuietly(delivery, { ifInvited: 1 })
  }
}
