import type { GiftExchange, GiftPack, Movement, PointsEntry, ShownExchange, ShownPack, User } from '@domain/records'
import type { Area } from '../../api'
import { randomInt } from 'node:crypto'
import { priceRanges } from '@domain/money/gifts'
import { tasks } from '@domain/money/tasks'
import { check, own, Refusal } from '../../refusals'
import { numberOf } from '../../services/money/numbers'
import { painter } from '../../services/painter'

declare module '../../store' {
  interface Kinds {
    giftPack: GiftPack
    giftExchange: GiftExchange
  }
}

const goods = -1
const list = 1
/** The pictures of kinds that have one for all, below `FILE_URL`. */
const logos: Record<number, string> = { 3: 'crown', 5: 'points', 4: 'ticket' }
/** What came by no other task. */
const purchase = 22
const newCode = () => String(randomInt(1e8)).padStart(8, '0')

/** What points are spent on, what a user has got for them, and where they came from. */
export const giftPacks: Area = ({ get, post, waiting }, { files, gifts, points, sales, store }) => {
  const packs = store.records('giftPack')
  const exchanges = store.records('giftExchange')

  /** What has no price comes otherwise. Nobody spends points on a coupon that is good for nothing yet. */
  const shelf = (order?: { by: 'integral' }) =>
    packs.find({}, order).filter(({ integral, grants }) => integral && (!grants?.coupon || sales.take(grants.coupon)))

  const show = ({ grants, content, picture, ...pack }: GiftPack): ShownPack => ({
    ...pack,
    allowIntegral: pack.companyName ? 2 : 1,
    companyLogo: `gift/${picture ?? logos[pack.type]}.svg`,
  })

  function showExchange(exchange: GiftExchange): ShownExchange {
    const pack = packs.get(exchange.mallId)
    return { ...exchange, giftPacksEntity: pack ? show(pack) : null, content: pack?.content ?? [] }
  }

  /** One of each kind. */
  get('app/activity/giftpacks/getGiftIndex', () => {
    const all = shelf()
    return { list: all.filter(({ type }, place) => all.findIndex(pack => pack.type === type) === place).map(show) }
  })

  get('app/activity/giftpacks/getGiftByIntegral', ({ query }) => {
    const { from, to } = priceRanges.find(({ id }) => id === query.checkId) ?? priceRanges[0]
    return { list: shelf({ by: 'integral' }).filter(({ integral }) => integral >= from && integral <= to).map(show) }
  })

  function packOf(id: unknown) {
    const pack = packs.get(id)
    if (!pack)
      throw new Refusal('礼包不存在或已下架')
    return pack
  }

  get('app/activity/giftpacks/info/:id', ({ user, params, site }) => {
    const pack = packOf(params.id)
    const taken = exchanges.first({ userId: user.id, mallId: pack.id }, { latestFirst: true })
    return {
      packsEntity: {
        ...show(pack),
        url: pack.type === list ? `${site}/pages/user/purse/exchangeDetail?id=${pack.id}` : '',
        redeemEntity: { content: taken?.code ?? '' },
      },
    }
  })

  const noCoupon = '优惠券不足'
  /** Why nobody gets it any more. */
  function shortage({ type, stock, exchangeNum }: Pick<GiftPack, 'type' | 'stock' | 'exchangeNum'>) {
    if (stock && exchangeNum >= stock)
      return [0, 4].includes(type) ? noCoupon : '库存不足'
  }

  /** Price, stock and gift in one: either all of it happens or nothing. */
  function exchange(user: User, id: unknown, ifAwaited = false) {
    const { grants, ...pack } = packOf(id)
    check(pack.integral ? shortage(pack) : '这份礼品不用积分兑换')
    if (pack.type === list && exchanges.first({ userId: user.id, mallId: pack.id }))
      throw new Refusal('已经兑换过了，在“兑换记录”里随时能看')
    const reason = `兑换${pack.giftName}`
    points.spend(user, pack.integral, reason)
    if (grants)
      gifts.give(user, grants, reason)
    packs.update(pack.id, { exchangeNum: pack.exchangeNum + 1 })
    const got = exchanges.insert({
      userId: user.id,
      mallId: pack.id,
      spend: pack.integral,
      code: grants || pack.type === goods ? '' : newCode(),
      orderId: '',
      address: '',
      gmtSend: '',
      ifAwaited,
    })
    return pack.type === goods ? exchanges.update(got.id, { orderId: numberOf(got) }) : got
  }

  // Some ask in two steps: for the gift, and then for the number of the exchange. `flag`: a coupon was left.
  for (const path of ['app/user/integralExchange', 'app/user/aiPointExchange', 'app/activity/giftpacks/integralExchange'] as const) {
    post(path, ({ user, body: { id } }) =>
      ({ flag: shortage(packOf(id)) !== noCoupon && !!exchange(user, id, true) }))
  }
  post('app/user/interalincomespend/exchangeSave', ({ user, body }) => {
    const awaited = exchanges.first({ userId: user.id, mallId: body.mallId, ifAwaited: true })
    return { id: (awaited ? exchanges.update(awaited.id, { ifAwaited: false }) : exchange(user, body.mallId)).id }
  })

  get('app/user/interalincomespend/exchangeRecords', ({ user, query }) => ({ list: exchanges.page({ userId: user.id }, query, { show: showExchange }) }))

  /** What a user has got of a pack: the exchange that is named, or the last one. */
  const taken = (user: User, mallId: unknown, id?: unknown) =>
    showExchange(
      own(
        id ? exchanges.get(id) : exchanges.first({ userId: user.id, mallId: Number(mallId) }, { latestFirst: true }),
        user,
      ),
    )
  get('app/user/interalincomespend/mallDetailById/:id', ({ user, params, query }) => ({ spendEntity: taken(user, params.id, query.interalIncomeSpendId) }))

  /** Leads to the service, who let the owner in. */
  waiting.get('app/user/interalincomespend/qrCode/:id', async ({ user, params, caller, site }) => {
    own(exchanges.get(params.id), user)
    return { url: files.lend(await painter.run(caller, 'codePicture', `${site}/pages/index/kfWebview`), 'gift.png', user).url }
  })

  /** Of what comes by purchases and the like both numbers are the same; 0 marks what was spent. */
  const entry = ({ id, reason, amount, gmtCreate }: Movement): PointsEntry => ({
    id,
    taskName: reason,
    taskId: amount < 0 ? 0 : tasks.find(({ taskName }) => taskName === reason)?.id ?? purchase,
    taskScore: Math.abs(amount),
    integral: Math.abs(amount),
    gmtCreate,
  })
  get('app/taskuserfinish/integralPage', ({ user, query }) => ({ page: points.page(user, query, entry) }))
}
