import type { Taken } from '@domain/calls'
import type { Ware } from '@domain/money/orders'
import type { ChosenService, CustomerInfo, ServiceOffer, TutorInfo, TutorOrder, User } from '@domain/records'
import type { Choice, Chosen } from '@domain/tutors/orderForm'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatLongDate } from '@domain/dates'
import { orderTypes, priceChanged } from '@domain/money/orders'
import { emptyBasic } from '@domain/resumes/newResume'
import { partOf, priced, shareRate, subsidy } from '@domain/tutors/fees'
import { unfinished } from '@domain/tutors/itemStates'
import { choosing, noChoice, noCustomer, orderFault, questionFault, resumeGone, standardFault, tutorLeft, wantedJob } from '@domain/tutors/orderForm'
import { standardOffers } from '@domain/tutors/services'
import { check, Refusal } from '../../refusals'
import { wantedIndustry } from '../jobs/match'
import { deliveredStates } from './market'

declare module '../../store' {
  interface Kinds { tutorOrder: TutorOrder }
}

declare module '..' {
  interface Services { tutorSales: TutorSales }
}

export const provides: Provides = {
  tutorSales: services => new TutorSales(services),
}

/** What a buyer sends along with what they want. */
interface Seen {
  /** The number that their device has given the order. */
  outTradeNo?: string
  /** The price that they were shown, if any yet. */
  orderFee?: number
  shareUserId: number
}
type Wanted = Choice & { serviceId: number }
export interface TutorWanted extends Seen {
  tutorId: number
  services: Wanted[]
  customer: CustomerInfo
}

const gone = '导师已经不提供这项服务，请重新选择'

/** Any service has been chosen that says nothing else. */
const isChosen = ({ ifChoose = true }: { ifChoose?: boolean }) => ifChoose

/** An order as its form sends it. */
export const wantedBy = ({
  userOrderRelateTutorEntity: { tutorId },
  userOrderRelateInfoEntity: customer,
  tutorServiceProvidedList,
  ...seen
}: Taken<'app/tutor/userserviceorder/v2/save'>): TutorWanted => {
  const services = tutorServiceProvidedList
    .filter(isChosen)
    .map(({ id: serviceId, ifNeedExpedited: ifExpedited, ifChoose: _, ...service }) =>
      ({ ...service, serviceId, ifExpedited }))
  return { ...seen, tutorId, customer, services }
}

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'files' | 'invitations' | 'orders' | 'ratings' | 'resumes' | 'store' | 'tutorMarket'
  | 'tutorWork' | 'tutors' | 'users'
>

/** What is wanted of tutors, and what it costs: here alone it is decided. */
export class TutorSales {
  readonly records: Records<TutorOrder>

  constructor(private services: Needed) {
    const { store } = services
    this.records = store.records('tutorOrder')
  }

  /** Those of a tutor who teaches, or the standard ones. */
  private offers(tutorId: number): ServiceOffer[] {
    const tutor = this.services.tutors.get(tutorId)
    return tutorId ? tutor ? this.services.tutorMarket.offersOf(tutor) : [] : standardOffers
  }

  private seller(tutorId: number, buyer: { id: number }) {
    const tutor = this.services.tutors.get(tutorId)
    if (!tutor)
      throw new Refusal(tutorLeft)
    if (tutor.userId === buyer.id)
      throw new Refusal('不能购买自己的服务')
    return tutor
  }

  /** Whether a buyer gets a tutor's price for a first order. */
  isFirstOrder(tutorId: number, user: { id: number }) {
    const serviceStatus = [...unfinished, ...deliveredStates]
    const orders = { tutorId, userId: user.id, serviceType: [0, 1], serviceStatus } as const
    return !!this.services.tutors.get(tutorId)?.ifFirstOrderDiscount && !this.services.tutorWork.records.count(orders)
  }

  /** What a buyer has told before: with their orders, or else in a resume and as the job they want. */
  told(buyer: User): CustomerInfo {
    const resume = this.services.resumes.records.get(buyer.onlineCvId) ?? this.services.resumes.local(buyer)[0]
    const { name, wechat } = resume ? this.services.resumes.basic(resume.id) : emptyBasic
    const wishes = this.services.users.jobInfo(buyer)
    // Until New Year 应届生 count as students.
    const hasLeft = Number.parseInt(buyer.graduationYear) < this.services.store.now().getFullYear()
    const elsewhere: CustomerInfo = {
      ...noCustomer,
      userName: name || buyer.userName,
      userPhone: buyer.tel ?? '',
      userWechat: wechat,
      // Both name students with a 1.
      workYear: Number(wishes?.identityType) === 1 && !hasLeft ? 1 : 0,
      targetIndustry: wantedIndustry(wishes),
      targetPosition: wishes?.preferenceJob.split(',')[0] || buyer.targetJob,
    }
    const orders = this.records
      .find({ userId: buyer.id, serviceType: [0, 1] }, { latestFirst: true })
      .map(({ customer }) => customer)
    // An order tells only what its services need: the rest is in an earlier one.
    const [last = elsewhere] = orders
    // Whoever was a student with their last order says anew how long they have worked: the price follows from it.
    const { workYear } = orders.find(told => told.workYear > Number(hasLeft)) ?? elsewhere
    // Whoever has changed their number since is called by the present one.
    const userPhone = buyer.tel || last.userPhone
    return { ...last, userPhone, workYear, ...wantedJob(orders.find(told => told.targetPosition) ?? elsewhere) }
  }

  /** A tutor's part of a fee. */
  rate(tutor: TutorInfo, buyer: User, shareUserId = 0) {
    const bringers = [shareUserId, ...this.services.invitations.bringersOf(buyer)]
    return shareRate({ grade: this.services.ratings.gradeOf(tutor), userId: tutor.userId }, bringers)
  }

  private price(
    chosen: Chosen[],
    buyer: User,
    { tutorId, workYear, ifForeignTutor, shareUserId }: Pick<CustomerInfo, 'workYear' | 'ifForeignTutor'> & { tutorId: number, shareUserId: number },
  ) {
    const tutor = tutorId ? this.services.tutors.get(tutorId) : undefined
    const isQuestion = chosen.some(({ offer }) => offer.serviceType === 2)
    const isFirstOrder = !!tutor && !isQuestion && this.isFirstOrder(tutorId, buyer)
    const { services, orderFee, firstOrderDiscount } = priced(chosen, {
      workYear,
      isFirstOrder,
      ifForeignTutor,
      rate: tutor && this.rate(tutor, buyer, shareUserId),
    })
    return {
      // Where it saves nothing, the order is like any other, and a coupon is good for it.
      ifFirstOrderDiscount: firstOrderDiscount ? 1 : 0,
      orderFee,
      services: services.map(({ offer, ...service }) => {
        const { id: serviceId, serviceFixedId, serviceName, serviceType, serviceFrom, extent, consultNum } = offer
        return { ...service, serviceId, serviceFixedId, serviceName, serviceType, serviceFrom, extent, consultNum }
      }),
    } satisfies Partial<TutorOrder>
  }

  private choose(wanted: Wanted[], tutorId: number): Chosen[] {
    const offers = this.offers(tutorId)
    return wanted.map(({ serviceId, ...choice }) => {
      const offer = offers.find(({ id }) => id === serviceId)
      if (!offer)
        throw new Refusal(gone)
      return choosing(offer, choice)
    })
  }

  /**
   * Writes down what somebody wants of a tutor, or of any. What a project or a camp includes costs nothing: whoever
   * says so has looked whether it does.
   */
  save(
    buyer: User,
    { tutorId, services, customer: { ifForeignTutor, ...told }, ...seen }: TutorWanted,
    { ifIncluded = 0, asked }: Pick<TutorOrder, 'ifIncluded'> & { asked?: Parameters<typeof orderFault>[2] } = {},
  ) {
    if (tutorId)
      this.seller(tutorId, buyer)
    // Whoever names a tutor has chosen where that one lives.
    const isStandard = !tutorId && !ifIncluded
    const customer = { ...told, ...isStandard && { ifForeignTutor } }
    const chosen = this.choose(services, tutorId)
    if (chosen.some(({ offer }) => offer.serviceType === 2))
      throw new Refusal(gone)
    // Money goes back by their names: what is done would be given back with what isn't.
    check(new Set(chosen.map(({ offer }) => offer)).size < chosen.length ? '同一项服务要买几次，请分开下单' : undefined)
    check((isStandard ? standardFault(chosen, customer) : orderFault(chosen, customer, asked)).text)
    for (const id of this.resumesIn({ customer, services }))
      this.services.resumes.owned(id, buyer)
    return this.keep(buyer, { tutorId, serviceType: tutorId ? 1 : 0, customer, images: [], ifIncluded }, chosen, seen)
  }

  private resumesIn({ customer, services }: { customer: CustomerInfo, services: Pick<Choice, 'userSubmitCvId'>[] }) {
    return [customer.submitCvId, ...services.map(({ userSubmitCvId }) => userSubmitCvId)].filter(Boolean)
  }

  /** What a tutor offers of the standard range, by the number that it has there. */
  standardOf(tutorId: number): ServiceOffer[] {
    return this.offers(tutorId).filter(offer =>
      !offer.serviceFrom && standardOffers.some(({ serviceFixedId }) => serviceFixedId === offer.serviceFixedId))
  }

  /** Writes down a question to a tutor. */
  ask(
    buyer: User,
    { tutorId, question, images, ...seen }: Seen & { tutorId: number, question: string, images: string[] },
  ) {
    this.seller(tutorId, buyer)
    const offer = this.offers(tutorId).find(({ serviceType }) => serviceType === 2)
    if (!offer)
      throw new Refusal('该导师暂不接受图文咨询')
    check(questionFault(question))
    const own = images.flatMap(url => this.services.files.find(url, buyer)?.url ?? [])
    return this.keep(
      buyer,
      { tutorId, serviceType: 2, customer: { ...noCustomer, remark: question }, images: own, ifIncluded: 0 },
      [{ ...noChoice, offer }],
      seen,
    )
  }

  /** One of the buyer's own, as their device has numbered it. */
  numbered(deviceNo: string, { id: userId }: { id: number }) {
    return deviceNo ? this.records.first({ userId, deviceNo }, { latestFirst: true }) : undefined
  }

  /**
   * The same number again is the same order: its details change until it is paid. Other services under that number are
   * another order, and so is what a project includes beside what is paid: what was told with the first stays known.
   */
  private keep(
    buyer: User,
    wish: Pick<TutorOrder, 'tutorId' | 'serviceType' | 'customer' | 'images' | 'ifIncluded'>,
    chosen: Chosen[],
    { outTradeNo: deviceNo = '', orderFee, shareUserId: by }: Seen,
  ) {
    const shareUserId = by !== buyer.id && this.services.users.get(by) ? by : 0
    const price = this.price(chosen, buyer, { ...wish, ...wish.customer, shareUserId })
    // Whoever has a better price by now than they saw may have it.
    if (orderFee !== undefined && price.orderFee > orderFee)
      throw new Refusal('价格有变化，请确认后再提交')
    const order = { ...wish, ...price, deviceNo, userId: buyer.id, shareUserId }
    const known = this.numbered(deviceNo, buyer)
    if (!known)
      return this.records.insert(order)
    const bills = this.services.orders.records.find({ orderType: orderTypes.tutorService, goodsId: known.id })
    const bought = ({ tutorId, services }: Pick<TutorOrder, 'tutorId' | 'services'>) =>
      [tutorId, ...services.map(({ serviceId }) => serviceId)].join()
    const isSame = bought(known) === bought(order)
    if (isSame && known.customer.remark === order.customer.remark && bills.some(({ status }) => status === 1))
      return known
    if (isSame && known.ifIncluded === order.ifIncluded && bills.every(({ status }) => status === 0)) {
      // Wanted sooner it costs more: nobody pays the old price, and its coupon is free again.
      if (known.orderFee !== order.orderFee)
        bills.forEach(bill => this.services.orders.remove(bill))
      return this.records.update(known.id, order)
    }
    this.records.update(known.id, { deviceNo: '' })
    return this.records.insert(order)
  }

  /**
   * What the house pays of it, in yuan. Once it is checked out that stands for a day, whatever the tutor sells by then:
   * for ever, all that waits would be among the first orders.
   */
  subsidyFor(order: TutorOrder) {
    const bill = this.orderOf(order)
    const isFresh = bill?.status === 0 && bill.gmtCreate > formatLongDate(addDays(this.services.store.now(), -1))
    if (bill && (isFresh || [1, -2].includes(bill.status)))
      return (bill.subsidyFee ?? 0) / 100
    const { ifIncluded, orderFee, serviceType, tutorId } = order
    const tutor = serviceType === 1 && this.services.tutors.get(tutorId)
    return ifIncluded ? orderFee : tutor && this.services.tutorMarket.isSubsidised(tutor) ? subsidy(orderFee) : 0
  }

  /** What the cashier is told about it. Who has changed the price meanwhile isn't paid the old one. */
  ware(id: number, buyer: User): Ware | undefined {
    const order = this.records.get(id)
    if (order?.userId !== buyer.id)
      return undefined
    if (this.services.orders.records.count({ orderType: orderTypes.tutorService, goodsId: id, status: [1, -2] }))
      throw new Refusal('这笔订单已经付过款，如需再次购买请重新下单')
    const { tutorId, services, customer, shareUserId } = order
    // Its tutor would have nothing to revise.
    if (this.resumesIn(order).some(resumeId => !this.services.resumes.records.get(resumeId)?.delFlag))
      throw new Refusal(resumeGone)
    const tutor = tutorId ? this.seller(tutorId, buyer) : undefined
    if (!tutor)
      services.forEach(service => this.worker(service, customer, buyer))
    const now = this.price(this.choose(services, tutorId), buyer, { ...customer, tutorId, shareUserId })
    // The tutor may ask for more by now, or the price of a first order has gone to another one.
    if (now.orderFee !== order.orderFee)
      throw new Refusal(priceChanged)
    return {
      goodsName: [tutor?.tutorNameEn ?? (customer.ifForeignTutor && '海外导师'), services.map(({ serviceName }) => serviceName).join('、')]
        .filter(Boolean)
        .join(' · '),
      fee: order.orderFee * 100,
      subsidyFee: Math.round(this.subsidyFor(order) * 100),
      ...(order.ifIncluded && { subsidyName: '已包含' }),
      noCoupons: !!order.ifFirstOrderDiscount || !!order.ifIncluded,
    }
  }

  /** Who can do a standard service: those who live where it is wanted from, as fast as it is wanted. */
  private workers(
    { serviceFixedId, ifExpedited }: Pick<ServiceOffer, 'serviceFixedId'> & Pick<Choice, 'ifExpedited'>,
    { ifForeignTutor = 0 }: Pick<CustomerInfo, 'ifForeignTutor'>,
    buyer: { id: number },
  ) {
    return this.services.tutorMarket.offers
      .find({ serviceFixedId, ...ifExpedited && { ifExpedited } })
      .flatMap(({ tutorId }) => this.services.tutors.get(tutorId) ?? [])
      .filter(({ userId, ifAbroad = 0 }) => userId !== buyer.id && ifAbroad === ifForeignTutor)
  }

  /** The standard services that can be had of a tutor abroad. */
  abroad(buyer: { id: number }) {
    return standardOffers
      .filter(({ serviceFixedId }) => this.workers({ serviceFixedId }, { ifForeignTutor: 1 }, buyer).length)
      .map(({ id }) => id)
  }

  /**
   * Who does a standard service: of those who can, whoever is from the industry that the buyer aims at, and has least
   * to do. It goes to a colleague of the buyer's only where there is nobody else.
   */
  private worker(service: ChosenService, customer: CustomerInfo, buyer: { id: number }) {
    const { targetIndustry, ifForeignTutor } = customer
    const waiting = (tutorId: number) => this.services.tutorWork.records.count({ tutorId, serviceStatus: unfinished })
    const employs = this.services.resumes.employersOf(buyer)
    const [first] = this.workers(service, customer, buyer)
      .sort((a, b) =>
        Number(employs(a.company)) - Number(employs(b.company))
        || Number(b.industry === targetIndustry) - Number(a.industry === targetIndustry)
        || waiting(a.id) - waiting(b.id))
    if (!first && ifForeignTutor)
      throw new Refusal(`暂时没有海外导师${service.ifExpedited ? '接加急，请改为不加急，或' : `做${service.serviceName}，请`}选择国内导师`)
    if (!first)
      throw new Refusal(service.ifExpedited ? '暂时没有导师接加急，请改为不加急，或选择一位导师' : '这项服务暂时约满了，请选择一位导师')
    return first
  }

  /** It is paid: the work begins. */
  begin(order: TutorOrder) {
    const buyer = this.services.users.get(order.userId)!
    this.services.tutorWork.begin(
      order,
      order.services.map((service) => {
        if (order.tutorId)
          return { ...service, tutorId: order.tutorId }
        const tutor = this.worker(service, order.customer, buyer)
        const fee = partOf(order.orderFee, order, service)
        const tutorDeserveFee = Math.round(fee * this.rate(tutor, buyer, order.shareUserId))
        return { ...service, tutorId: tutor.id, tutorDeserveFee }
      }),
    )
  }

  /** Who has recommended it, and whose work it is. */
  recommended(id: number) {
    const workers = this.services.tutorWork.records
      .find({ orderId: id })
      .map(({ tutorId }) => this.services.tutors.get(tutorId)?.userId ?? 0)
    return { by: this.records.get(id)!.shareUserId, sellers: workers.filter(Boolean) }
  }

  /** The order of the house that stands for it: the one that is paid, or else the latest. */
  orderOf({ id: goodsId }: { id: number }) {
    const of = { orderType: orderTypes.tutorService, goodsId }
    return this.services.orders.records.first({ ...of, status: 1 })
      ?? this.services.orders.records.first(of, { latestFirst: true })
  }
}
