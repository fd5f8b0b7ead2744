import type { Step } from '.'

/** Gifts that friends have passed on say which of them came as points, because their giver had a lifetime already. */
export const change: Step = ({ aiPoints, store }) => {
  const receipts = store.records('giftReceipt')
  for (const receipt of receipts.find().filter(({ friendId }) => friendId)) {
    const came = { userId: receipt.friendId, reason: '好友领取礼包', gmtCreate: receipt.gmtCreate }
    const award = aiPoints.records.first(came)
    if (award)
      receipts.updateQuietly(receipt, { friendPoints: award.amount })
  }
}
