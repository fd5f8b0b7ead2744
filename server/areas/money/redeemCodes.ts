/*
 * Lets staff create codes at the desk and users trade them for coupons, memberships or AI points.
 * The names in `offers` tie both sides together: staff choose one, the code's record stores it,
 * and `redeem` finds the offer by it again. Memberships from the stores become orders, while the
 * other offers are given directly as grants.
 */
import type { OrderType } from '@domain/money/orders'
import type { Tier } from '@domain/money/stores'
import type { Grants, Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { orderTypes } from '@domain/money/orders'
import { aiPointPacks, jobMemberships, resumeMemberships } from '@domain/money/stores'
import { Refusal } from '../../refusals'
import { couponOffers } from '../../services/money/coupons'
import { randomCode } from '../../utils/randomCode'

/**
 * There is no field for a used code: redeeming deletes the record, so those that exist can still
 * be redeemed.
 */
interface RedeemCode extends Stored {
  code: string
  /** The name of one of `offers`. */
  offer: string
  /** A note of the staff, for example who gets the code. */
  remark: string
}

declare module '../../store' {
  interface Kinds {
    redeemCode: RedeemCode
  }
}

interface Offer { name: string, msg: string, grants?: Grants, product?: { orderType: OrderType, goodsId: number } }

/**
 * Called with the order type first, it returns the function that `map` applies to each tier.
 */
const membership = (orderType: OrderType) => ({ goodsName: name, goodsId }: Tier): Offer => ({ name, msg: '会员兑换成功', product: { orderType, goodsId } })
/** What redeem codes can be for, and the message after redeeming them. */
const offers: Offer[] = [
  ...couponOffers.map(coupon => ({ name: coupon.name, msg: '兑换成功', grants: { coupon } })),
  ...resumeMemberships.map(membership(orderTypes.resumeMember)),
  ...jobMemberships.map(membership(orderTypes.jobMember)),
  // The prize of a monthly competition
  { name: '180天简历会员', msg: '会员兑换成功', grants: { resumeMember: { days: 180 } } },
  ...aiPointPacks.map(({ goodsName: name, points: aiPoints }) => ({ name, msg: 'AI点数兑换成功', grants: { aiPoints } })),
]

/** Redeem codes that the staff create. Each can be used once, on any page that accepts codes. */
export const redeemCodes: Area = ({ get, post }, { desk, gifts, orders, store }) => {
  const codes = store.records('redeemCode')

  function redeem(user: User, typed: string) {
    // Typing " ab12 " looks up "AB12", so stored codes must not contain lower-case letters.
    const code = codes.first({ code: typed.trim().toUpperCase() })
    if (!code)
      throw new Refusal('无效兑换码!', 404)
    // An offer's name has to stay in `offers` while unused codes refer to it; without a match,
    // this destructuring throws.
    const { name, msg, grants, product } = offers.find(({ name }) => name === code.offer)!
    if (product)
      orders.redeem(user, product)
    if (grants)
      gifts.give(user, grants, `兑换${name}`)
    // Comes last, so that a refusal while ordering or giving leaves this line unreached.
    codes.remove({ id: code.id })
    return msg
  }

  for (const path of ['app/memberRedeemCode/checkRedeemCodeAndExchange', 'app/memberRedeemCode/checkAiPointCodeAndExchange'] as const)
    post(path, ({ user, body }) => ({ msg: redeem(user, body.redeemCode) }))

  // In these two calls, and only here, code 1 means success and 0 means failure.
  for (const path of ['app/order/couponsinfo/exchangeRedeemCode/:code', 'app/member/exchangeRedeemCode/:code'] as const) {
    get(path, ({ user, params }) => {
      try {
        // The refusal has to leave the transaction's callback before it is caught; caught inside,
        // the callback would seem to have succeeded.
        return { success: true, code: 1, msg: store.transaction(() => redeem(user, params.code)) }
      }
      catch (fault) {
        // An unknown code thus gives code 0 with its message, while unexpected errors still
        // surface as errors.
        if (fault instanceof Refusal)
          return { success: false, code: 0, msg: fault.message }
        throw fault
      }
    })
  }

  desk.queues.push({
    title: '兑换码',
    // Nothing really waits here: the single entry with the fixed id 1 serves as a form, and
    // `decide` ignores that id.
    waiting: () => {
      const latest = codes
        .find({}, { latestFirst: true, limit: 20 })
        .map(({ code, offer, remark }) => `${code} ${offer} ${remark}`)
      return [{
        id: 1,
        title: '生成一个可用一次的兑换码',
        details: '',
        context: latest.length ? `最近生成、还没有使用的：\n${latest.join('\n')}` : '',
        table: latest.length
          ? {
              name: '未使用的兑换码',
              // Covers all unused codes, not just the latest 20, and reads them when called.
              rows: () => codes.find().map(({ code, offer, remark, gmtCreate }) => [code, offer, remark, gmtCreate]),
            }
          : undefined,
      }]
    },
    choices: offers.map(({ name }) => name),
    remark: '备注，只有工作人员看得到',
    ifAnytime: true,
    decide: (_id, offer, remark) => codes.insert({ code: randomCode(10), offer, remark }),
  })
}
