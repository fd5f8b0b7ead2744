/** The states of a paid service. From `underway` on, a later state has a greater number. */
export const itemStates = {
  /** The tutor has agreed to answer the question. */
  accepted: -11,
  refunded: -4,
  unanswered: -3,
  refused: -2,
  /** Paid, but not opened by the tutor yet. */
  paid: -1,
  underway: 0,
  /** Marked as done by the tutor; the buyer hasn't confirmed it. */
  done: 1,
  confirmed: 2,
  evaluated: 3,
} as const
export type ItemState = typeof itemStates[keyof typeof itemStates]

/** The states of services that were refused, expired or refunded. */
export const calledOff: ItemState[] = [itemStates.refused, itemStates.unanswered, itemStates.refunded]
/** The states in which the tutor hasn't begun, or hasn't answered a question. */
export const notBegun: ItemState[] = [itemStates.paid, itemStates.accepted]
/** The states in which the tutor still has something to do. */
export const unfinished: ItemState[] = [...notBegun, itemStates.underway]
