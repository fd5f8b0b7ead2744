import type { Step } from '.'

/**
 * Topics counted each review of an article as another use. Those of rejected texts, some with people's names, were
 * still suggested to users. Corrects the counts, and deletes topics that only rejected texts have.
 */
export const change: Step = ({ articles, questions, topics }) => {
  const rejected = [...articles.records.find({ status: 2 }), ...questions.records.find({ status: 0 })]
  const published = articles.records
    .find({ linkId: 0, status: [1, 3] })
    .filter(({ gmtPublish, status }) => gmtPublish || status === 1)
  const currentTopics = [...published, ...questions.records.find({ status: [1, -1] })].flatMap(post => post.topics)
  const counts = new Map<string, number>()
  currentTopics.forEach(name => counts.set(name, (counts.get(name) ?? 0) + 1))
  for (const { id, name, uses } of topics.records.find()) {
    const currentUses = Math.min(uses, counts.get(name) ?? 0)
    if (!currentUses && rejected.some(post => post.topics.includes(name)))
      topics.records.remove({ id })
    else
      topics.records.update(id, { uses: currentUses })
  }
}
