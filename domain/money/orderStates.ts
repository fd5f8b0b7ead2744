/** Values of an order's `status`. */
export const orderStates = { unpaid: 0, paid: 1, cancelled: -1, refunded: -2 } as const
export type OrderState = typeof orderStates[keyof typeof orderStates]
