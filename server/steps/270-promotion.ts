import type { Step } from '.'

/** The memberships that promoters and ambassadors hand out. */
export const fill: Step = ({ store }) => {
  for (const memberLength of [7, 15])
    store.records('giftActivity').insert({ title: `${memberLength}天简历会员`, shareTitle: `送你${memberLength}天简历会员`, shareContent: '今天就能改简历。', memberLength, coupons: [], by: 'promotion' })
}
