import type { ListedLesson, ListedServiceItem, ServiceItem, ServiceStep, Side } from '../records'
import type { ItemState } from './itemStates'
import { addDays, currentTime, formatDate, formatLongDate, parseDate, parseLongDate, twoDigits, zoneNote } from '../dates'
import { calledOff, itemStates, notBegun } from './itemStates'
import { serviceTypes, standardIds } from './serviceIds'

/** Who can change an item's state: buyer, tutor, staff, or a deadline that passes. */
export type Actor = Side | 'staff' | 'clock'

type Transition = [from: ItemState[], to: ItemState, by: Actor]

const { accepted, paid, underway, done, confirmed, evaluated } = itemStates

/** How the state of a revision or a meeting can change. */
const workTransitions: Transition[] = [
  [[paid], underway, 'tutor'],
  [[underway], done, 'tutor'],
  [[done], underway, 'buyer'], // returned for more work
  [[underway, done], confirmed, 'buyer'], // the tutor gets paid
  [[underway, done], confirmed, 'staff'], // overrules the buyer's complaint
  [[done], confirmed, 'clock'], // no complaint in time
  [[confirmed], evaluated, 'buyer'],
]

/** How the state of a question to a tutor can change. Refused and expired questions are refunded. */
const questionTransitions: Transition[] = [
  [[paid], accepted, 'tutor'],
  [[paid, accepted], underway, 'tutor'], // answered; follow-up messages are possible until the consultation ends
  [[paid, accepted], itemStates.refused, 'tutor'],
  [[paid, accepted], itemStates.unanswered, 'clock'],
  [[underway, done], confirmed, 'buyer'], // ended
  [[underway, done], confirmed, 'clock'],
  [[confirmed], evaluated, 'buyer'],
]

type ItemWithState = Pick<ServiceItem, 'serviceType' | 'serviceStatus'>

export const isRevision = ({ serviceType }: Pick<ServiceItem, 'serviceType'>) => serviceType === serviceTypes.revision
export const isMeeting = ({ serviceType }: Pick<ServiceItem, 'serviceType'>) => serviceType === serviceTypes.meeting
export const isQuestion = ({ serviceType }: Pick<ServiceItem, 'serviceType'>) => serviceType === serviceTypes.question
/** The `serviceType` of a project's lesson, which calendars list among the meetings. */
export const lessonType: ListedLesson['serviceType'] = 11
/** Standard services that revise a resume. */
const resumeRevisionIds: number[] = [standardIds.chineseResume, standardIds.englishResume]
type Kind = Pick<ServiceItem, 'serviceType' | 'serviceFixedId'>
export const isLetter = ({ serviceFixedId }: Kind) =>
  serviceFixedId === standardIds.chineseLetter || serviceFixedId === standardIds.englishLetter
/** Whether a service is a coaching plan for several weeks (1V1方案). */
export const isCoaching = ({ serviceFixedId }: Pick<ServiceItem, 'serviceFixedId'>) => serviceFixedId === standardIds.coaching
/** Whether a service revises a resume, not another text. It can also be a custom service. */
export const isResume = ({ submitCvId = 0, ...item }: Kind & { submitCvId?: number }) =>
  resumeRevisionIds.includes(item.serviceFixedId) || (isRevision(item) && !isLetter(item) && submitCvId > 0)

/**
 * The id of the buyer's resume for a service, or 0. Each resume revision has a resume of its own; all other services
 * use the one of the order.
 */
export const handedInResume = ({
  serviceFixedId,
  userSubmitCvId,
  userOrderRelateInfoEntity,
}: Pick<ListedServiceItem, 'serviceFixedId' | 'userSubmitCvId' | 'userOrderRelateInfoEntity'>) =>
  Number(resumeRevisionIds.includes(serviceFixedId) ? userSubmitCvId : userOrderRelateInfoEntity?.submitCvId) || 0

/** The text that the tutor revises: a letter, or the buyer's remark in orders whose form had no field for a letter. */
export const textToRevise = (item: Pick<ListedServiceItem, 'originalLetter' | 'userOrderRelateInfoEntity'>) =>
  item.originalLetter ?? item.userOrderRelateInfoEntity?.remark

/** Replaces content that was deleted with the buyer's account. */
export const contentDeleted = '学员注销了账号，内容已删除'

/** Whether the tutor has delivered anything yet. */
export const isDelivered = ({ tutorSubmitCvId, tutorSendEmail }: Pick<ServiceItem, 'tutorSubmitCvId' | 'tutorSendEmail'>) =>
  !!(tutorSubmitCvId || tutorSendEmail)

/** The name of what the tutor delivers. */
export const resultName = (item: Kind) => isMeeting(item) ? '小结' : isLetter(item) ? '求职信' : '修改稿'

/** Whether `by` may change the state of an item to `to`. */
export function canChangeState(item: ItemWithState, to: ItemState, by: Actor) {
  const transitions = isQuestion(item) ? questionTransitions : workTransitions
  return transitions.some(([from, next, actor]) => from.includes(item.serviceStatus) && next === to && actor === by)
}

/** The address of the page that shows an item to its buyer or its tutor. */
export function itemPage(side: Side, item: ItemWithState & Pick<ServiceItem, 'id' | 'serviceFixedId'>) {
  const { id, serviceStatus } = item
  const isNew = notBegun.includes(serviceStatus)
  const page = isQuestion(item)
    ? side === 'buyer'
      ? serviceStatus >= confirmed ? 'tutor/chatDetail' : serviceStatus < underway ? 'tutor/chatInfoReject' : 'user/chatUser'
      : isNew ? 'tutor/chatInfo' : serviceStatus < underway ? 'tutor/chatInfoReject' : 'tutor/chatTutor'
    : side === 'tutor' ? 'tutor/orderInfo' : isCoaching(item) ? 'user/orderInfo1v1' : 'user/orderInfo'
  return `/pages/service/${page}?serviceId=${id}`
}

/** Links to the services of a paid order, for its buyer. */
export function itemLinks(items: (Parameters<typeof itemPage>[1] & Pick<ServiceItem, 'serviceName'>)[]) {
  const [item] = items
  if (items.length !== 1)
    return items.map(item => ({ name: item.serviceName, url: itemPage('buyer', item) }))
  return [
    { name: '查看服务', url: itemPage('buyer', item) },
    ...item.serviceStatus === confirmed ? [{ name: '去评价', url: `/pages/service/user/evaluate?serviceId=${item.id}` }] : [],
  ]
}

/** A service that the tutor has finished is confirmed automatically after this many days. */
export const daysToConfirm = 14

const workStateNames: Partial<Record<ItemState, string>> = {
  [paid]: '待开始',
  [underway]: '服务中',
  [done]: '待确认',
  [confirmed]: '待评价',
  [evaluated]: '已完成',
}
const questionStateNames: Partial<Record<ItemState, string>> = {
  [accepted]: '待回答',
  [paid]: '待回答',
  [itemStates.refused]: '已拒绝',
  [itemStates.unanswered]: '超时未回答',
  [underway]: '咨询中',
  [done]: '咨询中',
  [confirmed]: '待评价',
  [evaluated]: '已完成',
}
/** Whether the price was refunded, fully or in part. The tutor's work is then over. */
export const isRefunded = ({ refundShare }: Pick<ServiceItem, 'refundShare'>) => !!refundShare

/** Tells the tutor how much of their income remains after a partial refund. */
export const incomeLeft = (refundShare: number) => `收入为原来的${Math.round((1 - refundShare) * 100)}%`

export function stateName(item: ItemWithState & Pick<ServiceItem, 'refundFee' | 'refundShare'>) {
  if (isRefunded(item))
    return item.refundFee === 0 ? '已取消' : item.refundShare === 1 ? '已退款' : '已部分退款'
  return (isQuestion(item) ? questionStateNames : workStateNames)[item.serviceStatus]!
}

/**
 * The state of an order with several services: that of the least advanced service. Cancelled services count only if
 * there are no others.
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
/** Describes an event in the history of a service, with its author, time or version. */
export function stepName({ what, by, value }: ServiceStep) {
  if (what === 'closed')
    return by === 'buyer' ? '学员确认完成' : by === 'staff' ? '平台确认完成' : '到期自动确认'
  if (!value)
    return what === 'refunded' ? '已取消' : stepNames[what]
  const who = what !== 'booked' ? '' : by === 'tutor' ? '导师' : '学员'
  return `${who}${stepNames[what]} ${what === 'delivered' ? `第${value}次` : what === 'paid' ? `· 希望${value}` : value}`
}

/** The number of rounds of a revision: 2 for "两轮". */
const roundsOf = (extent = '') => /^\d/.test(extent) ? Number.parseInt(extent) : '一两三四五'.indexOf(extent[0]) + 1 || 1

const countSteps = (steps: ServiceStep[] = [], wanted: ServiceStep['what']) =>
  steps.filter(({ what }) => what === wanted).length

/** How often the tutor has delivered something; 0 if the steps aren't known. */
export const deliveries = ({ steps }: Partial<Pick<ServiceItem, 'steps'>>) => countSteps(steps, 'delivered')

type ItemWithSteps = Pick<ServiceItem, 'serviceType' | 'serviceStatus'> & Partial<Pick<ServiceItem, 'extent' | 'steps'>>

/** Whether the staff must decide on a complaint, because all paid rounds or meetings are used up. */
export function needsStaff({ extent, steps, ...item }: ItemWithSteps) {
  const finished = countSteps(steps, 'done')
  const used = isMeeting(item) ? finished - 1 : Math.max(deliveries({ steps }), finished)
  return item.serviceStatus === done && used >= (isMeeting(item) ? 1 : roundsOf(extent))
}

/** Whether the amount of service is given in weeks, such as 4周. */
export const takesWeeks = ({ extent = '' }: Partial<Pick<ServiceItem, 'extent'>>) => extent.endsWith('周')

type ItemWithTimes = Pick<ServiceItem, 'serviceType' | 'gmtCreate' | 'gmtEndService'> & Partial<Pick<ServiceItem, 'extent'>>

/** The end of the meeting, or of a plan's last week, in milliseconds; 0 for other services. */
export function agreedEnd(item: ItemWithTimes) {
  if (takesWeeks(item))
    return addDays(parseDate(item.gmtCreate), Number.parseInt(item.extent!) * 7).getTime()
  return isMeeting(item) && item.gmtEndService ? parseLongDate(item.gmtEndService) : 0
}

type ItemToConfirm = ItemWithState & ItemWithTimes
  & Pick<ServiceItem, 'tutorSubmitCvId' | 'tutorSendEmail'>
  & Pick<ListedServiceItem, 'serviceTimeConfirm'>

/**
 * Whether the buyer can confirm the service: the tutor has finished or delivered something, the meeting is over, or the
 * weeks of the plan have passed. This keeps buyers from paying for nothing by accident.
 */
export function canConfirm(item: ItemToConfirm, now: Date) {
  if (item.serviceStatus !== underway)
    return item.serviceStatus === done
  const end = agreedEnd(item)
  if (!end)
    return !isMeeting(item) && isDelivered(item)
  return end <= now.getTime() && (takesWeeks(item) || !!item.serviceTimeConfirm)
}

/** When a revision is due: after four working days, or two with express delivery. */
export function revisionDue(paid: Date, ifExpedited: unknown) {
  let due = paid
  for (let left = ifExpedited ? 2 : 4; left;) {
    due = addDays(due, 1)
    if (new Date(formatDate(due)).getUTCDay() % 6)
      left--
  }
  return formatLongDate(due)
}

type Time = Pick<ServiceItem, 'gmtReservation' | 'reservationStart'>

/** The time at which a meeting ends. Meetings without a length in minutes take an hour. */
export function endOfMeeting({ gmtReservation, reservationStart, extent }: Time & Pick<ServiceItem, 'extent'>) {
  const minutes = extent.endsWith('分钟') ? Number.parseInt(extent) : 60
  return gmtReservation && formatLongDate(new Date(parseLongDate(`${gmtReservation} ${reservationStart}:00`) + minutes * 60_000))
}

/** The time until a deadline, such as "还剩 1天5时", or since then, such as "逾期 1天5时". */
export function timeLeft(until: string, now = currentTime()) {
  const left = parseLongDate(until) - now.getTime()
  const hours = Math.floor(Math.abs(left) / 3_600_000)
  return left ? `${left > 0 ? '还剩' : '逾期'} ${Math.floor(hours / 24)}天${hours % 24}时` : '已到截止日期'
}

/** The time until a deadline as hours, minutes and seconds, such as "26:03:04". */
export function countdown(until: string, now: Date) {
  const seconds = Math.floor((parseLongDate(until) - now.getTime()) / 1000)
  const parts = [seconds / 3600, (seconds / 60) % 60, seconds % 60]
  return seconds > 0 ? `还剩 ${parts.map(twoDigits).join(':')}` : '已到截止日期'
}

/** Formats a date as "3月7日". */
export function dayName(date: string) {
  const [, month, day] = date.slice(0, 10).split('-').map(Number)
  return `${month}月${day}日`
}

/** The time of a meeting for display: "3月7日 19:30". */
export const meetingTime = ({ gmtReservation, reservationStart }: Time) =>
  gmtReservation && `${dayName(gmtReservation)} ${reservationStart}${zoneNote()}`

/** Whether a meeting is in the future. Only then can buyer and tutor agree on its time. */
export const isUpcoming = ({ gmtReservation, reservationStart }: Time, now: Date) =>
  parseLongDate(`${gmtReservation} ${reservationStart}:00`) > now.getTime()

/** Text and colour for the current state of a meeting. */
export function meetingState(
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
