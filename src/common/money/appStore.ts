import { orderTypes } from '@domain/money/orders'
import { system } from '@/platform/device'
import { showAlert, withSpinner } from '@/platform/dialogs'
import { Refused } from '@/platform/errors'
import { storage } from '@/platform/storage'
import { http } from '../service'

interface Receipt { outTradeNo: string, payload: string, transactionId: string }

declare module '@/platform/storage' {
  interface Keys {
    /** Purchases in the phone's app store that our server hasn't confirmed yet. */
    receipts: Receipt[]
  }
}

/** Products that iPhone users can only buy in the app store, at its own prices and without coupons. */
const appStoreTypes: number[] = [orderTypes.resumeMember, orderTypes.coin]
export const isSoldInAppStore = (orderType = -1) => system.platform === 'ios' && appStoreTypes.includes(orderType)

const unconfirmed = () => storage.get('receipts') || []

/** Sends a receipt to our server. The purchase is complete when the server has confirmed it. */
async function confirmReceipt(receipt: Receipt) {
  await http.post('app/applepay/iospay', receipt)
  storage.set('receipts', unconfirmed().filter(({ transactionId }) => transactionId !== receipt.transactionId))
}

async function charge(outTradeNo: string) {
  const receipt = { outTradeNo, ...await http.post('app/applepay/localPurchase', { outTradeNo }) }
  storage.set('receipts', [...unconfirmed(), receipt])
  return receipt
}

/** Buys an order in the phone's app store. An earlier receipt for the same order is used first. */
export async function buyInAppStore(outTradeNo: string) {
  await withSpinner('订单支付中...', async () =>
    confirmReceipt(unconfirmed().find(receipt => receipt.outTradeNo === outTradeNo) ?? await charge(outTradeNo)))
  return true
}

const isPaid = async ({ outTradeNo }: Receipt) => (await http.get('app/member/checkOrderIfPayByOutTradeNo', { outTradeNo })).ifPay

async function restore() {
  for (const receipt of unconfirmed()) {
    try {
      const wasPaid = await isPaid(receipt)
      await confirmReceipt(receipt)
      if (!wasPaid)
        void showAlert(await isPaid(receipt) ? '支付订单恢复成功' : '订单已无法完成，款项已退回')
    }
    catch (fault) {
      // Ignores a refusal: the purchase may belong to another account, and is confirmed when that account signs in.
      if (!(fault instanceof Refused))
        throw fault
    }
  }
}

let restoring: Promise<void> | undefined
/** Confirms purchases for which the server hasn't received the receipt yet. */
export const restorePurchases = async () =>
  unconfirmed().length && (restoring ??= withSpinner('正在检测订单...', restore).finally(() => restoring = undefined))

/** The user's coins, after confirming open purchases. One coin is one yuan. */
export async function coinBalance() {
  await restorePurchases()
  const { zhibiSum, zhibiUsedSum } = await http.get('app/order/userzhibiinfo/getZhibiInfoByUserId')
  return Math.max(zhibiSum - zhibiUsedSum, 0)
}
