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

/** "腰也不太好" is 腰不好. */
const bare = (text: string) => text.replace(/[也都就又太]|有点/g, '')

/** An ailment that a text speaks of, and what to say about it. */
export function ailmentIn(said: string) {
  for (const { conditions: [words], text } of sentencesOf('health')) {
    const word = words.split('、').find(word => bare(said).includes(word))
    if (word)
      return text.replace('{word}', word)
  }
  return ''
}

/** A word to whoever speaks of an ailment: first a doctor, then the job. */
export const healthIn = ({ reason, effort }: ReportFacts) => ailmentIn(`${reason}。${effort}`)
