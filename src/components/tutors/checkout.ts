import { useDraft } from '@/common/draft'
import { newOrderNumber } from '@/common/money/goods'
import { http } from '@/common/service'
import { Refused } from '@/platform/faults'
import { onShow, openPage } from '@/platform/pages'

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
 * others. `checkout` opens the page that follows; whoever comes back from it and has paid is `done`.
 */
export function useOrderDraft<T extends object>(name: string, blank: T, done: () => unknown) {
  const { form, load, forget } = useDraft(name, { ...blank, outTradeNo: '' })
  let wasSent = false

  onShow(async () => {
    const { outTradeNo } = form.value
    if (!outTradeNo || !await isPaid(outTradeNo))
      return
    forget()
    if (wasSent)
      await done()
  })

  return {
    form,
    load: (known: T) => load({ ...known, outTradeNo: '' }),
    /** Writes the order down under its number, and goes on. */
    async checkOut(save: (outTradeNo: string) => Promise<unknown>) {
      // Sent once more it is the same order.
      const outTradeNo = form.value.outTradeNo || newOrderNumber()
      form.value = { ...form.value, outTradeNo }
      await save(outTradeNo)
      wasSent = true
      await openPage('/pages/tutor/settlement', { outTradeNo })
    },
  }
}
