import type { OrderTab } from '@domain/money/orders'
import type { CampOrder, CourseOrder, ListedServiceItem, OrderDetails, ServiceOrder, ShownOrder, Voucher } from '@domain/records'
import { orderTypes, priceChanged } from '@domain/money/orders'
import { orderStates, paidWithCoins } from '@domain/money/orderStates'
import { packageTitle } from '@domain/projects/camps'
import { itemLinks } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'
import { resumeGone, tutorLeft } from '@domain/tutors/orderForm'
import { tutorOrderTypes } from '@domain/tutors/serviceIds'
import { orderNote } from '@domain/tutors/services'
import { dottedDate } from '../filters'
import { copyToOrderForm } from '../tutors/orderDrafts'
import { productTypeOf } from './productTypes'

/** An order of any kind, in the form that cards and the cashier show. Amounts are in fen. */
export interface OrderView extends OrderDetails {
  /** The tab of 我的订单 that lists the order. Orders in each tab have their own calls and field names. */
  tab: OrderTab
  id: number
  outTradeNo: string
  /** The id of the product. */
  goodsId: number
  orderType: number
  goodsName: string
  /** The path relative to `CDN_FILE_URL`. Orders without a picture show the icon. */
  picture?: string
  icon: string
  /** The tutor's photo, relative to `FILE_URL`. */
  photo?: string
  gmtCreate: string
  orderFee: number
  subsidyFee: number
  reducedFee: number
  totalFee: number
  /** The refunded part of `totalFee`. */
  refundedFee?: number
  /** One of `orderStates`. */
  status: number
  refundReason?: string
  /** The progress of a refund of real money. */
  refundState?: string
  /** Why the order can't be paid any more. */
  obstacle?: string
  /** The page that sells the product. */
  shop: string
  /** The page that shows the product. */
  page?: string
  /** Fills the order form with what the buyer had entered for this order. */
  refillForm?: () => void
  /** Whether the order is included in a project. It can then only be ordered again from the project's page. */
  ifIncluded?: boolean
  ifCoins?: boolean
  /**
   * Whether the order is a question to a tutor. The buyer gets points and coupons for questions only after two days.
   */
  ifAsked?: boolean
  vouchers: Voucher[]
}

/** Whether the buyer only has to check the order form to order again. */
export const canOrderAgain = (obstacle = '') => [priceChanged, resumeGone].includes(obstacle)

const fen = (yuan: number) => Math.round(yuan * 100)

interface InYuan extends Pick<CourseOrder, 'orderFee' | 'reducedFee' | 'totalFee' | 'refundReason' | 'refundedFee' | 'refundState' | 'obstacle'> {
  orderStatus: number
  vouchers?: Voucher[]
}
const inFen = ({ orderStatus, refundReason, refundState, obstacle, vouchers = [], ...fees }: InYuan) => ({
  orderFee: fen(fees.orderFee),
  subsidyFee: 0,
  reducedFee: fen(fees.reducedFee),
  totalFee: fen(fees.totalFee),
  refundedFee: fen(fees.refundedFee ?? 0),
  status: orderStatus === orderStates.cancelled && refundReason ? orderStates.refunded : orderStatus,
  refundReason,
  refundState,
  obstacle,
  vouchers,
})

/** Icons of tutor services, by `serviceFixedId`. */
const serviceIcons: Record<number, string> = {
  1: 'i-tabler-file-text',
  2: 'i-tabler-file-text',
  3: 'i-tabler-compass',
  4: 'i-tabler-microphone',
  5: 'i-tabler-mail',
  6: 'i-tabler-mail',
  8: 'i-tabler-message-2',
  9: 'i-tabler-stethoscope',
}

const tutorNotes = (tutors: { tutorNameEn: string }[] = []) =>
  tutors.length ? [`导师：${tutors.map(({ tutorNameEn }) => tutorNameEn).join('、')}`] : []

/** The buttons of a paid order: one for evaluating it, and one for the `next` step. */
const paidLinks = (
  folder: string,
  { id, orderStatus, evaluateStatus, reviewObstacle }: Pick<CourseOrder, 'id' | 'orderStatus' | 'evaluateStatus' | 'reviewObstacle'>,
  next: { name: string, url: string },
) => {
  if (orderStatus !== orderStates.paid)
    return []
  if (evaluateStatus)
    return [{ name: '已评价', url: `/pages/${folder}/evaluateInfo?orderId=${id}` }, next]
  return reviewObstacle ? [next] : [{ name: '评价课程', url: `/pages/${folder}/evaluate?orderId=${id}` }, next]
}

/** Converts orders of each kind into the common form. */
export const orderViews = {
  member(order: ShownOrder): OrderView {
    const { subsidyFee = 0, vouchers = [] } = order
    // The server uses the type of AI points for packs of the writing assistant, too.
    const orderType = order.goodsName.startsWith('AI助手') ? orderTypes.aiWriting : order.orderType
    return { ...order, tab: 'member', orderType, subsidyFee, vouchers, icon: productTypeOf({ orderType }).icon, shop: productTypeOf({ orderType }).shop(order) }
  },

  course(order: CourseOrder): OrderView {
    const { id, outTradeNo, gmtCreate, courseId, onlineCourseInfo: course, orderStatus, payType } = order
    const url = `/pages/course/webview?courseId=${courseId}`
    return {
      tab: 'course',
      id,
      outTradeNo,
      gmtCreate,
      ...inFen(order),
      ifCoins: payType === paidWithCoins,
      goodsId: courseId,
      orderType: orderTypes.course,
      goodsName: course?.courseName ?? '课程',
      picture: course?.courseCoverImgSmall || course?.courseCoverImg,
      icon: productTypeOf({ orderType: orderTypes.course }).icon,
      notes: [
        ...tutorNotes(course?.onlineCourseTutorList),
        ...orderStatus === orderStates.paid ? [`已学 ${course?.finishPercentage ?? 0}%`] : [],
      ],
      shop: url,
      page: url,
      links: paidLinks('course', order, { name: '继续学习', url }),
    }
  },

  camp(order: CampOrder): OrderView {
    const { id, outTradeNo, gmtCreate, projectId, projectPackageId, jobTrainingCamp: camp } = order
    const { gmtStart, jobTrainingCampPackage: bought } = camp
    const shop = `/pages/project/index?projectId=${projectId}&projectType=camp`
    return {
      tab: 'camp',
      id,
      outTradeNo,
      gmtCreate,
      ...inFen(order),
      goodsId: projectPackageId,
      orderType: orderTypes.camp,
      goodsName: bought ? packageTitle(camp, bought) : camp.projectName,
      picture: camp.projectCoverImg,
      icon: productTypeOf({ orderType: orderTypes.camp }).icon,
      notes: [...tutorNotes(camp.tutorInfoList), ...gmtStart ? [`${dottedDate(gmtStart)} 开营`] : []],
      shop,
      page: shop,
      links: paidLinks('project', order, {
        name: '继续学习',
        url: `/pages/projectmanage/index?projectType=2&applyId=${projectPackageId}&applyNo=${outTradeNo}`,
      }),
    }
  },

  service(order: ServiceOrder): OrderView {
    const { id, outTradeNo, gmtCreate, subsidyFee, userOrderRelateTutorEntity: tutor, state } = order
    const services = order.userOrderRelateServiceEntityList ?? [order.userOrderRelateServiceEntity].filter(Boolean)
    const tutorId = tutor?.tutorId ?? 0
    const seller = tutor?.tutorNameEn || (services.some(({ ifForeignTutor }) => ifForeignTutor) && '海外导师')
    // A question to a tutor has a tab and an order form of its own.
    const isQuestion = order.serviceType === tutorOrderTypes.question
    const tutorPage = tutorId
      ? `/pages/tutor/tutorDetails?tutorId=${tutorId}${isQuestion ? '&kind=1' : ''}`
      : '/pages/tutor/index'
    const form = isQuestion
      ? `/pages/tutor/userChatOrder?tutorId=${tutorId}`
      : `/pages/tutor/userOrder?tutorId=${tutorId}&services=${services.map(({ serviceId }) => serviceId).join()}`
    // In orders of services, -2 means that the order was never completed, not that it was refunded.
    const fees = inFen({ ...order, orderStatus: Math.max(order.orderStatus, orderStates.cancelled) })
    const links = fees.status === orderStates.paid || fees.status === orderStates.refunded ? itemLinks(services) : []
    // After a finished service, the buyer can recommend the tutor or buy again.
    const isDone = fees.status === orderStates.paid && tutorId
      && services.every(({ serviceStatus }) => serviceStatus >= itemStates.confirmed)
    const followUps = isDone
      ? [{ name: '推荐导师', url: `/pages/tutor/tutorDetailsRecommend?tutorId=${tutorId}&userId=${tutor!.userId}` }, { name: '再次购买', url: tutorPage }]
      : []
    const notesOf = (item: ListedServiceItem) =>
      [services.length > 1 ? `${item.serviceName} ¥${item.servicePrice}` : '', orderNote(item)].filter(Boolean)
    return {
      tab: 'service',
      id,
      outTradeNo,
      gmtCreate,
      ...fees,
      subsidyFee: fen(subsidyFee ?? 0),
      goodsId: id,
      orderType: orderTypes.tutorService,
      icon: serviceIcons[services[0]?.serviceFixedId] ?? 'i-tabler-heart-handshake',
      photo: tutor?.photo,
      goodsName: [seller, services.map(({ serviceName }) => serviceName).join('、')].filter(Boolean).join(' · '),
      notes: [...tutor?.tutorNameEn ? [] : ['由平台安排导师'], ...services.flatMap(notesOf)],
      state,
      // If the tutor has left, the buyer chooses another one.
      shop: canOrderAgain(order.obstacle) ? form : order.obstacle === tutorLeft ? '/pages/tutor/index' : tutorPage,
      refillForm: () => copyToOrderForm(order),
      ifIncluded: !!order.ifIncluded,
      ifAsked: isQuestion,
      // An order with several services has a button for each of them, and itself opens the tutor's page.
      page: services.length === 1 && links.length ? links[0].url : tutorPage,
      links: [...followUps, ...links],
    }
  },
}
