import type { ListedServiceItem, ServiceItem, ServiceStep, Side } from '../records'
import type { ItemState } from './itemStates'
import { addDays, formatDate, formatLongDate, parseLongDate, present, twoDigits, zoneNote } from '../dates'
import { calledOff, itemStates, notBegun } from './itemStates'

/** Who moves an item on: its buyer, its tutor, the staff, or the clock. */
export type Mover = Side | 'staff' | 'clock'

type Move = [from: ItemState[], to: ItemState, by: Mover]

const { accepted, paid, underway, done, confirmed, evaluated } = itemStates

/** What is worked on. */
const workMoves: Move[] = [
  [[paid], underway, 'tutor'],
  [[underway], done, 'tutor'],
  [[done], underway, 'buyer'], // not yet
  [[underway, done], confirmed, 'buyer'], // now the tutor earns
  [[underway, done], confirmed, 'staff'], // whatever the buyer says against it
  [[done], confirmed, 'clock'], // the buyer has said nothing against it
  [[confirmed], evaluated, 'buyer'],
]

/** A text question. What is refused or not answered in time is paid back. */
const questionMoves: Move[] = [
  [[paid], accepted, 'tutor'],
  [[paid, accepted], underway, 'tutor'], // answered: both write until the consultation ends
  [[paid, accepted], itemStates.refused, 'tutor'],
  [[paid, accepted], itemStates.unanswered, 'clock'],
  [[underway, done], confirmed, 'buyer'], // ended
  [[underway, done], confirmed, 'clock'],
  [[confirmed], evaluated, 'buyer'],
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
export const resumeIn = ({
  serviceFixedId,
  userSubmitCvId,
  userOrderRelateInfoEntity,
}: Pick<ListedServiceItem, 'serviceFixedId' | 'userSubmitCvId' | 'userOrderRelateInfoEntity'>) =>
  Number([1, 2].includes(serviceFixedId) ? userSubmitCvId : userOrderRelateInfoEntity?.submitCvId) || 0

/** What there is to revise beside a resume: a letter, or what the buyer has written where none was asked for. */
export const sourceIn = (item: Pick<ListedServiceItem, 'originalLetter' | 'userOrderRelateInfoEntity'>) =>
  item.originalLetter ?? item.userOrderRelateInfoEntity?.remark

/** What stands in place of what a buyer has taken along with their account. */
export const takenAlong = '学员注销了账号，内容已删除'

/** Whether the tutor has handed over anything yet. */
export const isDelivered = ({ tutorSubmitCvId, tutorSendEmail }: Pick<ServiceItem, 'tutorSubmitCvId' | 'tutorSendEmail'>) =>
  !!(tutorSubmitCvId || tutorSendEmail)

/** What the tutor hands over, by the kind of service. */
export const productName = (item: Kind) => isTalk(item) ? '小结' : isLetter(item) ? '求职信' : '修改稿'

export function mayMove(item: Known, to: ItemState, by: Mover) {
  const moves = isQuestion(item) ? questionMoves : workMoves
  return moves.some(([from, next, mover]) => from.includes(item.serviceStatus) && next === to && mover === by)
}

/** The page on which a side sees an item. */
export function itemPage(side: Side, item: Known & Pick<ServiceItem, 'id' | 'serviceFixedId'>) {
  const { id, serviceFixedId, serviceStatus } = item
  const waits = notBegun.includes(serviceStatus)
  const page = isQuestion(item)
    ? side === 'buyer'
      ? serviceStatus >= confirmed ? 'tutor/chatDetail' : serviceStatus < underway ? 'tutor/chatInfoReject' : 'user/chatUser'
      : waits ? 'tutor/chatInfo' : serviceStatus < underway ? 'tutor/chatInfoReject' : 'tutor/chatTutor'
    : side === 'tutor' ? 'tutor/orderInfo' : serviceFixedId === 9 ? 'user/orderInfo1v1' : 'user/orderInfo'
  return `/pages/service/${page}?serviceId=${id}`
}

/** Where a paid order leads its buyer. */
export function itemLinks(items: (Parameters<typeof itemPage>[1] & Pick<ServiceItem, 'serviceName'>)[]) {
  const [item] = items
  if (items.length !== 1)
    return items.map(item => ({ name: item.serviceName, url: itemPage('buyer', item) }))
  return [
    { name: '查看服务', url: itemPage('buyer', item) },
    ...item.serviceStatus === confirmed ? [{ name: '去评价', url: `/pages/service/user/evaluate?serviceId=${item.id}` }] : [],
  ]
}

/** So many days after it is done, or answered, a service ends by itself. */
export const daysToConfirm = 14

const workNames: Partial<Record<ItemState, string>> = {
  [paid]: '待开始',
  [underway]: '服务中',
  [done]: '待确认',
  [confirmed]: '待评价',
  [evaluated]: '已完成',
}
const questionNames: Partial<Record<ItemState, string>> = {
  [accepted]: '待回答',
  [paid]: '待回答',
  [itemStates.refused]: '已拒绝',
  [itemStates.unanswered]: '超时未回答',
  [underway]: '咨询中',
  [done]: '咨询中',
  [confirmed]: '待评价',
  [evaluated]: '已完成',
}
/** The money went back, or a part of it: the work is over. */
export const isRefunded = ({ refundShare }: Pick<ServiceItem, 'refundShare'>) => !!refundShare

/** What a part that went back leaves to the tutor. */
export const incomeLeft = (refundShare: number) => `收入为原来的${Math.round((1 - refundShare) * 100)}%`

export function stateName(item: Known & Pick<ServiceItem, 'refundFee' | 'refundShare'>) {
  if (isRefunded(item))
    return item.refundFee === 0 ? '已取消' : item.refundShare === 1 ? '已退款' : '已部分退款'
  return (isQuestion(item) ? questionNames : workNames)[item.serviceStatus]!
}

/**
 * How far an order of several services is: as far as the last of them. What came to nothing counts only where nothing
 * else is left.
 */
export function orderState(items: Parameters<typeof stateName>[0][]) {
  const left = items.filter(({ serviceStatus }) => !calledOff.includes(serviceStatus))
  if (left.length)
    return stateName(left.reduce((last, item) => item.serviceStatus < last.serviceStatus ? item : last))
  const ends = new Set(items.map(stateName))
  return ends.size === 1 ? [...ends][0] : '已部分退款'
}

const stepNames: Record<ServiceStep['what'], string> = {
  paid: '学员下单',
  opened: '导师开始处理',
  answered: '导师回答',
  booked: '约在',
  agreed: '时间已确认',
  delivered: '导师交付',
  returned: '学员提出意见',
  done: '导师完成服务',
  objected: '交给平台处理',
  closed: '已确认完成',
  refunded: '已退款',
}
/** Who has closed it says whose word it was; a time or a version is named. */
export function stepName({ what, by, value }: ServiceStep) {
  if (what === 'closed')
    return by === 'buyer' ? '学员确认完成' : by === 'staff' ? '平台确认完成' : '到期自动确认'
  if (!value)
    return what === 'refunded' ? '已取消' : stepNames[what]
  const who = what !== 'booked' ? '' : by === 'tutor' ? '导师' : '学员'
  return `${who}${stepNames[what]} ${what === 'delivered' ? `第${value}次` : what === 'paid' ? `· 希望${value}` : value}`
}

/** How many rounds of a revision were paid for: "两轮". */
const roundsOf = (extent = '') => /^\d/.test(extent) ? Number.parseInt(extent) : '一两三四五'.indexOf(extent[0]) + 1 || 1

const times = (steps: ServiceStep[] = [], wanted: ServiceStep['what']) =>
  steps.filter(({ what }) => what === wanted).length

/** How often the tutor has handed over something, where that is known. */
export const deliveries = ({ steps }: Partial<Pick<ServiceItem, 'steps'>>) => times(steps, 'delivered')

type Objected = Pick<ServiceItem, 'serviceType' | 'serviceStatus'> & Partial<Pick<ServiceItem, 'extent' | 'steps'>>

/** What was paid for is used up: whoever objects now asks the staff to decide. */
export function isForStaff({ extent, steps, ...item }: Objected) {
  const finished = times(steps, 'done')
  const used = isTalk(item) ? finished - 1 : Math.max(deliveries({ steps }), finished)
  return item.serviceStatus === done && used >= (isTalk(item) ? 1 : roundsOf(extent))
}

/** Whoever is accompanied for weeks. */
export const isPlan = ({ extent = '' }: Partial<Pick<ServiceItem, 'extent'>>) => extent.endsWith('周')

type Agreed = Pick<ServiceItem, 'serviceType' | 'gmtCreate' | 'gmtEndService'> & Partial<Pick<ServiceItem, 'extent'>>

/** When the last of what was agreed on takes place, in milliseconds: the end of a talk, or of the weeks of a plan. */
export function agreedEnd(item: Agreed) {
  if (isPlan(item))
    return addDays(new Date(parseLongDate(item.gmtCreate)), Number.parseInt(item.extent!) * 7).getTime()
  return isTalk(item) && item.gmtEndService ? parseLongDate(item.gmtEndService) : 0
}

type Confirmed = Known & Agreed
  & Pick<ServiceItem, 'tutorSubmitCvId' | 'tutorSendEmail'>
  & Pick<ListedServiceItem, 'serviceTimeConfirm'>

/**
 * There is something to accept: what the tutor calls done or has handed over, a talk that has taken place, or weeks
 * that have passed. Before, a hasty tap would pay for nothing.
 */
export function mayConfirm(item: Confirmed, now: Date) {
  if (item.serviceStatus !== underway)
    return item.serviceStatus === done
  const end = agreedEnd(item)
  if (!end)
    return !isTalk(item) && isDelivered(item)
  return end <= now.getTime() && (isPlan(item) || !!item.serviceTimeConfirm)
}

/** When a revision is due: after so many days on which people work. */
export function dueAfter(paid: Date, ifExpedited: unknown) {
  let due = paid
  for (let left = ifExpedited ? 2 : 4; left;) {
    due = addDays(due, 1)
    if (new Date(formatDate(due)).getUTCDay() % 6)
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
export function timeLeft(until: string, now = present()) {
  const left = parseLongDate(until) - now.getTime()
  const hours = Math.floor(Math.abs(left) / 3_600_000)
  return left ? `${left > 0 ? '还剩' : '逾期'} ${Math.floor(hours / 24)}天${hours % 24}时` : '已到截止日期'
}

/** "26:03:04": all hours that are left, with minutes and seconds. */
export function countdown(until: string, now: Date) {
  const seconds = Math.floor((parseLongDate(until) - now.getTime()) / 1000)
  const parts = [seconds / 3600, (seconds / 60) % 60, seconds % 60]
  return seconds > 0 ? `还剩 ${parts.map(twoDigits).join(':')}` : '已到截止日期'
}

/** "3月7日", of a date or a moment. */
export function dayName(date: string) {
  const [, month, day] = date.slice(0, 10).split('-').map(Number)
  return `${month}月${day}日`
}

/** The time of a talk as both read it: "3月7日 19:30". */
export const talkTime = ({ gmtReservation, reservationStart }: Time) =>
  gmtReservation && `${dayName(gmtReservation)} ${reservationStart}${zoneNote()}`

/** A talk can be agreed on only before it begins. */
export const isAhead = ({ gmtReservation, reservationStart }: Time, now: Date) =>
  parseLongDate(`${gmtReservation} ${reservationStart}:00`) > now.getTime()

/** How a talk stands at a moment: it may begin within the hour, or go on, or have passed without a word. */
export function talkState(
  {
    serviceStatus,
    gmtReservation,
    reservationStart,
    gmtEndService,
  }: Pick<ServiceItem, 'serviceStatus' | 'gmtReservation' | 'reservationStart' | 'gmtEndService'>,
  now: Date,
) {
  const start = parseLongDate(`${gmtReservation} ${reservationStart}:00`) - now.getTime()
  const isOver = parseLongDate(gmtEndService) <= now.getTime()
  if (serviceStatus > done || (isOver && serviceStatus === done))
    return { text: '已完成', tone: 'text-ink-faint' }
  if (isOver)
    return { text: '已过辅导时间', tone: 'text-accent' }
  if (start <= 0)
    return { text: '进行中', tone: 'text-good' }
  return start <= 3_600_000 ? { text: '即将开始', tone: 'text-accent' } : { text: '待开始', tone: 'text-ink-faint' }
}
