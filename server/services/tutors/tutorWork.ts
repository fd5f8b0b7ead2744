import type { Draft, Evaluation, Order, OrderDetails, ServiceItem, ServiceResult, ServiceStep, Side, TutorOrder, User } from '@domain/records'
import type { Actor } from '@domain/tutors/items'
import type { ItemState } from '@domain/tutors/itemStates'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { RefundPart } from '../money/sales'
import { addDays, formatDate, formatLongDate, parseDate, parseLongDate } from '@domain/dates'
import { incomeTypes, roundedYuan } from '@domain/money/earnings'
import { orderTypes, yuan } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { resumeTitle } from '@domain/resumes/fileName'
import { feeShare } from '@domain/tutors/fees'
import {
  agreedEnd,
  canChangeState,
  canConfirm,
  contentDeleted,
  dayName,
  daysToConfirm,
  endOfMeeting,
  incomeLeft,
  isLetter,
  isMeeting,
  isQuestion,
  isUpcoming,
  itemLinks,
  itemPage,
  meetingTime,
  orderState,
  revisionDue,
  stateName,
} from '@domain/tutors/items'
import { calledOff, itemStates, notBegun, unfinished } from '@domain/tutors/itemStates'
import { Refusal, requireOwn } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    serviceItem: ServiceItem
    serviceResult: ServiceResult
  }
}

declare module '..' {
  interface Services { tutorWork: TutorWork }
}

export const provides: Provides = {
  tutorWork: services => new TutorWork(services),
}

export const blankItem = {
  serviceStatus: itemStates.paid,
  submitCvId: 0,
  tutorSubmitCvId: 0,
  tutorSendEmail: '',
  gmtEndService: '',
  ifTimeConfirmed: 0,
  gmtAnswerUntil: '',
  gmtAutoConfirmService: '',
  question: '',
  questionImages: [],
  answerQuestion: '',
  answerImages: [],
  refuseReason: '',
  steps: [],
} satisfies Partial<Draft<ServiceItem>>

const closedBy = { buyer: '学员已确认完成', staff: '平台已确认完成', clock: '服务已到期自动确认' }

type Step = Omit<ServiceStep, 'gmt'>

type Dependencies = Pick<
  Services,
  | 'deadlines' | 'earnings' | 'evaluations' | 'live' | 'messages' | 'orders' | 'resumes'
  | 'store' | 'tutors'
>

/** Paid services, each with its own item, and what buyer and tutor do with them. */
export class TutorWork {
  readonly records: Records<ServiceItem>
  readonly results: Records<ServiceResult>

  constructor(private services: Dependencies) {
    const { store, deadlines } = services
    this.records = store.records('serviceItem')
    this.results = store.records('serviceResult')
    deadlines.on('serviceItem', (id) => {
      const item = this.records.get(id)
      if (item && canChangeState(item, itemStates.confirmed, 'clock'))
        this.close(item, 'clock')
    })
    deadlines.onGap((from, length) => this.extendDeadlines(from, length))
  }

  /** Extends all deadlines by the time that the server was down. */
  private extendDeadlines(from: string, length: number) {
    const later = (until: string) => until > from ? formatLongDate(new Date(parseLongDate(until) + length)) : until
    for (const item of this.records.find({ serviceStatus: [...unfinished, itemStates.done] })) {
      const { gmtAnswerUntil, gmtAutoConfirmService, gmtEndService } = item
      const prolonged = this.records.updateQuietly(item, {
        gmtAnswerUntil: later(gmtAnswerUntil),
        gmtAutoConfirmService: later(gmtAutoConfirmService),
        gmtEndService: isMeeting(item) ? gmtEndService : later(gmtEndService),
      })
      if (gmtAutoConfirmService > from)
        this.services.deadlines.set('serviceItem', item.id, parseDate(prolonged.gmtAutoConfirmService))
    }
  }

  /** Creates an item for each service of a paid order. Each service has its tutor by now. */
  begin({ id: orderId, userId, customer, images }: TutorOrder, services: (TutorOrder['services'][number] & { tutorId: number })[]) {
    const now = this.services.store.now()
    const copies = new Map<number, number>()
    // A service without a resume of its own gets the resume of the order, or else that of another service.
    const sharedResume
      = customer.submitCvId || (services.find(({ userSubmitCvId }) => userSubmitCvId)?.userSubmitCvId ?? 0)
    for (const { serviceFrom: _, ...ordered } of services) {
      // The meeting time that the buyer has wished for may have passed before the payment.
      const service = isUpcoming(ordered, now) ? ordered : { ...ordered, gmtReservation: '', reservationStart: '' }
      const resume = service.userSubmitCvId || sharedResume
      if (!copies.has(resume))
        copies.set(resume, this.takeSnapshot(resume, { id: userId }))
      const item = this.records.insert({
        ...blankItem,
        ...service,
        // '' shows that the form had a field for the letter, and the buyer left it empty.
        ...isLetter(service) && { originalLetter: service.originalLetter ?? '' },
        orderId,
        userId,
        submitCvId: copies.get(resume)!,
        steps: [{ gmt: formatLongDate(now), what: 'paid', by: 'buyer', value: meetingTime(service) }],
        ...isQuestion(service)
          ? { question: customer.remark, questionImages: images, gmtAnswerUntil: formatLongDate(addDays(now, 2)) }
          : { gmtEndService: isMeeting(service) ? endOfMeeting(service) : revisionDue(now, service.ifExpedited) },
      })
      this.notify(item, 'tutor', isQuestion(item) ? '有人向您付费提问' : '您有新的服务订单', `${item.serviceName}${isQuestion(item) ? '，请在48小时内回答' : ''}`)
    }
  }

  /** Copies a resume for the tutor; no list shows the copy. Returns its id, or 0 if the owner has no such resume. */
  takeSnapshot(id: number, owner: { id: number }) {
    const resume = this.services.resumes.records.get(id)
    if (resume?.userId !== owner.id || !resume.delFlag)
      return 0
    const resumeName = resumeTitle(resume, this.services.resumes.basic(id))
    return this.services.resumes.copy(resume, { delFlag: 0, ifOnline: 0, resumeName }).id
  }

  /** Ends all services of an order that was fully refunded, except those that were fully refunded before. */
  endOrder(order: TutorOrder, reason: string) {
    const now = formatLongDate(this.services.store.now())
    const remaining = this.records.find({ orderId: order.id }).filter(({ serviceStatus, refundShare }) =>
      serviceStatus !== itemStates.refused && serviceStatus !== itemStates.unanswered && refundShare !== 1)
    for (const item of remaining) {
      // The tutor hasn't answered in time.
      if (isQuestion(item) && notBegun.includes(item.serviceStatus) && item.gmtAnswerUntil <= now)
        this.notify(this.change(item, { serviceStatus: itemStates.unanswered }), 'tutor', '提问已超时', '没有在48小时内回答，已为学员退单')
      else
        this.refundItem(item, { fee: this.paidFor(item, order), share: 1, reason })
    }
  }

  /** What the buyer has paid for one service of an order, in fen. */
  private paidFor(item: ServiceItem, order: TutorOrder) {
    return Math.round(feeShare(this.billOf(item)?.totalFee ?? 0, order, item))
  }

  /**
   * Refunds a share of the price of one service, or of all that weren't refunded yet. The tutor gets the rest, and the
   * work is over.
   */
  refundPart(order: TutorOrder, { share, name, reason }: RefundPart) {
    const orderItems = this.records.find({ orderId: order.id })
    const items = orderItems.filter(({ serviceName, serviceStatus }) =>
      !calledOff.includes(serviceStatus) && (!name || serviceName === name))
    if (!items.length)
      throw new Refusal(name ? `这笔订单里没有可以退的“${name}”` : '这笔订单的服务都已经退过款')
    const fees = items.map((item) => {
      const fee = Math.round(this.paidFor(item, order) * share)
      const { outTradeNo } = this.billOf(item)
      if (item.serviceStatus >= itemStates.confirmed)
        this.services.earnings.revoke(outTradeNo, { share, isTutors: true, name: item.serviceName })
      else
        this.pay(item, roundedYuan(item.tutorDeserveFee * (1 - share)))
      this.refundItem(item, { fee, share, reason })
      return fee
    })
    const isAll = share === 1 && orderItems.every(item => items.includes(item) || item.refundShare === 1)
    return { fee: fees.reduce((sum, fee) => sum + fee, 0), isAll }
  }

  private refundItem(item: ServiceItem, { fee, share, reason }: { fee: number, share: number, reason: string }) {
    this.services.deadlines.clear('serviceItem', item.id)
    this.dropDraft(item)
    const refund = { refundFee: fee / 100, refundShare: share, refundReason: reason }
    const value = fee ? `¥${yuan(fee - Math.round((item.refundFee ?? 0) * 100))}` : ''
    const step = { what: 'refunded', by: 'staff', value, note: reason } as const
    const ended = this.change(item, { ...refund, serviceStatus: itemStates.refunded, objection: '' }, step)
    const wasPaidOut = item.serviceStatus >= itemStates.confirmed || !!item.refundShare
    const income = share < 1 ? incomeLeft(share) : wasPaidOut && '收入随之退回'
    const what = stateName(ended)
    const text = [`${item.serviceName}${what}`, !wasPaidOut && '无需继续处理', income].filter(Boolean).join('，')
    this.notify(ended, 'tutor', `订单${what}`, `${text}。${reason}`)
  }

  /** Deletes the tutor's working copy of the resume. */
  private dropDraft({ id: serviceItemId }: ServiceItem) {
    this.services.resumes.records
      .find({ serviceItemId, delFlag: 1 })
      .forEach(({ id }) => this.services.resumes.delete(id))
  }

  /** Deletes the buyer's texts when they close their account, because these can be as personal as a resume. */
  eraseTexts({ id: userId }: { id: number }) {
    const erased = (text?: string) => text && contentDeleted
    const messages = this.services.store.records('serviceMessage')
    for (const item of this.records.find({ userId })) {
      const { originalLetter, question, tutorSendEmail } = item
      this.records.updateQuietly(item, {
        originalLetter: erased(originalLetter),
        question: erased(question),
        questionImages: [],
        tutorSendEmail: erased(tutorSendEmail),
      })
      this.results
        .find({ serviceItemId: item.id })
        .forEach(({ id, text }) => this.results.update(id, { text: erased(text), remarks: [] }))
      messages
        .find({ relateServiceId: item.id, sendUserId: userId })
        .forEach(({ id }) => messages.update(id, { sendContent: contentDeleted, type: 0 }))
    }
    const orders = this.services.store.records('tutorOrder')
    for (const order of orders.find({ userId })) {
      const services = order.services.map(({ originalLetter: _, ...service }) => service)
      orders.updateQuietly(order, { customer: { ...order.customer, remark: '' }, images: [], services })
    }
  }

  private pay(item: ServiceItem, orderDeserveFee: number) {
    const { userId } = this.tutorOf(item)
    const { outTradeNo } = this.billOf(item)
    if (userId && orderDeserveFee) {
      this.services.earnings.add(
        { id: userId },
        { serviceType: incomeTypes.tutorService, serviceName: item.serviceName, outTradeNo, orderDeserveFee },
      )
    }
  }

  /** When and why the order will be refunded automatically, if nothing happens before. */
  automaticRefund({ id: orderId }: TutorOrder): { at: Date, reason: string } | undefined {
    const waiting = this.records.find({ orderId, serviceStatus: notBegun }).find(isQuestion)
    return waiting && { at: parseDate(waiting.gmtAnswerUntil), reason: '导师超时未回答' }
  }

  /** State and links for the buyer's list of orders. */
  orderDetails({ id: orderId }: TutorOrder, { status }: Order): Pick<OrderDetails, 'state' | 'links'> {
    const items = this.records.find({ orderId })
    return { ...status === orderStates.paid && { state: orderState(items) }, links: itemLinks(items) }
  }

  tutorOf({ tutorId }: Pick<ServiceItem, 'tutorId'>) {
    return this.services.tutors.records.get(tutorId)!
  }

  /** An item for its buyer or its tutor; throws for other users. `only` restricts the access to one of the two. */
  of(id: unknown, user: { id: number }, only?: Side): { item: ServiceItem, side: Side } {
    const item = this.records.get(id)
    const side = item && this.tutorOf(item).userId === user.id ? 'tutor' : 'buyer'
    if (side === 'tutor' && only !== 'buyer')
      return { item: item!, side }
    return { item: requireOwn(only === 'tutor' ? undefined : item, user), side }
  }

  /** Saves changes, and refreshes the open pages of buyer and tutor. */
  change(item: ServiceItem, changes: Partial<ServiceItem>, step?: Step) {
    const steps = step ? [...item.steps, { gmt: formatLongDate(this.services.store.now()), ...step }] : item.steps
    const changed = this.records.update(item.id, { ...changes, steps })
    this.refreshPages(item)
    return changed
  }

  refreshPages(item: ServiceItem) {
    this.services.live.notifyUsers([item.userId, this.tutorOf(item).userId], `service-${item.id}`)
  }

  /** Saves a new state, and other changes with it. Throws if `by` may not make this transition. */
  changeState(item: ServiceItem, to: ItemState, by: Actor, changes: Partial<ServiceItem> = {}, step?: Step) {
    if (!canChangeState(item, to, by))
      throw new Refusal('服务状态已更新，请返回后重新进入')
    return this.change(item, { serviceStatus: to, ...changes }, step)
  }

  /** Sends a message with a link to the item to the buyer or the tutor. */
  notify(item: ServiceItem, to: Side, title: string, text: string, page = itemPage(to, item)) {
    const userId = to === 'buyer' ? item.userId : this.tutorOf(item).userId
    if (userId)
      this.services.messages.notify(userId, title, text, page)
  }

  open(item: ServiceItem) {
    if (canChangeState(item, itemStates.underway, 'tutor') && !isQuestion(item))
      this.changeState(item, itemStates.underway, 'tutor', {}, { what: 'opened', by: 'tutor' })
  }

  /** After an objection by the buyer, the service must not be confirmed automatically. */
  stopAutoConfirm({ id }: ServiceItem) {
    this.services.deadlines.clear('serviceItem', id)
    this.records.update(id, { gmtAutoConfirmService: '' })
  }

  /**
   * The tutor marks the service as done. Without an objection it is confirmed automatically after some days, which
   * start once all agreed appointments are over.
   */
  finish(item: ServiceItem) {
    if (!isMeeting(item) && !this.results.count({ serviceItemId: item.id }))
      throw new Refusal('请先把修改稿交给学员')
    const last = addDays(new Date(Math.max(this.services.store.now().getTime(), agreedEnd(item))), daysToConfirm)
    // The message names only the day, so the buyer has until its end.
    const gmtAutoConfirmService = `${formatDate(last)} 23:59:59`
    const done = this.changeState(item, itemStates.done, 'tutor', { gmtAutoConfirmService }, { what: 'done', by: 'tutor' })
    this.services.deadlines.set('serviceItem', item.id, parseDate(gmtAutoConfirmService))
    const day = dayName(gmtAutoConfirmService)
    this.notify(done, 'buyer', '导师已完成服务', `${item.serviceName}：请确认。有意见请在${day}前提出，到时自动确认`)
  }

  /** The buyer confirms the service. There must be something to accept, so that buyers don't pay for nothing. */
  confirm(item: ServiceItem) {
    if (
      !isQuestion(item)
      && !canConfirm({ ...item, serviceTimeConfirm: item.ifTimeConfirmed }, this.services.store.now())
    ) {
      throw new Refusal(
        item.serviceStatus < itemStates.done ? '服务还没有完成，完成后再确认' : '服务状态已更新，请返回后重新进入',
      )
    }
    return this.close(item, 'buyer')
  }

  /** Confirms the service, or ends the consultation, and pays the tutor. */
  close(item: ServiceItem, by: 'buyer' | 'staff' | 'clock', note?: string) {
    const step = { what: 'closed', ...by !== 'clock' && { by }, note } as const
    const closed = this.changeState(item, itemStates.confirmed, by, { objection: '' }, step)
    this.services.deadlines.clear('serviceItem', item.id)
    this.dropDraft(item)
    this.pay(item, item.tutorDeserveFee)
    const title = isQuestion(item) ? '咨询已结束' : closedBy[by]
    this.notify(closed, 'tutor', title, `${item.serviceName}：收入¥${item.tutorDeserveFee}已计入钱包`)
    return closed
  }

  /** The bill that was paid for the item. */
  billOf({ orderId: goodsId }: ServiceItem) {
    return this.services.orders.records
      .first({ orderType: orderTypes.tutorService, goodsId, status: orderStates.paid })!
  }

  evaluationOf({ id }: ServiceItem) {
    return this.services.evaluations.records.first({ serviceItemId: id })
  }

  evaluate(item: ServiceItem, user: User, evaluation: Pick<Evaluation, 'userScore' | 'userEvaluation' | 'ifAnonymous'>) {
    const evaluated = this.changeState(item, itemStates.evaluated, 'buyer')
    const part = { about: `tutor-${item.tutorId}`, goodsName: item.serviceName, serviceItemId: item.id } as const
    this.services.evaluations.add(this.billOf(item), user, evaluation, part)
    this.notify(evaluated, 'tutor', '您收到新的评价', `${item.serviceName}：${evaluation.userScore}星`)
  }
}
