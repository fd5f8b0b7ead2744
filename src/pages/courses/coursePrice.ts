import type { Coupon, CourseInfo } from '@domain/records'
import type { Ref } from 'vue'
import { bestCoupon, couponStates, saving } from '@domain/money/coupons'
import { yuan } from '@domain/money/orders'
import { computed, ref } from 'vue'
import { isLoggedIn } from '@/common/login'
import { http } from '@/common/service'
import { session } from '@/common/session'

/** The price of a course for this user: with the discount for members, and with the best coupon. */
export function useCoursePrice(course: Ref<CourseInfo | undefined>, owned: Ref<boolean>) {
  const coupons = ref<Coupon[]>([])
  /** The user's discounts in fen, as a member and by their best coupon, and the price before the coupon. */
  const fees = computed(() => {
    const { price = 0, priceMember = 0 } = course.value ?? {}
    const member = session.user?.ifMember ? Math.round((price - priceMember) * 100) : 0
    const rest = Math.round(price * 100) - member
    const best = bestCoupon(coupons.value, rest)
    return { member, coupon: best ? saving(best, rest) : 0, rest }
  })
  /** The price for this user, in yuan. */
  const ownPrice = computed(() => yuan(fees.value.rest - fees.value.coupon))

  async function loadCoupons() {
    coupons.value = []
    if (!isLoggedIn() || owned.value)
      return
    const query = { status: couponStates.usable, fullAmount: fees.value.rest / 100, courseId: course.value!.id }
    coupons.value = (await http.load('app/order/couponsinfo/getMyAvailableCourseCoupon', query)).list
  }
  return { coupons, fees, ownPrice, loadCoupons }
}
