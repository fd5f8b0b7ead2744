/*
 * Turns stored orders of tutors' services and their service items into the shapes that clients
 * get, joining in user, tutor, resume, message and bill data from other services. Everything here
 * only reads. `order` picks the view: a tutor with work in the order gets just that work, while
 * anyone else must pass `requireOwn` and gets the buyer's view with refund and voucher details.
 * Both views go through `orderDetails`, which shows each service through `listed`; `item` builds
 * on `listed` too and adds what a single service's page needs. Bills hold amounts in hundredths of
 * the unit that orders use, so bill amounts are divided by 100 on the way out.
 */
import type { ListedServiceItem, OrderInfo, OrderTutor, ServiceItem, ServiceOrder, ShownServiceItem, ShownTutorOrder, Side, TutorOrder } from '@domain/records'
import type { Provides, Services } from '..'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { closedFlag } from '@domain/people/closedAccount'
import { isDelivered, isMeeting, isQuestion, isRefunded } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'
import { requireOwn } from '../../refusals'
import { shownName } from '../people/names'
import { evaluationOfTutor } from './shownTutors'
import { blankItem } from './tutorWork'

/**
 * Merges this service into the shared `Services` type, so its key must match the one in
 * `provides`.
 */
declare module '..' {
  interface Services { shownTutorOrders: ShownTutorOrders }
}

export const provides: Provides = {
  shownTutorOrders: services => new ShownTutorOrders(services),
}

/**
 * `from` tells whose images they are: 0 for those sent with the question or order, 1 for those of
 * the answer.
 */
const imagesFrom = (urls: string[], from: 0 | 1) => urls.map(imgUrl => ({ imgUrl, from }))
const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)

type Dependencies = Pick<
  Services,
  | 'consultations' | 'evaluations' | 'profiles' | 'resumes' | 'sales' | 'shownOrders' | 'tutorSales'
  | 'tutorWork' | 'tutors' | 'users'
>

/** Orders of tutors' services, as buyer and tutor see them. */
export class ShownTutorOrders {
  constructor(private services: Dependencies) {}

  /** `copy` is the id of the resume's snapshot. Buyers who have closed their account can't be contacted any more. */
  private orderInfo({ id, userId, customer }: TutorOrder, copy = 0, original = customer.submitCvId): OrderInfo {
    // The order of the spreads matters: the placeholders for a closed account must come after
    // `customer` to replace the name, phone and WeChat told with the order. Zeros become empty
    // strings, so a missing snapshot reaches the client as '' and not as 0.
    return {
      ...customer,
      ...!this.services.users.get(userId) && { userName: '已注销用户', userPhone: '', userWechat: '' },
      id,
      workYear: customer.workYear || '',
      submitCvId: copy || '',
      submitOriginalCvId: original || '',
    }
  }

  /** The id of the resume's snapshot, or 0 if it was deleted together with the buyer's account. */
  private snapshotOf({ submitCvId }: ServiceItem) {
    return this.services.resumes.records.count({ id: submitCvId }) ? submitCvId : 0
  }

  private tutor(id: number): OrderTutor {
    // Without a record all fields are blank, so callers get a complete object even for an order
    // that names no tutor (`tutorId` 0).
    const { userId = 0, photo = '', tutorNameEn = '', job = '' } = this.services.tutors.records.get(id) ?? {}
    return { tutorId: id, userId, photo, tutorNameEn, job }
  }

  /** The buyer's public profile. Text questions tell the tutor nothing else about them. */
  private buyer(id: number): ListedServiceItem['relateUserInfo'] {
    const buyer = this.services.users.get(id)
    const profile = this.services.profiles.records.first({ userId: id })
    // A profile's name comes first. Otherwise `shownName` makes one from the account, with
    // `userName` blanked so that it can't be used for it.
    return {
      id,
      userName: buyer ? profile?.name || shownName({ ...buyer, userName: '' }) : '已注销用户',
      headImg: profile?.headImg || buyer?.headImg || '',
      ifLogOff: buyer ? 0 : closedFlag,
    }
  }

  /**
   * Whether buyer or tutor has to act next. It is the tutor's turn after a new message of the buyer, or a request for
   * changes.
   */
  private turn(item: ServiceItem): Side | undefined {
    // Only work that is underway waits for anybody.
    if (item.serviceStatus !== itemStates.underway)
      return undefined
    const { messages } = this.services.consultations
    // For questions the sender of the latest message decides; without any message this is false.
    // For other services it is the last step, so a later step ends the request for changes.
    const isAsked = isQuestion(item)
      ? messages.first({ relateServiceId: item.id }, { latestFirst: true })?.sendUserId === item.userId
      : item.steps.at(-1)?.what === 'returned'
    // A question underway thus always has a side to act. Other services wait for the buyer only
    // once delivered, and meetings never do: they give `undefined` unless the last step is
    // 'returned'.
    return isAsked ? 'tutor' : isQuestion(item) || (!isMeeting(item) && isDelivered(item)) ? 'buyer' : undefined
  }

  /**
   * Callers that have the order pass it to save the lookup. Don't hand this straight to `map`: the
   * index would be taken for the order.
   */
  listed = (item: ServiceItem, order = this.services.tutorSales.records.get(item.orderId)!): ListedServiceItem => {
    // What is taken out here is either reshaped below or, like the images, left to `item`.
    const { tutorId, ifTimeConfirmed, gmtAnswerUntil, questionImages: _, answerImages: __, ...rest } = item
    const submitCvId = this.snapshotOf(item)
    // Clients don't know the state `refunded`, so they get a similar state.
    const over = isQuestion(item) && !item.answerQuestion ? itemStates.unanswered : itemStates.evaluated
    // `rest` comes first so that the adjusted status and resume id replace the stored ones. Say an
    // item names resume 7 and its snapshot is 9: `userSubmitCvId` becomes 9, and the buyer's
    // details carry 9 as the copy and 7 as the original. An item without a resume of its own
    // passes `undefined`, which makes `orderInfo` fall back to the one told with the order.
    return {
      ...rest,
      relateServiceId: item.id,
      serviceStatus: isRefunded(item) ? over : item.serviceStatus,
      serviceTimeConfirm: isQuestion(item) ? gmtAnswerUntil : ifTimeConfirmed,
      turn: this.turn(item),
      userSubmitCvId: item.userSubmitCvId && submitCvId,
      workYearStep: order.customer.workYear || '',
      ifForeignTutor: order.customer.ifForeignTutor ?? 0,
      ifCross: order.customer.ifInterdisciplinary ?? 0,
      userOrderRelateTutorEntity: this.tutor(tutorId),
      userOrderRelateInfoEntity: this.orderInfo(order, submitCvId, item.userSubmitCvId || undefined),
      relateUserInfo: this.buyer(item.userId),
    }
  }

  item(item: ServiceItem): ShownServiceItem {
    const listed = this.listed(item)
    const { userId, tutorNameEn, photo } = listed.userOrderRelateTutorEntity
    const evaluation = this.services.tutorWork.evaluationOf(item)
    // The bill belongs to the whole order, so items bought together show the same number, refund
    // state and `ifFree`. No bill counts as free, like a total of 0.
    const bill = this.services.tutorSales.billOf({ id: item.orderId })
    return {
      ...listed,
      outTradeNo: bill?.outTradeNo ?? '',
      ifFree: !bill?.totalFee,
      refundState: bill && this.services.shownOrders.show(bill).refundState,
      tutorInfoEntity: { userId, tutorNameEn, photo },
      tutorServiceProvidedEntity: isQuestion(item)
        ? { consultNum: item.consultNum, consultNumUsed: this.services.consultations.messagesUsed(item) }
        : null,
      userOrderRelateImgEntityList: [...imagesFrom(item.questionImages, 0), ...imagesFrom(item.answerImages, 1)],
      serviceMessageEntityList: isQuestion(item) ? this.services.consultations.of(item) : [],
      tutorEvaluation: evaluation ? evaluationOfTutor(this.services.evaluations.shown(evaluation)) : null,
    }
  }

  /** An order for its buyer or for a tutor. If several tutors work on it, each sees only their own services. */
  order(id: unknown, user: { id: number }): ServiceOrder {
    const order = this.services.tutorSales.records.get(id)
    const items = order ? this.services.tutorWork.records.find({ orderId: order.id }) : []
    // Before payment there are no items, so nobody is recognised as a tutor here yet.
    const assigned = items.filter(item => this.services.tutorWork.tutorOf(item).userId === user.id)
    // Assigned items exist only if the order was found, hence `order!`. In the other branch it may
    // be undefined, and `requireOwn` has to deal with that.
    return assigned.length
      ? { ...this.orderDetails(order!, assigned), vouchers: [] }
      : this.forBuyer(requireOwn(order, user), items)
  }

  /** Adds the details that buyers see in all kinds of orders. */
  private forBuyer(order: TutorOrder, items: ServiceItem[]): ServiceOrder {
    const bill = this.services.tutorSales.billOf(order)
    const details = this.orderDetails(order, items)
    // Without a bill there is no payment state to show, only what would keep the buyer from paying
    // now.
    if (!bill) {
      const buyer = this.services.users.get(order.userId)!
      const obstacle = this.services.sales.whyNot({ orderType: orderTypes.tutorService, goodsId: order.id }, buyer)
      return { ...details, vouchers: [], obstacle }
    }
    const { state, refundReason, refundedFee = 0, refundState, obstacle, vouchers }
      = this.services.shownOrders.show(bill)
    return { ...details, state, refundReason, refundedFee: refundedFee / 100, refundState, obstacle, vouchers }
  }

  private orderDetails(order: TutorOrder, items: ServiceItem[]): ShownTutorOrder {
    // `customer` is kept out of `rest`, so that the buyer's details leave only through
    // `orderInfo`, which blanks them for closed accounts.
    const { deviceNo = '', services, customer: _, images, ...rest } = order
    const bill = this.services.tutorSales.billOf(order)
    // Service items are created at the payment. Until then the chosen services are shown like items.
    const planned = services.map(({ serviceFrom: _, ...service }): ServiceItem => ({
      ...blankItem,
      ...service,
      id: 0,
      gmtCreate: order.gmtCreate,
      gmtModify: order.gmtModify,
      orderId: order.id,
      userId: order.userId,
      tutorId: order.tutorId,
      question: isQuestion(order) ? order.customer.remark : '',
    }))
    const shown = (items.length ? items : planned).map(item => this.listed(item, order))
    const [first] = shown
    // Without a bill the status is -2, and the total is the order's own fee, or 0 if it is
    // included in something else. With one, a `totalFee` of 1250 is shown as 12.5, and a refunded
    // bill appears as cancelled.
    return {
      ...rest,
      outTradeNo: deviceNo || bill?.outTradeNo || '',
      orderStatus: !bill ? -2 : bill.status === orderStates.refunded ? orderStates.cancelled : bill.status,
      subsidyFee: this.services.tutorSales.subsidyFor(order),
      reducedFee: (bill?.reducedFee ?? 0) / 100,
      totalFee: bill ? bill.totalFee / 100 : order.ifIncluded ? 0 : order.orderFee,
      couponsId: bill?.couponsId ?? 0,
      orderDeserveFee: sum(services.map(({ tutorDeserveFee }) => tutorDeserveFee)),
      userOrderRelateInfoEntity: this.orderInfo(order, items[0] && this.snapshotOf(items[0])),
      userOrderRelateTutorEntity: this.tutor(order.tutorId),
      userOrderRelateServiceEntityList: shown,
      userOrderRelateServiceEntity: first ?? null,
      userOrderRelateImgEntityList: imagesFrom(images, 0),
    }
  }
}
