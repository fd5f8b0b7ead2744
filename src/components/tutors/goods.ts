import type { CustomerInfo, ServiceOffer, WholeTutor } from '@domain/records'
import { subsidy } from '@domain/tutors/fees'
import { standardOffers } from '@domain/tutors/services'
import { computed, shallowRef } from 'vue'
import { isLoggedIn } from '@/common/login'
import { http, httpNoToken } from '@/common/service'

/** What can be ordered: of a tutor, or the standard services where none is named. */
export function useOffers(tutorId: number) {
  const tutor = shallowRef<WholeTutor>()
  /** This buyer gets the tutor's price of a first order. */
  const isFirstOrder = shallowRef(false)
  const offers = computed<ServiceOffer[]>(() =>
    tutorId
      ? (tutor.value?.tutorServiceProvidedEntityList ?? []).map(offer => ({ ...offer, tutorId }))
      : standardOffers,
  )

  /** What the buyer has told before. */
  const customer = shallowRef<CustomerInfo | null>(null)

  async function load() {
    const [reply, terms] = await Promise.all([
      tutorId ? httpNoToken.get('tutor/tutorinfo/v2/info', { tutorId }) : undefined,
      // Some servers know no more than the tutor tells.
      isLoggedIn() ? http.get('app/tutor/userserviceorder/terms', { tutorId }).catch(() => undefined) : undefined,
    ])
    isFirstOrder.value = terms?.isFirstOrder ?? !!reply?.tutorInfo.ifFirstOrderDiscount
    customer.value = terms?.customer ?? null
    tutor.value = reply?.tutorInfo
  }
  void load()

  /** What is left to pay before coupons, and what was taken off. */
  function totalOf({ orderFee, firstOrderDiscount }: { orderFee: number, firstOrderDiscount: number }) {
    const subsidyFee = tutor.value?.ifDiscount ? subsidy(orderFee) : 0
    const saved = firstOrderDiscount + subsidyFee
    return { total: Number((orderFee - subsidyFee).toFixed(2)), note: saved ? `${subsidyFee ? '百万补贴' : '首单'}已减¥${saved}` : '优惠券下一步自动选用' }
  }
  return { tutor, isFirstOrder, customer, offers, load, totalOf }
}
