import type { Step } from '.'

/**
 * Adds the new field `gmtSubmit`: the time when an article was submitted, which decides in which month it counts.
 * Existing articles get the time of publication instead or, while they are in review, of the last change.
 */
export const change: Step = ({ articles }) => {
  for (const article of articles.records.find())
    articles.records.updateQuietly(article, { gmtSubmit: article.gmtPublish || (article.status === 3 ? article.gmtModify : '') })
}
