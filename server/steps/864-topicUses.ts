import type { Step } from '.'

/**
 * Each review of an article counted as another post about its topics, and those of refused texts stayed: some name
 * people, and were offered to others.
 */
export const change: Step = ({ articles, questions, topics }) => {
  const refused = [...articles.records.find({ status: 2 }), ...questions.records.find({ status: 0 })]
  const published = articles.records
    .find({ linkId: 0, status: [1, 3] })
    .filter(({ gmtPublish, status }) => gmtPublish || status === 1)
  const standing = [...published, ...questions.records.find({ status: [1, -1] })].flatMap(post => post.topics)
  const counts = new Map<string, number>()
  standing.forEach(name => counts.set(name, (counts.get(name) ?? 0) + 1))
  for (const { id, name, uses } of topics.records.find()) {
    const counted = Math.min(uses, counts.get(name) ?? 0)
    if (!counted && refused.some(post => post.topics.includes(name)))
      topics.records.remove({ id })
    else
      topics.records.update(id, { uses: counted })
  }
}
