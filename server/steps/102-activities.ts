import type { Step } from '.'

/** Adds gifts that users claim by a link. The pages refer to them by their ids, 1 and 2. */
export const fill: Step = ({ store }) => {
  const activities = store.records('giftActivity')
  activities.insert({ title: '7天简历会员', shareTitle: '送你7天简历会员', shareContent: '翻译、模板、下载都打开，把简历写完再去投。', memberLength: 7, coupons: [] })
  activities.insert({
    title: '求职优惠券礼包',
    shareTitle: '送你三张求职优惠券',
    shareContent: '简历会员、导师辅导和性格测评都能用。',
    memberLength: 0,
    coupons: [
      { name: '好友礼包·简历会员满30减10券', couponsType: 0, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: 1 },
      { name: '好友礼包·导师辅导9折券', couponsType: 1, coupons: 9, fullAmount: 0, maxAmount: 50, applianceType: 2 },
      { name: '好友礼包·性格测评5元券', couponsType: 2, coupons: 5, fullAmount: 0, maxAmount: 0, applianceType: 5 },
    ],
  })
}
