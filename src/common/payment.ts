import type { MemberOrder } from '@domain/records'
import { openPage } from '@/platform/pages'
import { loadSession } from './session'

/** Leads an order to the cashier, unless nothing is left to pay. Answers whether it is paid now. */
export async function payOrder({ outTradeNo, status }: Pick<MemberOrder, 'outTradeNo' | 'status'>) {
  const paid = status === 1 || !!await openPage<boolean>('/pages/user/member/payMember', { outTradeNo })
  // The page on which something was missing finds it there.
  if (paid)
    void loadSession()
  return paid
}
