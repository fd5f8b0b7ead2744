import type { ReportFacts } from './facts'
import { rulesOf, sentencesOf } from './sentences'

/** What its user is afraid of, in their own words, and whether the job really has it. */
export function worryIn({ reason, effort }: ReportFacts, facts: Set<string>) {
  const [[fears, calm], ...topics] = rulesOf('worry').map(fields => fields.map(field => field.split('、')))
  for (const said of `${reason}。${effort}`.replace(/哪怕|恐怕|可怕/g, '').split(/[。！？!?\n；;]/)) {
    if (!fears.some(word => said.includes(word)) || calm.some(word => said.includes(word)))
      continue
    const found = topics
      .map(([[name], words, cases, mark]) => ({
        name,
        words,
        cases,
        canTry: !!mark,
        at: Math.min(...words.map(word => said.indexOf(word)).filter(at => at >= 0)),
      }))
      .filter(({ at }) => at < Infinity)
      .sort((a, b) => a.at - b.at)
    // "怕转行以后降薪" is afraid for the money.
    const topic = found.find(({ name }) => name !== '转行') ?? found[0]
    if (topic)
      return { ...topic, said: said.trim().replace(/^(?:可是|不过|但是?|就是|只是)/, ''), isTrue: topic.cases.some(one => facts.has(one)) }
  }
}
export type Worry = NonNullable<ReturnType<typeof worryIn>>

/** A word to whoever speaks of an ailment: first a doctor, then the job. */
export function healthIn({ reason, effort }: ReportFacts) {
  for (const { conditions: [words], text } of sentencesOf('health')) {
    const word = words.split('、').find(word => `${reason}${effort}`.includes(word))
    if (word)
      return text.replace('{word}', word)
  }
  return ''
}
