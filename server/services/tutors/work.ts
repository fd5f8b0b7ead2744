import type { Draft, Evaluation, Order, OrderLook, ServiceItem, ServiceResult, ServiceStep, Side, TutorOrder, User } from '@domain/records'
import type { Mover } from '@domain/tutors/items'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Messages } from '../community/messages'
import type { Deadlines } from '../deadlines'
import type { Live } from '../live'
import type { Earnings } from '../money/earnings'
import type { Evaluations } from '../money/evaluations'
import type { Orders } from '../money/orders'
import type { Resumes } from '../resumes/resumes'
import type { Tutors } from './tutors'
import { addDays, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { daysToConfirm, dueAfter, endOfTalk, isQuestion, isTalk, itemPage, mayMove, stateName, talkTime } from '@domain/tutors/items'
import { own, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    serviceItem: ServiceItem
    serviceResult: ServiceResult
  }
}

declare module '..' {
  interface Services { work: Work }
}

export const provides: Provides = {
  work: ({ store, deadlines, earnings, evaluations, live, messages, orders, resumes, tutors }) =>
    new Work(store, deadlines, earnings, evaluations, live, messages, orders, resumes, tutors),
}

export const blankItem = {
  serviceStatus: -1,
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

type Step = Omit<ServiceStep, 'gmt'>
type Booking = Pick<ServiceItem, 'gmtReservation' | 'reservationStart'> & { note?: string }

/** What follows when a tutor is paid: one item for each service, and what its two sides do with it. */
export class Work {
  readonly records: Records<ServiceItem>
  readonly results: Records<ServiceResult>

  constructor(
    private store: Store,
    private deadlines: Deadlines,
    private earnings: Earnings,
    private evaluations: Evaluations,
    private live: Live,
    private messages: Messages,
    private orders: Orders,
    private resumes: Resumes,
    private tutors: Tutors,
  ) {
    this.records = store.records('serviceItem')
    this.results = store.records('serviceResult')
    deadlines.on('serviceItem', (id) => {
      const item = this.records.get(id)
      if (item && mayMove(item, 2, 'clock'))
        this.close(item, 'clock')
    })
  }

  /** An order is paid. Each service says by now who does it. */
  begin({ id: orderId, userId, customer, images }: TutorOrder, services: (TutorOrder['services'][number] & { tutorId: number })[]) {
    const now = this.store.now()
    const copies = new Map<number, number>()
    // A letter follows from the resume that is revised beside it, and whoever talks has read it.
    const handed = customer.submitCvId || (services.find(({ userSubmitCvId }) => userSubmitCvId)?.userSubmitCvId ?? 0)
    for (const { serviceFrom: _, ...service } of services) {
      const resume = service.userSubmitCvId || handed
      if (!copies.has(resume))
        copies.set(resume, this.frozen(resume, { id: userId }))
      const item = this.records.insert({
        ...blankItem,
        ...service,
        orderId,
        userId,
        submitCvId: copies.get(resume)!,
        steps: [{ gmt: formatLongDate(now), what: 'paid', by: 'buyer', value: talkTime(service) }],
        ...isQuestion(service)
          ? { question: customer.remark, questionImages: images, gmtAnswerUntil: formatLongDate(addDays(now, 2)) }
          : { gmtEndService: isTalk(service) ? endOfTalk(service) : dueAfter(now, service.ifExpedited) },
      })
      this.notify(item, 'tutor', isQuestion(item) ? '有人向您付费提问' : '您有新的服务订单', `${item.serviceName}${isQuestion(item) ? '，请在48小时内回答' : ''}`)
    }
  }

  /** A resume as it stands now, in no list of its owner's. */
  frozen(id: number, owner: { id: number }) {
    const resume = this.resumes.records.get(id)
    return resume?.userId === owner.id && resume.delFlag ? this.resumes.copy(resume, { delFlag: 0, ifOnline: 0 }).id : 0
  }

  /** The money went back. A question that still waits came to nothing; other work is over. */
  end({ id: orderId }: TutorOrder) {
    for (const item of this.records.find({ orderId, serviceStatus: [-1, -11, 0, 1] })) {
      this.notify(item, 'tutor', '订单已退款', `${item.serviceName}已取消，无需继续处理`, '')
      if (isQuestion(item))
        this.change(item, { serviceStatus: -3 })
      else
        this.records.remove({ id: item.id })
    }
  }

  /** When the money of an order goes back by itself, as things stand. */
  lapse({ id: orderId }: TutorOrder): { at: Date, reason: string } | undefined {
    const waiting = this.records.find({ orderId, serviceStatus: [-1, -11] }).find(isQuestion)
    return waiting && { at: new Date(parseLongDate(waiting.gmtAnswerUntil)), reason: '导师超时未回答' }
  }

  /** How a paid order reads in its buyer's list. */
  look({ id: orderId }: TutorOrder, { status }: Order): Pick<OrderLook, 'state' | 'links'> {
    const items = this.records.find({ orderId })
    const states = new Set(items.map(stateName))
    return {
      ...status === 1 && { state: states.size === 1 ? [...states][0] : '服务中' },
      links: items.map(item => ({
        name: items.length > 1 ? item.serviceName : item.serviceStatus === 2 ? '去评价' : '查看服务',
        url: itemPage('buyer', item),
      })),
    }
  }

  tutorOf({ tutorId }: Pick<ServiceItem, 'tutorId'>) {
    return this.tutors.records.get(tutorId)!
  }

  /** An item, for its buyer and its tutor alone. What only one of them may do names that side. */
  of(id: unknown, user: { id: number }, only?: Side): { item: ServiceItem, side: Side } {
    const item = this.records.get(id)
    const side = item && this.tutorOf(item).userId === user.id ? 'tutor' : 'buyer'
    if (side === 'tutor' && only !== 'buyer')
      return { item: item!, side }
    return { item: own(only === 'tutor' ? undefined : item, user), side }
  }

  /** Open pages of both hear of it. */
  change(item: ServiceItem, changes: Partial<ServiceItem>, step?: Step) {
    const steps = step ? [...item.steps, { gmt: formatLongDate(this.store.now()), ...step }] : item.steps
    const changed = this.records.update(item.id, { ...changes, steps })
    this.tell(item)
    return changed
  }

  tell(item: ServiceItem) {
    this.live.tell([item.userId, this.tutorOf(item).userId], `service-${item.id}`)
  }

  move(item: ServiceItem, to: ServiceItem['serviceStatus'], by: Mover, changes: Partial<ServiceItem> = {}, step?: Step) {
    if (!mayMove(item, to, by))
      throw new Refusal('服务状态已更新，请返回后重新进入')
    return this.change(item, { serviceStatus: to, ...changes }, step)
  }

  /** A message to one side, which leads to the item. */
  notify(item: ServiceItem, to: Side, title: string, text: string, page = itemPage(to, item)) {
    const userId = to === 'buyer' ? item.userId : this.tutorOf(item).userId
    if (userId)
      this.messages.notify(userId, title, text, page)
  }

  open(item: ServiceItem) {
    if (mayMove(item, 0, 'tutor') && !isQuestion(item))
      this.move(item, 0, 'tutor', {}, { what: 'opened', by: 'tutor' })
  }

  /** The tutor says that all is done. Whoever says nothing against it has confirmed it after some days. */
  finish(item: ServiceItem) {
    if (!isTalk(item) && !this.results.count({ serviceItemId: item.id }))
      throw new Refusal('请先把修改稿交给学员')
    const until = addDays(this.store.now(), daysToConfirm)
    this.deadlines.set('serviceItem', item.id, until)
    const done = this.move(item, 1, 'tutor', { gmtAutoConfirmService: formatLongDate(until) }, { what: 'done', by: 'tutor' })
    this.notify(done, 'buyer', '导师已完成服务', `${item.serviceName}：请确认，${daysToConfirm}天后将自动确认`)
  }

  /** The work is accepted, or the consultation over: its tutor has earned the money. */
  close(item: ServiceItem, by: 'buyer' | 'clock') {
    const closed = this.move(item, 2, by, {}, { what: 'closed', ...by === 'buyer' && { by } })
    this.deadlines.clear('serviceItem', item.id)
    // Its tutor keeps no copy of the resume.
    this.resumes.records
      .find({ serviceItemId: item.id, delFlag: 1 })
      .forEach(({ id }) => this.resumes.records.update(id, { delFlag: 0 }))
    const { userId } = this.tutorOf(item)
    const { serviceName, tutorDeserveFee: orderDeserveFee } = item
    if (userId) {
      this.earnings.add(
        { id: userId },
        { serviceType: 0, serviceName, outTradeNo: this.orderOf(item).outTradeNo, orderDeserveFee },
      )
    }
    this.notify(closed, 'tutor', isQuestion(item) ? '咨询已结束' : '学员已确认完成', `${item.serviceName}：收入¥${item.tutorDeserveFee}已计入钱包`)
    return closed
  }

  /** What was paid for it. */
  orderOf({ orderId: goodsId }: ServiceItem) {
    return this.orders.records.first({ orderType: orderTypes.tutorService, goodsId, status: 1 })!
  }

  evaluationOf({ id }: ServiceItem) {
    return this.evaluations.records.first({ serviceItemId: id })
  }

  evaluate(item: ServiceItem, user: User, said: Pick<Evaluation, 'userScore' | 'userEvaluation' | 'ifAnonymous'>) {
    const evaluated = this.move(item, 3, 'buyer')
    const part = { about: `tutor-${item.tutorId}`, goodsName: item.serviceName, serviceItemId: item.id } as const
    this.evaluations.add(this.orderOf(item), user, said, part)
    this.notify(evaluated, 'tutor', '您收到新的评价', `${item.serviceName}：${said.userScore}星`)
  }

  /** Both may name a time. The tutor's holds, for they have talked about it; the buyer's waits for the tutor's word. */
  book(item: ServiceItem, by: Side, { gmtReservation, reservationStart, note = '' }: Booking) {
    if (!isTalk(item) || ![-1, 0].includes(item.serviceStatus))
      throw new Refusal('现在不能修改服务时间')
    if (!gmtReservation)
      throw new Refusal('请设置服务开始日期')
    if (!reservationStart)
      throw new Refusal('请设置服务开始时间')
    if (!(parseLongDate(`${gmtReservation} ${reservationStart}:00`) > this.store.now().getTime()))
      throw new Refusal('请选择将来的时间')
    const time = { gmtReservation, reservationStart }
    const booked = this.change(item, {
      ...time,
      gmtEndService: endOfTalk({ ...item, ...time }),
      ifTimeConfirmed: by === 'tutor' ? 1 : 0,
    }, { what: 'booked', by, value: talkTime(time), note })
    const [to, title] = by === 'tutor' ? ['buyer', '导师设置了服务时间'] as const : ['tutor', '学员希望约在新的时间'] as const
    this.notify(booked, to, title, `${item.serviceName}：${talkTime(time)}`)
  }

  confirmTime(item: ServiceItem) {
    if (!item.gmtReservation)
      throw new Refusal('请设置服务开始日期')
    if (item.ifTimeConfirmed)
      return
    const agreed = this.change(item, { ifTimeConfirmed: 1 }, { what: 'agreed', by: 'tutor' })
    this.notify(agreed, 'buyer', '导师确认了服务时间', `${item.serviceName}：${talkTime(item)}`)
  }

  /**
   * What a day holds for somebody, whatever side they are on: talks at their time, and what is due then. Today shows
   * all that is open. `days` are those on which something is due.
   */
  tasks(user: { id: number }, day: string) {
    const own = this.tutors.records.find({ userId: user.id }).flatMap(({ id }) => this.records.find({ tutorId: id }))
    const items = [...this.records.find({ userId: user.id }), ...own].filter(
      ({ serviceStatus }) => ![-2, -3].includes(serviceStatus),
    )
    const isOpen = ({ serviceStatus }: ServiceItem) => serviceStatus < 1
    const dueDay = (item: ServiceItem) =>
      (item.answerQuestion ? item.gmtAutoConfirmService : item.gmtAnswerUntil || item.gmtEndService).slice(0, 10)
    const timed = items.filter(item => isTalk(item) && item.gmtReservation === day)
    const isToday = day === formatDate(this.store.now())
    return {
      timed: timed.sort((a, b) => a.reservationStart.localeCompare(b.reservationStart)),
      open: items.filter(item => !timed.includes(item) && (isToday ? isOpen(item) : dueDay(item) === day)).sort((a, b) => (dueDay(a) || '9').localeCompare(dueDay(b) || '9')),
      days: [...new Set(items.filter(item => isOpen(item) || isTalk(item)).map(dueDay))].filter(Boolean),
    }
  }
}
