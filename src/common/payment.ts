import type { MemberOrder } from '@domain/records'
import { openPage } from '@/platform/pages'

/** Opens the cashier for an order that waits for its payment, and answers whether it is paid now. */
export const payOrder = async ({ outTradeNo }: Pick<MemberOrder, 'outTradeNo'>) =>
  !!await openPage<boolean>('/pages/user/member/payMember', { outTradeNo })
