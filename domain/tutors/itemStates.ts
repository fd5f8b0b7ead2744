/** What a paid service is at: whoever has got further has the greater number. */
export const itemStates = {
  /** A question that its tutor wants to answer. */
  accepted: -11,
  refunded: -4,
  unanswered: -3,
  refused: -2,
  /** Paid, and not opened yet. */
  paid: -1,
  underway: 0,
  /** Its tutor says so. */
  done: 1,
  confirmed: 2,
  evaluated: 3,
} as const
export type ItemState = typeof itemStates[keyof typeof itemStates]

/** It came to nothing, or the money went back. */
export const calledOff: ItemState[] = [itemStates.refused, itemStates.unanswered, itemStates.refunded]
/** Nobody has begun, or answered a question. */
export const notBegun: ItemState[] = [itemStates.paid, itemStates.accepted]
/** Its tutor still has something to do. */
export const unfinished: ItemState[] = [...notBegun, itemStates.underway]
