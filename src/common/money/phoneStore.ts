import { orderTypes } from '@domain/money/orders'
import { system } from '@/platform/device'
import { tell, waitFor } from '@/platform/dialogs'
import { Refused } from '@/platform/faults'
import { storage } from '@/platform/storage'
import { http } from '../service'

interface Receipt { outTradeNo: string, payload: string, transactionId: string }

declare module '@/platform/storage' {
  interface Keys {
    /** Purchases in the phone's own store that our server hasn't taken note of yet. */
    receipts: Receipt[]
  }
}

/** An iPhone's own store sells these, at its own prices and without coupons. */
const soldByPhone: number[] = [orderTypes.resumeMember, orderTypes.coin]
export const isSoldByPhone = (orderType = -1) => system.platform === 'ios' && soldByPhone.includes(orderType)

const unfinished = () => storage.get('receipts') || []

/** Shows our server the receipt. Only then the purchase is finished. */
async function settle(receipt: Receipt) {
  await http.post('app/applepay/iospay', receipt)
  storage.set('receipts', unfinished().filter(({ transactionId }) => transactionId !== receipt.transactionId))
}

async function charge(outTradeNo: string) {
  const receipt = { outTradeNo, ...await http.post('app/applepay/localPurchase', { outTradeNo }) }
  storage.set('receipts', [...unfinished(), receipt])
  return receipt
}

/** The phone's store takes the money, unless it has already. What it has sold isn't lost with the connection. */
export async function buyFromPhone(outTradeNo: string) {
  await waitFor('订单支付中...', async () =>
    settle(unfinished().find(receipt => receipt.outTradeNo === outTradeNo) ?? await charge(outTradeNo)))
  return true
}

const isPaid = async ({ outTradeNo }: Receipt) => (await http.get('app/member/checkOrderIfPayByOutTradeNo', { outTradeNo })).ifPay

async function restore() {
  for (const receipt of unfinished()) {
    try {
      const wasKnown = await isPaid(receipt)
      await settle(receipt)
      if (!wasKnown)
        void tell(await isPaid(receipt) ? '支付订单恢复成功' : '订单已无法完成，款项已退回')
    }
    catch (fault) {
      // It may belong to another account: it waits for that one.
      if (!(fault instanceof Refused))
        throw fault
    }
  }
}

let restoring: Promise<void> | undefined
/** Hands in what was paid and never credited. */
export const restorePurchases = async () =>
  unfinished().length && (restoring ??= waitFor('正在检测订单...', restore).finally(() => restoring = undefined))

/** The user's coins, in yuan, with those that were paid for and never credited. */
export async function coinBalance() {
  await restorePurchases()
  const { zhibiSum, zhibiUsedSum } = await http.get('app/order/userzhibiinfo/getZhibiInfoByUserId')
  return Math.max(zhibiSum - zhibiUsedSum, 0)
}
