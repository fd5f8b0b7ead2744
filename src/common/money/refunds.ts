import type { OrderView } from './orderViews'
import { openPage } from '@/platform/pages'

/** Opens a message to the staff that begins with the order number, by which they can refund the order. */
export const askForRefund = (
  { outTradeNo, goodsName }: Pick<OrderView, 'outTradeNo' | 'goodsName'>,
  reason = '',
  wish = '退款',
) =>
  openPage('/pages/index/kfWebview', { about: `订单编号${outTradeNo}（${goodsName}）\n我想${wish}，原因：${reason}` })
