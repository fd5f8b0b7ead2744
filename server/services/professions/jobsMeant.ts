import type { Job } from '@domain/tables/jobs'
import { cityTable } from '@domain/tables/cities'
import { jobs } from '@domain/tables/jobs'
import { parseTable } from '@domain/tables/rows'
import { lazy } from '../../utils/lazy'
import { internshipFor } from './internships'
import { jobByName, jobsNamed } from './names'
import wordTable from './words.tsv?raw'

/** The maximum length of a job title. Longer texts contain more than a title. */
const maxLength = 60
/** Normalizes a text, so that capitals, full-width forms and a final 的 make no difference. */
const normalize = (text: string) => text
  .slice(0, maxLength)
  .normalize('NFKC')
  .toLowerCase()
  .trim()
  .replace(/(.)的$/, '$1')
/** Normalizes a text in the same way, and removes spaces. */
export const searchKey = (text: string) => normalize(text).replace(/\s/g, '')

/**
 * The jobs that each name can mean, the likeliest first. To teach the app another name of a job, add it to words.tsv,
 * and add texts that users have typed to the test cases in typed.tsv. A name with an empty list prevents wrong matches
 * of shorter names: 火化工 (crematorium worker) contains 化工 (chemical industry).
 */
export const jobsByWord = lazy(
  () =>
    new Map([
      // Without "Specialist", "User Operations" also matches titles of interns.
      ...jobs.map((job): [string, Job[]] => [searchKey(job.nameThreeEn.replace(/(\w \w+) Specialist$/, '$1')), [job]]),
      ...parseTable<{ word: string, jobs: string }>(wordTable).map(({ word, jobs }): [string, Job[]] => [
        searchKey(word),
        jobsNamed(jobs),
      ]),
      ...jobs.map((job): [string, Job[]] => [searchKey(job.nameThreeEn), [job]]),
      ...jobs.map((job): [string, Job[]] => [searchKey(job.nameThree), [job]]),
    ]),
)
const maxWordLength = lazy(() => Math.max(...[...jobsByWord().keys()].map(({ length }) => length)))

/** Whether a text is exactly the name of a job. */
export const isJobName = (text: string) => !!jobsByWord().get(searchKey(text))?.length

/** Words around a job title that don't describe the work. */
const fillers = lazy(() => new Set([
  ...'应届生 应届 零基础 实习生 实习 兼职 小姐姐 小哥 阿姨 大叔 师傅 学徒 人员 大专 本科 专业 方向 工作 岗位 岗 相关'.split(' '),
  ...'高级 资深 中级 初级'.split(' '),
  ...'我 怎么 哪里 想做 想当 想找 找个 做 当 跑 干 搞 学 招'.split(' '),
  ...cityTable.map(({ cityName }) => cityName),
]))

/** The jobs that a text means once filler words are removed from its ends, as few as possible. */
function jobsWithoutFiller(part: string) {
  const texts = new Set([part])
  for (const text of texts) {
    const found = jobsByWord().get(text)
    if (found)
      return found
    for (const filler of fillers()) {
      if (text.startsWith(filler))
        texts.add(text.slice(filler.length))
      if (text.endsWith(filler))
        texts.add(text.slice(0, -filler.length))
    }
  }
}

/** Whether jobs belong to many trades, like all the jobs that 研究员 or 总监 can mean. */
export const spanManyTrades = (meant: Job[]) => new Set(meant.map(({ nameOne }) => nameOne)).size > 2

/**
 * The jobs for the most telling job title in a text. Unambiguous titles come first, then the title that ends last, then
 * the longest. For an ambiguous title, the rest of the text decides, as in 软件研发工程师.
 */
function jobsOfBestTitle(text: string): Job[] | undefined {
  const splitsWord = (place: number) => /^[a-z0-9+#]{2}$/.test(text.slice(Math.max(place - 1, 0), place + 1))
  let ambiguous: { meant: Job[], rest: string } | undefined
  for (let end = text.length; end > 1; end--) {
    for (let start = Math.max(end - maxWordLength(), 0); start < end - 1; start++) {
      const found = splitsWord(start) || splitsWord(end) ? undefined : jobsByWord().get(text.slice(start, end).replace(/\s/g, ''))
      if (found?.length === 1)
        return found
      // An empty list prevents matches of shorter names: 健身指导员 contains 导员, but is another job.
      if (found && !found.length)
        break
      if (found)
        ambiguous ??= { meant: found, rest: `${text.slice(0, start)} ${text.slice(end)}` }
    }
  }
  if (!ambiguous)
    return
  const { meant, rest } = ambiguous
  const jobsOfRest = jobsOfBestTitle(rest) ?? []
  const chosen = meant.filter(job => jobsOfRest.includes(job))
  return chosen.length ? chosen : meant
}

/** Negations. 不锈钢, 不良资产, 不限经验, 不怕 and 不仅 aren't any. */
const negations = '不(?![锈良孕育限同怕嫌仅光只但错断]|动产|干胶|对称|介意)|没有?(?!经验|基础|学历|文凭|证)|无[需须]|别[让叫要再给]|除了|讨厌|拒绝|非(?=销售)'
const verbs = '想要用愿意喜爱欢再做当干会能需必去是'
const separators = '、/,;。()\\s'
/** What the user doesn't want or hasn't done: 不用打电话的 in 不用打电话的文职. */
const deniedParts = new RegExp([
  `(?:${negations})[${verbs}]{0,5}[^${verbs}${separators}][^${separators}]{0,20}?(?=[的类${separators}想只但而就改找是做当不没]|$)[的类]?`,
  `[^${separators}]{1,8}[以之]外的?`,
].join('|'), 'g')

/** The jobs that are named in a text, the likeliest first. */
export function jobsIn(text: string): Job[] {
  const exact = jobsByWord().get(searchKey(text))
  if (exact)
    return exact
  const remaining = normalize(text).replace(deniedParts, ' ')
  const parts = remaining
    // The first of several titles counts most: a 炊事员兼司机 is mainly a cook.
    .split(/[、/,()\s]+|(?<=..)兼(?![职容并顾具])/)
    .filter(Boolean)
  const found
    = parts.map(jobsWithoutFiller).find(found => found && !spanManyTrades(found))
      ?? jobsOfBestTitle(remaining)
      ?? []
  return text.includes('实习') ? [...new Set(found.map(job => internshipFor(job) ?? job))] : found
}

/**
 * The jobs that a text can mean, the likeliest first: "程序员", "hr 实习", "幼儿园的会计". 研究员 can mean several jobs, but 历史研究员
 * none of them.
 */
export function jobsMeant(text: string) {
  const found = jobsIn(text)
  if (!spanManyTrades(found) || jobsWithoutFiller(searchKey(text)))
    return found
  // A 安全主管 leads 安全员, so 安全主管 is treated like 安全员.
  return jobsByWord().get(searchKey(text).replace(/(?<!服务)(?:主管|经理|总监|[部组]长)$/, '员')) ?? []
}

/** Whether a text can mean several jobs, and the words before the job title don't help, as in 围棋老师. */
export function isAmbiguousJob(text: string) {
  const key = searchKey(text)
  const { length } = jobsMeant(text)
  const meansTheSame = (start: number) => start > 0 && jobsByWord().get(key.slice(start))?.length === length
  return length > 1 && !jobsWithoutFiller(key) && [...key].some((_, start) => meansTheSame(start))
}

/** The likeliest job that a text can mean. Undefined for titles that exist in many trades, such as 研究员 and 总监. */
export function jobMeant(text: string): Job | undefined {
  const meant = jobsMeant(text)
  return spanManyTrades(meant) ? undefined : meant[0]
}

const armedForces = /部队|某部|武警|消防|服役/
/** The job for a title at an employer, whose name often says more than the title: 前台 at 蓝天酒店, 研究员 at 省考古研究院. */
export function jobAt(place: string, role: string): Job | undefined {
  // A 班长 in the army isn't the 班长 of a factory.
  if (armedForces.test(place) && role.endsWith('班长'))
    return
  // A doctor at an animal hospital is a vet.
  if (/(?:宠物|动物)(?:医院|诊所)/.test(place) && /医[生师]$/.test(role))
    return jobByName.get('宠物医生')
  // An engineer at "某某技术有限公司" needn't be a 技术工程师.
  const name = searchKey(place.replace(/(?:科技|技术|网络|信息){0,3}(?:股份|集团)?(?:有限)?(?:责任)?公司$/, ''))
  for (let start = Math.max(name.length - 8, 0); start < name.length; start++) {
    const [both, ...others] = jobsByWord().get(name.slice(start) + searchKey(role)) ?? []
    if (both && !others.length)
      return both
  }
  const meant = jobsIn(role)
  const jobOfPlace = meant.length > 1 ? jobMeant(name) : undefined
  const isLikely = (job: Job) => job === jobOfPlace || (!spanManyTrades(meant) && job.nameTwo === jobOfPlace?.nameTwo)
  return meant.some(isLikely) ? jobOfPlace : jobMeant(role)
}
