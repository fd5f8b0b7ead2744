import type { CampOrder, CourseOrder, ListedServiceItem, OrderLook, ServiceOrder, ShownOrder, Voucher } from '@domain/records'
import { orderTypes, priceChanged } from '@domain/money/orders'
import { packageTitle } from '@domain/projects/camps'
import { itemLinks } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'
import { resumeGone, tutorLeft } from '@domain/tutors/orderForm'
import { orderNote } from '@domain/tutors/services'
import { openPage } from '@/platform/pages'
import { dotted } from '../filters'
import { http } from '../service'
import { tellAgain } from '../tutors/told'
import { kindOf } from './kinds'

/** The parts of 我的订单. Each kind has calls of its own, and its own names for what an order says. */
export type OrderKind = 'member' | 'service' | 'course' | 'camp'

/** An order of any kind, as cards and the cashier show it. Amounts are in fen. */
export interface SeenOrder extends OrderLook {
  kind: OrderKind
  id: number
  outTradeNo: string
  /** What was bought, by its own number. */
  goodsId: number
  orderType: number
  goodsName: string
  /** Below `CDN_FILE_URL`; without one there is an icon. */
  picture?: string
  icon: string
  /** Who does it, below `FILE_URL`. */
  photo?: string
  gmtCreate: string
  orderFee: number
  subsidyFee: number
  reducedFee: number
  totalFee: number
  /** What went back of `totalFee`. */
  refundedFee?: number
  /** 0 unpaid, 1 paid, -1 cancelled, -2 given back. */
  status: number
  refundReason?: string
  /** How far real money is that goes back. */
  refundState?: string
  /** Why it can't be paid any more, as things stand. */
  obstacle?: string
  /** Where it is sold. */
  shop: string
  /** What was bought, or what it would be. */
  page?: string
  /** Puts what its buyer has told with it into the form there. */
  tellAgain?: () => void
  /** By a project, where it is ordered again. */
  ifIncluded?: boolean
  ifCoins?: boolean
  /** What comes with it does so once its question is answered. */
  ifAsked?: boolean
  vouchers: Voucher[]
}

/** The same can be had after another look at the form. */
const leadsToForm = (obstacle = '') => [priceChanged, resumeGone].includes(obstacle)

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
  status: orderStatus === -1 && refundReason ? -2 : orderStatus,
  refundReason,
  refundState,
  obstacle,
  vouchers,
})

/** What tutors do, by the number of the standard service. */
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

const names = (tutors: { tutorNameEn: string }[] = []) =>
  tutors.length ? [`导师：${tutors.map(({ tutorNameEn }) => tutorNameEn).join('、')}`] : []

/** What a paid one leads to: saying what one thinks of it, and going on. */
const ways = (
  folder: string,
  { id, orderStatus, evaluateStatus }: Pick<CourseOrder, 'id' | 'orderStatus' | 'evaluateStatus'>,
  on: { name: string, url: string },
) =>
  orderStatus === 1
    ? [
        evaluateStatus
          ? { name: '已评价', url: `/pages/${folder}/evaluateInfo?orderId=${id}` }
          : { name: '评价课程', url: `/pages/${folder}/evaluate?orderId=${id}` },
        on,
      ]
    : []

export const seen = {
  member(order: ShownOrder): SeenOrder {
    const { subsidyFee = 0, vouchers = [] } = order
    // Packs for the writing assistant go by the type of AI points.
    const orderType = order.goodsName.startsWith('AI助手') ? orderTypes.aiWriting : order.orderType
    return { ...order, kind: 'member', orderType, subsidyFee, vouchers, icon: kindOf({ orderType }).icon, shop: kindOf({ orderType }).shop(order) }
  },

  course(order: CourseOrder): SeenOrder {
    const { id, outTradeNo, gmtCreate, courseId, onlineCourseInfo: course, orderStatus, payType } = order
    const url = `/pages/course/webview?courseId=${courseId}`
    return {
      kind: 'course',
      id,
      outTradeNo,
      gmtCreate,
      ...inFen(order),
      ifCoins: payType === 5,
      goodsId: courseId,
      orderType: orderTypes.course,
      goodsName: course?.courseName ?? '课程',
      picture: course?.courseCoverImgSmall || course?.courseCoverImg,
      icon: kindOf({ orderType: orderTypes.course }).icon,
      notes: [
        ...names(course?.onlineCourseTutorList),
        ...orderStatus === 1 ? [`已学 ${course?.finishPercentage ?? 0}%`] : [],
      ],
      shop: url,
      page: url,
      links: ways('course', order, { name: '继续学习', url }),
    }
  },

  camp(order: CampOrder): SeenOrder {
    const { id, outTradeNo, gmtCreate, projectId, projectPackageId, jobTrainingCamp: camp } = order
    const { gmtStart, jobTrainingCampPackage: bought } = camp
    const shop = `/pages/project/index?projectId=${projectId}&projectType=camp`
    return {
      kind: 'camp',
      id,
      outTradeNo,
      gmtCreate,
      ...inFen(order),
      goodsId: projectPackageId,
      orderType: orderTypes.camp,
      goodsName: bought ? packageTitle(camp, bought) : camp.projectName,
      picture: camp.projectCoverImg,
      icon: kindOf({ orderType: orderTypes.camp }).icon,
      notes: [...names(camp.tutorInfoList), ...gmtStart ? [`${dotted(gmtStart)} 开营`] : []],
      shop,
      page: shop,
      links: ways('project', order, {
        name: '继续学习',
        url: `/pages/projectmanage/index?projectType=2&applyId=${projectPackageId}&applyNo=${outTradeNo}`,
      }),
    }
  },

  service(order: ServiceOrder): SeenOrder {
    const { id, outTradeNo, gmtCreate, subsidyFee, userOrderRelateTutorEntity: tutor, state } = order
    const services = order.userOrderRelateServiceEntityList ?? [order.userOrderRelateServiceEntity].filter(Boolean)
    const tutorId = tutor?.tutorId ?? 0
    const seller = tutor?.tutorNameEn || (services.some(({ ifForeignTutor }) => ifForeignTutor) && '海外导师')
    const kind = order.serviceType === 2 ? '&kind=1' : ''
    const sellers = tutorId ? `/pages/tutor/tutorDetails?tutorId=${tutorId}${kind}` : '/pages/tutor/index'
    const form = order.serviceType === 2
      ? `/pages/tutor/userChatOrder?tutorId=${tutorId}`
      : `/pages/tutor/userOrder?tutorId=${tutorId}&services=${services.map(({ serviceId }) => serviceId).join()}`
    // Here -2 is what was never checked out, or isn't any more: nobody has paid it.
    const fees = inFen({ ...order, orderStatus: Math.max(order.orderStatus, -1) })
    const links = [1, -2].includes(fees.status) ? itemLinks(services) : []
    // Whoever has been helped may want more of it, or tell others.
    const isDone = fees.status === 1 && tutorId
      && services.every(({ serviceStatus }) => serviceStatus >= itemStates.confirmed)
    const more = isDone
      ? [{ name: '推荐导师', url: `/pages/tutor/tutorDetailsRecommend?tutorId=${tutorId}&userId=${tutor!.userId}` }, { name: '再次购买', url: sellers }]
      : []
    const notesOf = (item: ListedServiceItem) =>
      [services.length > 1 ? `${item.serviceName} ¥${item.servicePrice}` : '', orderNote(item)].filter(Boolean)
    return {
      kind: 'service',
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
      // Where nobody does it any more, somebody else is looked for.
      shop: leadsToForm(order.obstacle) ? form : order.obstacle === tutorLeft ? '/pages/tutor/index' : sellers,
      tellAgain: () => tellAgain(order),
      ifIncluded: !!order.ifIncluded,
      ifAsked: order.serviceType === 2,
      // Several have a button each.
      page: services.length === 1 && links.length ? links[0].url : sellers,
      links: [...more, ...links],
    }
  },
}

/** The orders of one kind, page by page. */
export async function loadOrders(kind: OrderKind, ask: { page: number, limit: number }) {
  if (kind === 'service') {
    const { page } = await http.get('app/tutor/userserviceorder/v2/list', ask)
    return { records: page.records.map(seen.service), pages: page.page }
  }
  if (kind === 'course') {
    const { list } = await http.get('app/course/onlinecourseorder/list', ask)
    return { records: list.list.map(seen.course), pages: list.totalPage }
  }
  if (kind === 'camp') {
    const { list } = await http.get('app/project/jobtrainingcamp/orderList', ask)
    return { records: list.list.map(seen.camp), pages: list.totalPage }
  }
  const { list } = await http.get('app/member/getMyMemberOrderPage', ask)
  return { records: list.list.map(seen.member), pages: list.totalPage }
}

/** The one of a number. */
export async function findOrder(kind: OrderKind, outTradeNo = ''): Promise<SeenOrder> {
  if (kind === 'service')
    return seen.service((await http.get('app/tutor/userserviceorder/v2/getTutorServiceByOutTradeNo/:outTradeNo', { outTradeNo })).userServiceOrder)
  if (kind === 'course')
    return seen.course((await http.get('app/course/onlinecourseorder/getCourseOrderInfoByOutTradeNo/:outTradeNo', { outTradeNo })).onlineCourseOrderEntity)
  if (kind === 'camp')
    return seen.camp((await http.get('app/project/jobtrainingcamp/getJobTrainingCampOrderByOutTradeNo/:outTradeNo', { outTradeNo })).jobTrainingCampOrder)
  return seen.member((await http.get('app/member/getOrderInfoByOutTradeNo', { outTradeNo })).orderInfo)
}

export async function cancelOrder({ kind, id }: Pick<SeenOrder, 'kind' | 'id'>) {
  if (kind === 'member')
    await http.post('app/member/cancleMyMemberOrder', { id, status: -1 })
  else if (kind === 'service')
    await http.post('app/tutor/userserviceorder/update', { id, orderStatus: -1 })
  else
    await http.post('app/course/onlinecourseorder/update', { id, orderStatus: -1 })
}

export async function deleteOrder({ kind, id }: SeenOrder) {
  await (kind === 'service' ? http.change('app/tutor/userserviceorder/delete/:id', { id }) : http.post('app/course/onlinecourseorder/delete/:id', { id }))
}

/** What somebody has already isn't ordered again. */
export const againText = ({ obstacle }: Pick<SeenOrder, 'obstacle'>) => leadsToForm(obstacle) ? '重新下单' : '去看看'

/** Whoever wants the same again is led to where it is sold now. What can't be paid any more goes. */
export async function orderAgain(order: SeenOrder, lead: (shop: string) => unknown = openPage) {
  order.tellAgain?.()
  // It may hold a coupon.
  if (order.status === 0)
    await deleteOrder(order)
  await lead(order.shop)
}
