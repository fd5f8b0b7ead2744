import type { Step } from '.'
import { orderTypes } from '@domain/money/orders'

/**
 * Users joined the class of a camp or programme when they first opened its workspace. Now they join as soon as they
 * have bought the camp or programme. Adds the buyers who haven't opened the workspace yet.
 */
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
