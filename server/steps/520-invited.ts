import type { Step } from '.'

/** Sets the new `ifInvited` on applications with an interview. The list of undecided applications leaves them out. */
export const change: Step = ({ jobApplications: { interviews, records } }) => {
  for (const { deliveryId } of interviews.find({ gmtCancel: '' })) {
    const delivery = records.get(deliveryId)
    if (delivery?.deliveryStatus === 1)
      records.updateQuietly(delivery, { ifInvited: 1 })
  }
}
