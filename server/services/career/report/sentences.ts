import { marked } from '@domain/marked'
import { once } from '../../../once'
import texts from '../texts/reportSentences.md?raw'

interface Sentence { conditions: string[], text: string }

/** Sentences by what they speak of. Each has its conditions, and gaps for what is known. */
const sections = once(() => new Map(marked(texts, '#', '* ?').map(section => [section.fields[0], {
  sentences: section.below('*').map(({ fields }): Sentence => ({ conditions: fields.slice(0, -1), text: fields.at(-1)! })),
  rules: section.below('?').map(({ fields }) => fields),
}])))
export const sentencesOf = (section: string) => sections().get(section)!.sentences
export const rulesOf = (section: string) => sections().get(section)!.rules

export type Known = Record<string, string | number | undefined>

const gaps = (text: string) => [...text.matchAll(/\{(\w+)\}/g)].map(([, name]) => name)
const isFillable = (text: string, known: Known) => gaps(text).every(name => known[name] !== undefined && known[name] !== '')
const filled = (text: string, known: Known) => text.replace(/\{(\w+)\}/g, (_, name) => String(known[name]))

/** All sentences that are true, in the order in which they were written. */
const allOf = (section: string, facts: Set<string>, known: Known) =>
  sentencesOf(section)
    .filter(
      ({ conditions, text }) =>
        conditions.every(one => facts.has(one)) && isFillable(text, known),
    )
    .map(sentence => ({ ...sentence, text: filled(sentence.text, known) }))

/** The texts of all true sentences that are about one thing. */
export const allAbout = (about: string, section: string, facts: Iterable<string>, known: Known) =>
  allOf(section, new Set(facts), known)
    .filter(({ conditions }) => conditions.includes(about))
    .map(({ text }) => text)

/** The true sentence that says most about this very case; between equals the plan decides. */
export function sentence(section: string, facts: Iterable<string>, known: Known, seed: number) {
  const all = allOf(section, new Set(facts), known)
  const most = Math.max(...all.map(({ conditions }) => conditions.length))
  const closest = all.filter(({ conditions }) => conditions.length === most)
  return closest[seed % closest.length]?.text ?? ''
}
