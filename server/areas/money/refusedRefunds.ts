/*
 * Puts refunds in the state `refused` into a queue for the staff, with the goods, channel and
 * buyer taken from the charge that each refund belongs to. The staff either have the refund tried
 * again or end it as settled by hand.
 */
import type { Area } from '../../api'
import { yuan } from '@domain/money/orders'
import { channelNames } from '../../services/money/channels/channel'

/** Refunds that a channel has refused, for example because the payment is too old or the buyer's card is closed. */
export const refusedRefunds: Area = (_, { charges, desk, chargeRefunds, userLabels }) => {
  desk.queues.push({
    title: '没退成的款',
    waiting: (byId, limit) => chargeRefunds.records.find({ state: 'refused', ...byId }, limit).map(({ id, amount, chargeId, number, trouble }) => {
      const charge = charges.records.get(chargeId)!
      return {
        id,
        title: `${charge.goodsName} ¥${yuan(amount)}`,
        details: [
          `${channelNames[charge.channel]}没有退：${trouble}`,
          userLabels.of(charge.userId),
          `订单编号${charge.number.split('_')[0]}`,
          `商户订单号${charge.number}，退款单号${number}`,
        ].join('\n'),
      }
    }),
    choices: ['再退一次', '已用别的方式退给买家'],
    remark: '用什么方式退的，买家会看到',
    ifFinal: true,
    // Whatever isn't the retry ends the refund as `byHand`, so a new entry in `choices` needs its
    // own branch here.
    decide(id, choice, remark) {
      const refund = chargeRefunds.records.get(id)!
      if (choice === '再退一次')
        chargeRefunds.retry(refund)
      else
        chargeRefunds.end(refund, 'byHand', remark)
    },
  })
}
