import type { Step } from '.'

/**
 * Users get days of membership when a friend claims a gift by their link, or AI points if they are lifetime members.
 * Adds the number of these points to the receipts, which didn't contain it.
 */
export const change: Step = ({ aiPoints, store }) => {
  const receipts = store.records('giftReceipt')
  for (const receipt of receipts.find().filter(({ friendId }) => friendId)) {
    const condition = { userId: receipt.friendId, reason: '好友领取礼包', gmtCreate: receipt.gmtCreate }
    const award = aiPoints.records.first(condition)
    if (award)
      receipts.updateQuietly(receipt, { friendPoints: award.amount })
  }
}
