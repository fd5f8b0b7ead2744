/*
 * Turns a text of marked entries into one student's purchases, each with an order and a service
 * item and, where the text has them, results, messages, earnings and an evaluation. `fill` first
 * creates the student and the resumes, then builds a `Purchase` for each `#` entry and hands it
 * from helper to helper. The order of these calls matters: `serviceOf` computes the fields that
 * order and item share, `addItem` needs the inserted order, and the last three helpers need the
 * item's id. Times are kept as strings with the date first, so they can be sliced and sorted as
 * text.
 */
import type { OutlineEntry } from '@domain/outline'
import type { CvBasic, Flag, Order, ResumeRecord, ServiceItem, ServiceOffer, ServiceStep, StoredTutor, User } from '@domain/records'
import type { Step } from '.'
import type { Services } from '../services'
import { addDays, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { frozenDays } from '@domain/money/earnings'
import { orderTypes } from '@domain/money/orders'
import { parseOutline } from '@domain/outline'
import { daysToConfirm, endOfMeeting, isLetter, isMeeting, isQuestion, isResume, meetingTime } from '@domain/tutors/items'
import { itemStates, notBegun } from '@domain/tutors/itemStates'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { blankItem } from '../services/tutors/tutorWork'
import { remarksOf, resumeOf, revisedBy, versions } from './texts/tutorRevisions'
import texts from './texts/tutorWork.md?raw'

/** Adds an empty history (`steps`) to services from before there was one. */
export const change: Step = ({ tutorWork }) => {
  // An empty array is truthy, so items that already have a history, even an empty one, are left as
  // they are.
  tutorWork.records.find()
    .filter(({ steps }) => !steps)
    .forEach(item => tutorWork.records.updateQuietly(item, { steps: [] }))
}

/**
 * Each `^` entry is a pair of key and value. A key that is missing in the text gives undefined
 * here, without an error.
 */
const facts = Object.fromEntries(parseOutline(texts, '^').map(({ fields: [key, value] }) => [key, value]))
const person: Partial<CvBasic> = {
  name: facts.name,
  phone: facts.phone,
  email: facts.email,
  gender: 2,
  nowCityName: facts.city,
}

/** Reads a time relative to `start`, such as "-79 20:40" (days and a time of day) or "-5h" (hours). */
const timeFrom = (start: Date) => (text: string) => {
  // The space decides: "-79 20:40" has a clock and becomes the day 79 days before `start`, with
  // "20:40:00". "-5h" has none, so `parseInt` drops the "h" and -5 * 3,600,000 ms are added to
  // `start`.
  const [count, clock] = text.split(' ')
  return clock
    ? `${formatDate(addDays(start, Number(count)))} ${clock}:00`
    : formatLongDate(new Date(start.getTime() + Number.parseInt(count) * 3_600_000))
}

/**
 * `gmt` is already converted by `timeFrom`. `value` is still raw text: for `booked`, `ends` and
 * `due` it is itself a relative time, which the helpers pass to `time`. After `booked`, `more`
 * holds who proposed the time and a note.
 */
interface Event { gmt: string, what: string, value: string, more: string[] }

/** A service that the sample student has bought, as read from the text. */
interface Purchase {
  /**
   * Links the purchase to its entry in `revisedBy`, and ends the order's `outTradeNo`.
   */
  number: string
  buyer: User
  tutor: StoredTutor
  offer: ServiceOffer
  /** The resume that the tutor works on. */
  resume: ResumeRecord
  /** The versions of the revised text, if it is a revision. */
  revision?: OutlineEntry
  /**
   * The tutor's order and the item store this amount as it is, but the general order stores it
   * times 100.
   */
  paid: number
  /**
   * Returns the entries under this service that have the given mark.
   */
  below: OutlineEntry['below']
  time: (text: string) => string
  /**
   * In the order of the text, on which `event` and `latestBookedBy` rely when they look for the
   * last match.
   */
  events: Event[]
  /** Returns the latest event of this kind. */
  event: (what: string) => Event | undefined
}

function addStudent({ users }: Services) {
  // If the number is taken, the account gets an empty `tel`, but the orders still show
  // `facts.phone` as the customer's number.
  const { name: userName, phone: tel, email } = facts
  return users.create({
    // A real user may have this phone number.
    tel: users.by({ tel }) ? '' : tel,
    email,
    userName,
    nickName: `${facts.nickName}（示例）`,
    gender: 2,
    hometown: facts.home,
  })
}

/** Adds the student's resumes as they were before the revision, by the number of the service. */
function addResumes({ advice, resumes }: Services, buyer: User, revisions: OutlineEntry[]) {
  // Only revisions with `~` entries have a resume. Those of letters are left out of the map, so
  // `fill` has to pick another resume for them.
  const resumeRevisions = revisions.filter(revision => revision.below('~').length)
  return new Map(resumeRevisions.map((revision) => {
    const resumeName = revision.fields[3] === 'en' ? 'Customer Success' : '海外用户运营'
    const resume = resumes.create(buyer, resumeOf(revision, 'came', person), { resumeName })
    advice.check(resume)
    return [revision.fields[0], resume]
  }))
}

/**
 * Expects a date of 10 characters, a space and the time: "20:40:00" after the space gives "20:40",
 * without the seconds.
 */
const reservationAt = (time: string) => ({ gmtReservation: time.slice(0, 10), reservationStart: time.slice(11, 16) })

/** The original text of a letter that the tutor revises. */
const letterOf = ({ revision }: Purchase) =>
  revision?.below('##')[0].below('-').map(({ fields }) => fields[1]).join('\n\n')

/**
 * The result is spread into both the order and the item, so that the two agree on price, fee and
 * reservation. `noChoice` comes first because the later fields replace its defaults. The tutor's
 * fee is rounded to a whole number: with a rate of 0.7, a price of 99 would give 69.3 and thus 69.
 */
function serviceOf({ tutorSales }: Services, purchase: Purchase, ifExpedited: Flag) {
  const { buyer, tutor, offer, resume, paid, time, event } = purchase
  const { serviceFixedId, serviceName, serviceType, extent, consultNum, id: serviceId } = offer
  // If the meeting was moved, this is the last proposal. Without a booking, the reservation fields
  // keep their defaults.
  const booked = event('booked')
  return {
    ...noChoice,
    ...{ serviceId, serviceFixedId, serviceName, serviceType, extent, consultNum },
    ...booked && reservationAt(time(booked.value)),
    ifExpedited,
    servicePrice: paid,
    tutorDeserveFee: Math.round(paid * tutorSales.rate(tutor, buyer)),
    userSubmitCvId: isResume(offer) ? resume.id : 0,
    ...isLetter(offer) && { originalLetter: letterOf(purchase) },
  }
}
type Service = ReturnType<typeof serviceOf>

/** The student's question or request. */
const remarkOf = ({ below }: Purchase) => below('?')[0].fields[0]

/**
 * Inserts two records: first the tutor's order with the customer's details, then the general
 * order, whose `goodsId` is the id of the first. Returns the general one.
 */
function addOrder(
  { orders, tutorSales }: Services,
  purchase: Purchase,
  service: Service,
  { targetPosition = '', targetIndustry = '' },
) {
  const { number, buyer, tutor, offer, resume, paid, event } = purchase
  // Every service in the text needs a `paid` event, or this throws. Its time serves as creation
  // and payment time of both orders.
  const gmtPay = event('paid')!.gmt
  const created = { gmtCreate: gmtPay, gmtModify: gmtPay }
  const { id: orderId } = tutorSales.records.insert({
    ...created,
    userId: buyer.id,
    tutorId: tutor.id,
    serviceType: isQuestion(offer) ? 2 : 1,
    services: [{ ...service, serviceFrom: offer.serviceFrom }],
    customer: {
      ...noCustomer,
      userName: facts.name,
      userPhone: facts.phone,
      workYear: Number(facts.workYear),
      targetIndustry,
      targetPosition,
      submitCvId: isQuestion(offer) ? 0 : resume.id,
      remark: remarkOf(purchase),
    },
    images: [],
    orderFee: paid,
    shareUserId: 0,
    ifFirstOrderDiscount: 0,
  })
  // Only `refunded` changes the status of the order. `refused` merely selects the reason: with it,
  // the tutor's words are quoted; without it, the reason is that the tutor didn't answer in time.
  const refused = event('refused')
  const refunded = event('refunded')
  // `outTradeNo` consists of the digits of the payment time and the number of the service, padded
  // to six digits: "7" becomes "000007". Services paid in the same second thus differ if their
  // numbers do.
  return orders.records.insert({
    ...created,
    userId: buyer.id,
    orderType: orderTypes.tutorService,
    goodsId: orderId,
    goodsName: `${tutor.tutorNameEn} · ${offer.serviceName}`,
    orderFee: paid * 100,
    reducedFee: 0,
    totalFee: paid * 100,
    couponsId: 0,
    outTradeNo: gmtPay.replace(/\D/g, '') + number.padStart(6, '0'),
    gmtPay,
    status: refunded ? -2 : 1,
    ...refunded && { refundReason: refused ? `导师已拒绝回答：${refused.value}` : '导师超时未回答' },
  })
}

/**
 * Throws if there is no booking among the events, so in the text `booked` has to come before
 * `agreed`.
 */
const latestBookedBy = (events: Event[]) => events.findLast(({ what }) => what === 'booked')!.more[0]

/**
 * `flatMap` lets an event give one step or none. Events such as `due`, `ends`, `refused` and
 * `refunded` only set fields elsewhere and leave no step.
 */
const stepsOf = ({ events, time }: Purchase) => events.flatMap((event, index): ServiceStep[] => {
  const { gmt, what, value, more: [by, note] } = event
  // Anyone but "tutor" in the first extra field, even nobody, counts as the buyer.
  if (what === 'booked')
    return [{ gmt, what, by: by === 'tutor' ? 'tutor' : 'buyer', value: meetingTime(reservationAt(time(value))), note }]
  if (what === 'delivered' || what === 'opened' || what === 'done')
    return [{ gmt, what, by: 'tutor', value }]
  // The side that didn't propose the time agrees to it.
  if (what === 'agreed')
    return [{ gmt, what, by: latestBookedBy(events.slice(0, index)) === 'tutor' ? 'buyer' : 'tutor' }]
  if (what === 'closed' || what === 'paid')
    return [{ gmt, what, by: 'buyer' }]
  // What the buyer wrote when returning the work is stored as `note`, not as `value`.
  return what === 'returned' ? [{ gmt, what, by: 'buyer', note: value }] : []
})

/**
 * Each `=` entry becomes a step, but only the text of the first one is stored as the item's
 * `answerQuestion`.
 */
const answersIn = ({ below, time }: Purchase) =>
  below('=').map(({ fields: [at] }): ServiceStep => ({ gmt: time(at), what: 'answered', by: 'tutor' }))

function addItem(
  { deadlines, tutorWork }: Services,
  purchase: Purchase,
  service: Service,
  order: Order,
  serviceStatus: ServiceItem['serviceStatus'],
) {
  const { buyer, tutor, offer, resume, below, time, event } = purchase
  const done = event('done')
  const confirmedAt = done && formatLongDate(addDays(new Date(parseLongDate(done.gmt)), daysToConfirm))
  // An explicit `ends` event wins. Otherwise the service is confirmed `daysToConfirm` days after
  // the latest `done`, and without either the time stays empty.
  const endsAt = event('ends') ? time(event('ends')!.value) : confirmedAt ?? ''
  // For a question, this is the time until which the tutor may answer, so its entry needs a `due`
  // event. For other services, it is optional.
  const due = event('due') && time(event('due')!.value)
  // Later spreads win: for a meeting that also has a `due` event, `due` replaces the end computed
  // from the reservation. Except for questions, the item refers to a snapshot of the resume. Steps
  // and answers are merged by time; the sort is stable, so at equal times the steps from events
  // stay first.
  const item = tutorWork.records.insert({
    ...blankItem,
    ...service,
    ...{ gmtCreate: order.gmtPay, gmtModify: order.gmtPay },
    orderId: order.goodsId,
    userId: buyer.id,
    tutorId: tutor.id,
    serviceStatus,
    submitCvId: isQuestion(offer) ? 0 : tutorWork.takeSnapshot(resume.id, buyer),
    gmtAutoConfirmService: endsAt,
    ...isMeeting(offer) && { gmtEndService: endOfMeeting(service), ifTimeConfirmed: event('agreed') ? 1 as const : 0 as const },
    ...!isQuestion(offer) && due && { gmtEndService: due },
    ...isQuestion(offer) && {
      question: remarkOf(purchase),
      gmtAnswerUntil: due!,
      answerQuestion: below('=')[0]?.fields[1] ?? '',
      refuseReason: event('refused')?.value ?? '',
    },
    steps: [...stepsOf(purchase), ...answersIn(purchase)].sort((a, b) => a.gmt.localeCompare(b.gmt)),
  })
  // Before the work begins, the deadline belongs to the general order, so the key is `order.id`,
  // not the item's `orderId`, which is the id of the tutor's order. Once the service is underway
  // or done, it belongs to the item. Other states get no deadline.
  if (notBegun.includes(serviceStatus))
    item.gmtAnswerUntil && deadlines.set('order', order.id, new Date(parseLongDate(item.gmtAnswerUntil)))
  else if ((serviceStatus === itemStates.underway || serviceStatus === itemStates.done) && endsAt)
    deadlines.set('serviceItem', item.id, new Date(parseLongDate(endsAt)))
  return item
}

/** Adds the tutor's results: revised texts, or the notes from a talk. */
function addResults({ resumes, tutorWork }: Services, purchase: Purchase, item: ServiceItem) {
  const { buyer, offer, resume, revision, below, events, event } = purchase
  const notes = below('*').map(({ fields }) => fields[0]).join('\n')
  // The first delivery has index 0 and takes `versions[1]`, the second `versions[2]`, so
  // `versions[0]` isn't used for results. A resume becomes a new record with its own id. A letter
  // has `resumeId` 0 and its text comes from the `+` lines, whereas `letterOf` reads the `-` lines
  // of the same section.
  const revisedText = (gmtCreate: string, index: number) => {
    const version = versions[index + 1]
    const copy = { resumeName: resume.resumeName, delFlag: 0 as const }
    const resumeId = isResume(offer) ? resumes.create(buyer, resumeOf(revision!, version, person), copy).id : 0
    const letter = resumeId ? '' : revision!.below('##')[0].below('+').map(({ fields }) => fields[1]).join('\n\n')
    return { gmtCreate, resumeId, text: letter, remarks: remarksOf(revision!, version) }
  }
  // A revision has one result per delivery, and none before the first. Notes make a single result,
  // dated by `done` or else by `opened`, one of which has to exist.
  const results = revision
    ? events.filter(({ what }) => what === 'delivered').map(({ gmt }, index) => revisedText(gmt, index))
    : notes ? [{ gmtCreate: (event('done') ?? event('opened'))!.gmt, resumeId: 0, text: notes, remarks: [] }] : []
  results.forEach(result => tutorWork.results.insert({ ...result, serviceItemId: item.id }))
  // The item itself repeats the newest result. Without results, it keeps its blank fields.
  const latest = results.at(-1)
  if (latest)
    tutorWork.records.updateQuietly(item, { tutorSubmitCvId: latest.resumeId, tutorSendEmail: latest.text })
}

function addMessages({ consultations }: Services, purchase: Purchase, { id: relateServiceId }: ServiceItem) {
  const { buyer, tutor, below, time } = purchase
  const messagesWith = (mark: string, sendUserId: number, receiveUserId: number) =>
    below(mark).map(({ fields: [at, sendContent] }) => ({
      gmtCreate: time(at),
      relateServiceId,
      sendUserId,
      receiveUserId,
      sendContent,
      type: 0 as const,
      ifRead: 1 as const,
    }))
  // Both directions are merged and sorted before they are inserted, so that the records follow the
  // course of the conversation.
  const sent = [...messagesWith('>', buyer.id, tutor.userId!), ...messagesWith('<', tutor.userId!, buyer.id)]
  consultations.messages.insertAll(sent.sort((a, b) => a.gmtCreate.localeCompare(b.gmtCreate)))
}

/** Adds the tutor's earnings if the service is closed, and the student's evaluation. */
function completeService({ earnings, evaluations }: Services, purchase: Purchase, item: ServiceItem, order: Order) {
  const { buyer, tutor, offer: { serviceName }, below, time, event } = purchase
  // Earnings depend on `closed` alone: a service that is done but not closed adds none. They are
  // released `frozenDays` days after closing.
  const closed = event('closed')
  if (closed) {
    earnings.add({ id: tutor.userId! }, {
      serviceType: 0,
      serviceName,
      outTradeNo: order.outTradeNo,
      orderDeserveFee: item.tutorDeserveFee,
      gmtCreate: closed.gmt,
      gmtRelease: formatLongDate(addDays(new Date(parseLongDate(closed.gmt)), frozenDays)),
    })
  }
  // The loop runs at most once and skips a service without an evaluation. The third field of the
  // entry isn't used.
  for (const { fields: [at, stars, , userEvaluation] } of below('!').slice(0, 1)) {
    evaluations.records.insert({
      about: `tutor-${tutor.id}`,
      goodsName: serviceName,
      orderId: order.id,
      serviceItemId: item.id,
      userId: buyer.id,
      userName: '',
      userScore: Number(stars),
      userEvaluation,
      ifAnonymous: 0,
      gmtEvaluation: time(at),
      reply: below('+')[0]?.fields[1] ?? '',
    })
  }
}

/**
 * Adds a sample student who has bought services from three tutors, with an example of every state. The marks in the
 * text: `^` the student's data, `#` a service, `?` the student's question or request, `@` an event, `=` the answer to a
 * question, `>` and `<` messages of the student and the tutor, `*` notes from a talk, `!` the evaluation, `+` the
 * tutor's reply. Times are relative to now, see `timeFrom`.
 */
export const fill: Step = (services) => {
  const { tutorMarket, now, tutors, users } = services
  const buyer = addStudent(services)
  // The phone number makes it possible to sign in as the tutor, too.
  const vivian = tutors.records.first({ tutorNameEn: 'Vivian' })!
  const vivianTel = '13800000036'
  // Skipped if any user already has the number, so that no two accounts share it.
  if (!users.by({ tel: vivianTel }))
    users.records.update(vivian.userId!, { tel: vivianTel })

  const revisions = revisedBy(now())
  // This has to happen before the loop, as purchases without a resume of their own borrow one from
  // this map.
  const resumes = addResumes(services, buyer, revisions)
  const time = timeFrom(now())
  for (const { fields, below } of parseOutline(texts, '#', '? @ = > < * ! +')) {
    // All fields are text. `status` and `paid` are converted below, and any text in the last field
    // marks the service as expedited.
    const [number, tutorNameEn, serviceName, status, paid, targetPosition, targetIndustry, expedited] = fields
    const tutor = tutors.records.first({ tutorNameEn })!
    const events = below('@').map(({ fields: [at, what, value = '', ...more] }) => ({ gmt: time(at), what, value, more }))
    // `tutorNameEn` and `serviceName` have to match an existing tutor and offer exactly. A
    // purchase that has no resume in the map uses that of service 6 if its name starts with 英文,
    // otherwise that of service 2, so both have to be revisions of resumes.
    const purchase: Purchase = {
      number,
      buyer,
      tutor,
      offer: tutorMarket.offersOf(tutor).find(offer => offer.serviceName === serviceName)!,
      revision: revisions.find(({ fields: [revised] }) => revised === number),
      resume: resumes.get(number) ?? resumes.get(serviceName.startsWith('英文') ? '6' : '2')!,
      paid: Number(paid),
      below,
      time,
      events,
      event: what => events.findLast(event => event.what === what),
    }
    const service = serviceOf(services, purchase, expedited ? 1 : 0)
    const order = addOrder(services, purchase, service, { targetPosition, targetIndustry })
    // The cast checks nothing: the number in the text has to be a valid state, as it also decides
    // which deadline is set.
    const item = addItem(services, purchase, service, order, Number(status) as ServiceItem['serviceStatus'])
    addResults(services, purchase, item)
    addMessages(services, purchase, item)
    completeService(services, purchase, item, order)
  }
}
