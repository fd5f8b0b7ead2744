import { useDraft } from '@/common/draft'
import { moveDraft } from '@/common/draftNames'
import { newOrderNumber } from '@/common/money/goods'
import { http } from '@/common/service'
import { toldTo } from '@/common/tutors/told'
import { Refused } from '@/platform/faults'
import { onShow, openPage, usePage } from '@/platform/pages'

/** What was never checked out isn't paid. */
const isPaid = (outTradeNo: string) =>
  http.get('app/tutor/userserviceorder/v2/checkServiceOrderIsPayByOutTradeNo/:outTradeNo', { outTradeNo })
    .then(({ ifPay }) => ifPay, (fault) => {
      if (fault instanceof Refused)
        return false
      throw fault
    })

/**
 * What somebody tells a tutor with an order. It stays on the device until that order is paid, also while they look at
 * others. `checkOut` opens the page that follows; whoever comes back from it and has paid is `done`. Where the order is
 * refused, `load` asks for what the tutor sells by now.
 */
export function useOrderDraft<T extends object>(
  [tutorId, what]: Parameters<typeof toldTo>,
  blank: T,
  { done, load }: { done: () => unknown, load: () => Promise<unknown> },
) {
  const name = toldTo(tutorId, what)
  // All tutors once shared one.
  moveDraft(what, name)
  // Its address remembers it, as a phone may drop the page while its owner pays.
  const { query } = usePage()
  const { form, begin, forget } = useDraft(name, { ...blank, outTradeNo: '' }, { told: !!query.ordered })

  onShow(async () => {
    const { outTradeNo } = form.value
    if (!outTradeNo || !await isPaid(outTradeNo))
      return
    forget()
    if (query.ordered === outTradeNo)
      await done()
  })

  return {
    form,
    begin: (known: T) => begin({ ...known, outTradeNo: '' }),
    /** Writes the order down under its number, and goes on. */
    async checkOut(save: (outTradeNo: string) => Promise<{ orderId: number }>) {
      // Sent once more it is the same order.
      const outTradeNo = form.value.outTradeNo || newOrderNumber()
      form.value = { ...form.value, outTradeNo }
      const { orderId } = await save(outTradeNo).catch((fault) => {
        if (fault instanceof Refused)
          void load()
        throw fault
      })
      Object.assign(query, { ordered: outTradeNo, orderId: String(orderId) })
      await openPage('/pages/tutor/settlement', { outTradeNo })
    },
  }
}
