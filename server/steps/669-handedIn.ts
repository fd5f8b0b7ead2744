import type { Step } from '.'

/** Works count for the month in which they were handed in: of older ones it is known when they were published. */
export const change: Step = ({ articles }) => {
  for (const article of articles.records.find())
    articles.records.updateQuietly(article, { gmtSubmit: article.gmtPublish || (article.status === 3 ? article.gmtModify : '') })
}
