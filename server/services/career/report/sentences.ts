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
/** Between two terms, what is to be done in this one waits for the next. */
const timed = (text: string, facts: Set<string>) => facts.has('假期') ? text.replaceAll('这学期', '下学期') : text
const filled = (text: string, known: Known) => text.replace(/\{(\w+)\}/g, (_, name) => String(known[name]))

/** What only somebody with an employer can do. */
const needsJob = /晚上和周末|用周末|每周留两个晚上|辞职|离职|上着班|边上班|下班|一天假|现在的(?:公司|单位|岗位|收入)|现在这份|现在最想离开|转岗|主管|手头的工作|公司的会计|留着现在/
export const suits = (text: string, facts: Set<string>) => !((facts.has('待业') || facts.has('自由职业')) && needsJob.test(text))

/** All sentences that are true, in the order in which they were written. */
const allOf = (section: string, facts: Set<string>, known: Known) =>
  sentencesOf(section)
    .filter(
      ({ conditions, text }) =>
        conditions.every(one => facts.has(one)) && isFillable(text, known) && suits(text, facts),
    )
    .map(sentence => ({ ...sentence, text: filled(timed(sentence.text, facts), known) }))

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
