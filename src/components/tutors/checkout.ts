import { useDraft } from '@/common/draft'
import { moveDraft } from '@/common/draftNames'
import { newOrderNumber } from '@/common/money/goods'
import { http } from '@/common/service'
import { forgetTold, toldTo } from '@/common/tutors/told'
import { Refused } from '@/platform/faults'
import { onShow, useNavigation, usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'

/** What was never checked out isn't paid. */
const isPaid = (outTradeNo: string) =>
  http.get('app/tutor/userserviceorder/v2/checkServiceOrderIsPayByOutTradeNo/:outTradeNo', { outTradeNo })
    .then(({ ifPay }) => ifPay, (fault) => {
      if (fault instanceof Refused)
        return false
      throw fault
    })

/** The order that was written down last, by the services that it is for. */
interface Written { outTradeNo: string, ordered: Record<string, number> }
const nothingWritten: Written = { outTradeNo: '', ordered: {} }

type Services = { offer: { id: number } }[]
const nameOf = (services: Services) => services.map(({ offer }) => offer.id).join()

/** The number of the order that waits unpaid: with other services it is another one. */
export function waitingOrder(told: Parameters<typeof toldTo>, services: Services) {
  const { ordered = {} } = (storage.get(`draft.${toldTo(...told)}`) || {}) as Partial<Written>
  return ordered[nameOf(services)]
}

/**
 * What somebody tells a tutor with an order. It stays on the device until that order is paid, also while they look at
 * others. `checkOut` opens the page that follows; whoever comes back from it and has paid is `done`. Where the order is
 * refused, `load` asks for what the tutor sells by now.
 */
export function useOrderDraft<T extends object>(
  [tutorId, what]: Parameters<typeof toldTo>,
  blank: T,
  { done, load, next = '/pages/tutor/settlement' }: {
    done: () => unknown
    load: () => Promise<unknown>
    /** The address of the checkout. */
    next?: string
  },
) {
  const name = toldTo(tutorId, what)
  // All tutors once shared one.
  moveDraft(what, name)
  // Its address remembers it, as a phone may drop the page while its owner pays.
  const page = usePage()
  const { query } = page
  const { openPage, replacePage } = useNavigation()
  const { form, begin, forget } = useDraft(name, { ...blank, ...nothingWritten }, { told: !!query.ordered })

  onShow(async () => {
    const outTradeNo = query.ordered ?? form.value.outTradeNo
    if (!outTradeNo || !await isPaid(outTradeNo))
      return
    if (query.ordered) {
      forgetTold(name, outTradeNo)
      return done()
    }
    // Whoever has begun to write meanwhile, on a slow line, wants something else.
    if (page.touched)
      form.value = { ...form.value, ...nothingWritten }
    else
      forget()
  })

  return {
    form,
    begin: (known: T) => begin({ ...known, ...nothingWritten }),
    /** Where this tutor can't help any more: what was told comes along to the next one. */
    async askOthers(...market: Parameters<typeof replacePage>) {
      form.value = { ...form.value, ...nothingWritten }
      moveDraft(name, what)
      await replacePage(...market)
    },
    /** Writes the order down under its number, and goes on. */
    async checkOut(save: (outTradeNo: string) => Promise<{ orderId: number }>, services: Services = []) {
      // Sent once more it is the same order.
      const outTradeNo = form.value.outTradeNo || newOrderNumber()
      form.value = { ...form.value, outTradeNo }
      const { orderId } = await save(outTradeNo).catch((fault) => {
        if (fault instanceof Refused)
          void load()
        throw fault
      })
      form.value = { ...form.value, ordered: { [nameOf(services)]: orderId } }
      query.ordered = outTradeNo
      await openPage(next, { outTradeNo, coupon: query.coupon })
    },
  }
}
