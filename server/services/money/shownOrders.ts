import type { CampOrder, CourseOrder, EvaluatedOrder, Order, OrderInYuan } from '@domain/records'
import type { Provides, Services } from '..'
import { orderTypes } from '@domain/money/orders'
import { found } from '../../refusals'

declare module '..' {
  interface Services { shownOrders: ShownOrders }
}

export const provides: Provides = {
  shownOrders: services => new ShownOrders(services),
}

/** Orders of courses and camps as pages read them: in yuan, with what was bought. */
export class ShownOrders {
  constructor(private services: Pick<Services, 'camps' | 'courses' | 'evaluations' | 'orders'>) {}

  private inYuan(order: Order): OrderInYuan {
    const { id, couponsId, gmtCreate, orderFee, reducedFee, totalFee, status, ifCoins } = order
    const { outTradeNo, obstacle, refundReason, refundedFee, refundState, vouchers } = this.services.orders.show(order)
    return {
      id,
      outTradeNo,
      couponsId,
      gmtCreate,
      orderFee: orderFee / 100,
      reducedFee: reducedFee / 100,
      totalFee: totalFee / 100,
      orderStatus: status === -2 ? -1 : status,
      evaluateStatus: order.evaluateStatus || this.services.evaluations.about(order) ? 1 : 0,
      ...ifCoins && { payType: 5 },
      ...refundReason && { refundReason },
      ...obstacle && { obstacle },
      ...refundedFee && { refundedFee: refundedFee / 100 },
      ...refundState && { refundState },
      vouchers,
    }
  }

  course = (order: Order): CourseOrder => {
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
    const jobTrainingCampPackage = found(isCamp ? this.services.camps.packages.get(order.goodsId) : undefined)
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

  /** For its evaluation: of a camp, too, which then stands where the course does. */
  evaluated(order: Order): EvaluatedOrder {
    const onlineCourseOrderEvaluation = this.services.evaluations.about(order) ?? null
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
}
