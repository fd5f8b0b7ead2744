/*
 * Turns stored orders into the objects that clients get, and into a line of text for the staff.
 * `show` is the base: it hides internal fields and adds texts, obstacles, refund state and
 * vouchers. `inYuan` builds on it and converts amounts, `course` and `camp` add the product to
 * that, and `evaluated` picks one of these two by order type and attaches the evaluation. The
 * class keeps no state besides its services.
 */
import type { CampOrder, CourseOrder, EvaluatedOrder, Order, OrderInYuan, ShownOrder } from '@domain/records'
import type { Provides, Services } from '..'
import { orderTypes, yuan } from '@domain/money/orders'
import { orderStates, paidWithCoins } from '@domain/money/orderStates'
import { orNotFound, refusalOf } from '../../refusals'

declare module '..' {
  interface Services { shownOrders: ShownOrders }
}

export const provides: Provides = {
  shownOrders: services => new ShownOrders(services),
}

type Dependencies = Pick<
  Services,
  'camps' | 'coupons' | 'courses' | 'evaluations' | 'orders' | 'chargeRefunds' | 'sales' | 'userLabels'
>

/** Orders in the form that clients get. */
export class ShownOrders {
  constructor(private services: Dependencies) {}

  /** An order as its buyer sees it. */
  show = (order: Order): ShownOrder => {
    // These three fields must stay out of `known`, which is spread into the result. The device's
    // number replaces ours if there is one, and `chargeId` only serves to look up the refund
    // progress.
    const { deviceNo, granted: _, chargeId, ...known } = order
    // `checkPayable` throws, so its refusal is turned into a text and the order can still be
    // shown. Cancelled and refunded orders are skipped because it would refuse them, too.
    const obstacle
      = order.status === orderStates.unpaid ? refusalOf(() => this.services.orders.checkPayable(order)) : undefined
    // The order of the spreads matters: `details` comes after the stored fields, so it can replace
    // `orderType` or `goodsId`.
    return {
      ...known,
      outTradeNo: deviceNo || order.outTradeNo,
      ...this.services.sales.of(order).details?.(order),
      ...obstacle && { obstacle },
      // Clients distinguish refunded from cancelled orders by this reason.
      ...order.status === orderStates.refunded && { refundReason: order.refundReason || '平台退款' },
      ...chargeId && order.refundedFee && { refundState: this.services.chargeRefunds.progress(chargeId) },
      vouchers: this.services.coupons.vouchersOf(order.id),
    }
  }

  /** The fields that orders of courses and camps share, with amounts in yuan. */
  private inYuan(order: Order): OrderInYuan {
    // Stored amounts are in fen, so an `orderFee` of 1990 goes out as 19.9.
    const { id, couponsId, gmtCreate, orderFee, reducedFee, totalFee, status, ifCoins } = order
    // These come from `show` because it swaps the order number and fills in a missing refund
    // reason. `refundedFee` is still in fen here.
    const { outTradeNo, obstacle, refundReason, refundedFee, refundState, vouchers } = this.show(order)
    const reviewObstacle = status === orderStates.paid ? this.services.evaluations.obstacle(order) : undefined
    return {
      id,
      outTradeNo,
      couponsId,
      gmtCreate,
      orderFee: orderFee / 100,
      reducedFee: reducedFee / 100,
      totalFee: totalFee / 100,
      orderStatus: status === orderStates.refunded ? -1 : status,
      evaluateStatus: order.evaluateStatus || this.services.evaluations.ofOrder(order) ? 1 : 0,
      ...reviewObstacle && { reviewObstacle },
      ...ifCoins && { payType: paidWithCoins },
      ...refundReason && { refundReason },
      ...obstacle && { obstacle },
      ...refundedFee && { refundedFee: refundedFee / 100 },
      ...refundState && { refundState },
      vouchers,
    }
  }

  course = (order: Order): CourseOrder => {
    // A course that no longer exists gives `null` below, and a buyer without a study record has a
    // progress of 0.
    const course = this.services.courses.records.get(order.goodsId)
    const study = this.services.courses.studies.first({ userId: order.userId, courseId: order.goodsId })
    return {
      ...this.inYuan(order),
      courseId: order.goodsId,
      onlineCourseInfo: course
        ? { ...this.services.courses.shown(course), finishPercentage: study?.finishPercentage ?? 0 }
        : null,
    }
  }

  camp = (order: Order): CampOrder => {
    const isCamp = order.orderType === orderTypes.camp
    // `goodsId` is the id of a package, which then leads to its camp. The type is checked first,
    // as another product could have the same id.
    const jobTrainingCampPackage = orNotFound(isCamp ? this.services.camps.packages.get(order.goodsId) : undefined)
    const { id, projectName, projectCoverImg, tutorNames } = this.services.camps.get(jobTrainingCampPackage.campId)
    return {
      ...this.inYuan(order),
      projectId: id,
      projectPackageId: order.goodsId,
      jobTrainingCamp: {
        id,
        projectName,
        projectCoverImg,
        tutorInfoList: this.services.camps.tutorsOf({ tutorNames }).map(({ tutorNameEn }) => ({ tutorNameEn })),
        gmtStart: this.services.camps.firstDayOf(order),
        jobTrainingCampPackage,
      },
    }
  }

  /** An order with its evaluation. For a camp, `onlineCourseInfo` has the data of the camp. */
  evaluated(order: Order): EvaluatedOrder {
    const onlineCourseOrderEvaluation = this.services.evaluations.ofOrder(order) ?? null
    if (order.orderType !== orderTypes.camp)
      return { ...this.course(order), onlineCourseOrderEvaluation }
    const { jobTrainingCamp: { id, projectName, projectCoverImg, tutorInfoList }, ...shown } = this.camp(order)
    return {
      ...shown,
      courseId: 0,
      onlineCourseInfo: {
        id,
        courseName: projectName,
        courseCoverImg: projectCoverImg,
        onlineCourseTutorList: tutorInfoList,
      },
      onlineCourseOrderEvaluation,
    }
  }

  /** A line about an order for the staff, which leads to its refund. */
  summary = ({ outTradeNo, goodsName, status, totalFee, refundedFee, userId }: Order) => {
    // A partly refunded order stays paid, so the refunded amount is tested before the status.
    const state = refundedFee ? `（已退¥${yuan(refundedFee)}）` : status === orderStates.paid ? '' : status ? '（已取消）' : '（未付款）'
    return `订单编号${outTradeNo} ${goodsName} ¥${yuan(totalFee)} ${this.services.userLabels.of(userId)}${state}`
  }
}
