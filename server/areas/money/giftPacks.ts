import type { GiftExchange, GiftPack, LedgerEntry, PointsEntry, ShownExchange, ShownPack, User } from '@domain/records'
import type { Area } from '../../api'
import { randomInt } from 'node:crypto'
import { packTypes, priceRanges } from '@domain/money/giftPacks'
import { taskIds, tasks } from '@domain/money/tasks'
import { Refusal, refuseIf, requireOwn } from '../../refusals'
import { referenceNumber } from '../../services/money/numbers'
import { pictureWorkers } from '../../services/pictureWorkers'

declare module '../../store' {
  interface Kinds {
    giftPack: GiftPack
    giftExchange: GiftExchange
  }
}

/** Pictures for the types whose packs all look alike, relative to `gift/` in `FILE_URL`. */
const pictureOfType: Record<number, string> = {
  [packTypes.membership]: 'crown',
  [packTypes.aiPoints]: 'points',
  [packTypes.coupon]: 'ticket',
}
const newCode = () => String(randomInt(1e8)).padStart(8, '0')

/** The mall, where users spend reward points. */
export const giftPacks: Area = ({ get, post, waiting }, { files, gifts, points, sales, store }) => {
  const packs = store.records('giftPack')
  const exchanges = store.records('giftExchange')

  /** The packs in the mall: those that have a price, except for coupons that can't be used for anything on sale. */
  const packsOnSale = (order?: { by: 'integral' }) => packs.find({}, order)
    .filter(({ integral, grants }) => integral && (!grants?.coupon || sales.hasProductFor(grants.coupon)))

  const show = ({ grants, content, picture, ...pack }: GiftPack): ShownPack => ({
    ...pack,
    allowIntegral: pack.companyName ? 2 : 1,
    companyLogo: `gift/${picture ?? pictureOfType[pack.type]}.svg`,
  })

  function showExchange(exchange: GiftExchange): ShownExchange {
    const pack = packs.get(exchange.mallId)
    return { ...exchange, giftPacksEntity: pack ? show(pack) : null, content: pack?.content ?? [] }
  }

  /** Returns one gift pack of each type. */
  get('app/activity/giftpacks/getGiftIndex', () => {
    const onSale = packsOnSale()
    const firstOfTypes = onSale.filter(({ type }, index) => onSale.findIndex(pack => pack.type === type) === index)
    return { list: firstOfTypes.map(show) }
  })

  get('app/activity/giftpacks/getGiftByIntegral', ({ query }) => {
    const { from, to } = priceRanges.find(({ id }) => id === query.checkId) ?? priceRanges[0]
    return { list: packsOnSale({ by: 'integral' }).filter(({ integral }) => integral >= from && integral <= to).map(show) }
  })

  function packOf(id: unknown) {
    const pack = packs.get(id)
    if (!pack)
      throw new Refusal('礼包不存在或已下架')
    return pack
  }

  get('app/activity/giftpacks/info/:id', ({ user, params, site }) => {
    const pack = packOf(params.id)
    const ownExchange = exchanges.first({ userId: user.id, mallId: pack.id }, { latestFirst: true })
    return {
      packsEntity: {
        ...show(pack),
        url: pack.type === packTypes.list ? `${site}/pages/user/purse/exchangeDetail?id=${pack.id}` : '',
        redeemEntity: { content: ownExchange?.code ?? '' },
      },
    }
  })

  const noCoupon = '优惠券不足'
  /** Returns why a gift pack is sold out; undefined if it is available. */
  function shortage({ type, stock, exchangeNum }: Pick<GiftPack, 'type' | 'stock' | 'exchangeNum'>) {
    if (stock && exchangeNum >= stock)
      return type === packTypes.voucherCode || type === packTypes.coupon ? noCoupon : '库存不足'
  }

  /** Buys a pack. Payment, stock and delivery are one transaction. */
  function exchange(user: User, id: unknown, ifAwaited = false) {
    const { grants, ...pack } = packOf(id)
    refuseIf(pack.integral ? shortage(pack) : '这份礼品不用积分兑换')
    if (pack.type === packTypes.list && exchanges.first({ userId: user.id, mallId: pack.id }))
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
      code: grants || pack.type === packTypes.goods ? '' : newCode(),
      orderId: '',
      address: '',
      gmtSend: '',
      ifAwaited,
    })
    return pack.type === packTypes.goods ? exchanges.update(got.id, { orderId: referenceNumber(got) }) : got
  }

  // Some clients buy in two steps: the first call buys, and the second one returns the purchase's id.
  // `flag` is false if no coupon was left.
  for (const path of ['app/user/integralExchange', 'app/user/aiPointExchange', 'app/activity/giftpacks/integralExchange'] as const) {
    post(path, ({ user, body: { id } }) =>
      ({ flag: shortage(packOf(id)) !== noCoupon && !!exchange(user, id, true) }))
  }
  post('app/user/interalincomespend/exchangeSave', ({ user, body }) => {
    const awaited = exchanges.first({ userId: user.id, mallId: body.mallId, ifAwaited: true })
    return { id: (awaited ? exchanges.update(awaited.id, { ifAwaited: false }) : exchange(user, body.mallId)).id }
  })

  get('app/user/interalincomespend/exchangeRecords', ({ user, query }) => ({ list: exchanges.page({ userId: user.id }, query, { show: showExchange }) }))

  /** The user's purchase with this id or, without an id, the latest purchase of the pack. */
  const purchaseOf = (user: User, mallId: unknown, id?: unknown) =>
    showExchange(
      requireOwn(
        id ? exchanges.get(id) : exchanges.first({ userId: user.id, mallId: Number(mallId) }, { latestFirst: true }),
        user,
      ),
    )
  get('app/user/interalincomespend/mallDetailById/:id', ({ user, params, query }) => ({ spendEntity: purchaseOf(user, params.id, query.interalIncomeSpendId) }))

  /** A QR code for the support chat, where buyers of a gift pack get access to it. */
  waiting.get('app/user/interalincomespend/qrCode/:id', async ({ user, params, caller, site }) => {
    requireOwn(exchanges.get(params.id), user)
    return { url: files.storeTemporary(await pictureWorkers.run(caller, 'qrCodePicture', `${site}/pages/index/kfWebview`), 'gift.png', user).url }
  })

  /** An entry in the list of points. Purchases and other reasons that aren't a task count as buying a membership. */
  const entry = ({ id, reason, amount, gmtCreate }: LedgerEntry): PointsEntry => ({
    id,
    taskName: reason,
    taskId: amount < 0 ? 0 : tasks.find(({ taskName }) => taskName === reason)?.id ?? taskIds.buyMembership,
    taskScore: Math.abs(amount),
    integral: Math.abs(amount),
    gmtCreate,
  })
  get('app/taskuserfinish/integralPage', ({ user, query }) => ({ page: points.page(user, query, entry) }))
}
