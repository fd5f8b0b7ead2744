import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { addDays, formatLongDate } from '@domain/dates'
import { giftStock, memberGifts } from '@domain/projects/memberGifts'
import { Refusal } from '../../refusals'
import { projectVoucher } from '../../services/money/coupons'
import { reachable } from '../../services/people/names'

/** What a member has chosen. It is kept for them until `gmtUntil`; `gmtGiven` is '' until they have it. */
interface ChosenGift extends Stored { userId: number, giftId: number, gmtUntil: string, gmtGiven: string }

declare module '../../store' {
  interface Kinds {
    chosenGift: ChosenGift
  }
}

/** One gift for each member, which the staff hand out. */
export const memberGiftsArea: Area = ({ post, guest }, services) => {
  const { coupons, courses, desk, gifts, messages, now, store, users } = services
  const chosen = store.records('chosenGift')
  const isKept = ({ gmtGiven, gmtUntil }: ChosenGift) => !!gmtGiven || gmtUntil > formatLongDate(now())
  const left = (giftId: number) => giftStock - chosen.find({ giftId }).filter(isKept).length

  guest.get('app/activity/membergift/list', () => ({ list: memberGifts.map(({ id }) => ({ id, surplus: left(id) })) }))

  post('app/activity/membergift/choose', ({ user, body: { id: giftId } }) => {
    const before = chosen.first({ userId: user.id })
    if (!user.ifMember)
      throw new Refusal('本活动仅限Velto简历会员领取')
    if (before?.gmtGiven)
      throw new Refusal('您已领取过礼包，每位用户仅限一次')
    const isMine = before?.giftId === giftId && isKept(before)
    if (!isMine && !(memberGifts.some(({ id }) => id === giftId) && left(giftId) > 0))
      throw new Refusal('这份礼包已经领完了，换一份吧')
    const gmtUntil = before && isKept(before) ? before.gmtUntil : formatLongDate(addDays(now(), 2))
    chosen.put({ userId: user.id }, { giftId, gmtUntil, gmtGiven: '' })
    return { gmtUntil }
  })

  const nameOf = (giftId: number) => memberGifts.find(({ id }) => id === giftId)!.name

  /** Hands over what needs no person, and answers where its owner finds it. */
  function handOver({ giftId, userId }: ChosenGift, courseName = '') {
    const user = { id: userId }
    if (giftId === 2) {
      coupons.give(user, projectVoucher, { days: 365 })
      return '/pages/user/purse/myCoupons'
    }
    if (giftId === 3) {
      const course = courses.records.first({ courseName })
      if (!course)
        throw new Refusal('请先问清楚要哪一门课，再在这里选上')
      courses.open(user, course.id, 0)
      return `/pages/course/webview?courseId=${course.id}`
    }
    if (giftId === 5) {
      gifts.give(user, { aiPoints: 80 }, '会员五选一')
      return '/pages/user/member/aiPoint'
    }
    return ''
  }

  desk.queues.push({
    title: '会员五选一',
    waiting: (one, first) => chosen.find({ gmtGiven: '', ...one }, first).map(({ id, giftId, gmtUntil, userId }) =>
      ({ id, title: nameOf(giftId), details: `${reachable(users.get(userId))}，保留到${gmtUntil}` })),
    choices: ['已发放'],
    get asks() {
      return { 选的课程: ['不是课程礼包', ...courses.records.find().map(({ courseName }) => courseName)] }
    },
    decide(id, _choice, remark, { 选的课程: course } = {}) {
      const gift = chosen.update(id, { gmtGiven: formatLongDate(now()) })
      messages.notify(gift.userId, '礼包已发放', `${nameOf(gift.giftId)}已发放。${remark}`, handOver(gift, course))
    },
  })
}
