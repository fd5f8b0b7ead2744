import type { Step } from '.'

/** Reflections lacked their camp (`linkApplyId`) if it was opened right after paying. Adds the author's latest camp. */
export const change: Step = ({ store }) => {
  const articles = store.records('articleInfo')
  for (const article of articles.find({ from: 2, projectType: 2, linkApplyId: 0 })) {
    const camp = store.records('participation').first({ userId: article.userId, projectType: 2 }, { latestFirst: true })
    const order = camp && store.records('memberOrder').get(camp.sourceId)
    if (order)
      articles.updateQuietly(article, { linkApplyId: order.goodsId })
  }
}
