import { useDraft } from '@/common/draft'
import { moveDraft } from '@/common/draftNames'
import { newOrderNumber } from '@/common/money/goods'
import { http } from '@/common/service'
import { forgetOrderDraft, orderDraftName } from '@/common/tutors/orderDrafts'
import { Refused } from '@/platform/errors'
import { onShow, useNavigation, usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'

/** Whether an order was paid. The call fails for orders that never reached the checkout. */
const isPaid = (outTradeNo: string) =>
  http.get('app/tutor/userserviceorder/v2/checkServiceOrderIsPayByOutTradeNo/:outTradeNo', { outTradeNo })
    .then(({ ifPay }) => ifPay, (fault) => {
      if (fault instanceof Refused)
        return false
      throw fault
    })

/** The last order that was saved. `ordered` contains its id, by the services that the order is for. */
interface SavedOrder { outTradeNo: string, ordered: Record<string, number> }
const noSavedOrder: SavedOrder = { outTradeNo: '', ordered: {} }

type Services = { offer: { id: number } }[]
const keyOf = (services: Services) => services.map(({ offer }) => offer.id).join()

/** The id of the unpaid order for exactly these services; undefined if there is none. */
export function unpaidOrder(draft: Parameters<typeof orderDraftName>, services: Services) {
  const { ordered = {} } = (storage.get(`draft.${orderDraftName(...draft)}`) || {}) as Partial<SavedOrder>
  return ordered[keyOf(services)]
}

/**
 * The draft of an order form. It stays on the device until the order is paid, even while the user looks at other
 * tutors. `checkOut` saves the order and opens the next page. `done` is called when the user returns from there and has
 * paid. If the server refuses the order, `load` gets the tutor's current offers.
 */
export function useOrderDraft<T extends object>(
  [tutorId, kind]: Parameters<typeof orderDraftName>,
  blank: T,
  { done, load, next = '/pages/tutor/settlement' }: {
    done: () => unknown
    load: () => Promise<unknown>
    /** The address of the checkout. */
    next?: string
  },
) {
  const name = orderDraftName(tutorId, kind)
  // Older versions had one draft for all tutors.
  moveDraft(kind, name)
  // The address of the page keeps the order number, because the phone may close the page during the payment.
  const page = usePage()
  const { query } = page
  const { openPage, replacePage } = useNavigation()
  const { form, setDefaults, discard } = useDraft(name, { ...blank, ...noSavedOrder }, { silent: !!query.ordered })

  onShow(async () => {
    const outTradeNo = query.ordered ?? form.value.outTradeNo
    if (!outTradeNo || !await isPaid(outTradeNo))
      return
    if (query.ordered) {
      forgetOrderDraft(name, outTradeNo)
      return done()
    }
    // The response took so long that the user has already begun another order.
    if (page.touched)
      form.value = { ...form.value, ...noSavedOrder }
    else
      discard()
  })

  return {
    form,
    setDefaults: (known: T) => setDefaults({ ...known, ...noSavedOrder }),
    /** Call this if the tutor can't do the order any more. The draft moves to the tutor whom the user chooses next. */
    async askOthers(...market: Parameters<typeof replacePage>) {
      form.value = { ...form.value, ...noSavedOrder }
      moveDraft(name, kind)
      await replacePage(...market)
    },
    /** Saves the order under its number, and opens the next page. */
    async checkOut(save: (outTradeNo: string) => Promise<{ orderId: number }>, services: Services = []) {
      // A retry uses the same number, so that it isn't another order.
      const outTradeNo = form.value.outTradeNo || newOrderNumber()
      form.value = { ...form.value, outTradeNo }
      const { orderId } = await save(outTradeNo).catch((fault) => {
        if (fault instanceof Refused)
          void load()
        throw fault
      })
      form.value = { ...form.value, ordered: { [keyOf(services)]: orderId } }
      query.ordered = outTradeNo
      await openPage(next, { outTradeNo, coupon: query.coupon })
    },
  }
}
