import type { Step } from '.'

/**
 * Adds the new `gmtSubmit`, the time of submission, by which articles count for a month. It is unknown for existing
 * ones: instead, they get the time of publication, or of the last change while they are in review.
 */
export const change: Step = ({ articles }) => {
  for (const article of articles.records.find())
    articles.records.updateQuietly(article, { gmtSubmit: article.gmtPublish || (article.status === 3 ? article.gmtModify : '') })
}
