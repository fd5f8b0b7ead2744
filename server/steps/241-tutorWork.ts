import type { OutlineEntry } from '@domain/outline'
import type { CvBasic, Flag, Order, ResumeRecord, ServiceItem, ServiceOffer, ServiceStep, StoredTutor, User } from '@domain/records'
import type { Step } from '.'
import type { Services } from '../services'
import { addDays, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { frozenDays } from '@domain/money/earnings'
import { orderTypes } from '@domain/money/orders'
import { parseOutline } from '@domain/outline'
import { daysToConfirm, endOfTalk, isLetter, isQuestion, isResume, isTalk, talkTime } from '@domain/tutors/items'
import { itemStates, notBegun } from '@domain/tutors/itemStates'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { blankItem } from '../services/tutors/work'
import { remarksOf, resumeOf, revisedBy, versions } from './texts/tutorRevisions'
import texts from './texts/tutorWork.md?raw'

/** Services had no history at first. */
export const change: Step = ({ tutorWork }) => {
  tutorWork.records.find()
    .filter(({ steps }) => !steps)
    .forEach(item => tutorWork.records.updateQuietly(item, { steps: [] }))
}

const facts = Object.fromEntries(parseOutline(texts, '^').map(({ fields: [key, value] }) => [key, value]))
const person: Partial<CvBasic> = {
  name: facts.name,
  phone: facts.phone,
  email: facts.email,
  gender: 2,
  nowCityName: facts.city,
}

/** A time that is counted in days or hours from `start`. */
const timeFrom = (start: Date) => (text: string) => {
  const [count, clock] = text.split(' ')
  return clock
    ? `${formatDate(addDays(start, Number(count)))} ${clock}:00`
    : formatLongDate(new Date(start.getTime() + Number.parseInt(count) * 3_600_000))
}

interface Event { gmt: string, what: string, value: string, more: string[] }

/** One service that she has bought, as the text tells it. */
interface Bought {
  number: string
  buyer: User
  tutor: StoredTutor
  offer: ServiceOffer
  /** The resume that it is about. */
  resume: ResumeRecord
  /** What became of her text, where it was revised. */
  revision?: OutlineEntry
  paid: number
  below: OutlineEntry['below']
  time: (text: string) => string
  events: Event[]
  /** The last of its kind. */
  event: (what: string) => Event | undefined
}

function addStudent({ users }: Services) {
  const { name: userName, phone: tel, email } = facts
  return users.create({
    // A real user may have the number.
    tel: users.by({ tel }) ? '' : tel,
    email,
    userName,
    nickName: `${facts.nickName}（示例）`,
    gender: 2,
    hometown: facts.home,
  })
}

/** Those that she had before a tutor saw them, by the number of the service. */
function addResumes({ advice, resumes }: Services, buyer: User, revisions: OutlineEntry[]) {
  const came = revisions.filter(text => text.below('~').length)
  return new Map(came.map((text) => {
    const resumeName = text.fields[3] === 'en' ? 'Customer Success' : '海外用户运营'
    const resume = resumes.create(buyer, resumeOf(text, 'came', person), { resumeName })
    advice.check(resume)
    return [text.fields[0], resume]
  }))
}

const placeOf = (moment: string) => ({ gmtReservation: moment.slice(0, 10), reservationStart: moment.slice(11, 16) })

/** The letter that is to be revised. */
const letterOf = ({ revision }: Bought) =>
  revision?.below('##')[0].below('-').map(({ fields }) => fields[1]).join('\n\n')

function serviceOf({ tutorSales }: Services, bought: Bought, faster: Flag) {
  const { buyer, tutor, offer, resume, paid, time, event } = bought
  const { serviceFixedId, serviceName, serviceType, extent, consultNum, id: serviceId } = offer
  const booked = event('booked')
  return {
    ...noChoice,
    ...{ serviceId, serviceFixedId, serviceName, serviceType, extent, consultNum },
    ...booked && placeOf(time(booked.value)),
    ifExpedited: faster,
    servicePrice: paid,
    tutorDeserveFee: Math.round(paid * tutorSales.rate(tutor, buyer)),
    userSubmitCvId: isResume(offer) ? resume.id : 0,
    ...isLetter(offer) && { originalLetter: letterOf(bought) },
  }
}
type Service = ReturnType<typeof serviceOf>

/** What she asks or wishes. */
const remarkOf = ({ below }: Bought) => below('?')[0].fields[0]

function addOrder(
  { orders, tutorSales }: Services,
  bought: Bought,
  service: Service,
  { targetPosition = '', targetIndustry = '' },
) {
  const { number, buyer, tutor, offer, resume, paid, event } = bought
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
      remark: remarkOf(bought),
    },
    images: [],
    orderFee: paid,
    shareUserId: 0,
    ifFirstOrderDiscount: 0,
  })
  const refused = event('refused')
  const cameBack = event('refunded')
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
    status: cameBack ? -2 : 1,
    ...cameBack && { refundReason: refused ? `导师已拒绝回答：${refused.value}` : '导师超时未回答' },
  })
}

const bookedBy = (events: Event[]) => events.findLast(({ what }) => what === 'booked')!.more[0]

const stepsOf = ({ events, time }: Bought) => events.flatMap((one, index): ServiceStep[] => {
  const { gmt, what, value, more: [by, note] } = one
  if (what === 'booked')
    return [{ gmt, what, by: by === 'tutor' ? 'tutor' : 'buyer', value: talkTime(placeOf(time(value))), note }]
  if (what === 'delivered' || what === 'opened' || what === 'done')
    return [{ gmt, what, by: 'tutor', value }]
  // Whoever didn't name the time agrees to it.
  if (what === 'agreed')
    return [{ gmt, what, by: bookedBy(events.slice(0, index)) === 'tutor' ? 'buyer' : 'tutor' }]
  if (what === 'closed' || what === 'paid')
    return [{ gmt, what, by: 'buyer' }]
  return what === 'returned' ? [{ gmt, what, by: 'buyer', note: value }] : []
})

const answersIn = ({ below, time }: Bought) =>
  below('=').map(({ fields: [at] }): ServiceStep => ({ gmt: time(at), what: 'answered', by: 'tutor' }))

function addItem(
  { deadlines, tutorWork }: Services,
  bought: Bought,
  service: Service,
  order: Order,
  serviceStatus: ServiceItem['serviceStatus'],
) {
  const { buyer, tutor, offer, resume, below, time, event } = bought
  const done = event('done')
  const confirmed = done && formatLongDate(addDays(new Date(parseLongDate(done.gmt)), daysToConfirm))
  const ends = event('ends') ? time(event('ends')!.value) : confirmed ?? ''
  const due = event('due') && time(event('due')!.value)
  const item = tutorWork.records.insert({
    ...blankItem,
    ...service,
    ...{ gmtCreate: order.gmtPay, gmtModify: order.gmtPay },
    orderId: order.goodsId,
    userId: buyer.id,
    tutorId: tutor.id,
    serviceStatus,
    submitCvId: isQuestion(offer) ? 0 : tutorWork.frozen(resume.id, buyer),
    gmtAutoConfirmService: ends,
    ...isTalk(offer) && { gmtEndService: endOfTalk(service), ifTimeConfirmed: event('agreed') ? 1 as const : 0 as const },
    ...!isQuestion(offer) && due && { gmtEndService: due },
    ...isQuestion(offer) && {
      question: remarkOf(bought),
      gmtAnswerUntil: due!,
      answerQuestion: below('=')[0]?.fields[1] ?? '',
      refuseReason: event('refused')?.value ?? '',
    },
    steps: [...stepsOf(bought), ...answersIn(bought)].sort((a, b) => a.gmt.localeCompare(b.gmt)),
  })
  if (notBegun.includes(serviceStatus))
    item.gmtAnswerUntil && deadlines.set('order', order.id, new Date(parseLongDate(item.gmtAnswerUntil)))
  else if ((serviceStatus === itemStates.underway || serviceStatus === itemStates.done) && ends)
    deadlines.set('serviceItem', item.id, new Date(parseLongDate(ends)))
  return item
}

/** What the tutor has handed over: revised texts, or what she took along from a talk. */
function addResults({ resumes, tutorWork }: Services, bought: Bought, item: ServiceItem) {
  const { buyer, offer, resume, revision: text, below, events, event } = bought
  const takeaway = below('*').map(({ fields }) => fields[0]).join('\n')
  const revisedText = (gmtCreate: string, index: number) => {
    const version = versions[index + 1]
    const kept = { resumeName: resume.resumeName, delFlag: 0 as const }
    const resumeId = isResume(offer) ? resumes.create(buyer, resumeOf(text!, version, person), kept).id : 0
    const letter = resumeId ? '' : text!.below('##')[0].below('+').map(({ fields }) => fields[1]).join('\n\n')
    return { gmtCreate, resumeId, text: letter, remarks: remarksOf(text!, version) }
  }
  const results = text
    ? events.filter(({ what }) => what === 'delivered').map(({ gmt }, index) => revisedText(gmt, index))
    : takeaway ? [{ gmtCreate: (event('done') ?? event('opened'))!.gmt, resumeId: 0, text: takeaway, remarks: [] }] : []
  results.forEach(result => tutorWork.results.insert({ ...result, serviceItemId: item.id }))
  const latest = results.at(-1)
  if (latest)
    tutorWork.records.updateQuietly(item, { tutorSubmitCvId: latest.resumeId, tutorSendEmail: latest.text })
}

function addTalk({ consultations }: Services, bought: Bought, { id: relateServiceId }: ServiceItem) {
  const { buyer, tutor, below, time } = bought
  const said = (mark: string, sendUserId: number, receiveUserId: number) =>
    below(mark).map(({ fields: [at, sendContent] }) => ({
      gmtCreate: time(at),
      relateServiceId,
      sendUserId,
      receiveUserId,
      sendContent,
      type: 0 as const,
      ifRead: 1 as const,
    }))
  const talk = [...said('>', buyer.id, tutor.userId!), ...said('<', tutor.userId!, buyer.id)]
  consultations.messages.insertAll(talk.sort((a, b) => a.gmtCreate.localeCompare(b.gmtCreate)))
}

/** What the tutor has earned by it, and what she says of them. */
function close({ earnings, evaluations }: Services, bought: Bought, item: ServiceItem, order: Order) {
  const { buyer, tutor, offer: { serviceName }, below, time, event } = bought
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
 * A sample student and what she has bought from three tutors, in every state there is. The marks of the text: `^` a
 * fact of hers, `#` a service, `?` what she asks or wishes, `@` an event, `=` the answer to a question, `>` and `<`
 * what she and the tutor wrote, `*` what she took along, `!` her evaluation, `+` the reply. A time is counted in days
 * or hours from today.
 */
export const fill: Step = (services) => {
  const { tutorMarket, now, tutors, users } = services
  const buyer = addStudent(services)
  // Both sides can be looked at.
  const vivian = tutors.records.first({ tutorNameEn: 'Vivian' })!
  const vivianTel = '13800000036'
  if (!users.by({ tel: vivianTel }))
    users.records.update(vivian.userId!, { tel: vivianTel })

  const revisions = revisedBy(now())
  const resumes = addResumes(services, buyer, revisions)
  const time = timeFrom(now())
  for (const { fields, below } of parseOutline(texts, '#', '? @ = > < * ! +')) {
    const [number, tutorNameEn, serviceName, status, paid, targetPosition, targetIndustry, faster] = fields
    const tutor = tutors.records.first({ tutorNameEn })!
    const events = below('@').map(({ fields: [at, what, value = '', ...more] }) => ({ gmt: time(at), what, value, more }))
    const bought: Bought = {
      number,
      buyer,
      tutor,
      offer: tutorMarket.offersOf(tutor).find(one => one.serviceName === serviceName)!,
      revision: revisions.find(({ fields: [one] }) => one === number),
      resume: resumes.get(number) ?? resumes.get(serviceName.startsWith('英文') ? '6' : '2')!,
      paid: Number(paid),
      below,
      time,
      events,
      event: what => events.findLast(one => one.what === what),
    }
    const service = serviceOf(services, bought, faster ? 1 : 0)
    const order = addOrder(services, bought, service, { targetPosition, targetIndustry })
    const item = addItem(services, bought, service, order, Number(status) as ServiceItem['serviceStatus'])
    addResults(services, bought, item)
    addTalk(services, bought, item)
    close(services, bought, item, order)
  }
}
