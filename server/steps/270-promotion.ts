import type { Step } from '.'

/** Adds the free memberships that promoters and ambassadors can give to others. */
export const fill: Step = ({ store }) => {
  for (const memberLength of [7, 15]) {
    const title = `${memberLength}天简历会员`
    const gift = { title, shareTitle: `送你${title}`, shareContent: '今天就能改简历。', memberLength, coupons: [] }
    store.records('giftActivity').insert({ ...gift, by: 'promotion' })
  }
}
