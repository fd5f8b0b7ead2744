import type { GiftPack, User } from '@domain/records'
import type { Area } from '../../api'
import { kinds } from '@domain/money/orders'
import { check, paged, Refusal } from '../../api'
import { couponOffers } from '../../services/money/coupons'

interface Pack extends Omit<GiftPack, 'exchangeNum'> { give: (user: User) => unknown }

/** What points are spent on, and where a user's came from. */
export const giftPacks: Area = ({ get, post }, { tasks, coupons, orders }) => {
  const [month] = kinds[0].wares
  const packs: Pack[] = [
    {
      ...{ id: 1, giftName: month.goodsName, mallDesc: '兑换后立即生效，已有会员顺延一个月', integral: 300 },
      give(user) {
        check(kinds[0].needless(user))
        orders.grant(user, { orderType: 0, goodsId: month.goodsId })
      },
    },
    ...[60, 80, 100].map((integral, index) => ({
      ...{ id: index + 2, giftName: couponOffers[index].name, mallDesc: '兑换后30天内有效', integral },
      give: (user: User) => coupons.give(user, couponOffers[index]),
    })),
  ]
  const reasonOf = ({ giftName }: Pack) => `兑换${giftName}`

  get('app/activity/giftpacks/getGiftIndex', () => ({
    list: packs.map((pack): GiftPack => {
      const { give, ...shown } = pack
      return { ...shown, exchangeNum: tasks.timesSpent(reasonOf(pack)) }
    }),
  }))

  post('app/activity/giftpacks/integralExchange', ({ user, body }) => {
    const pack = packs.find(({ id }) => id === Number(body.id))
    if (!pack)
      throw new Refusal('礼包不存在或已下架')
    if (tasks.score(user) < pack.integral)
      throw new Refusal('积分不足')
    pack.give(user)
    tasks.give(user, -pack.integral, reasonOf(pack))
  })

  get('app/taskuserfinish/integralPage', ({ user, query }) => ({ page: paged(tasks.history(user), query) }))
}
