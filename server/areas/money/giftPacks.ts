import type { GiftPack } from '@domain/records'
import type { Area } from '../../api'
import type { Grants } from '../../services/money/gifts'
import { Refusal } from '../../api'
import { couponOffers } from '../../services/money/coupons'

type Pack = Omit<GiftPack, 'exchangeNum'> & { grants: Grants }

const packs: Pack[] = [
  { id: 1, giftName: '简历月度会员', mallDesc: '兑换后立即生效，已有会员顺延一个月', integral: 300, grants: { resumeMember: { months: 1 } } },
  ...[60, 80, 100].map((integral, index) => ({ id: index + 2, giftName: couponOffers[index].name, mallDesc: '兑换后30天内有效', integral, grants: { coupon: couponOffers[index] } })),
]
const reasonOf = ({ giftName }: Pack) => `兑换${giftName}`

/** What points are spent on, and where a user's came from. */
export const giftPacks: Area = ({ get, post }, { points, gifts }) => {
  get('app/activity/giftpacks/getGiftIndex', () => ({
    list: packs.map((pack): GiftPack => {
      const { grants, ...shown } = pack
      return { ...shown, exchangeNum: points.records.count({ reason: reasonOf(pack) }) }
    }),
  }))

  post('app/activity/giftpacks/integralExchange', ({ user, body }) => {
    const pack = packs.find(({ id }) => id === Number(body.id))
    if (!pack)
      throw new Refusal('礼包不存在或已下架')
    points.spend(user, pack.integral, reasonOf(pack))
    gifts.give(user, pack.grants, reasonOf(pack))
  })

  get('app/taskuserfinish/integralPage', ({ user, query }) => {
    const page = points.records.page({ userId: user.id }, query)
    return { page }
  })
}
