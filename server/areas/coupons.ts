import type { Coupon, Draft, Stored, User } from '@domain/records'
import type { Area } from '../api'
import { randomInt } from 'node:crypto'
import { addDays, formatDate } from '@domain/dates'
import { kinds } from '@domain/orders'
import { check, paged, textOf } from '../api'

interface RedeemCode extends Stored {
  code: string
  /** The place of what it gives in `offers`. */
  offer: number
  /** What the staff wrote down, such as whom it is for. */
  remark: string
}

const couponOffers: Omit<Draft<Coupon>, 'userId' | 'gmtOverdue'>[] = [
  { name: '简历会员满30减10元券', couponsType: 0, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: 1, status: 0 },
  { name: '简历会员8折券', couponsType: 1, coupons: 8, fullAmount: 0, maxAmount: 50, applianceType: 1, status: 0 },
  { name: '全场通用5元代金券', couponsType: 2, coupons: 5, fullAmount: 0, maxAmount: 0, applianceType: 0, status: 0 },
]
const daysValid = 30

/** Without letters that look like digits. */
const letters = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'
const newCode = () => Array.from({ length: 10 }, () => letters[randomInt(letters.length)]).join('')

/** The user's coupons, and the codes that staff hand out for new ones and for memberships. */
export const couponList: Area = ({ get, post }, { coupons, desk, now, orders, store }) => {
  const codes = store.records<RedeemCode>('redeemCode')

  /** What codes are good for. They know it by its place: whatever is new comes last. */
  const offers = [
    ...couponOffers.map(coupon => ({
      name: coupon.name,
      give({ id: userId }: User) {
        coupons.records.insert({ ...coupon, userId, gmtOverdue: `${formatDate(addDays(now(), daysValid))} 23:59:59` })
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
    return { code: 1, msg: offers[code.offer].give(user) }
  })

  desk.queues.push({
    title: '兑换码',
    waiting: () => {
      const unused = codes.find().map(({ code, offer, remark }) => `${code} ${offers[offer].name} ${remark}`)
      return [{ id: 1, title: '生成一个可用一次的兑换码', details: unused.length ? `未使用的兑换码：\n${unused.join('\n')}` : '' }]
    },
    choices: offers.map(({ name }) => name),
    decide: (_id, choice, remark) => codes.insert({ code: newCode(), offer: offers.findIndex(({ name }) => name === choice), remark }),
  })
}
