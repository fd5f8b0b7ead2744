import type { SectionKey } from './resumes/sections'

/** Drafts that cost nothing: for members each day, for others in all. */
export const freeDrafts = { members: 10, others: 3 } as const
/** AI points for the better wording of a text. */
export const polishingPrice = 1

export const longestInstruction = 200
/** Of a text to be improved, without its formatting. */
export const longestOriginal = 400
export const longestKeyword = 10

/** How the user's own text counts: without tags and white space. */
export const bareLength = (html: string) => html.replace(/[\n\t\r]/g, '').replace(/<[^<>]+>/g, '').replace(/\s/g, '').length

/** What somebody who writes about an entry is told of it. */
export interface EntryFacts {
  section: SectionKey | ''
  /** What the section is called: 实习经历 tells more than 工作经历. */
  title: string
  /** A company, or the name of a project, a study or an activity. */
  name: string
  role: string
  /** The job that the resume is for. */
  jobName: string
  workYear: string
  /** What kind of project or activity it was. */
  category: string
  time: string
  keywords: string[]
  inEnglish: boolean
  /** What the user did, in their own words. */
  told: string
}

export const nothingTold: EntryFacts = {
  section: '',
  title: '',
  name: '',
  role: '',
  jobName: '',
  workYear: '',
  category: '',
  time: '',
  keywords: [],
  inEnglish: false,
  told: '',
}

const kinds: Partial<Record<SectionKey, string>> = {
  practice: '工作经历',
  project: '项目经历',
  research: '研究经历',
  schoolyard: '校园活动经历',
  pioneer: '创业经历',
}

/** How an instruction names its facts, in a job and elsewhere. */
const ofJobs = { 公司: 'name', 岗位: 'role' } as const
const ofOthers = { 名称: 'name', 角色: 'role', 目标岗位: 'jobName', 类别: 'category', 时间: 'time' } as const
const ofAll = { 工作经验: 'workYear', 关键词: 'keywords' } as const
const deeds = '我做过的事'
const labels = new Map<string, keyof EntryFacts>(Object.entries({ ...ofJobs, ...ofOthers, ...ofAll, [deeds]: 'told' }))

/**
 * What the facts of an entry become: an instruction that its user reads, with room for what they did. Without any
 * there is nothing to write about.
 */
export function instructionFor(entry: EntryFacts) {
  const { section, title, inEnglish } = entry
  const names = { ...['practice', ''].includes(section) ? ofJobs : ofOthers, ...ofAll }
  const facts = Object.entries(names)
    .map(([label, name]) => [label, [entry[name]].flat().join('、').trim()])
    .filter(([, fact]) => fact)
    .map(([label, fact]) => `${label}：${fact}`)
  const kind = /实习(?!工作)/.test(title) ? '实习经历' : kinds[section || 'practice']
  return facts.length ? [`请${inEnglish ? '用英文' : ''}写一段${kind}的描述`, ...facts, `${deeds}：`].join('\n') : ''
}

const manner = '一行写一件事，动词开头。没有说到的数字和结果不要编，用【】留空'
/** The same as whoever writes gets it from a user who has left it as it was. */
export const wholeInstruction = (instruction: string) => instruction.replace(`${deeds}：`, manner)

const labelOf = (line: string) => line.split(/[：:]/)[0]
/** The instruction once its facts have changed. Lines that its user has changed, added or taken out stay so. */
export function renewedInstruction(instruction: string, before: string, now: string) {
  if (!instruction.trim())
    return now
  const [lines, old] = [instruction.split('\n'), before.split('\n')]
  const own = lines.filter(line => line.trim() && !old.includes(line))
  const isGone = (line: string) => !line || (old.includes(line) && !lines.includes(line))
  const renewed = now.split('\n').flatMap(line =>
    own.find(one => labelOf(one) === labelOf(line)) ?? (isGone(line) ? [] : line))
  return [...renewed, ...own.filter(line => !renewed.includes(line))].join('\n')
}

/** How a text shall be, and not what somebody did. Each reads a whole clause: 写一份周报 is a deed. */
const wishes = new RegExp(`^(?:请|麻烦)(?:${[
  '[你您把将给为让使写改列润扩缩简]',
  '别(?!的|人)|按(?!摩)|用(?!户|人)|[以从][^写]*写|编一|帮忙|[帮替]我|根据|结合|参考|围绕',
  '描述|翻译成|优化|美化|完善|丰富|包含|整理成|生成|注意|尽量|保持|控制|不要',
].join('|')}).*$|^(?:请|麻烦|最好|希望)?(?:${[
  '[帮给为替]我(?:[把写加改想润优扩]|做一|生成|整理成|突出).*',
  '(?:(?:结合|根据|按|围绕).*)?(?:写|生成)[成出]?一?[段份篇个].*(?:经历|描述|自我介绍)',
  '我?[想要准备打算在]*(?:应聘|求职|投递?简历)(?!者|人员|的人|辅导|讲座|培训|咨询|指导).*|(?:我是.{0,8})?(?:在校生|应届生)|我是.{0,8}(?:毕业生|大[一二三四]学生)',
  '(?:符合|匹配|贴[合近]|适合|针对|面向)[^\\d招]*(?:岗位?|职位|JD)(?:要求|描述|特点)?',
  '(?:要求?|希望|最好|尽量|重点|着重|多)*(?:突出(?!贡献)|强调|体现)[^我\\d]*|.{0,4}(?:吸引|打动|让).*(?:HR|面试官|用人单位).*',
  '(?:写成?|字数|控制在|不要?超过|大?概|大?约|最多|总共)*\\d+(?:[到至~-]\\d+)?个?字(?:以[内下]|左右|上下|之内|即可)?',
  '(?:语[气言]|用词|措辞|文字|表达|风格|整体|内容|描述|写得?|要|更加?|再|稍微|尽量|尽可能)*(?:(?:专业|正式|简[洁短练单]|精[炼简]|详细|具体|丰富|生动|真实|自然|书面|有力|严谨|明了|通顺|量化)(?:一?[点些]|[化和、])*)+',
  '[要用写列分]*[成出]?[\\d一二两三四五六]?[点条行句段]话?(?:写|说明|描述|列出来?)?',
  '(?:不要|别|不[用必]|避免)(?:[写提说太夸编]|出现|过于).*',
  '(?:用|按照?|根据|采用|使用|遵循|参考)?STAR(?:法则?|原则|模型|结构)?(?:写|描述|展开)?',
  '(?:[要多用有的]|尽量|加[上入]?|带上?|补充|一些|具体|量化)+(?:数据|数字|成果|结果|指标)(?:支撑|说明|说话|体现)?',
  '用[中英]文(?:写|描述)?|in English|谢谢你?|多谢',
].join('|')})$`, 'i')
/** Where it comes to what they did: 重点写我带过8个新人. */
const stress = /^请?(?:(?:重点|着重)写|(?:重点|着重)?(?:突出|强调|体现)(?=.*[我\d])|(?:写[上到]|加上|补充|提到)(?=我(?!们)))/

/** What stands behind 请优化以下内容： is no part of that wish. */
const request = /^((?:请|麻烦|帮我)[^：:]*[：:])/

const withoutWishes = (text: string) =>
  (text.match(/[^，。；！\n]+[，。；！\n]*/g) ?? [])
    .flatMap(part => part.split(request))
    .map(part => part.replace(stress, ''))
    .filter(part => !wishes.test(part.trim().replace(/^[（(]|[，。；！：:）)]{1,3}$/g, '')))
    .join('')

export const keywordsIn = (text: string) => text.split(/[、，,；;\n]/).map(word => word.trim()).filter(Boolean)

/** A wish for the text: who tells 平时沟通用英文 has a Chinese resume. */
const inEnglish = /(?:^|[，。；\s请求好烦望]|帮我)用英文写?(?:一[段份]|[，。；\s]|$)|in English/i

/** Reads an instruction back. Whatever names no fact and no wish tells what somebody did. */
export function readInstruction(instruction: string): EntryFacts {
  const entry = { ...nothingTold }
  const told: string[] = []
  for (const line of instruction.replace(manner, '').split('\n')) {
    const label = labelOf(line).trim()
    const fact = line.slice(line.indexOf(label) + label.length + 1).trim()
    const name = labels.get(label)
    if (name === 'keywords')
      entry.keywords = keywordsIn(fact)
    else if (name && name !== 'told')
      Object.assign(entry, { [name]: fact })
    else told.push(name ? fact : line)
  }
  const [first] = instruction.split('\n')
  const title = /实习经历/.exec(first)?.[0] ?? ''
  const named = title ? 'practice' : (Object.keys(kinds) as SectionKey[]).find(key => first.includes(kinds[key]!))
  return {
    ...entry,
    section: named ?? (/项目/.test(instruction) ? 'project' : /工作|实习|岗位/.test(instruction) ? 'practice' : ''),
    title,
    inEnglish: inEnglish.test(instruction) || (/[a-z]/i.test(instruction) && !/\p{Script=Han}/u.test(instruction)),
    told: withoutWishes(told.join('\n')).trim(),
  }
}
