import type { EntryFacts } from '@domain/writing'
import type { Group } from './drafts'
import { formatDate } from '@domain/dates'
import { isFreelance } from '@domain/resumes/careerBreaks'
import { escapeHtml } from '@domain/richText'
import { professionOf } from '../professions/internships'
import { jobAt } from '../professions/jobsMeant'
import { jobTitleFor, roleInSentence } from '../professions/jobTitles'
import { entries, hasWord, isEnglish, patternFor, trades } from './drafts'
import { englishSentences, plainSentence, sentenceFor } from './keywords'
import { authorWithJob, pointsOf, splitPoints } from './spoken/points'
import { reworded } from './wording/reworded'
import { aroundQuotations } from './wordLists'

declare module '../aiTasks' {
  interface AiTaskTypes {
    /** Language models also get the original instruction. */
    ghostwriting: { facts: EntryFacts & { instruction?: string }, text: string }
  }
}

/** The title 实习工作经历 is for internships and jobs, so it doesn't tell which of the two an entry is. */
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

/** Whether `jobName` is the user's work in this entry. In other sections, `jobName` is the job that the user wants. */
const isOwnWork = ({ section }: EntryFacts) => ['practice', ''].includes(section)

/** The trade of the role or the job. If both are missing or have no known trade, the trade of at least two keywords. */
function tradeOf(facts: EntryFacts) {
  const { name, jobName, role, category, keywords, inEnglish } = facts
  const sameLanguage = trades.filter(trade => isEnglish(trade) === inEnglish && trade.words.length)
  for (const text of [role, jobName].filter(Boolean)) {
    const job = jobAt(name, text)
    const categoryNames = job ? [job.nameThree, professionOf(job).nameTwo, professionOf(job).nameThree] : []
    const candidates = sameLanguage.filter(({ categories, words }) =>
      categories.some(name => categoryNames.includes(name)) || (!job && words.some(word => hasWord(text, word))))
    const best = candidates.find(({ words }) => words.some(word => hasWord(text, word))) ?? candidates[0]
    if (best)
      return { trade: best, isOwnWork: isOwnWork(facts) }
  }
  const countKeywords = (trade: Group) => [...keywords, category].filter(word => patternFor(word, trade)).length
  const trade = sameLanguage.toSorted((a, b) => countKeywords(b) - countKeywords(a))[0]
  return { trade: countKeywords(trade) > 1 ? trade : undefined, isOwnWork: false }
}

/** The maximum number of questions in a draft that also contains the user's own words. */
const maxQuestions = 2
const questionsIn = (text: string) => text.split('【').length - 1

/** Shortens a sentence so that it asks the user at most this many questions. */
function limitQuestions(questions: number, sentence: string) {
  const clauses = sentence.split('，')
  while (clauses.length && questionsIn(clauses.join('，')) > questions) clauses.pop()
  return clauses.join('，')
}

/** The first sentence, about the employer and the role, with questions to the user. */
function openingOf(facts: EntryFacts) {
  const { jobName } = facts
  // 食堂 is no job title, and freelancers have no employer.
  const role = roleInSentence(facts.role) === facts.role ? facts.role : ''
  const name = isFreelance(facts.name) ? '' : facts.name
  const values: Record<string, string> = { name, role, job: /学生|研究生|博士生/.test(jobName) ? '' : jobTitleFor(jobName) }
  const isKnown = (need: string) => need === '-' || !!values[need]
  const { sentence } = entryKind(facts).patterns.find(({ needs }) => needs.every(isKnown))!
  return sentence.replace(/\{(\w+)\}/g, (_, fact: string) => values[fact])
}

/** The general sentences of a trade. Only jobs get them: the treasurer of a choir doesn't keep a company's books. */
const generalSentences = ({ trade, isOwnWork }: ReturnType<typeof tradeOf>) =>
  isOwnWork ? trade!.patterns.filter(({ needs }) => needs[0] === '-').map(({ sentence }) => sentence) : []

/** Capitalizes the first word, but not a name such as iOS. */
const capitalized = (line: string) => line.replace(/^[a-z]+\b/, word => word[0].toUpperCase() + word.slice(1))

/** The subject in "I look after 12 patients". `reworded` already removes that of sentences in the past. */
const presentSubject = /^I (?!.*\bI\b)(?:also |usually |often )?(?!(?:am|was|have|had|can|could|will|would|do|did|never|only|like|love|want|think|feel|hope|need|must|should|may|might)\b)/

function englishLines(facts: EntryFacts, keywords: string[]) {
  const match = tradeOf(facts)
  const ownLines = splitPoints(facts.told)
    .split(/[\n。；;]|\.\s/)
    // On phones, many people write "i" for "I".
    .map(line => line.trim().replace(/\bi(?=[ '’])/g, 'I'))
    .filter(Boolean)
    .map(line => capitalized(reworded(line).replace(presentSubject, '')))
  const questions = englishSentences(keywords, match.trade).map(capitalized)
  return ownLines.length
    ? [...ownLines, ...questions]
    : [openingOf(facts), ...(questions.length ? questions : generalSentences(match))]
}

function chineseLines(facts: EntryFacts, keywords: string[]) {
  const work = facts.role || (isOwnWork(facts) ? facts.jobName : '')
  const author = authorWithJob(work)
  const match = tradeOf(facts)
  const sentenceOf = (keyword: string) => sentenceFor(keyword, match.trade, author)
  const lines = pointsOf(facts.told, work)
  if (!lines.length)
    return [openingOf(facts), ...(keywords.length ? keywords.map(sentenceOf) : generalSentences(match))]
  for (const keyword of keywords) {
    const plain = plainSentence(keyword, author)
    if (!lines.some(line => hasWord(line, keyword) || hasWord(line, plain)))
      lines.push(limitQuestions(maxQuestions - questionsIn(lines.join()), sentenceOf(keyword)) || plain)
  }
  return lines
}

const yearsAgo = ['今年', '去年', '前年']
/** Words such as 去年 become a year, as resumes are still read in later years. In comparisons such as 和去年一样 they stay. */
const lastYear = /(?<![比较过如当以之大])(?<![跟和同与](?=.{2}[^，；。]{0,4}(?:比|一样|差不多|持平|相同)))(?:今年|去年|前年)(?![轻纪龄级])/g
const withYears = (line: string) => aroundQuotations(line, text =>
  text.replace(lastYear, word =>
    `${Number(formatDate(new Date()).slice(0, 4)) - yearsAgo.indexOf(word)}年`))

/** Drafts the description of an entry from what the user has said about it, with questions about missing details. */
export function ghostwrite(facts: EntryFacts) {
  const keywords = [...new Set(facts.keywords)].slice(0, 6)
  const lines = facts.inEnglish ? englishLines(facts, keywords) : chineseLines(facts, keywords)
  return `<ul>${[...new Set(lines.map(withYears))].map(line => `<li>${escapeHtml(line)}</li>`).join('')}</ul>`
}
