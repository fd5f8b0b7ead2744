import type { Step } from '.'
import { orderTypes } from '@domain/money/orders'

/** Whoever has paid for a camp, or joined a programme by its link, takes part without having looked in once. */
export const change: Step = ({ orders, store, users, workspaces }) => {
  for (const { userId, outTradeNo } of orders.records.find({ orderType: orderTypes.camp, status: 1 })) {
    if (users.get(userId))
      workspaces.enter({ id: userId }, { projectType: 2, applyId: 0, applyNo: outTradeNo })
  }
  for (const { userId, projectId } of store.records('salesProduct').find()) {
    if (users.get(userId))
      workspaces.enter({ id: userId }, { projectType: 1, applyId: 0, applyNo: projectId })
  }
}
