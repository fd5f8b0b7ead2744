import type { Step } from '.'
import { canSignIn } from '../services/people/users'
import { testimonials } from '../services/projects/readings'

/** Members whom the house has made up say so wherever their name stands, and so does what they tell of projects. */
export const fill: Step = ({ articles, profiles, readings, store, users }) => {
  const entries = store.records('readingEntry').find()
  const readingsOf = (listed: typeof entries) => articles.records.find({ id: listed.map(({ articleId }) => articleId) })
  const writers = new Set(readingsOf(entries).map(({ userId }) => userId))
  const invented = profiles.records.find({ ifLogOff: 0 }).filter(({ userId }) => {
    const user = users.records.get(userId)!
    return !canSignIn(user) && (user.headImg.startsWith('sample/') || writers.has(userId))
  })
  for (const profile of invented) {
    const introduction = profile.introduction.replace('（示例）', '')
    profiles.records.updateQuietly(profile, { introduction: introduction ? `示例 · ${introduction}` : '示例' })
  }

  const authors = new Set(invented.map(({ userId }) => userId))
  const { id: categoryId } = readings.category(testimonials)
  for (const article of readingsOf(entries.filter(entry => entry.categoryId === categoryId))) {
    if (authors.has(article.userId))
      articles.records.updateQuietly(article, { summary: `示例 · ${article.summary}` })
  }
}
