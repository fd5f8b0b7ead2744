import { http } from '@/common/service'
import { onShow, openPage } from '@/platform/pages'

/** Opens the checkout of an order. Whoever comes back from it and has paid is `done` with the page before. */
export function useCheckout(done: () => unknown) {
  let orderId = 0
  onShow(async () => {
    if (!orderId)
      return
    const { userServiceOrder } = await http.get('tutor/userserviceorder/getTutorServiceByOrderId/:id', { id: orderId })
    if (userServiceOrder.orderStatus === 1)
      await done()
  })

  return (id: number) => {
    orderId = id
    return openPage('/pages/tutor/settlement', { orderId })
  }
}
