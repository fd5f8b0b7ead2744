/** What whoever claims a gift should know. */
export const rules = (coupons: boolean) => coupons
  ? ['发放到手机的优惠券等福利，需在Velto简历注册和登录后方可使用', '优惠券及福利券仅限在线支付使用，且领取时输入的手机号和账号的手机号需为同一手机号', 'Velto保留法律允许范围内对该活动的解释权']
  : ['会员领取成功后将发放至对应的手机账号，每个手机号只能领取一次', '会员权益可在会员中心查看', 'Velto保留法律允许范围内对该活动的解释权']
