/*
 * Puts the prefix 示例 before the introductions of sample users, then before the summaries of their
 * articles in one category of readings. The profiles found in the first half decide in the second
 * whose articles are marked.
 */
import type { Step } from '.'
import { canSignIn } from '../services/people/users'
import { testimonials } from '../services/projects/readings'

/** Marks sample users as 示例 in their introduction, and their reports on projects in the summary. */
export const fill: Step = ({ articles, profiles, readings, store, users }) => {
  const entries = store.records('readingEntry').find()
  const articlesOf = (listed: typeof entries) => articles.records.find({ id: listed.map(({ articleId }) => articleId) })
  const writers = new Set(articlesOf(entries).map(({ userId }) => userId))
  // Sample users can't sign in, and either have a picture under "sample/" or wrote an article in
  // any category of readings.
  const sampleProfiles = profiles.records.find({ ifLogOff: 0 }).filter(({ userId }) => {
    const user = users.records.get(userId)!
    return !canSignIn(user) && (user.headImg.startsWith('sample/') || writers.has(userId))
  })
  for (const profile of sampleProfiles) {
    // "爱画画（示例）" becomes "示例 · 爱画画"; "（示例）" alone leaves nothing, so it becomes 示例 without a
    // separator.
    const introduction = profile.introduction.replace('（示例）', '')
    profiles.records.updateQuietly(profile, { introduction: introduction ? `示例 · ${introduction}` : '示例' })
  }

  const sampleUserIds = new Set(sampleProfiles.map(({ userId }) => userId))
  const { id: categoryId } = readings.category(testimonials)
  for (const article of articlesOf(entries.filter(entry => entry.categoryId === categoryId))) {
    if (sampleUserIds.has(article.userId))
      articles.records.updateQuietly(article, { summary: `示例 · ${article.summary}` })
  }
}
