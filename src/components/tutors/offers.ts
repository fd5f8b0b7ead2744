import type { Coupon, CustomerInfo, HeldCoupon, ServiceOffer, TutorDetails } from '@domain/records'
import type { Ref } from 'vue'
import { bestCoupon, saving } from '@domain/money/coupons'
import { feeBeforeCoupon, orderAmounts, orderTypes, yuan } from '@domain/money/orders'
import { subsidy } from '@domain/tutors/fees'
import { standardOffers } from '@domain/tutors/services'
import { computed, shallowRef, watch } from 'vue'
import { isLoggedIn } from '@/common/login'
import { couponsFor } from '@/common/money/goods'
import { http, httpNoToken } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { toast } from '@/platform/dialogs'
import { Refused } from '@/platform/errors'
import { onShow, useNavigation } from '@/platform/pages'
import { unpaidOrder } from './checkout'

/** The public data of a tutor; undefined if they have left. */
export const findTutor = (tutorId: string | number) =>
  httpNoToken.get('tutor/tutorinfo/v2/info', { tutorId }).then(({ tutorInfo }) => tutorInfo, (fault) => {
    if (!(fault instanceof Refused) || fault.code !== 404)
      throw fault
    return undefined
  })

/** What can be ordered from a tutor, or the standard services if `tutorId` is 0. */
export function useOffers(tutorId: number) {
  const tutor = shallowRef<TutorDetails>()
  /** Whether the tutor has left, and takes no more orders. */
  const hasLeft = shallowRef(false)
  /** Whether the buyer gets the discount for a first order. */
  const isFirstOrder = shallowRef(false)
  const offers = computed<ServiceOffer[]>(() =>
    tutorId
      ? (tutor.value?.tutorServiceProvidedEntityList ?? []).map(offer => ({ ...offer, tutorId }))
      : standardOffers,
  )

  /** The buyer's details from earlier orders. */
  const customer = shallowRef<CustomerInfo | null>(null)
  /** The ids of standard services that tutors abroad offer; undefined if the server doesn't send them. */
  const abroad = shallowRef<number[]>()

  async function fetchAll() {
    const [found, terms] = await Promise.all([
      tutorId ? findTutor(tutorId) : undefined,
      // Servers other than ours may lack this call.
      isLoggedIn() ? http.get('app/tutor/userserviceorder/terms', { tutorId }).catch(() => undefined) : undefined,
      loadSession(),
    ])
    isFirstOrder.value = terms?.isFirstOrder ?? !!found?.ifFirstOrderDiscount
    // A later reply must not fill fields again that the user has emptied.
    customer.value ??= terms?.customer ?? null
    abroad.value = terms?.abroad
    tutor.value = found
    hasLeft.value = !!tutorId && !found
  }
  let loading: Promise<void> | undefined
  const load = () => loading ??= fetchAll().finally(() => loading = undefined)
  // Services and prices may have changed when the user returns. If the page is visible already, `onShow` comes too
  // late.
  onShow(load)
  void load()

  return { tutor, hasLeft, isFirstOrder, customer, abroad, offers, load }
}

/** Whether the tutor is the current user. */
export const isOwn = ({ userId }: Pick<TutorDetails, 'userId'>) => !!session.user && session.user.id === userId

/**
 * Tutors can't buy their own services. If the buyer turns out to be the tutor, for example after signing in, the
 * tutor's page opens again.
 */
export function buyersOnly(tutor: Ref<TutorDetails | undefined>) {
  const { returnTo } = useNavigation()
  watch(tutor, (tutor) => {
    if (!tutor || !isOwn(tutor))
      return
    toast('不能购买自己的服务')
    void returnTo('/pages/tutor/tutorDetails', { tutorId: tutor.id })
  })
}

/**
 * A made-up order for loading the user's coupons. Its price is high enough for every coupon that is valid for tutors.
 */
const expensiveOrder = { orderType: orderTypes.tutorService, goodsId: 0, goodsName: '', fee: 100_000_00 }

interface OrderContent {
  orderFee: number
  firstOrderDiscount?: number
  subsidyFee?: number
  services?: Parameters<typeof unpaidOrder>[1]
  /** The chosen coupon; 0 for none, undefined for the best one. */
  couponsId?: number
}

/**
 * Calculates what is left to pay, and all discounts. Until the buyer chooses a coupon, the best one is used. `draft`
 * identifies the order form.
 */
export function useTotal(tutor: Ref<TutorDetails | undefined>, draft: Parameters<typeof unpaidOrder>[0]) {
  const coupons = shallowRef<(Coupon & Partial<HeldCoupon>)[]>([])
  async function loadCoupons() {
    const { list, heldList = [] } = await couponsFor(expensiveOrder)
    coupons.value = [...list, ...heldList]
  }
  onShow(loadCoupons)

  const totalOf = ({
    orderFee,
    firstOrderDiscount = 0,
    subsidyFee = tutor.value?.ifDiscount ? subsidy(orderFee) : 0,
    services = [],
    couponsId,
  }: OrderContent) => {
    const product = { fee: Math.round(orderFee * 100), subsidyFee: Math.round(subsidyFee * 100) }
    // After the user returns from the checkout, the coupon is reserved for this same order and can still be used.
    const ordered = unpaidOrder(draft, services)
    const rest = feeBeforeCoupon(product)
    const usable = firstOrderDiscount
      ? []
      : coupons.value.filter(coupon => saving(coupon, rest)
        && (!coupon.heldBy || (coupon.heldBy.tab === 'service' && coupon.heldBy.id === ordered)))
    const coupon = couponsId === 0 ? undefined : usable.find(({ id }) => id === couponsId) ?? bestCoupon(usable, rest)
    const { reducedFee, totalFee } = orderAmounts(product, coupon)
    const saved = [['首单', firstOrderDiscount * 100], ['百万补贴', product.subsidyFee], ['优惠券', reducedFee]] as const
    const note = [
      ...saved.flatMap(([name, fee]) => fee ? `${name}减¥${yuan(fee)}` : []),
      ...usable.length && !coupon ? ['不使用优惠券'] : [],
    ].join('，')
    return {
      price: totalFee / 100,
      full: (product.fee + firstOrderDiscount * 100) / 100,
      note: note || (isLoggedIn() ? '' : '登录后自动选用优惠券'),
      coupons: usable,
      coupon,
    }
  }
  return { totalOf, loadCoupons }
}
