/** Values of a gift pack's `type`. */
export const packTypes = {
  /** Goods that are sent by post. */
  goods: -1,
  /** A voucher code that the user copies, and redeems as the gift's description says. */
  voucherCode: 0,
  /** A text that only buyers can read, such as a checklist for an interview. */
  list: 1,
  qrCode: 2,
  membership: 3,
  coupon: 4,
  aiPoints: 5,
  /** A code word. Users tell it to customer service or in a shop, as the gift's description says. */
  password: 6,
} as const

interface PackLabels {
  /** The label of gifts that are added to the account at once, such as AI points. */
  arrived?: string
  /** The name of the code that the user copies. */
  code?: string
}

/** Labels for bought gift packs, by `type`. */
export const packLabels: Record<number, PackLabels> = {
  [packTypes.membership]: { arrived: '已使用' },
  [packTypes.aiPoints]: { arrived: '已到账' },
  [packTypes.coupon]: { arrived: '已到账' },
  [packTypes.voucherCode]: { code: '券码' },
  [packTypes.password]: { code: '暗号' },
  [packTypes.list]: {},
  [packTypes.qrCode]: {},
  [packTypes.goods]: {},
}

/** The sections of the rewards mall, by price in points. */
export const priceRanges = [
  { id: 1, name: '1-499', from: 1, to: 499 },
  { id: 2, name: '500-999', from: 500, to: 999 },
  { id: 3, name: '1000以上', from: 1000, to: Infinity },
]
