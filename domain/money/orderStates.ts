/** Values of an order's `status`. */
export const orderStates = { unpaid: 0, paid: 1, cancelled: -1, refunded: -2 } as const
/** The `payType` of an order that was paid with coins. Other orders have none. */
export const paidWithCoins = 5
export type OrderState = typeof orderStates[keyof typeof orderStates]
