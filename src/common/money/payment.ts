import type { Order } from '@domain/records'
import { openPage } from '@/platform/pages'

/** Leads an order to the cashier, unless nothing is left to pay. Answers whether it is paid now. */
export const payOrder = async ({ outTradeNo, status }: Pick<Order, 'outTradeNo' | 'status'>) =>
  status === 1 || !!await openPage<boolean>('/pages/user/member/payMember', { outTradeNo })
