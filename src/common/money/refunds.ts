import type { SeenOrder } from './orders'
import { openPage } from '@/platform/pages'

/** The staff give money back by the number of the order, which the letter to them begins with. */
export const askForRefund = (
  { outTradeNo, goodsName }: Pick<SeenOrder, 'outTradeNo' | 'goodsName'>,
  reason = '',
  wish = '退款',
) =>
  openPage('/pages/index/kfWebview', { about: `订单编号${outTradeNo}（${goodsName}）\n我想${wish}，原因：${reason}` })
