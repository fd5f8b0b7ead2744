interface GiftType {
  /** What stands beside an exchange that needs nothing more of its owner. */
  arrived?: string
  /** The word for what its owner copies. */
  code?: string
}

/** The kinds of gift packs, by `type`. */
export const giftTypes: Record<number, GiftType> = {
  '3': { arrived: '已使用' },
  '5': { arrived: '已到账' },
  '4': { arrived: '已到账' },
  '0': { code: '券码' },
  '6': { code: '暗号' },
  // A list to read, a QR code, goods sent by post.
  '1': {},
  '2': {},
  '-1': {},
}

/** The shelves of the mall, by price. */
export const priceRanges = [
  { id: 1, name: '1-499', from: 1, to: 499 },
  { id: 2, name: '500-999', from: 500, to: 999 },
  { id: 3, name: '1000以上', from: 1000, to: Infinity },
]
