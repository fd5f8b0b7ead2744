import type { EntryFacts } from '@domain/writing'
import type { Group } from './drafts'
import { formatDate } from '@domain/dates'
import { isFreelance } from '@domain/resumes/breaks'
import { escapeHtml } from '@domain/richText'
import { jobAt, professionOf, roleSaid, titleMeant } from '../professions/professions'
import { entries, holds, isEnglish, rowFor, trades } from './drafts'
import { englishSentences, plainly, sentenceFor } from './keywords'
import { pointsOf, tellerOf, unlisted } from './told/points'
import { reworded } from './wording'
import { aroundQuotations } from './wordLists'

declare module '../aiTasks' {
  interface AiTaskTypes {
    /** A model also gets the instruction itself. */
    ghostwriting: { facts: EntryFacts & { instruction?: string }, text: string }
  }
}

/** 实习工作经历 can be either. */
const isInternship = ({ workYear, title, jobName, role }: EntryFacts) =>
  workYear === '在校生' || /实习(?!工作)|intern/i.test(title + jobName + role)

function entryKind(facts: EntryFacts) {
  const [chinese, english] = (
    {
      practice: isInternship(facts) ? ['实习', 'internship'] : ['工作', 'job'],
      research: ['研究', 'research'],
      schoolyard: ['校园活动', 'campus'],
      pioneer: ['创业', 'business'],
    } as Partial<Record<EntryFacts['section'], string[]>>
  )[facts.section] ?? ['项目', 'project']
  return entries.find(({ name }) => name === (facts.inEnglish ? english : chinese))!
}

/** Elsewhere the job is what somebody wants, and not what they did there. */
const isOwnWork = ({ section }: EntryFacts) => ['practice', ''].includes(section)

/** The kind of work that the role or the job names; without them the one that two keywords point to. */
function tradeOf(facts: EntryFacts) {
  const { name, jobName, role, category, keywords, inEnglish } = facts
  const known = trades.filter(trade => isEnglish(trade) === inEnglish && trade.words.length)
  for (const text of [role, jobName].filter(Boolean)) {
    const job = jobAt(name, text)
    const meant = job ? [job.nameThree, professionOf(job).nameTwo, professionOf(job).nameThree] : []
    const fitting = known.filter(({ categories, words }) =>
      categories.some(name => meant.includes(name)) || (!job && words.some(word => holds(text, word))))
    const named = fitting.find(({ words }) => words.some(word => holds(text, word))) ?? fitting[0]
    if (named)
      return { trade: named, isOwnWork: isOwnWork(facts) }
  }
  const pointing = (trade: Group) => [...keywords, category].filter(word => rowFor(word, trade)).length
  const trade = known.toSorted((a, b) => pointing(b) - pointing(a))[0]
  return { trade: pointing(trade) > 1 ? trade : undefined, isOwnWork: false }
}

/** Questions that are left beside what the user has told. */
const mostQuestions = 2
const questionsIn = (text: string) => text.split('【').length - 1

/** As much of a sentence as asks no more than that. */
function upTo(questions: number, sentence: string) {
  const clauses = sentence.split('，')
  while (clauses.length && questionsIn(clauses.join('，')) > questions) clauses.pop()
  return clauses.join('，')
}

/** Where and as what it was, with questions about it. */
function openingOf(facts: EntryFacts) {
  const { jobName } = facts
  // 食堂 is no title, and who works for themselves isn't employed there.
  const role = roleSaid(facts.role) === facts.role ? facts.role : ''
  const name = isFreelance(facts.name) ? '' : facts.name
  const known: Record<string, string> = { name, role, job: /学生|研究生|博士生/.test(jobName) ? '' : titleMeant(jobName) }
  const isKnown = (need: string) => need === '-' || !!known[need]
  const { sentence } = entryKind(facts).patterns.find(({ needs }) => needs.every(isKnown))!
  return sentence.replace(/\{(\w+)\}/g, (_, fact: string) => known[fact])
}

/** What everybody of a trade can be asked. The treasurer of a choir does no company's books. */
const usual = ({ trade, isOwnWork }: ReturnType<typeof tradeOf>) =>
  isOwnWork ? trade!.patterns.filter(({ needs }) => needs[0] === '-').map(({ sentence }) => sentence) : []

/** Not of a name such as iOS. */
const capital = (line: string) => line.replace(/^[a-z]+\b/, word => word[0].toUpperCase() + word.slice(1))

/** I look after 12 patients: what was done is reworded already. */
const present = /^I (?!.*\bI\b)(?:also |usually |often )?(?!(?:am|was|have|had|can|could|will|would|do|did|never|only|like|love|want|think|feel|hope|need|must|should|may|might)\b)/

function englishLines(facts: EntryFacts, keywords: string[]) {
  const found = tradeOf(facts)
  const own = unlisted(facts.told)
    .split(/[\n。；;]|\.\s/)
    // On a phone few write themselves with a capital.
    .map(line => line.trim().replace(/\bi(?=[ '’])/g, 'I'))
    .filter(Boolean)
    .map(line => capital(reworded(line).replace(present, '')))
  const asked = englishSentences(keywords, found.trade).map(capital)
  return own.length ? [...own, ...asked] : [openingOf(facts), ...(asked.length ? asked : usual(found))]
}

function chineseLines(facts: EntryFacts, keywords: string[]) {
  const work = facts.role || (isOwnWork(facts) ? facts.jobName : '')
  const teller = tellerOf(work)
  const found = tradeOf(facts)
  const asked = (keyword: string) => sentenceFor(keyword, found.trade, teller)
  const lines = pointsOf(facts.told, work)
  if (!lines.length)
    return [openingOf(facts), ...(keywords.length ? keywords.map(asked) : usual(found))]
  for (const keyword of keywords) {
    const plain = plainly(keyword, teller)
    if (!lines.some(line => holds(line, keyword) || holds(line, plain)))
      lines.push(upTo(mostQuestions - questionsIn(lines.join()), asked(keyword)) || plain)
  }
  return lines
}

const yearsAgo = ['今年', '去年', '前年']
/** A resume is read for longer than 去年 stays true. More than 去年 and 和去年一样 speak of the entry's years. */
const lastYear = /(?<![比较过如当以之大])(?<![跟和同与](?=.{2}[^，；。]{0,4}(?:比|一样|差不多|持平|相同)))(?:今年|去年|前年)(?![轻纪龄级])/g
const dated = (line: string) => aroundQuotations(line, text =>
  text.replace(lastYear, said =>
    `${Number(formatDate(new Date()).slice(0, 4)) - yearsAgo.indexOf(said)}年`))

/** A draft for the description of an entry: what the user has said, and questions where only they know more. */
export function ghostwrite(facts: EntryFacts) {
  const keywords = [...new Set(facts.keywords)].slice(0, 6)
  const lines = facts.inEnglish ? englishLines(facts, keywords) : chineseLines(facts, keywords)
  return `<ul>${[...new Set(lines.map(dated))].map(line => `<li>${escapeHtml(line)}</li>`).join('')}</ul>`
}
