import type { ServiceItem } from '../records'

type Status = ServiceItem['serviceStatus']

/** Who moves an item on: its buyer, its tutor, or the clock. */
export type Mover = 'buyer' | 'tutor' | 'clock'

type Move = [from: Status[], to: Status, by: Mover]

/** What is worked on. It begins at -1, when it is paid. */
const workMoves: Move[] = [
  [[-1], 0, 'tutor'], // opened
  [[0], 1, 'tutor'], // done
  [[0, 1], 2, 'buyer'], // confirmed: now the tutor earns
  [[2], 3, 'buyer'], // evaluated
]

/** A text question. What is refused or not answered in time is paid back. */
const questionMoves: Move[] = [
  [[-1], -11, 'tutor'], // accepted
  [[-1, -11], 0, 'tutor'], // answered: both write until the consultation ends
  [[-1, -11], -2, 'tutor'], // refused
  [[-1, -11], -3, 'clock'], // not answered
  [[0, 1], 2, 'buyer'], // ended
  [[0, 1], 2, 'clock'],
  [[2], 3, 'buyer'],
]

type Known = Pick<ServiceItem, 'serviceType' | 'serviceStatus'>

export const isQuestion = ({ serviceType }: Pick<ServiceItem, 'serviceType'>) => serviceType === 2

export function mayMove(item: Known, to: Status, by: Mover) {
  return (isQuestion(item) ? questionMoves : workMoves).some(([from, next, mover]) => from.includes(item.serviceStatus) && next === to && mover === by)
}

/** The page on which a side sees an item. */
export function itemPage(side: 'buyer' | 'tutor', item: Known & Pick<ServiceItem, 'id' | 'serviceFixedId'>) {
  const { id, serviceFixedId, serviceStatus } = item
  const waits = [-1, -11].includes(serviceStatus)
  const page = isQuestion(item)
    ? side === 'buyer'
      ? serviceStatus >= 2 ? 'tutor/chatDetail' : serviceStatus < 0 ? 'tutor/chatInfoReject' : 'user/chatUser'
      : waits ? 'tutor/chatInfo' : serviceStatus < 0 ? 'tutor/chatInfoReject' : 'tutor/chatTutor'
    : side === 'tutor' ? 'tutor/orderInfo' : serviceFixedId === 9 ? 'user/orderInfo1v1' : 'user/orderInfo'
  return `/pages/service/${page}?serviceId=${id}`
}
