import type { Job } from '@domain/tables/jobs'
import { cityTable } from '@domain/tables/cities'
import { jobs } from '@domain/tables/jobs'
import { parseTable } from '@domain/tables/rows'
import { lazy } from '../../utils/lazy'
import dutyTable from './duties.tsv?raw'
import internshipTable from './internships.tsv?raw'
import nearTable from './near.tsv?raw'
import wordTable from './words.tsv?raw'

const splitList = (text = '') => text.split('、').filter(Boolean)

const jobByName = new Map(jobs.map(job => [job.nameThree, job]))
const jobsNamed = (names?: string) => splitList(names).map(name => jobByName.get(name)!)

// Internships

const internships = lazy(
  () =>
    new Map(
      parseTable<{ internship: string, profession: string, also: string }>(internshipTable).map(
        ({ internship, profession, also }): [Job, Job[]] => [
          jobByName.get(internship)!,
          [...jobsNamed(profession), ...jobsNamed(also)],
        ],
      ),
    ),
)

/** The professions that an internship leads to, the likeliest first. Any other job is its own profession. */
const possibleProfessions = (job: Job) => internships().get(job) ?? [job]
export const professionOf = (job: Job) => possibleProfessions(job)[0]

const internshipFor = (profession: Job) =>
  [...internships()].find(([{ nameThree }, [likeliest]]) => nameThree.endsWith('实习生') && likeliest === profession)?.[0]

// Which job a text means

/** Longer texts contain more than a job title. */
const maxLength = 60
/** Ignores capitals, full-width forms and a final 的. */
const normalize = (text: string) =>
  text
    .slice(0, maxLength)
    .normalize('NFKC')
    .toLowerCase()
    .trim()
    .replace(/(.)的$/, '$1')
/** Ignores spaces, too. */
const keyOf = (text: string) => normalize(text).replace(/\s/g, '')

/**
 * Names of jobs, and the jobs that each can mean, the likeliest first. A name without jobs only looks like one: 火化工 has
 * nothing to do with 化工.
 */
const jobsByWord = lazy(
  () =>
    new Map([
      // Without "Specialist", "User Operations" also matches titles of interns.
      ...jobs.map((job): [string, Job[]] => [keyOf(job.nameThreeEn.replace(/(\w \w+) Specialist$/, '$1')), [job]]),
      ...parseTable<{ word: string, jobs: string }>(wordTable).map(({ word, jobs }): [string, Job[]] => [
        keyOf(word),
        jobsNamed(jobs),
      ]),
      ...jobs.map((job): [string, Job[]] => [keyOf(job.nameThreeEn), [job]]),
      ...jobs.map((job): [string, Job[]] => [keyOf(job.nameThree), [job]]),
    ]),
)
const maxWordLength = lazy(() => Math.max(...[...jobsByWord().keys()].map(({ length }) => length)))

/** Whether a text is exactly the name of a job. */
export const isJobName = (text: string) => !!jobsByWord().get(keyOf(text))?.length

/** Words around a job title that don't describe the work. */
const fillers = lazy(
  () =>
    new Set([
      ...'应届生 应届 零基础 实习生 实习 兼职 小姐姐 小哥 阿姨 大叔 师傅 学徒 人员 大专 本科 专业 方向 工作 岗位 岗 相关'.split(
        ' ',
      ),
      ...'高级 资深 中级 初级'.split(' '),
      ...'我 怎么 哪里 想做 想当 想找 找个 做 当 跑 干 搞 学 招'.split(' '),
      ...cityTable.map(({ cityName }) => cityName),
    ]),
)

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

/** Whether jobs belong to many trades, as 研究员 and 总监 do. */
const spanManyTrades = (meant: Job[]) => new Set(meant.map(({ nameOne }) => nameOne)).size > 2

/**
 * The jobs for the most telling job title in a text. Unambiguous ones come first, then the one that ends last, then the
 * longest. For an ambiguous one, the rest of the text decides, as in 软件研发工程师.
 */
function jobsOfBestTitle(text: string): Job[] | undefined {
  const splitsWord = (place: number) => /^[a-z0-9+#]{2}$/.test(text.slice(Math.max(place - 1, 0), place + 1))
  let ambiguous: { meant: Job[], rest: string } | undefined
  for (let end = text.length; end > 1; end--) {
    for (let start = Math.max(end - maxWordLength(), 0); start < end - 1; start++) {
      const found = splitsWord(start) || splitsWord(end) ? undefined : jobsByWord().get(text.slice(start, end).replace(/\s/g, ''))
      if (found?.length === 1)
        return found
      // A name without jobs hides those inside it: a 健身指导员 isn't a 导员.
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
/** What the user doesn't want or hasn't done, up to the next part of the text: 不用打电话的. */
const deniedParts = new RegExp([
  `(?:${negations})[${verbs}]{0,5}[^${verbs}${separators}][^${separators}]{0,20}?(?=[的类${separators}想只但而就改找是做当不没]|$)[的类]?`,
  `[^${separators}]{1,8}[以之]外的?`,
].join('|'), 'g')

/** The jobs that are named in a text, the likeliest first. */
export function jobsIn(text: string): Job[] {
  const exact = jobsByWord().get(keyOf(text))
  if (exact)
    return exact
  const remaining = normalize(text).replace(deniedParts, ' ')
  const parts = remaining
    // 炊事员兼司机 is mainly a cook.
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
  if (!spanManyTrades(found) || jobsWithoutFiller(keyOf(text)))
    return found
  // A 安全主管 leads 安全员, so it is treated as one.
  return jobsByWord().get(keyOf(text).replace(/(?<!服务)(?:主管|经理|总监|[部组]长)$/, '员')) ?? []
}

/** Whether a text can mean several jobs, and the words before the job title don't help, as in 围棋老师. */
export function isAmbiguousJob(text: string) {
  const key = keyOf(text)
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
  const name = keyOf(place.replace(/(?:科技|技术|网络|信息){0,3}(?:股份|集团)?(?:有限)?(?:责任)?公司$/, ''))
  for (let start = Math.max(name.length - 8, 0); start < name.length; start++) {
    const [both, ...others] = jobsByWord().get(name.slice(start) + keyOf(role)) ?? []
    if (both && !others.length)
      return both
  }
  const meant = jobsIn(role)
  const jobOfPlace = meant.length > 1 ? jobMeant(name) : undefined
  const isLikely = (job: Job) => job === jobOfPlace || (!spanManyTrades(meant) && job.nameTwo === jobOfPlace?.nameTwo)
  return meant.some(isLikely) ? jobOfPlace : jobMeant(role)
}

/** Texts that describe an activity, and not a job title. */
const activity = /的$|^照顾|^想?(?:[做当炒剪跑搞卖修送烧洗]|打(?!荷)|开(?!发)|干(?![部事])|理(?!财)).*(?<![员师工手人长生家商理徒]|老板)$/
const activityVerb = /^想?(?:[做搞]|当(?![代班地铺]))(?=..)/
/** A job title for use in a sentence. 开货车 becomes the name of that job, and 当老师 becomes 老师. */
export function jobTitleFor(text: string) {
  const isDoing = activity.test(text)
  // 做设计 can mean several jobs.
  if (activityVerb.test(text) && (!isDoing || jobsMeant(text).length > 1))
    return text.replace(activityVerb, '').replace(/的$/, '')
  return (isDoing && jobMeant(text)?.nameThree) || text
}

const workplaces = /^(?:支教|食堂|厨房|后厨|仓库|车间|工地|财务|后勤|办公室|门店|柜台|果园|农场)$/
/** A user who has opened a restaurant is its owner, not a waiter. */
const ownBusiness = /^开.*(?:[店馆铺厂]|超市|公司|诊所|民宿|餐厅|小卖部|工作室)的?$/
/** A role in a form that can follow 做 in a resume: 食堂 becomes 食堂工作, and 卖橙子 becomes 卖橙子的工作. */
export function roleInSentence(role: string) {
  if (ownBusiness.test(role))
    return '老板'
  const title = jobTitleFor(role)
  // 做装修 doesn't mean 装修项目经理.
  const isPromotion = title.endsWith('项目经理') && !role.includes('经理')
  if (!isPromotion && (title !== role || !(workplaces.test(role) || activity.test(role))))
    return title
  return workplaces.test(role) ? `${role}工作` : `${role.replace(/^做|的$/g, '')}的工作`
}

/** Whether a job title contains this word: 土木工程师 doesn't contain 木工, nor 自动化工程师 化工. */
export const containsWord = (name: string, word: string) =>
  (word.endsWith('工') ? name.replaceAll('工程', '') : name).includes(word)

/**
 * Suggestions while a text is being typed: the jobs that it means, those with the text in their title, and those with a
 * name that begins with it.
 */
export function searchJobs(text: string, limit = 50) {
  const key = keyOf(text)
  if (!key)
    return []
  const containing = jobs
    .filter(({ nameThree }) => containsWord(keyOf(nameThree), key))
    .sort((a, b) => keyOf(a.nameThree).indexOf(key) - keyOf(b.nameThree).indexOf(key))
  const beginning = [...jobsByWord()].filter(([word]) => word.startsWith(key)).flatMap(([, jobs]) => jobs)
  return [...new Set([...jobsMeant(text), ...containing, ...beginning])].slice(0, limit)
}

// Similar jobs

const nearRows = lazy(
  () =>
    new Map(
      parseTable<Record<'level' | 'name' | 'near3' | 'near2' | 'near1', string>>(nearTable).map(
        ({ level, name, near3, near2, near1 }) => [level + name, [near3, near2, near1].map(splitList)],
      ),
    ),
)
/** Drivers are listed with office jobs, but aren't similar to them. */
const jobsInGroups = (names: string[]) => jobs.filter(({ nameTwo, nameThree }) => names.includes(nameTwo) && nameThree !== '司机')
const similarCache = new Map<Job, Job[][]>()

/** Other jobs for which a user with this job could apply, in groups from the most to the least similar. */
export function similarJobs(job: Job): Job[][] {
  const profession = professionOf(job)
  const cached = similarCache.get(profession)
  if (cached)
    return cached
  const specific = nearRows()
    .get(`3${profession.nameThree}`)
    ?.map(names => jobsNamed(names.join('、')))
  const groups = specific ?? [[profession.nameTwo], ...(nearRows().get(`2${profession.nameTwo}`) ?? [])].map(jobsInGroups)
  const near = groups.map(group => group.filter(other => other !== profession))
  similarCache.set(profession, near)
  return near
}

/** The distance between two jobs: 0 for the same profession, `Infinity` if they have nothing in common. */
export function jobDistance(wanted: Job, other: Job) {
  const [profession, ...also] = possibleProfessions(other)
  if (professionOf(wanted) === profession)
    return 0
  // 管培生 is both a job and the name of its group, so it can be any job in the group.
  const isWholeGroup = wanted.nameThree === wanted.nameTwo && wanted.nameTwo === other.nameTwo
  if (isWholeGroup || also.includes(professionOf(wanted)))
    return 1
  return similarJobs(wanted).findIndex(group => group.includes(profession)) + 1 || Infinity
}

/** Endings of job titles that describe the rank, not the work. */
const rank = /(?:专员|助理|代表|工程师|经理|员|实习生)$/

const isLeader = ({ nameThree }: Job) => /主管$|总监$|^首席|主任$|(?<!班组)长$|(?<!产品|项目|客户|投资)经理$/.test(nameThree)

/**
 * Whether a job is the other one, or a special form of it: 总账会计 is a 会计, and 护士长 a 护士. An ordinary job is no form of a
 * leading one, and a leading job no form of an assistant's.
 */
export function isKindOf(job: Job, other: Job) {
  const work = other.nameThree.replace(rank, '')
  const steps = jobDistance(job, other)
  const differsInRank = isLeader(job) ? other.nameThree.endsWith('助理') : isLeader(other)
  return steps === 0 || (steps === 1 && !differsInRank && work.length > 1 && professionOf(job).nameThree.includes(work))
}

/**
 * All jobs that a name can refer to, including special forms: 店长 can also be the manager of a restaurant, and HR an
 * assistant.
 */
export function jobsWithSameName(text: string) {
  const key = keyOf(text)
  const meant = jobsMeant(text)
  const trades = meant.map(({ nameOne }) => nameOne)
  const unambiguous = [...jobsByWord()].filter(([word, found]) => word.endsWith(key) && found.length === 1)
  const jobsWithName = new Set(unambiguous.flatMap(([, found]) => found))
  const isCalled = (job: Job) => jobsWithName.has(job) && (spanManyTrades(meant) || trades.includes(job.nameOne))
  return jobs.filter(job => isCalled(professionOf(job)) || meant.some(other => isKindOf(job, other)))
}

// Duties, tools and certificates

/**
 * What people do in a job, their tools and certificates, and the units in which results are counted. A list is empty if
 * nothing is typical.
 */
export interface JobData {
  duties: string[]
  tools: string[]
  certificates: string[]
  counted: string[]
}

const workByJob = lazy(
  () =>
    new Map(
      parseTable<Record<'level' | 'name' | keyof JobData, string>>(dutyTable).map(
        ({ level, name, duties, tools, certificates, counted }): [string, JobData] => [
          level + name,
          {
            duties: splitList(duties),
            tools: splitList(tools),
            certificates: splitList(certificates),
            counted: splitList(counted),
          },
        ],
      ),
    ),
)

/** The data for this very job or its profession. Undefined if there are only data for its group. */
export const ownJobDataOf = (job: Job) =>
  workByJob().get(`3${job.nameThree}`) ?? workByJob().get(`3${professionOf(job).nameThree}`)

export const jobDataOf = (job: Job): JobData => ownJobDataOf(job) ?? workByJob().get(`2${professionOf(job).nameTwo}`)!

/** The data for the job that a text means. If it can mean several jobs, those for their group. */
export function jobDataFor(text: string): JobData | undefined {
  const job = jobMeant(text)
  const common = job && jobsMeant(text).length > 1 ? workByJob().get(`2${professionOf(job).nameTwo}`) : undefined
  return common ?? (job && jobDataOf(job))
}

const isKnown = (kind: 'certificates' | 'tools') => {
  const names = lazy(() => new Set([...workByJob().values()].flatMap(work => work[kind].map(keyOf))))
  return (name: string) => names().has(keyOf(name))
}

const isKnownCertificate = isKnown('certificates')
/** How people write certificates and exams: "低压电工证" and "二建已过", but not "审核原始凭证" or "三级甲等医院". */
const certificatePatterns = [
  // By their endings: 初级会计职称, 中式烹调师
  /(?:[^凭单签验认论公保取举用]证书?|资格|职称|[从执]业|[^老讲导教]师|级[电焊社]工|[一二三四五十]级)(?=[（(]|已?通?过?$)/,
  // Short forms: 初级会计, 一建, N2
  /^(?:[初中]级会计|[一二][建造]|[CN][1-3])(?=[（(]|已?通?过?$)/,
  // 通过法考, 护考已过
  /^已?通?过.*[法护格]考试?(?=[（(]|$)|[法护格]考试?已?通?过$/,
  // 英语六级, 普通话二甲
  /[四六八]级|专[四八]|[甲乙]等(?!医)|普通话.*[一二级][甲乙]|BEC.*级|日语.{0,4}N/,
  // Unique names
  /雅思|托福|教资|软考|驾照|驾驶证|CET|TEM-\d|IELTS|TOEFL|JLPT|CATTI|ISTQB|CPA(?!P)|CFA|ACCA|[Cc]ertif/,
]

/** Whether a name is that of a certificate or an exam: 中式烹调师, PMP, CET-6. */
export const isCertificate = (name: string) =>
  isKnownCertificate(name) || certificatePatterns.some(form => form.test(name))
/** Whether a name is that of a tool: MySQL, Premiere. */
export const isTool = isKnown('tools')
