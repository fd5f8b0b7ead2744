import type { Lang } from '@domain/records'
import type { Pair, Translate } from './words'
import { jobs } from '@domain/tables/jobs'
import { lazy } from '../../../utils/lazy'
import { commonNames } from './common'
import departments from './departments.tsv?raw'
import languages from './languages.tsv?raw'
import otherJobs from './otherJobs.tsv?raw'
import trades from './trades.tsv?raw'
import usualJobs from './usualJobs.tsv?raw'
import { dictionary, namePairs } from './words'

/** Jobs in both languages. usualJobs.tsv comes before the app's own table, which translates "Buyer" as 买手. */
const jobNames = (): Pair[] => [
  ...namePairs(usualJobs),
  ...jobs.map(({ nameThree, nameThreeEn }) => [nameThree, nameThreeEn] as const),
  ...namePairs(otherJobs),
]

/** What may precede a job: a rank, trade, place, department or language. The longest come first. */
const prefixes = lazy(() => {
  const pairs = [trades, departments, languages].flatMap(namePairs)
  return [0, 1].map(from => pairs.toSorted((a, b) => b[from].length - a[from].length))
})
const isLanguage = (name: string) => /语文?$/.test(name)

/**
 * Puts a prefix before a translated job: "Deputy" before "Store Manager". Returns undefined if the job can't have this
 * prefix.
 */
function withPrefix([chinese, english]: Pair, job: string, to: Lang) {
  if (!to) {
    // A Japanese Chef cooks Japanese food: only teachers get the language.
    if (isLanguage(chinese) && !/[教老]师|家教/.test(job))
      return
    return job.startsWith(chinese) ? job : chinese + job
  }
  // A 产品经理助理 assists a 产品经理, so that nothing can precede "Assistant to …".
  if (job.startsWith('Assistant to '))
    return
  return ` ${job}`.includes(` ${english} `) ? job : `${english} ${job}`.replace(/(\b\w+) \1\b/, '$1')
}

/** Translates a title by its parts: 副店长 as Deputy Store Manager, 药店店员 as Pharmacy Shop Assistant, and back. */
function translateParts(title: string, to: Lang, find: Translate) {
  // The translation of the title from each position on. The loop begins at the end, so that nothing is translated
  // twice.
  const translations: (string | undefined)[] = []
  for (let start = title.length - 1; start >= 0; start--) {
    const rest = title.slice(start)
    translations[start] = find(rest, to) ?? prefixes()[1 - to].map((pair) => {
      const first = to ? pair[0] : `${pair[1]} `
      const job = rest.startsWith(first) && translations[start + first.length]
      return job ? withPrefix(pair, job, to) : undefined
    }).find(Boolean)
  }
  return translations[0]
}

/** Endings that people often leave out: 行政 is short for 行政专员. */
const endings = [[' Specialist'], ['专员', '员', '师', '工程师']]
/** Titles that mean something else with an ending: a 书记 is no 书记员, and 社区服务 isn't the work of a 服务员. */
const withoutEnding = /^(?:书记|服务|管理|消防|公务|运动|护理|辅导|实验)$/

const assistants: Record<string, string> = { 助理: ' Assistant', 学徒: ' Apprentice' }

/** Translates interns and assistants by their job: 用户运营实习生 as User Operations Intern, and back. */
function translateIntern(title: string, to: Lang, find: Translate) {
  const [, first, last, rank] = /^(?:实习(.+)|(.+?)(助理|学徒|[（(]?实习生?[）)]?| intern))$/i.exec(title) ?? []
  const job = first ?? last
  if (!job)
    return
  // Some areas are only known by their managers or engineers: 市场实习生 is translated by 市场经理.
  const translation = find(job, to)
    ?? find(job + [' Manager', '经理'][to], to)?.replace(/ Manager$|经理$/, '')
    ?? find(job + [' Engineer', '工程师'][to], to)?.replace(/工程师$/, '')
  const field = translation?.replace(/ (?:Specialist|Representative)$|(?<=.)专员$|(?<=开发)工程师$/, '')
  return field && field + (assistants[rank] ?? ['实习生', ' Intern'][to])
}

/**
 * Returns a function that translates job titles by these names. Where a name has several meanings, the first one
 * counts.
 */
function titleTranslator(names: () => readonly Pair[]): Translate {
  const translate = dictionary(names)
  // An added ending must not turn a job into that of an engineer.
  const job: Translate = (name, to) => translate(name, to) ?? (name.length > 1 && !withoutEnding.test(name)
    ? endings[to].map(ending => translate(name + ending, to)).find(found => found && !/\bEngineer$/.test(found))
    : undefined)
  const title: Translate = (name, to) => translateParts(name, to, job)
  // Longer texts are no titles.
  return (name, to) => name.length < 60 ? title(name.trim(), to) ?? translateIntern(name.trim(), to, title) : undefined
}

/** Translates the titles of jobs. */
export const translateJob = titleTranslator(() => [...jobNames(), ...commonNames()])
/** Translates roles in groups: here a 班长 leads a school class, and a Director a department. */
export const translateRole = titleTranslator(() => [...commonNames(), ...jobNames()])
