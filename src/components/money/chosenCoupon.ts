import { ref, watch } from 'vue'
import { usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'

/**
 * The coupon that the user has taken, 0 for none; until then, and once that is gone, it is the best one. On a page that
 * is loaded anew they find it as they left it, and nobody else does. A page that opens with the `coupon` of another one
 * in its address goes on with it.
 */
export function useChosenCoupon() {
  const { query } = usePage()
  const [by, taken] = query.coupon?.split('.') ?? []
  const chosen = ref(by === storage.get('draftsOf') ? Number(taken) : undefined)
  watch(chosen, id => id === undefined ? delete query.coupon : query.coupon = `${storage.get('draftsOf')}.${id}`)
  return chosen
}
