import type { SectionKey } from './resumes/sections'

/** How many texts users can get from the writing assistant for free: per day for members, in total for others. */
export const freeDrafts = { members: 10, others: 3 } as const
/** Price for improving a text, in AI points. */
export const polishingPrice = 1

/** The maximum length of an instruction to the writing assistant, in characters. */
export const longestInstruction = 200
/** The maximum length of a text that the assistant can improve, without formatting. */
export const longestOriginal = 400
export const longestKeyword = 10

/** Length of a text without HTML tags and white space. */
export const lengthWithoutSpaces = (html: string) => html.replace(/[\n\t\r]/g, '').replace(/<[^<>]+>/g, '').replace(/\s/g, '').length

/**
 * What the writing assistant knows about an entry of a resume. These facts are stored, so their names must not change.
 */
export interface EntryFacts {
  section: SectionKey | ''
  /** Title of the section. It can be more specific than `section`: 实习经历 instead of 工作经历. */
  title: string
  /** Name of the company, project, study or activity. */
  name: string
  role: string
  /** The job that the user wants to get with the resume. */
  jobName: string
  workYear: string
  /** Kind of project or activity. */
  category: string
  time: string
  keywords: string[]
  inEnglish: boolean
  /** What the user did, in their own words. */
  told: string
}

export const emptyFacts: EntryFacts = {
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

const entryKinds: Partial<Record<SectionKey, string>> = {
  practice: '工作经历',
  project: '项目经历',
  research: '研究经历',
  schoolyard: '校园活动经历',
  pioneer: '创业经历',
}

/**
 * The labels in an instruction to the writing assistant, and the fields that they stand for. Jobs and other entries
 * have different labels.
 */
const jobLabels = { 公司: 'name', 岗位: 'role' } as const
const otherLabels = { 名称: 'name', 角色: 'role', 目标岗位: 'jobName', 类别: 'category', 时间: 'time' } as const
const commonLabels = { 工作经验: 'workYear', 关键词: 'keywords' } as const
const deedsLabel = '我做过的事'
const labels = new Map<string, keyof EntryFacts>(Object.entries({ ...jobLabels, ...otherLabels, ...commonLabels, [deedsLabel]: 'told' }))

/** Builds an instruction for the writing assistant, which the user can edit. Empty if there are no facts. */
export function buildInstruction(entry: EntryFacts) {
  const { section, title, inEnglish } = entry
  const names = { ...['practice', ''].includes(section) ? jobLabels : otherLabels, ...commonLabels }
  const facts = Object.entries(names)
    .map(([label, name]) => [label, [entry[name]].flat().join('、').trim()])
    .filter(([, fact]) => fact)
    .map(([label, fact]) => `${label}：${fact}`)
  const kind = /实习(?!工作)/.test(title) ? '实习经历' : entryKinds[section || 'practice']
  return facts.length ? [`请${inEnglish ? '用英文' : ''}写一段${kind}的描述`, ...facts, `${deedsLabel}：`].join('\n') : ''
}

const styleRules = '一行写一件事，动词开头。没有说到的数字和结果不要编，用【】留空'
/**
 * Completes an instruction that the user hasn't edited: rules for the style replace the empty line for the user's own
 * text.
 */
export const finalInstruction = (instruction: string) => instruction.replace(`${deedsLabel}：`, styleRules)

const labelOf = (line: string) => line.split(/[：:]/)[0]
/** Updates an instruction after its facts have changed. Keeps the user's own changes to its lines. */
export function updatedInstruction(instruction: string, before: string, updated: string) {
  if (!instruction.trim())
    return updated
  const [lines, old] = [instruction.split('\n'), before.split('\n')]
  const ownLines = lines.filter(line => line.trim() && !old.includes(line))
  const isGone = (line: string) => !line || (old.includes(line) && !lines.includes(line))
  const renewed = updated.split('\n').flatMap(line =>
    ownLines.find(ownLine => labelOf(ownLine) === labelOf(line)) ?? (isGone(line) ? [] : line))
  return [...renewed, ...ownLines.filter(line => !renewed.includes(line))].join('\n')
}

/**
 * Matches clauses that say how the text should be, not what the user did. Each pattern must match a whole clause, as
 * 写一份周报 is something that the user did.
 */
const styleRequests = new RegExp(`^(?:请|麻烦)(?:${[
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
/** Matches a request for emphasis before something that the user did, as in 重点写我带过8个新人. */
const emphasis = /^请?(?:(?:重点|着重)写|(?:重点|着重)?(?:突出|强调|体现)(?=.*[我\d])|(?:写[上到]|加上|补充|提到)(?=我(?!们)))/

/** Matches a request before the user's own text, such as 请优化以下内容：. */
const requestPrefix = /^((?:请|麻烦|帮我)[^：:]*[：:])/

const withoutWishes = (text: string) =>
  (text.match(/[^，。；！\n]+[，。；！\n]*/g) ?? [])
    .flatMap(part => part.split(requestPrefix))
    .map(part => part.replace(emphasis, ''))
    .filter(part => !styleRequests.test(part.trim().replace(/^[（(]|[，。；！：:）)]{1,3}$/g, '')))
    .join('')

export const keywordsIn = (text: string) => text.split(/[、，,；;\n]/).map(word => word.trim()).filter(Boolean)

/** Matches a request for an English text, but not 平时沟通用英文, which describes the user's work. */
const inEnglish = /(?:^|[，。；\s请求好烦望]|帮我)用英文写?(?:一[段份]|[，。；\s]|$)|in English/i

/**
 * Extracts the facts from an instruction. Lines without a label describe what the user did, unless they only say how
 * the text should be.
 */
export function parseInstruction(instruction: string): EntryFacts {
  const entry = { ...emptyFacts }
  const ownLines: string[] = []
  for (const line of instruction.replace(styleRules, '').split('\n')) {
    const label = labelOf(line).trim()
    const fact = line.slice(line.indexOf(label) + label.length + 1).trim()
    const name = labels.get(label)
    if (name === 'keywords')
      entry.keywords = keywordsIn(fact)
    else if (name && name !== 'told')
      Object.assign(entry, { [name]: fact })
    else ownLines.push(name ? fact : line)
  }
  const [first] = instruction.split('\n')
  const title = /实习经历/.exec(first)?.[0] ?? ''
  const named = title ? 'practice' : (Object.keys(entryKinds) as SectionKey[]).find(key => first.includes(entryKinds[key]!))
  return {
    ...entry,
    section: named ?? (/项目/.test(instruction) ? 'project' : /工作|实习|岗位/.test(instruction) ? 'practice' : ''),
    title,
    inEnglish: inEnglish.test(instruction) || (/[a-z]/i.test(instruction) && !/\p{Script=Han}/u.test(instruction)),
    told: withoutWishes(ownLines.join('\n')).trim(),
  }
}
