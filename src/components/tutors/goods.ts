import type { Coupon, CustomerInfo, HeldCoupon, ServiceOffer, WholeTutor } from '@domain/records'
import type { Ref } from 'vue'
import { bestCoupon, saving } from '@domain/money/coupons'
import { feeBeforeCoupon, orderTypes, price, yuan } from '@domain/money/orders'
import { subsidy } from '@domain/tutors/fees'
import { standardOffers } from '@domain/tutors/services'
import { computed, shallowRef, watch } from 'vue'
import { isLoggedIn } from '@/common/login'
import { couponsFor } from '@/common/money/goods'
import { http, httpNoToken } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { toast } from '@/platform/dialogs'
import { Refused } from '@/platform/faults'
import { onShow, useNavigation } from '@/platform/pages'
import { waitingOrder } from './checkout'

/** A tutor as buyers see them, or nobody where they have left. */
export const findTutor = (tutorId: string | number) =>
  httpNoToken.get('tutor/tutorinfo/v2/info', { tutorId }).then(({ tutorInfo }) => tutorInfo, (fault) => {
    if (!(fault instanceof Refused) || fault.code !== 404)
      throw fault
    return undefined
  })

/** What can be ordered: of a tutor, or the standard services where none is named. */
export function useOffers(tutorId: number) {
  const tutor = shallowRef<WholeTutor>()
  /** Nobody can order from them any more. */
  const hasLeft = shallowRef(false)
  /** This buyer gets the tutor's price of a first order. */
  const isFirstOrder = shallowRef(false)
  const offers = computed<ServiceOffer[]>(() =>
    tutorId
      ? (tutor.value?.tutorServiceProvidedEntityList ?? []).map(offer => ({ ...offer, tutorId }))
      : standardOffers,
  )

  /** What the buyer has told before. */
  const customer = shallowRef<CustomerInfo | null>(null)
  /** The standard services that tutors abroad do, where the server tells. */
  const abroad = shallowRef<number[]>()

  async function ask() {
    const [found, terms] = await Promise.all([
      tutorId ? findTutor(tutorId) : undefined,
      // Some servers know no more than the tutor tells.
      isLoggedIn() ? http.get('app/tutor/userserviceorder/terms', { tutorId }).catch(() => undefined) : undefined,
      loadSession(),
    ])
    isFirstOrder.value = terms?.isFirstOrder ?? !!found?.ifFirstOrderDiscount
    // Asked once more, it would go over what was emptied since.
    customer.value ??= terms?.customer ?? null
    abroad.value = terms?.abroad
    tutor.value = found
    hasLeft.value = !!tutorId && !found
  }
  let asking: Promise<void> | undefined
  const load = () => asking ??= ask().finally(() => asking = undefined)
  // Whoever comes back may find other services and prices. The page may also have been shown long before.
  onShow(load)
  void load()

  return { tutor, hasLeft, isFirstOrder, customer, abroad, offers, load }
}

/** Whether somebody looks at themselves. */
export const isOwn = ({ userId }: Pick<WholeTutor, 'userId'>) => !!session.user && session.user.id === userId

/** Nobody buys from themselves: a tutor who has signed in on the way here is back on their own page. */
export function buyersOnly(tutor: Ref<WholeTutor | undefined>) {
  const { returnTo } = useNavigation()
  watch(tutor, (tutor) => {
    if (!tutor || !isOwn(tutor))
      return
    toast('不能购买自己的服务')
    void returnTo('/pages/tutor/tutorDetails', { tutorId: tutor.id })
  })
}

/** Dear enough for every coupon that is good for tutors. */
const anything = { orderType: orderTypes.tutorService, goodsId: 0, goodsName: '', fee: 100_000_00 }

interface Chosen {
  orderFee: number
  firstOrderDiscount?: number
  subsidyFee?: number
  services?: Parameters<typeof waitingOrder>[1]
  /** The coupon that the buyer has taken, 0 for none. */
  couponsId?: number
}

/**
 * Tells what is left to pay, and what was taken off: the best coupon counts already where somebody still chooses.
 * `told` names what waits on the device for this tutor.
 */
export function useTotal(tutor: Ref<WholeTutor | undefined>, told: Parameters<typeof waitingOrder>[0]) {
  const coupons = shallowRef<(Coupon & Partial<HeldCoupon>)[]>([])
  async function loadCoupons() {
    const { list, heldList = [] } = await couponsFor(anything)
    coupons.value = [...list, ...heldList]
  }
  onShow(loadCoupons)

  const totalOf = ({
    orderFee,
    firstOrderDiscount = 0,
    subsidyFee = tutor.value?.ifDiscount ? subsidy(orderFee) : 0,
    services = [],
    couponsId,
  }: Chosen) => {
    const ware = { fee: Math.round(orderFee * 100), subsidyFee: Math.round(subsidyFee * 100) }
    // Whoever comes back from the checkout has a coupon that waits with this very order.
    const ordered = waitingOrder(told, services)
    const rest = feeBeforeCoupon(ware)
    const usable = firstOrderDiscount
      ? []
      : coupons.value.filter(coupon => saving(coupon, rest)
        && (!coupon.heldBy || (coupon.heldBy.tab === 'service' && coupon.heldBy.id === ordered)))
    const coupon = couponsId === 0 ? undefined : usable.find(({ id }) => id === couponsId) ?? bestCoupon(usable, rest)
    const { reducedFee, totalFee } = price(ware, coupon)
    const saved = [['首单', firstOrderDiscount * 100], ['百万补贴', ware.subsidyFee], ['优惠券', reducedFee]] as const
    const note = [
      ...saved.flatMap(([name, fee]) => fee ? `${name}减¥${yuan(fee)}` : []),
      ...usable.length && !coupon ? ['不使用优惠券'] : [],
    ].join('，')
    return {
      price: totalFee / 100,
      full: (ware.fee + firstOrderDiscount * 100) / 100,
      note: note || (isLoggedIn() ? '' : '登录后自动选用优惠券'),
      coupons: usable,
      coupon,
    }
  }
  return { totalOf, loadCoupons }
}
