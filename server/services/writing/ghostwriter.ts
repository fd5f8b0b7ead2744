import type { SectionKey } from '@domain/resumes/sections'
import { escapeHtml } from '@domain/richText'
import { jobMeant, professionOf, titleMeant } from '../professions/professions'
import drafts from './drafts.md?raw'
import { reworded } from './wording'

/** What the user says about an entry of a resume. */
export interface EntryFacts {
  section: SectionKey | ''
  /** A company, or the name of a project, a study or an activity. */
  name: string
  role: string
  /** What kind of project or activity it was. */
  category: string
  /** The job that the resume is for. */
  jobName: string
  workYear: string
  keywords: string[]
  /** What they did, in their own words. */
  told: string
  inEnglish: boolean
}

declare module '../making' {
  interface Works {
    ghostwriting: { facts: EntryFacts, text: string }
  }
}

/** A sentence, and what has to be known or said for it. Only the user knows what stands in 【】. */
interface Pattern {
  needs: string[]
  sentence: string
}
interface Group {
  name: string
  categories: string[]
  words: string[]
  patterns: Pattern[]
}

const listed = (text = '') => text.split(',').filter(Boolean)

/** "=" begins a kind of entry, "#" a kind of work: its categories of jobs, and words by which it shows. */
const [entries, trades] = ['=', '#'].map(mark =>
  drafts
    .trim()
    .split(/^(?=[=#] )/m)
    .filter(part => part.startsWith(mark))
    .map((part): Group => {
      const [head, ...lines] = part.trim().split('\n')
      const [name, categories, words] = head.slice(2).split(' | ')
      return {
        name,
        categories: listed(categories),
        words: listed(words),
        patterns: lines.map((line) => {
          const [needs, sentence] = line.slice(2).split(' | ')
          return { needs: listed(needs), sentence }
        }),
      }
    }),
)

const inAnyWork: Pattern = { needs: [], sentence: '{word}: [what exactly you did], with [what result]' }

const isEnglish = ({ name }: Group) => /^[a-z]/.test(name)
const holds = (text: string, word: string) => text.toLowerCase().includes(word.toLowerCase())

function entryKind({ section, workYear, jobName, role, inEnglish }: EntryFacts) {
  const isInternship = workYear === '在校生' || /实习|intern/i.test(jobName + role)
  const [chinese, english] = (
    {
      practice: isInternship ? ['实习', 'internship'] : ['工作', 'job'],
      research: ['研究', 'research'],
      schoolyard: ['校园活动', 'campus'],
      pioneer: ['创业', 'business'],
    } as Partial<Record<SectionKey | '', string[]>>
  )[section] ?? ['项目', 'project']
  return entries.find(({ name }) => name === (inEnglish ? english : chinese))!
}

/** Of a keyword such as 写病历 the sentence takes 病历: it has a verb of its own. */
const verbs = /^(?:[写做查改画拉定管教修]|控制|处理|负责|整理|完成|减少|降低)(?=.{2})/

/** The row of a kind of work that a keyword points to, and how the sentence calls it. */
function rowFor(word: string, { patterns }: Group) {
  const hits = patterns
    .flatMap(pattern => pattern.needs.map(need => ({ pattern, need: need.split('=') })))
    .filter(({ need: [said] }) => (said === 'A-Z' ? /^[\w+#. ]+$/.test(word) : holds(word, said)))
    .sort((a, b) => Number(a.need[0] === 'A-Z') - Number(b.need[0] === 'A-Z') || b.need[0].length - a.need[0].length)
  const [hit] = hits
  const bare = word.replace(verbs, '')
  return hit && { pattern: hit.pattern, word: hit.need[1] ?? (holds(bare, hit.need[0]) ? bare : word) }
}

/** The kind of work that the job or the role names; without them the one that two keywords point to. */
function tradeOf({ jobName, role, category, keywords, inEnglish }: EntryFacts) {
  const known = trades.filter(trade => isEnglish(trade) === inEnglish && trade.words.length)
  for (const text of [role, jobName].filter(Boolean)) {
    const job = jobMeant(text)
    const group = job && professionOf(job).nameTwo
    const fitting = known.filter(
      ({ categories, words }) => categories.includes(group ?? '') || (!job && words.some(word => holds(text, word))),
    )
    const named = fitting.find(({ words }) => words.some(word => holds(text, word))) ?? fitting[0]
    if (named)
      return { trade: named, isNamed: true }
  }
  const pointing = (trade: Group) => [...keywords, category].filter(word => word && rowFor(word, trade)).length
  const trade = known.toSorted((a, b) => pointing(b) - pointing(a))[0]
  return { trade: pointing(trade) > 1 ? trade : undefined, isNamed: false }
}

/** A draft for the description of an entry: what the user has said, and questions where only they know more. */
export function ghostwrite(facts: EntryFacts) {
  const { name, role, jobName, told, inEnglish } = facts
  const known: Record<string, string> = { name, role, job: titleMeant(jobName) }
  const filled = (sentence: string, words = known) => sentence.replace(/\{(\w+)\}/g, (_, fact: string) => words[fact])
  const opening = entryKind(facts).patterns.find(({ needs }) => needs.every(need => need === '-' || known[need]))!

  const own = told
    .split(/[\n。；;]|\.\s/)
    .map(line => line.trim())
    .filter(Boolean)
    .map(reworded)

  const { trade, isNamed } = tradeOf(facts)
  const common = inEnglish ? undefined : trades.find(({ name }) => name === '通用')!
  const other = common?.patterns.find(({ needs }) => needs[0] === '-') ?? inAnyWork
  const said = new Map<Pattern, string[]>()
  for (const keyword of [...new Set(facts.keywords)].slice(0, 6)) {
    const row = (trade && rowFor(keyword, trade))
      ?? (common && rowFor(keyword, common)) ?? { pattern: other, word: keyword }
    said.set(row.pattern, [...(said.get(row.pattern) ?? []), row.word])
  }
  const usual = isNamed && !said.size && !own.length ? trade!.patterns.filter(({ needs }) => needs[0] === '-') : []
  const lines = [
    filled(opening.sentence),
    ...own,
    ...[...said].map(([{ sentence }, words]) =>
      filled(sentence, { word: [...new Set(words)].join(inEnglish ? ' and ' : '、') }),
    ),
    ...usual.map(({ sentence }) => sentence),
  ]
  return `<ul>${lines.map(line => `<li>${escapeHtml(line)}</li>`).join('')}</ul>`
}
