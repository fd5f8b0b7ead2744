import type { Job } from '@domain/tables/jobs'
import { cityTable } from '@domain/tables/cities'
import { jobs } from '@domain/tables/jobs'
import { rows } from '@domain/tables/rows'
import { lazy } from '../../lazy'
import dutyTable from './duties.tsv?raw'
import internshipTable from './internships.tsv?raw'
import nearTable from './near.tsv?raw'
import wordTable from './words.tsv?raw'

const listed = (text = '') => text.split('、').filter(Boolean)

const byName = new Map(jobs.map(job => [job.nameThree, job]))
const named = (names?: string) => listed(names).map(name => byName.get(name)!)

// Internships

const internships = lazy(
  () =>
    new Map(
      rows<{ internship: string, profession: string, also: string }>(internshipTable).map(
        ({ internship, profession, also }): [Job, Job[]] => [
          byName.get(internship)!,
          [...named(profession), ...named(also)],
        ],
      ),
    ),
)

/** What one can become through an internship, the likeliest first; any other job is its own profession. */
const leadsTo = (job: Job) => internships().get(job) ?? [job]
export const professionOf = (job: Job) => leadsTo(job)[0]

/** The internship that leads to a profession, where there is one. */
const internshipFor = (profession: Job) =>
  [...internships()].find(([{ nameThree }, [leadsTo]]) => nameThree.endsWith('实习生') && leadsTo === profession)?.[0]

// Which job a text means

/** Longer texts tell of more than a job. */
const longest = 60
/** Capitals, full-width forms and a last 的 don't tell one text from another. */
const plain = (text: string) =>
  text
    .slice(0, longest)
    .normalize('NFKC')
    .toLowerCase()
    .trim()
    .replace(/(.)的$/, '$1')
/** Nor do blanks. */
const keyOf = (text: string) => plain(text).replace(/\s/g, '')

/**
 * What people call the jobs, and which ones they can mean by it, the likeliest first. A word without any only sounds
 * like one of them: 火化工 has nothing to do with 化工.
 */
const words = lazy(
  () =>
    new Map([
      // Interns do what a User Operations Specialist does, too.
      ...jobs.map((job): [string, Job[]] => [keyOf(job.nameThreeEn.replace(/(\w \w+) Specialist$/, '$1')), [job]]),
      ...rows<{ word: string, jobs: string }>(wordTable).map(({ word, jobs }): [string, Job[]] => [
        keyOf(word),
        named(jobs),
      ]),
      ...jobs.map((job): [string, Job[]] => [keyOf(job.nameThreeEn), [job]]),
      ...jobs.map((job): [string, Job[]] => [keyOf(job.nameThree), [job]]),
    ]),
)
const longestWord = lazy(() => Math.max(...[...words().keys()].map(({ length }) => length)))

/** Whether a text is the very name of some work. */
export const callsAJob = (text: string) => !!words().get(keyOf(text))?.length

/** What stands around the name of a job and says nothing about the work. */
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

/** What a part of a text means when filler is taken off its ends, as little as possible. */
function withoutFiller(part: string) {
  const texts = new Set([part])
  for (const text of texts) {
    const found = words().get(text)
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

/** 研究员 and 总监, say. */
const areOfAnyTrade = (meant: Job[]) => new Set(meant.map(({ nameOne }) => nameOne)).size > 2

/**
 * The word inside a text that says most: clear ones first, then the one that ends last, then the longest. The rest of
 * the text chooses among what an unclear one can mean: 软件研发工程师.
 */
function inside(text: string): Job[] | undefined {
  const isSplit = (place: number) => /^[a-z0-9+#]{2}$/.test(text.slice(Math.max(place - 1, 0), place + 1))
  let unclear: { meant: Job[], rest: string } | undefined
  for (let end = text.length; end > 1; end--) {
    for (let start = Math.max(end - longestWord(), 0); start < end - 1; start++) {
      const found = isSplit(start) || isSplit(end) ? undefined : words().get(text.slice(start, end).replace(/\s/g, ''))
      if (found?.length === 1)
        return found
      // What only sounds like a job hides it: no 健身指导员 is a 导员.
      if (found && !found.length)
        break
      if (found)
        unclear ??= { meant: found, rest: `${text.slice(0, start)} ${text.slice(end)}` }
    }
  }
  if (!unclear)
    return
  const { meant, rest } = unclear
  const beside = inside(rest) ?? []
  const chosen = meant.filter(job => beside.includes(job))
  return chosen.length ? chosen : meant
}

/** 不锈钢, 不良资产 and 不限经验 deny nothing, 不怕 and 不仅 even less. */
const not = '不(?![锈良孕育限同怕嫌仅光只但错断]|动产|干胶|对称|介意)|没有?(?!经验|基础|学历|文凭|证)|无[需须]|别[让叫要再给]|除了|讨厌|拒绝|非(?=销售)'
const wish = '想要用愿意喜爱欢再做当干会能需必去是'
const end = '、/,;。()\\s'
/** What somebody doesn't want or hasn't done, up to their next word: 不用打电话的. */
const denied = new RegExp([
  `(?:${not})[${wish}]{0,5}[^${wish}${end}][^${end}]{0,20}?(?=[的类${end}想只但而就改找是做当不没]|$)[的类]?`,
  `[^${end}]{1,8}[以之]外的?`,
].join('|'), 'g')

/** The jobs whose names stand in a text, the likeliest first. */
export function jobsIn(text: string): Job[] {
  const whole = words().get(keyOf(text))
  if (whole)
    return whole
  const wanted = plain(text).replace(denied, ' ')
  const parts = wanted
    // 炊事员兼司机 is a cook first.
    .split(/[、/,()\s]+|(?<=..)兼(?![职容并顾具])/)
    .filter(Boolean)
  const found
    = parts.map(withoutFiller).find(found => found && !areOfAnyTrade(found))
      ?? inside(wanted)
      ?? []
  return text.includes('实习') ? [...new Set(found.map(job => internshipFor(job) ?? job))] : found
}

/**
 * The jobs that a text can mean, the likeliest first: "程序员", "hr 实习", "幼儿园的会计". 研究员 can be several, and
 * 历史研究员 is none of them.
 */
export function jobsMeant(text: string) {
  const found = jobsIn(text)
  if (!areOfAnyTrade(found) || withoutFiller(keyOf(text)))
    return found
  // 安全 is in any trade, but a 安全主管 leads 安全员.
  return words().get(keyOf(text).replace(/(?<!服务)(?:主管|经理|总监|[部组]长)$/, '员')) ?? []
}

/** Whether a text names several jobs, and what stands before their name chooses none of them: 围棋老师. */
export function isVague(text: string) {
  const key = keyOf(text)
  const { length } = jobsMeant(text)
  const isTheirs = (start: number) => start > 0 && words().get(key.slice(start))?.length === length
  return length > 1 && !withoutFiller(key) && [...key].some((_, start) => isTheirs(start))
}

/** The likeliest of them. 研究员 and 总监 can be of any trade, and name none. */
export function jobMeant(text: string): Job | undefined {
  const meant = jobsMeant(text)
  return areOfAnyTrade(meant) ? undefined : meant[0]
}

const armed = /部队|某部|武警|消防|服役/
/** What somebody was at a place, which often tells more than the title: 前台 at 蓝天酒店, 研究员 at 省考古研究院. */
export function jobAt(place: string, role: string): Job | undefined {
  // Squad leaders of the army have led none of a factory.
  if (armed.test(place) && role.endsWith('班长'))
    return
  // 全科医生 of cats and dogs.
  if (/(?:宠物|动物)(?:医院|诊所)/.test(place) && /医[生师]$/.test(role))
    return byName.get('宠物医生')
  // An engineer of "某某技术有限公司" needn't be a 技术工程师.
  const name = keyOf(place.replace(/(?:科技|技术|网络|信息){0,3}(?:股份|集团)?(?:有限)?(?:责任)?公司$/, ''))
  for (let start = Math.max(name.length - 8, 0); start < name.length; start++) {
    const [both, ...others] = words().get(name.slice(start) + keyOf(role)) ?? []
    if (both && !others.length)
      return both
  }
  const meant = jobsIn(role)
  const there = meant.length > 1 ? jobMeant(name) : undefined
  const isLikely = (job: Job) => job === there || (!areOfAnyTrade(meant) && job.nameTwo === there?.nameTwo)
  return meant.some(isLikely) ? there : jobMeant(role)
}

/** Some say what they do, not what they are. */
const doing = /的$|^照顾|^想?(?:[做当炒剪跑搞卖修送烧洗]|打(?!荷)|开(?!发)|干(?![部事])|理(?!财)).*(?<![员师工手人长生家商理徒]|老板)$/
const being = /^想?(?:[做搞]|当(?![代班地铺]))(?=..)/
/** A typed job as a sentence can name it: whoever writes 开货车 is called by the name of that job, and 当老师 a 老师. */
export function titleMeant(text: string) {
  const isDoing = doing.test(text)
  // 做设计 may be any of several jobs.
  if (being.test(text) && (!isDoing || jobsMeant(text).length > 1))
    return text.replace(being, '').replace(/的$/, '')
  return (isDoing && jobMeant(text)?.nameThree) || text
}

const workplaces = /^(?:支教|食堂|厨房|后厨|仓库|车间|工地|财务|后勤|办公室|门店|柜台|果园|农场)$/
/** Whoever has opened a restaurant is no waiter there. */
const openedShop = /^开.*(?:[店馆铺厂]|超市|公司|诊所|民宿|餐厅|小卖部|工作室)的?$/
/** What a resume calls somebody's work, as it stands after 做: 食堂 is a place, and 卖橙子 no title. */
export function roleSaid(role: string) {
  if (openedShop.test(role))
    return '老板'
  const title = titleMeant(role)
  // Not everybody who does up flats leads those who do.
  const isHigher = title.endsWith('项目经理') && !role.includes('经理')
  if (!isHigher && (title !== role || !(workplaces.test(role) || doing.test(role))))
    return title
  return workplaces.test(role) ? `${role}工作` : `${role.replace(/^做|的$/g, '')}的工作`
}

/** Whether a name has this word in it: 木工 and 化工 don't stand in 土木工程师 and 自动化工程师. */
export const holdsWord = (name: string, word: string) =>
  (word.endsWith('工') ? name.replaceAll('工程', '') : name).includes(word)

/** For somebody still typing: what the text means, what has it in its name, and what words that begin so mean. */
export function searchJobs(text: string, limit = 50) {
  const key = keyOf(text)
  if (!key)
    return []
  const holding = jobs
    .filter(({ nameThree }) => holdsWord(keyOf(nameThree), key))
    .sort((a, b) => keyOf(a.nameThree).indexOf(key) - keyOf(b.nameThree).indexOf(key))
  const begun = [...words()].filter(([word]) => word.startsWith(key)).flatMap(([, jobs]) => jobs)
  return [...new Set([...jobsMeant(text), ...holding, ...begun])].slice(0, limit)
}

// What is near

const nearRows = lazy(
  () =>
    new Map(
      rows<Record<'level' | 'name' | 'near3' | 'near2' | 'near1', string>>(nearTable).map(
        ({ level, name, near3, near2, near1 }) => [level + name, [near3, near2, near1].map(listed)],
      ),
    ),
)
/** Drivers stand among the office jobs of the table, and are near to none of them. */
const ofGroups = (names: string[]) => jobs.filter(({ nameTwo, nameThree }) => names.includes(nameTwo) && nameThree !== '司机')
const rings = new Map<Job, Job[][]>()

/** What somebody of this job could apply for as well, in rings from the closest outwards. */
export function nearJobs(job: Job): Job[][] {
  const profession = professionOf(job)
  const known = rings.get(profession)
  if (known)
    return known
  const own = nearRows()
    .get(`3${profession.nameThree}`)
    ?.map(names => named(names.join('、')))
  const made = own ?? [[profession.nameTwo], ...(nearRows().get(`2${profession.nameTwo}`) ?? [])].map(ofGroups)
  const near = made.map(ring => ring.filter(other => other !== profession))
  rings.set(profession, near)
  return near
}

/** Steps from one job to another: 0 for the same profession, `Infinity` where they have nothing in common. */
export function stepsTo(wanted: Job, other: Job) {
  const [profession, ...also] = leadsTo(other)
  if (professionOf(wanted) === profession)
    return 0
  // Who is called like a whole group, 管培生, can be any of it.
  const isAny = wanted.nameThree === wanted.nameTwo && wanted.nameTwo === other.nameTwo
  if (isAny || also.includes(professionOf(wanted)))
    return 1
  return nearJobs(wanted).findIndex(ring => ring.includes(profession)) + 1 || Infinity
}

/** What a name says about the rank, and not about the work. */
const rank = /(?:专员|助理|代表|工程师|经理|员|实习生)$/

/** Whether somebody with this job leads others. */
const isLeader = ({ nameThree }: Job) => /主管$|总监$|^首席|主任$|(?<!班组)长$|(?<!产品|项目|客户|投资)经理$/.test(nameThree)

/**
 * Whether a job is the other one, or a kind of it as its name says: 总账会计 is a 会计, 护士长 is a 护士. Waiters don't do
 * what the head of their restaurant does, and a director nothing of an assistant's.
 */
export function isKindOf(job: Job, other: Job) {
  const work = other.nameThree.replace(rank, '')
  const steps = stepsTo(job, other)
  const isFar = isLeader(job) ? other.nameThree.endsWith('助理') : isLeader(other)
  return steps === 0 || (steps === 1 && !isFar && work.length > 1 && professionOf(job).nameThree.includes(work))
}

/** What is called so as well in its trade, or is a kind of it: a 店长 may run a restaurant, and an HR be an assistant. */
export function alsoCalled(text: string) {
  const key = keyOf(text)
  const meant = jobsMeant(text)
  const trades = meant.map(({ nameOne }) => nameOne)
  const called = new Set([...words()].flatMap(([word, found]) => word.endsWith(key) && found.length === 1 ? found : []))
  const isCalled = (job: Job) => called.has(job) && (areOfAnyTrade(meant) || trades.includes(job.nameOne))
  return jobs.filter(job => isCalled(professionOf(job)) || meant.some(one => isKindOf(job, one)))
}

// What they do

/** What people do in a job, with what, and what their results are counted in. Empty where the trade names none. */
export interface Work {
  duties: string[]
  tools: string[]
  certificates: string[]
  counted: string[]
}

const works = lazy(
  () =>
    new Map(
      rows<Record<'level' | 'name' | keyof Work, string>>(dutyTable).map(
        ({ level, name, duties, tools, certificates, counted }): [string, Work] => [
          level + name,
          {
            duties: listed(duties),
            tools: listed(tools),
            certificates: listed(certificates),
            counted: listed(counted),
          },
        ],
      ),
    ),
)

/** What is known of this very job; others are known by their group. */
export const ownWorkOf = (job: Job) =>
  works().get(`3${job.nameThree}`) ?? works().get(`3${professionOf(job).nameThree}`)

export const workOf = (job: Job): Work => ownWorkOf(job) ?? works().get(`2${professionOf(job).nameTwo}`)!

/** The same for a text: what several jobs have in common where it can mean each of them. */
export function workMeant(text: string): Work | undefined {
  const job = jobMeant(text)
  const common = job && jobsMeant(text).length > 1 ? works().get(`2${professionOf(job).nameTwo}`) : undefined
  return common ?? (job && workOf(job))
}

const ofAnyTrade = (kind: 'certificates' | 'tools') => {
  const names = lazy(() => new Set([...works().values()].flatMap(work => work[kind].map(keyOf))))
  return (name: string) => names().has(keyOf(name))
}

const isOfTrade = ofAnyTrade('certificates')
/** How people write what they have passed, as "低压电工证" or "二建已过", but neither "审核原始凭证" nor "三级甲等医院". */
const passed = [
  // By their ends, as 初级会计职称 and 中式烹调师
  /(?:[^凭单签验认论公保取举用]证书?|资格|职称|[从执]业|[^老讲导教]师|级[电焊社]工|[一二三四五十]级)(?=[（(]|已?通?过?$)/,
  // In short: 初级会计, 一建, N2
  /^(?:[初中]级会计|[一二][建造]|[CN][1-3])(?=[（(]|已?通?过?$)/,
  // 通过法考, 护考已过
  /^已?通?过.*[法护格]考试?(?=[（(]|$)|[法护格]考试?已?通?过$/,
  // 英语六级, 普通话二甲
  /[四六八]级|专[四八]|[甲乙]等(?!医)|普通话.*[一二级][甲乙]|BEC.*级|日语.{0,4}N/,
  // By names that mean nothing else
  /雅思|托福|教资|软考|驾照|驾驶证|CET|TEM-\d|IELTS|TOEFL|JLPT|CATTI|ISTQB|CPA(?!P)|CFA|ACCA|[Cc]ertif/,
]

/** Whether somebody has passed what they name: 中式烹调师, PMP, CET-6. */
export const isCertificate = (name: string) => isOfTrade(name) || passed.some(form => form.test(name))
/** Whether something is a tool of some trade: MySQL, Premiere. */
export const isTool = ofAnyTrade('tools')
