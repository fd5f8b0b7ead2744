import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { addDays, formatLongDate } from '@domain/dates'
import { giftStock, memberGifts } from '@domain/projects/memberGifts'
import { Refusal } from '../../refusals'

/** What a member has chosen. It is kept for them until `gmtUntil`; `gmtGiven` is '' until they have it. */
interface ChosenGift extends Stored { userId: number, giftId: number, gmtUntil: string, gmtGiven: string }

declare module '../../store' {
  interface Kinds {
    chosenGift: ChosenGift
  }
}

/** One gift for each member, which the staff hand out. */
export const memberGiftsArea: Area = ({ post, guest }, { desk, gifts, messages, now, store }) => {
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

  desk.queues.push({
    title: '会员五选一',
    waiting: (one, first) => chosen.find({ gmtGiven: '', ...one }, first)
      .map(({ id, giftId, gmtUntil, userId }) => ({ id, title: memberGifts.find(gift => gift.id === giftId)!.name, details: `用户${userId}，保留到${gmtUntil}` })),
    choices: ['已发放'],
    decide(id, _choice, remark) {
      const { giftId, userId } = chosen.update(id, { gmtGiven: formatLongDate(now()) })
      if (giftId === 5)
        gifts.give({ id: userId }, { aiPoints: 80 }, '会员五选一')
      messages.notify(
        userId,
        '礼包已发放',
        `${memberGifts.find(gift => gift.id === giftId)!.name}已发放。${remark}`,
        giftId === 5 ? '/pages/user/member/aiPoint' : '',
      )
    },
  })
}
