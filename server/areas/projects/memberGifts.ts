/*
 * Lets a member choose one gift from a limited stock, keeps it for two days and has the staff hand
 * it over. A choice is stored with the end of its time, and handing over adds what the gift came
 * as, so that it can be taken back when the membership goes. A choice past its time isn't deleted
 * at once: it stops counting against the stock and is replaced when the member chooses again.
 */
import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { addDays, formatLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { giftStock, memberGifts } from '@domain/projects/memberGifts'
import { Refusal } from '../../refusals'
import { projectVoucher } from '../../services/money/coupons'
import { reachable } from '../../services/people/names'
import { Since } from '../../store'

/** What a member has chosen. It is kept for them until `gmtUntil`; `gmtGiven` is '' until they have it. */
interface ChosenGift extends Stored {
  userId: number
  giftId: number
  gmtUntil: string
  gmtGiven: string
  /** The coupon, the order of the course or the movement of points that it came as. */
  came?: Came
}
/**
 * At most one of these is set, according to the gift. A gift that the staff hand over by
 * themselves leaves no such record.
 */
interface Came { couponId?: number, orderId?: number, aiPoints?: number }

declare module '../../store' {
  interface Kinds {
    chosenGift: ChosenGift
  }
}

/** Why a gift is gone. */
const refunded = '所属会员已退款'

/** One gift for each member, which the staff hand out. */
export const memberGiftsArea: Area = ({ get, post, guest }, services) => {
  const { aiPoints, coupons, courses, desk, memberships, messages, now, orders, store, users } = services
  const chosen = store.records('chosenGift')
  // A gift that was given counts for good, one that is waiting counts until its time is up. The
  // times are compared as text, so their format must sort by date.
  const isKept = ({ gmtGiven, gmtUntil }: ChosenGift) => !!gmtGiven || gmtUntil > formatLongDate(now())
  // With five choices of a gift, two of them past their time, three are taken off the stock.
  const left = (giftId: number) => giftStock - chosen.find({ giftId }).filter(isKept).length

  guest.get('app/activity/membergift/list', () => ({ list: memberGifts.map(({ id }) => ({ id, surplus: left(id) })) }))

  post('app/activity/membergift/choose', ({ user, body: { id: giftId } }) => {
    const before = chosen.first({ userId: user.id })
    if (!user.ifMember)
      throw new Refusal('本活动仅限Velto简历会员领取', 403)
    if (before?.gmtGiven)
      throw new Refusal('您已领取过礼包，每位用户仅限一次')
    // The member's own choice is part of the count. Without this exception, choosing the same gift
    // again would be refused once its stock is used up, though it is kept for them.
    const isMine = before?.giftId === giftId && isKept(before)
    if (!isMine && !(memberGifts.some(({ id }) => id === giftId) && left(giftId) > 0))
      throw new Refusal('这份礼包已经领完了，换一份吧')
    // Changing to another gift keeps the old end, so switching doesn't prolong the two days.
    if (before && isKept(before))
      return { gmtUntil: chosen.update(before.id, { giftId }).gmtUntil }
    // What is left here has run out. It is removed first, so that the member has a single record
    // for `first` to find.
    chosen.remove({ userId: user.id })
    const gmtUntil = formatLongDate(addDays(now(), 2))
    chosen.insert({ userId: user.id, giftId, gmtUntil, gmtGiven: '' })
    return { gmtUntil }
  })
  get('app/activity/membergift/mine', ({ user }) => {
    const gift = chosen.first({ userId: user.id })
    return { gift: gift && { id: gift.giftId, gmtUntil: gift.gmtUntil, ifGiven: !!gift.gmtGiven } }
  })

  // It goes with the membership that it came with. What nobody can give back was had once and for all.
  memberships.cameWith('gmtEnd', (user, isKept) => {
    // The callback's `isKept` hides the function above and is asked about the time of the choice.
    // Gifts not yet handed over are removed too, with nothing to take back.
    for (const { id, gmtCreate, gmtGiven, came } of chosen.find({ userId: user.id })) {
      if (isKept(gmtCreate) || (gmtGiven && !came))
        continue
      aiPoints.takeBack(user, came?.aiPoints, refunded)
      // Asks for id 0 when there is none, so that undefined doesn't reach the filter.
      coupons.records.find({ id: came?.couponId ?? 0 }).forEach(coupon => orders.withdraw(coupon))
      // Status 1 limits this to paid orders, so one already refunded isn't refunded again.
      orders.records.find({ id: came?.orderId ?? 0, status: 1 }).forEach(order => orders.refund(order, refunded))
      chosen.remove({ id })
    }
  })

  const nameOf = (giftId: number) => memberGifts.find(({ id }) => id === giftId)!.name

  /** Hands over what needs no person, and answers where its owner finds it. */
  function handOver({ giftId, userId }: ChosenGift, courseName = ''): { came?: Came, page: string } {
    const user = { id: userId }
    if (giftId === 2) {
      const { id: couponId } = coupons.give(user, projectVoucher, { days: 365 })
      return { came: { couponId }, page: '/pages/user/purse/myCoupons' }
    }
    if (giftId === 3) {
      const course = courses.records.first({ courseName })
      if (!course)
        throw new Refusal('请先问清楚要哪一门课，再在这里选上')
      const goods = { orderType: orderTypes.course, goodsId: course.id, goodsName: courseName }
      // The course comes as an order at its full price in cents, 199 yuan being 19900. Access
      // hangs on this order, which is what a later refund undoes.
      const { id: orderId } = orders.include(user, { ...goods, orderFee: course.price * 100 })
      courses.open(user, course.id, orderId)
      return { came: { orderId }, page: `/pages/course/webview?courseId=${course.id}` }
    }
    if (giftId === 5)
      return { came: { aiPoints: aiPoints.add(user, 80, '会员五选一')!.id }, page: '/pages/user/member/aiPoint' }
    return { page: '' }
  }

  desk.queues.push({
    title: '会员五选一',
    // What was kept for too long may have gone to others.
    waiting: (one, first) => chosen.find({ gmtGiven: '', gmtUntil: new Since(formatLongDate(now())), ...one }, first)
      .map(({ id, giftId, gmtUntil, userId }) =>
        ({ id, title: nameOf(giftId), details: `${reachable(users.get(userId))}，保留到${gmtUntil}` })),
    choices: ['已发放'],
    ifFinal: true,
    // A getter, so the courses are read afresh each time and a new one can be picked without a
    // restart.
    get asks() {
      return { 选的课程: ['不是课程礼包', ...courses.records.find().map(({ courseName }) => courseName)] }
    },
    decide(id, _choice, remark, { 选的课程: course } = {}) {
      const gift = chosen.get(id)!
      // Comes before the update: if the course is missing and this throws, `gmtGiven` stays empty
      // and the gift can still be decided.
      const { came, page } = handOver(gift, course)
      chosen.update(id, { gmtGiven: formatLongDate(now()), came })
      messages.notify(gift.userId, '礼包已发放', `${nameOf(gift.giftId)}已发放。${remark}`, page)
    },
  })
}
