import { ref, watch } from 'vue'
import { usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'

/**
 * The selected coupon: 0 for none, and undefined for the best one. It is stored in the page's address together with the
 * user's id, so that it survives a reload and can be passed to the next page, but doesn't apply to other users.
 */
export function useChosenCoupon() {
  const { query } = usePage()
  const [userId, couponId] = query.coupon?.split('.') ?? []
  const chosen = ref(userId === storage.get('draftsOf') ? Number(couponId) : undefined)
  watch(chosen, id => id === undefined ? delete query.coupon : query.coupon = `${storage.get('draftsOf')}.${id}`)
  return chosen
}
