import type { ListPage } from '.'
import type { Coupon, FinishedTask, GiftPack, MemberOrder, PointsEntry } from '../records'

export interface MoneyAnswers {
  'app/member/getMyAvailableCoupon': { list: Coupon[] }
  'app/member/createMemberOrder': { orderInfo: MemberOrder }
  'app/member/getOrderInfoByOutTradeNo': { orderInfo: MemberOrder }
  'app/order/couponsinfo/getMyCouponList': ListPage<Coupon>
  'app/order/couponsinfo/exchangeRedeemCode/:code': { code: number, msg: string }
  'app/activity/giftpacks/getGiftIndex': { list: GiftPack[] }
  'app/activity/giftpacks/integralExchange': void
  'app/taskuserfinish/integralPage': { page: ListPage<PointsEntry> }
  'app/member/getMyMemberOrderPage': { list: ListPage<MemberOrder> }
  'app/member/cancleMyMemberOrder': void
  'project/salesproductinfo/getSalesProductInfoById/:projectId': { salesProductInfo: { productName: string, productType: number } | null, ifBinding: boolean }
  'app/veltoproject/bindingSalesProduct/:projectId': { ifSuccess: boolean }
  'app/taskuserfinish/getIntegralDetail': { taskScore: number }
  'app/taskinfo/selectByParams': { list: { ifComplete: boolean, id: number, taskName: string, integral: number, daily?: boolean | undefined }[], filterList: { ifComplete: boolean, id: number, taskName: string, integral: number, daily?: boolean | undefined }[], completeNum: number, dayTaskNum: number }
  'app/taskuserfinish/selTaskAndOperation/:id': { finishEntity: FinishedTask | null, taskFlag: boolean }
  'app/taskuserfinish/taskShare/:id': { insert: boolean }
  'app/taskuserfinish/templateShareIntegral': { insert: boolean }
  'alipay/appPay': { orderInfo: MemberOrder }
  'weixinMobile/v2/apppay': { orderInfo: MemberOrder }
}
