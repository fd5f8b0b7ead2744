import type { CallInput } from '@domain/calls'
import type { Product } from '@domain/money/orders'
import type { OrderState } from '@domain/money/orderStates'
import type { ChosenService, CustomerInfo, Draft, ServiceOffer, TutorInfo, TutorOrder, User } from '@domain/records'
import type { ChosenOffer, ServiceChoice } from '@domain/tutors/orderForm'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatLongDate } from '@domain/dates'
import { orderTypes, priceChanged } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { identityTypes } from '@domain/people/identityTypes'
import { emptyBasic } from '@domain/resumes/personalDetails'
import { feeShare, priceServices, shareRate, subsidy } from '@domain/tutors/fees'
import { isQuestion } from '@domain/tutors/items'
import { unfinished } from '@domain/tutors/itemStates'
import { noChoice, noCustomer, orderFault, resumeGone, standardFault, targetJob, tutorLeft, tutorQuestionFault, withChoice } from '@domain/tutors/orderForm'
import { serviceTypes, tutorOrderTypes } from '@domain/tutors/serviceIds'
import { standardOffers } from '@domain/tutors/services'
import { Refusal, refuseIf } from '../../refusals'
import { wantedIndustry } from '../jobs/match'
import { deliveredStates } from './tutorMarket'

declare module '../../store' {
  interface Kinds { tutorOrder: TutorOrder }
}

declare module '..' {
  interface Services { tutorSales: TutorSales }
}

export const provides: Provides = {
  tutorSales: services => new TutorSales(services),
}

/** What the buyer's device sends in addition to the choice of services. */
interface OrderContext {
  /** The order number that the device has generated. */
  outTradeNo?: string
  /** The price in yuan that the buyer saw, if any. */
  orderFee?: number
  shareUserId: number
}
type RequestedService = ServiceChoice & { serviceId: number }
export interface OrderRequest extends OrderContext {
  tutorId: number
  services: RequestedService[]
  customer: CustomerInfo
}

/** The states of orders that were paid, even if the money was refunded since. */
export const settledStates: OrderState[] = [orderStates.paid, orderStates.refunded]

const offerGone = '导师已经不提供这项服务，请重新选择'

/** Some clients send all services and mark the chosen ones, others send only the chosen ones. */
const isChosen = ({ ifChoose = true }: { ifChoose?: boolean }) => ifChoose

/** Converts the data of the order form. */
export const orderRequest = ({
  userOrderRelateTutorEntity: { tutorId },
  userOrderRelateInfoEntity: customer,
  tutorServiceProvidedList,
  ...context
}: CallInput<'app/tutor/userserviceorder/v2/save'>): OrderRequest => {
  const services = tutorServiceProvidedList
    .filter(isChosen)
    .map(({ id: serviceId, ifNeedExpedited: ifExpedited, ifChoose: _, ...service }) =>
      ({ ...service, serviceId, ifExpedited }))
  return { ...context, tutorId, customer, services }
}

type Dependencies = Pick<
  Services,
  | 'files' | 'invitations' | 'orders' | 'ratings' | 'resumes' | 'store' | 'tutorMarket'
  | 'tutorWork' | 'tutors' | 'users'
>

/**
 * Orders of tutors' services. All their prices are calculated here. An order says what the tutor does; its bill, a
 * record of `orders`, says what the buyer pays.
 */
export class TutorSales {
  readonly records: Records<TutorOrder>

  constructor(private services: Dependencies) {
    const { store } = services
    this.records = store.records('tutorOrder')
  }

  /** The offers of an active tutor, or the standard services if `tutorId` is 0. */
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

  /** Whether a buyer gets the tutor's discount for a first order. */
  isFirstOrder(tutorId: number, user: { id: number }) {
    const orders = {
      tutorId,
      userId: user.id,
      serviceType: [serviceTypes.revision, serviceTypes.meeting],
      serviceStatus: [...unfinished, ...deliveredStates],
    } as const
    return !!this.services.tutors.get(tutorId)?.ifFirstOrderDiscount && !this.services.tutorWork.records.count(orders)
  }

  /** The buyer's details to fill the order form with: from earlier orders, or else from resume and wanted job. */
  customerDetails(buyer: User): CustomerInfo {
    const resume = this.services.resumes.records.get(buyer.onlineCvId) ?? this.services.resumes.exceptOnline(buyer)[0]
    const { name, wechat } = resume ? this.services.resumes.basic(resume.id) : emptyBasic
    const preferences = this.services.users.jobInfo(buyer)
    // Graduates count as students until the end of the year.
    const hasGraduated = Number.parseInt(buyer.graduationYear) < this.services.store.now().getFullYear()
    const fromProfile: CustomerInfo = {
      ...noCustomer,
      userName: name || buyer.userName,
      userPhone: buyer.tel ?? '',
      userWechat: wechat,
      // Both `workYear` and `identityType` use 1 for students.
      workYear: Number(preferences?.identityType) === identityTypes.student && !hasGraduated ? 1 : 0,
      targetIndustry: wantedIndustry(preferences),
      targetPosition: preferences?.preferenceJob.split(',')[0] || buyer.targetJob,
    }
    const orders = this.records
      .find({ userId: buyer.id, serviceType: [serviceTypes.revision, serviceTypes.meeting] }, { latestFirst: true })
      .map(({ customer }) => customer)
    // An order has only the details that its services need. Other details may be in an earlier order.
    const [last = fromProfile] = orders
    // Prices depend on the work experience, so graduates must not stay students as in their last order.
    const { workYear } = orders.find(order => order.workYear > Number(hasGraduated)) ?? fromProfile
    // The account's phone number is newer than that of the last order.
    const userPhone = buyer.tel || last.userPhone
    return { ...last, userPhone, workYear, ...targetJob(orders.find(order => order.targetPosition) ?? fromProfile) }
  }

  /** The tutor's share of a fee, from 0 to 1. */
  rate(tutor: TutorInfo, buyer: User, shareUserId = 0) {
    const referrers = [shareUserId, ...this.services.invitations.referrersOf(buyer)]
    return shareRate({ grade: this.services.ratings.gradeOf(tutor), userId: tutor.userId }, referrers)
  }

  private price(
    chosen: ChosenOffer[],
    buyer: User,
    { tutorId, workYear, ifForeignTutor, shareUserId }: Pick<CustomerInfo, 'workYear' | 'ifForeignTutor'> & { tutorId: number, shareUserId: number },
  ) {
    const tutor = tutorId ? this.services.tutors.get(tutorId) : undefined
    const hasQuestion = chosen.some(({ offer }) => isQuestion(offer))
    const isFirstOrder = !!tutor && !hasQuestion && this.isFirstOrder(tutorId, buyer)
    const { services, orderFee, firstOrderDiscount } = priceServices(chosen, {
      workYear,
      isFirstOrder,
      ifForeignTutor,
      rate: tutor && this.rate(tutor, buyer, shareUserId),
    })
    return {
      // If the discount for a first order saves nothing, the order counts as a normal one, so that coupons can be used.
      ifFirstOrderDiscount: firstOrderDiscount ? 1 : 0,
      orderFee,
      services: services.map(({ offer, ...service }) => {
        const { id: serviceId, serviceFixedId, serviceName, serviceType, serviceFrom, extent, consultNum } = offer
        return { ...service, serviceId, serviceFixedId, serviceName, serviceType, serviceFrom, extent, consultNum }
      }),
    } satisfies Partial<TutorOrder>
  }

  private choose(requested: RequestedService[], tutorId: number): ChosenOffer[] {
    const offers = this.offers(tutorId)
    return requested.map(({ serviceId, ...choice }) => {
      const offer = offers.find(({ id }) => id === serviceId)
      if (!offer)
        throw new Refusal(offerGone)
      return withChoice(offer, choice)
    })
  }

  /**
   * Saves an order for services, with or without a chosen tutor. `ifIncluded` makes the order free: callers must check
   * that the services really are included in a project or camp.
   */
  save(
    buyer: User,
    { tutorId, services, customer: { ifForeignTutor, ...details }, ...context }: OrderRequest,
    { ifIncluded = 0, required }: Pick<TutorOrder, 'ifIncluded'> & { required?: Parameters<typeof orderFault>[2] } = {},
  ) {
    if (tutorId)
      this.seller(tutorId, buyer)
    // Buyers can only ask for a tutor abroad if they haven't chosen a certain tutor.
    const isStandard = !tutorId && !ifIncluded
    const customer = { ...details, ...isStandard && { ifForeignTutor } }
    const chosen = this.choose(services, tutorId)
    if (chosen.some(({ offer }) => isQuestion(offer)))
      throw new Refusal(offerGone)
    // Refunds identify a service by its name, so an order can't contain the same service twice.
    refuseIf(new Set(chosen.map(({ offer }) => offer)).size < chosen.length ? '同一项服务要买几次，请分开下单' : undefined)
    refuseIf((isStandard ? standardFault(chosen, customer) : orderFault(chosen, customer, required)).text)
    for (const id of this.resumesIn({ customer, services }))
      this.services.resumes.owned(id, buyer)
    const serviceType = tutorId ? tutorOrderTypes.ofTutor : tutorOrderTypes.standard
    return this.saveOrder(buyer, { tutorId, serviceType, customer, images: [], ifIncluded }, chosen, context)
  }

  private resumesIn({ customer, services }: { customer: CustomerInfo, services: Pick<ServiceChoice, 'userSubmitCvId'>[] }) {
    return [customer.submitCvId, ...services.map(({ userSubmitCvId }) => userSubmitCvId)].filter(Boolean)
  }

  /** The offers of a tutor that belong to the standard services. */
  standardOf(tutorId: number): ServiceOffer[] {
    return this.offers(tutorId).filter(offer =>
      !offer.serviceFrom && standardOffers.some(({ serviceFixedId }) => serviceFixedId === offer.serviceFixedId))
  }

  /** Saves a text question to a tutor. */
  ask(
    buyer: User,
    { tutorId, question, images, ...context }: OrderContext & { tutorId: number, question: string, images: string[] },
  ) {
    this.seller(tutorId, buyer)
    const offer = this.offers(tutorId).find(isQuestion)
    if (!offer)
      throw new Refusal('该导师暂不接受图文咨询')
    refuseIf(tutorQuestionFault(question))
    const ownImages = images.flatMap(url => this.services.files.find(url, buyer)?.url ?? [])
    return this.saveOrder(
      buyer,
      {
        tutorId,
        serviceType: tutorOrderTypes.question,
        customer: { ...noCustomer, remark: question },
        images: ownImages,
        ifIncluded: 0,
      },
      [{ ...noChoice, offer }],
      context,
    )
  }

  /** The buyer's latest order with this number from their device. */
  byDeviceNo(deviceNo: string, { id: userId }: { id: number }) {
    return deviceNo ? this.records.first({ userId, deviceNo }, { latestFirst: true }) : undefined
  }

  /**
   * Creates the order, or updates the unpaid one with the same number from the buyer's device. A second order is
   * created if the services differ, or if only one of the two orders is included in a project.
   */
  private saveOrder(
    buyer: User,
    content: Pick<TutorOrder, 'tutorId' | 'serviceType' | 'customer' | 'images' | 'ifIncluded'>,
    chosen: ChosenOffer[],
    { outTradeNo: deviceNo = '', orderFee: shownFee, shareUserId: sharedBy }: OrderContext,
  ) {
    const shareUserId = sharedBy !== buyer.id && this.services.users.get(sharedBy) ? sharedBy : 0
    const price = this.price(chosen, buyer, { ...content, ...content.customer, shareUserId })
    // The buyer may pay less than the price that they saw, but never more.
    if (shownFee !== undefined && price.orderFee > shownFee)
      throw new Refusal('价格有变化，请确认后再提交')
    const order = { ...content, ...price, deviceNo, userId: buyer.id, shareUserId }
    const existing = this.byDeviceNo(deviceNo, buyer)
    const repeated = existing && this.saveAgain(existing, order)
    if (repeated)
      return repeated
    // From now on, the order number of the buyer's device belongs to the new order.
    if (existing)
      this.records.update(existing.id, { deviceNo: '' })
    return this.records.insert(order)
  }

  /**
   * Updates an unpaid order with what the buyer has sent now, and returns a paid one as it is. Returns undefined if the
   * buyer wants another order.
   */
  private saveAgain(existing: TutorOrder, order: Draft<TutorOrder>) {
    const servicesOf = ({ tutorId, services }: Pick<TutorOrder, 'tutorId' | 'services'>) =>
      [tutorId, ...services.map(({ serviceId }) => serviceId)].join()
    if (servicesOf(existing) !== servicesOf(order))
      return undefined
    const bills = this.services.orders.records.find({ orderType: orderTypes.tutorService, goodsId: existing.id })
    const isPaid = bills.some(({ status }) => status === orderStates.paid)
    if (isPaid && existing.customer.remark === order.customer.remark)
      return existing
    const isUnpaid = bills.every(({ status }) => status === orderStates.unpaid)
    if (!isUnpaid || existing.ifIncluded !== order.ifIncluded)
      return undefined
    // The price has changed, for example by express delivery. Removing the old bill also frees its coupon.
    if (existing.orderFee !== order.orderFee)
      bills.forEach(bill => this.services.orders.remove(bill))
    return this.records.update(existing.id, order)
  }

  /**
   * The platform's part of the price, in yuan. It is fixed for a day after checkout, even if the tutor gets more
   * orders meanwhile. Without this limit, any number of waiting orders would count as the tutor's first ones.
   */
  subsidyFor(order: TutorOrder) {
    const bill = this.billOf(order)
    const yesterday = formatLongDate(addDays(this.services.store.now(), -1))
    const isFresh = bill?.status === orderStates.unpaid && bill.gmtCreate > yesterday
    if (bill && (isFresh || settledStates.includes(bill.status)))
      return (bill.subsidyFee ?? 0) / 100
    const { ifIncluded, orderFee, serviceType, tutorId } = order
    const tutor = serviceType === tutorOrderTypes.ofTutor && this.services.tutors.get(tutorId)
    return ifIncluded ? orderFee : tutor && this.services.tutorMarket.isSubsidised(tutor) ? subsidy(orderFee) : 0
  }

  /** What the cashier sells for this order. Throws if the price has changed or the order can't be done any more. */
  product(id: number, buyer: User): Product | undefined {
    const order = this.records.get(id)
    if (order?.userId !== buyer.id)
      return undefined
    if (this.services.orders.records.count({ orderType: orderTypes.tutorService, goodsId: id, status: settledStates }))
      throw new Refusal('这笔订单已经付过款，如需再次购买请重新下单')
    const { tutorId, services, customer, shareUserId } = order
    // The tutor couldn't revise a deleted resume.
    if (this.resumesIn(order).some(resumeId => !this.services.resumes.records.get(resumeId)?.delFlag))
      throw new Refusal(resumeGone)
    const tutor = tutorId ? this.seller(tutorId, buyer) : undefined
    if (!tutor)
      services.forEach(service => this.assignTutor(service, customer, buyer))
    const now = this.price(this.choose(services, tutorId), buyer, { ...customer, tutorId, shareUserId })
    // The tutor has raised the price, or the discount for a first order was used for another order.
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

  /** Tutors who offer a standard service, live in the wanted country, and have express delivery if it is wanted. */
  private availableTutors(
    { serviceFixedId, ifExpedited }: Pick<ServiceOffer, 'serviceFixedId'> & Pick<ServiceChoice, 'ifExpedited'>,
    { ifForeignTutor = 0 }: Pick<CustomerInfo, 'ifForeignTutor'>,
    buyer: { id: number },
  ) {
    return this.services.tutorMarket.offers
      .find({ serviceFixedId, ...ifExpedited && { ifExpedited } })
      .flatMap(({ tutorId }) => this.services.tutors.get(tutorId) ?? [])
      .filter(({ userId, ifAbroad = 0 }) => userId !== buyer.id && ifAbroad === ifForeignTutor)
  }

  /** The ids of standard services that are available from tutors abroad. */
  availableAbroad(buyer: { id: number }) {
    return standardOffers
      .filter(({ serviceFixedId }) => this.availableTutors({ serviceFixedId }, { ifForeignTutor: 1 }, buyer).length)
      .map(({ id }) => id)
  }

  /**
   * Finds a tutor for a standard service: preferably one from the buyer's wanted industry, then the one with the fewest
   * open services. Colleagues of the buyer are the last choice.
   */
  private assignTutor(service: ChosenService, customer: CustomerInfo, buyer: { id: number }) {
    const { targetIndustry, ifForeignTutor } = customer
    const openServices = (tutorId: number) =>
      this.services.tutorWork.records.count({ tutorId, serviceStatus: unfinished })
    const isEmployer = this.services.resumes.employerMatcher(buyer)
    const [first] = this.availableTutors(service, customer, buyer)
      .sort((a, b) =>
        Number(isEmployer(a.company)) - Number(isEmployer(b.company))
        || Number(b.industry === targetIndustry) - Number(a.industry === targetIndustry)
        || openServices(a.id) - openServices(b.id))
    if (!first && ifForeignTutor)
      throw new Refusal(`暂时没有海外导师${service.ifExpedited ? '接加急，请改为不加急，或' : `做${service.serviceName}，请`}选择国内导师`)
    if (!first)
      throw new Refusal(service.ifExpedited ? '暂时没有导师接加急，请改为不加急，或选择一位导师' : '这项服务暂时约满了，请选择一位导师')
    return first
  }

  /** Starts the work on a paid order. */
  begin(order: TutorOrder) {
    const buyer = this.services.users.get(order.userId)!
    this.services.tutorWork.begin(
      order,
      order.services.map((service) => {
        if (order.tutorId)
          return { ...service, tutorId: order.tutorId }
        const tutor = this.assignTutor(service, order.customer, buyer)
        const fee = feeShare(order.orderFee, order, service)
        const tutorDeserveFee = Math.round(fee * this.rate(tutor, buyer, order.shareUserId))
        return { ...service, tutorId: tutor.id, tutorDeserveFee }
      }),
    )
  }

  /** The user whose shared link led to the order, and the tutors who earn from it. */
  referral(id: number) {
    const tutorAccounts = this.services.tutorWork.records
      .find({ orderId: id })
      .map(({ tutorId }) => this.services.tutors.get(tutorId)?.userId ?? 0)
    return { by: this.records.get(id)!.shareUserId, sellers: tutorAccounts.filter(Boolean) }
  }

  /** The bill for an order: the one that was paid, or else the latest. */
  billOf({ id: goodsId }: { id: number }) {
    const query = { orderType: orderTypes.tutorService, goodsId }
    return this.services.orders.records.first({ ...query, status: orderStates.paid })
      ?? this.services.orders.records.first(query, { latestFirst: true })
  }
}
