import type { Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { randomInt } from 'node:crypto'
import { kinds } from '@domain/money/orders'
import { check, paged, textOf } from '../../api'
import { couponOffers } from '../../services/money/coupons'

interface RedeemCode extends Stored {
  code: string
  /** The name of what it gives. */
  offer: string
  /** What the staff wrote down, such as whom it is for. */
  remark: string
}

/** Without letters that look like digits. */
const letters = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'
const newCode = () => Array.from({ length: 10 }, () => letters[randomInt(letters.length)]).join('')

declare module '../../store' {
  interface Kinds {
    redeemCode: RedeemCode
  }
}

/** The user's coupons, and the codes that staff hand out for new ones and for memberships. */
export const couponList: Area = ({ get, post }, { coupons, desk, orders, store }) => {
  const codes = store.records('redeemCode')

  /** What codes are good for: coupons, then memberships. */
  const offers = [
    ...couponOffers.map(coupon => ({
      name: coupon.name,
      give(user: User) {
        coupons.give(user, coupon)
        return '兑换成功'
      },
    })),
    ...kinds[0].wares.map(({ goodsId, goodsName }) => ({
      name: goodsName,
      give(user: User) {
        check(kinds[0].needless(user), 0)
        orders.grant(user, { orderType: 0, goodsId })
        return '会员兑换成功'
      },
    })),
  ]

  post('app/order/couponsinfo/getMyCouponList', ({ user, body }) => paged(coupons.of(user, Number(body.status)), body))

  /** Here, and nowhere else, 1 stands for success and 0 for a refusal. */
  get('app/order/couponsinfo/exchangeRedeemCode/:code', ({ user, params }) => {
    const code = codes.first({ code: textOf(params.code).toUpperCase() })
    if (!code)
      return { code: 0, msg: '兑换码错误' }
    codes.remove({ id: code.id })
    return { code: 1, msg: offers.find(({ name }) => name === code.offer)!.give(user) }
  })

  desk.queues.push({
    title: '兑换码',
    waiting: () => {
      const unused = codes.find().map(({ code, offer, remark }) => `${code} ${offer} ${remark}`)
      return [{ id: 1, title: '生成一个可用一次的兑换码', details: unused.length ? `未使用的兑换码：\n${unused.join('\n')}` : '' }]
    },
    choices: offers.map(({ name }) => name),
    decide: (_id, offer, remark) => codes.insert({ code: newCode(), offer, remark }),
  })
}
