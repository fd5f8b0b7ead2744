import type { ListedServiceItem, ServiceItem, ServiceStep, Side } from '../records'
import { addDays, formatLongDate, parseLongDate } from '../dates'

type Status = ServiceItem['serviceStatus']

/** Who moves an item on: its buyer, its tutor, the staff, or the clock. */
export type Mover = Side | 'staff' | 'clock'

type Move = [from: Status[], to: Status, by: Mover]

/** What is worked on. It begins at -1, when it is paid. */
const workMoves: Move[] = [
  [[-1], 0, 'tutor'], // opened
  [[0], 1, 'tutor'], // done
  [[1], 0, 'buyer'], // not yet
  [[0, 1], 2, 'buyer'], // confirmed: now the tutor earns
  [[0, 1], 2, 'staff'], // whatever the buyer says against it
  [[1], 2, 'clock'], // the buyer has said nothing against it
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
export const isTalk = ({ serviceType }: Pick<ServiceItem, 'serviceType'>) => serviceType === 1
type Kind = Pick<ServiceItem, 'serviceType' | 'serviceFixedId'>
export const isLetter = ({ serviceFixedId }: Kind) => serviceFixedId === 5 || serviceFixedId === 6
/** A resume goes back and forth, not a text: also where a tutor revises one under a name of their own. */
export const isResume = ({ submitCvId = 0, ...item }: Kind & { submitCvId?: number }) =>
  [1, 2].includes(item.serviceFixedId) || (item.serviceType === 0 && !isLetter(item) && submitCvId > 0)

/** The resume that the buyer has handed in, or 0: revisions of one have it for themselves. */
export const resumeIn = ({ serviceFixedId, userSubmitCvId, userOrderRelateInfoEntity }: Pick<ListedServiceItem, 'serviceFixedId' | 'userSubmitCvId' | 'userOrderRelateInfoEntity'>) =>
  Number([1, 2].includes(serviceFixedId) ? userSubmitCvId : userOrderRelateInfoEntity?.submitCvId) || 0

/** Whether the tutor has handed over anything yet. */
export const isDelivered = ({ tutorSubmitCvId, tutorSendEmail }: Pick<ServiceItem, 'tutorSubmitCvId' | 'tutorSendEmail'>) =>
  !!(tutorSubmitCvId || tutorSendEmail)

/** What the tutor hands over, by the kind of service. */
export const productName = (item: Kind) => isTalk(item) ? '小结' : isLetter(item) ? '求职信' : '修改稿'

export function mayMove(item: Known, to: Status, by: Mover) {
  const moves = isQuestion(item) ? questionMoves : workMoves
  return moves.some(([from, next, mover]) => from.includes(item.serviceStatus) && next === to && mover === by)
}

/** The page on which a side sees an item. */
export function itemPage(side: Side, item: Known & Pick<ServiceItem, 'id' | 'serviceFixedId'>) {
  const { id, serviceFixedId, serviceStatus } = item
  const waits = [-1, -11].includes(serviceStatus)
  const page = isQuestion(item)
    ? side === 'buyer'
      ? serviceStatus >= 2 ? 'tutor/chatDetail' : serviceStatus < 0 ? 'tutor/chatInfoReject' : 'user/chatUser'
      : waits ? 'tutor/chatInfo' : serviceStatus < 0 ? 'tutor/chatInfoReject' : 'tutor/chatTutor'
    : side === 'tutor' ? 'tutor/orderInfo' : serviceFixedId === 9 ? 'user/orderInfo1v1' : 'user/orderInfo'
  return `/pages/service/${page}?serviceId=${id}`
}

/** Where a paid order leads its buyer. */
export const itemLinks = (items: (Parameters<typeof itemPage>[1] & Pick<ServiceItem, 'serviceName'>)[]) =>
  items.map(item => ({
    name: items.length > 1 ? item.serviceName : item.serviceStatus === 2 ? '去评价' : '查看服务',
    url: itemPage('buyer', item),
  }))

/** So many days after it is done, or answered, a service ends by itself. */
export const daysToConfirm = 14

const workNames: Partial<Record<Status, string>> = {
  '-1': '待开始',
  '0': '服务中',
  '1': '待确认',
  '2': '待评价',
  '3': '已完成',
}
const questionNames: Partial<Record<Status, string>> = {
  '-11': '待回答',
  '-1': '待回答',
  '-2': '已拒绝',
  '-3': '超时未回答',
  '0': '咨询中',
  '1': '咨询中',
  '2': '待评价',
  '3': '已完成',
}
/** The money went back, or a part of it: the work is over. */
export const isRefunded = ({ refundShare }: Pick<ServiceItem, 'refundShare'>) => !!refundShare

export function stateName(item: Known & Pick<ServiceItem, 'refundShare'>) {
  if (isRefunded(item))
    return item.refundShare === 1 ? '已退款' : '已部分退款'
  return (isQuestion(item) ? questionNames : workNames)[item.serviceStatus]!
}

const stepNames: Record<ServiceStep['what'], string> = {
  paid: '学员下单',
  opened: '导师开始处理',
  booked: '约在',
  agreed: '时间已确认',
  delivered: '导师交付',
  returned: '学员提出意见',
  done: '导师完成服务',
  objected: '学员请平台处理',
  closed: '已确认完成',
  refunded: '已退款',
}
/** Who has closed it says whose word it was. */
export const stepName = ({ what, by }: ServiceStep) => what !== 'closed'
  ? stepNames[what]
  : by === 'buyer' ? '学员确认完成' : by === 'staff' ? '平台确认完成' : '到期自动确认'

/** How many rounds of a revision were paid for: "两轮". */
const roundsOf = (extent = '') => /^\d/.test(extent) ? Number.parseInt(extent) : '一两三四五'.indexOf(extent[0]) + 1 || 1

const times = (steps: ServiceStep[] = [], wanted: ServiceStep['what']) =>
  steps.filter(({ what }) => what === wanted).length

/** How often the tutor has handed over something, where that is known. */
export const deliveries = ({ steps }: Partial<Pick<ServiceItem, 'steps'>>) => times(steps, 'delivered')

type Objected = Pick<ServiceItem, 'serviceType' | 'serviceStatus'> & Partial<Pick<ServiceItem, 'extent' | 'steps'>>

/** What was paid for is used up: whoever objects now asks the staff to decide. */
export function isForStaff({ extent, steps, ...item }: Objected) {
  const done = times(steps, 'done')
  const used = isTalk(item) ? done - 1 : Math.max(deliveries({ steps }), done)
  return item.serviceStatus === 1 && used >= (isTalk(item) ? 1 : roundsOf(extent))
}

type Confirmed = Known
  & Pick<ServiceItem, 'gmtCreate' | 'gmtEndService' | 'tutorSubmitCvId' | 'tutorSendEmail'>
  & Partial<Pick<ServiceItem, 'extent'>>
  & Pick<ListedServiceItem, 'serviceTimeConfirm'>

/**
 * There is something to accept: what the tutor calls done or has handed over, a talk that has taken place, or weeks
 * that have passed. Before, a hasty tap would pay for nothing.
 */
export function mayConfirm({ extent = '', ...item }: Confirmed, now: Date) {
  if (item.serviceStatus !== 0)
    return item.serviceStatus === 1
  if (extent.endsWith('周'))
    return addDays(new Date(parseLongDate(item.gmtCreate)), Number.parseInt(extent) * 7) <= now
  if (!isTalk(item))
    return isDelivered(item)
  return !!item.serviceTimeConfirm && parseLongDate(item.gmtEndService) <= now.getTime()
}

/** When a revision is due: after so many days on which people work. */
export function dueAfter(paid: Date, ifExpedited: unknown) {
  let due = paid
  for (let left = ifExpedited ? 2 : 4; left;) {
    due = addDays(due, 1)
    if (due.getDay() % 6)
      left--
  }
  return formatLongDate(due)
}

type Time = Pick<ServiceItem, 'gmtReservation' | 'reservationStart'>

/** When a talk is over that begins then. What has no length takes an hour. */
export function endOfTalk({ gmtReservation, reservationStart, extent }: Time & Pick<ServiceItem, 'extent'>) {
  const minutes = extent.endsWith('分钟') ? Number.parseInt(extent) : 60
  return gmtReservation && formatLongDate(new Date(parseLongDate(`${gmtReservation} ${reservationStart}:00`) + minutes * 60_000))
}

/** "还剩 1天5时", or "逾期 1天5时". */
export function timeLeft(until: string, now = Date.now()) {
  const left = parseLongDate(until) - now
  const hours = Math.floor(Math.abs(left) / 3_600_000)
  return left ? `${left > 0 ? '还剩' : '逾期'} ${Math.floor(hours / 24)}天${hours % 24}时` : '已到截止日期'
}

function dayName(date: string) {
  const [, month, day] = date.split('-').map(Number)
  return `${month}月${day}日`
}

/** The time of a talk as both read it: "3月7日 19:30". */
export const talkTime = ({ gmtReservation, reservationStart }: Time) =>
  gmtReservation && `${dayName(gmtReservation)} ${reservationStart}`

/** How a talk stands at a moment: it may begin within the hour, or go on, or have passed without a word. */
export function talkState(
  { serviceStatus, gmtReservation, reservationStart, gmtEndService }: Pick<ServiceItem, 'serviceStatus' | 'gmtReservation' | 'reservationStart' | 'gmtEndService'>,
  now: Date,
) {
  const start = parseLongDate(`${gmtReservation} ${reservationStart}:00`) - now.getTime()
  const isOver = parseLongDate(gmtEndService) <= now.getTime()
  if (serviceStatus > 1 || (isOver && serviceStatus === 1))
    return { text: '已完成', tone: 'text-ink-faint' }
  if (isOver)
    return { text: '已过辅导时间', tone: 'text-accent' }
  if (start <= 0)
    return { text: '进行中', tone: 'text-good' }
  return start <= 3_600_000 ? { text: '即将开始', tone: 'text-accent' } : { text: '待开始', tone: 'text-ink-faint' }
}
