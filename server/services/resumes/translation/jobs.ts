import type { Lang } from '@domain/records'
import type { Pair, Word } from './words'
import { jobs } from '@domain/tables/jobs'
import { lazy } from '../../../lazy'
import callings from './callings.tsv?raw'
import { common } from './common'
import departments from './departments.tsv?raw'
import languages from './languages.tsv?raw'
import trades from './trades.tsv?raw'
import usualJobs from './usualJobs.tsv?raw'
import { dictionary, pairsIn } from './words'

/** What is meant most often goes before what the job table calls so: a Buyer there is a 买手. */
const jobNames = (): Pair[] => [
  ...pairsIn(usualJobs),
  ...jobs.map(({ nameThree, nameThreeEn }) => [nameThree, nameThreeEn] as const),
  ...pairsIn(callings),
]

/** What stands before a job: its rank, trade, place, department or language. The longest counts. */
const before = lazy(() => {
  const pairs = [trades, departments, languages].flatMap(pairsIn)
  return [0, 1].map(from => pairs.toSorted((a, b) => b[from].length - a[from].length))
})
const isLanguage = (name: string) => /语文?$/.test(name)

function joined([chinese, english]: Pair, job: string, to: Lang) {
  if (!to) {
    // A Japanese Chef cooks, and teaches no Japanese.
    if (isLanguage(chinese) && !/[教老]师|家教/.test(job))
      return
    return job.startsWith(chinese) ? job : chinese + job
  }
  // A 产品经理助理 assists a 产品经理.
  if (job.startsWith('Assistant to '))
    return
  return ` ${job}`.includes(` ${english} `) ? job : `${english} ${job}`.replace(/(\b\w+) \1\b/, '$1')
}

/** 副店长 as Deputy Store Manager and 药店店员 as Pharmacy Shop Assistant, and back. */
function composed(title: string, to: Lang, find: Word) {
  // What the title says from each place on, found from its end, so that nothing is read twice.
  const known: (string | undefined)[] = []
  for (let start = title.length - 1; start >= 0; start--) {
    const rest = title.slice(start)
    known[start] = find(rest, to) ?? before()[1 - to].map((pair) => {
      const first = to ? pair[0] : `${pair[1]} `
      const job = rest.startsWith(first) && known[start + first.length]
      return job ? joined(pair, job, to) : undefined
    }).find(Boolean)
  }
  return known[0]
}

/** How jobs end, where people often leave that out: 行政 is an 行政专员. */
const endings = [[' Specialist'], ['专员', '员', '师', '工程师']]
/** With an ending these mean something else: a 书记 is no 书记员, and 社区服务 makes nobody a waiter. */
const whole = /^(?:书记|服务|管理|消防|公务|运动|护理|辅导|实验)$/

const assisting: Record<string, string> = { 助理: ' Assistant', 学徒: ' Apprentice' }

/** 用户运营实习生 as User Operations Intern and 外贸业务助理 as Foreign Trade Sales Assistant, by the job it leads to, and back. */
function learning(title: string, to: Lang, find: Word) {
  const [, first, last, rank] = /^(?:实习(.+)|(.+?)(助理|学徒|[（(]?实习生?[）)]?| intern))$/i.exec(title) ?? []
  const job = first ?? last
  if (!job)
    return
  // Somebody's 市场经理 has interns in marketing.
  const known = find(job, to)
    ?? find(job + [' Manager', '经理'][to], to)?.replace(/ Manager$|经理$/, '')
    ?? find(job + [' Engineer', '工程师'][to], to)?.replace(/工程师$/, '')
  const field = known?.replace(/ (?:Specialist|Representative)$|(?<=.)专员$|(?<=开发)工程师$/, '')
  return field && field + (assisting[rank] ?? ['实习生', ' Intern'][to])
}

function titles(names: () => readonly Pair[]): Word {
  const known = dictionary(names)
  // Nobody is made an engineer by that.
  const job: Word = (name, to) => known(name, to) ?? (name.length > 1 && !whole.test(name)
    ? endings[to].map(ending => known(name + ending, to)).find(found => found && !/\bEngineer$/.test(found))
    : undefined)
  const title: Word = (name, to) => composed(name, to, job)
  // No title is longer.
  return (name, to) => name.length < 60 ? title(name.trim(), to) ?? learning(name.trim(), to, title) : undefined
}

/** What people call their work. */
export const calling = titles(() => [...jobNames(), ...common()])
/** What somebody was among others: a 班长 leads a class here, and a Director a department. */
export const role = titles(() => [...common(), ...jobNames()])
