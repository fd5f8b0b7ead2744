/** Stands in the place of the reason while the staff look again at what they have taken down. */
export const inReview = '已重新提交，正在等待审核。'
