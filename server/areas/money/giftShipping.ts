import type { User } from '@domain/records'
import type { Area } from '../../api'
import { formatLongDate } from '@domain/dates'
import { Refusal, requireOwn } from '../../refusals'
import { notEmpty } from '../../store'

/** Gifts sent by post: users enter their address, and the staff confirm when they are sent. */
export const giftShipping: Area = ({ get, post }, { desk, messages, now, store }) => {
  const exchanges = store.records('giftExchange')
  const addresses = store.records('address')
  const nameOf = (mallId: number) => store.records('giftPack').get(mallId)?.giftName ?? '礼品'

  get('app/mywelfareorder/getMyWelfareOrder/:id', ({ user, params }) => ({ mywelfareOrder: requireOwn(exchanges.get(params.id), user) }))

  /** The user's latest purchase of a gift pack that is sent by post. */
  const lastOf = ({ id: userId }: User, mallId: number) =>
    exchanges.find({ userId, mallId }, { latestFirst: true }).find(({ orderId }) => orderId)

  post('app/mywelfareorder/info', ({ user, body: { resumeId: mallId } }) => {
    const order = lastOf(user, mallId)
    return { info: order ? { resumeName: nameOf(mallId), orderId: order.orderId } : null }
  })

  post('app/mywelfareorder/save', ({ user, body }) => {
    const { interalIncomeSpendId: exchangeId, resumeId } = body
    // Some pages send the id of the gift pack, but not the id of its purchase.
    const { id, gmtSend, orderId } = requireOwn(exchangeId ? exchanges.get(exchangeId) : lastOf(user, resumeId), user)
    const { name, tel, address, addressDetail } = requireOwn(addresses.get(body.addressId), user)
    if (!orderId)
      throw new Refusal('这份礼品不需要寄送')
    if (gmtSend)
      throw new Refusal('礼品已寄出，不能再改地址')
    exchanges.update(id, { address: `${name} ${tel} ${address}${addressDetail}` })
  })

  desk.queues.push({
    title: '礼品寄送',
    waiting: (byId, limit) => exchanges.find({ gmtSend: '', address: notEmpty, ...byId }, limit)
      .map(({ id, mallId, code, orderId, address }) =>
        ({ id, title: nameOf(mallId), details: [`编号 ${orderId}`, code, address].filter(Boolean).join('\n') })),
    choices: ['已寄出'],
    remark: '快递公司和单号，对方会看到',
    ifFinal: true,
    decide(id, _choice, remark) {
      const { userId, mallId } = exchanges.update(id, { gmtSend: formatLongDate(now()) })
      messages.notify(userId, '礼品已寄出', `${nameOf(mallId)}已寄出。${remark}`, `/pages/user/purse/exchangeDetailInkind?id=${mallId}&interalIncomeSpendId=${id}`)
    },
  })
}
