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
export const bareLength = (html: string) => html.replace(/[\n\t\r]/g, '').replace(/<[^<>]+>/g, '').replace(/&nbsp;/g, '').replace(/\s/g, '').length

/** What somebody who writes about an entry is told of it. */
export interface EntryTold {
  section: SectionKey | ''
  /** What the section is called: 实习经历 tells more than 工作经历. */
  title: string
  /** A company, or the name of a project, a study or an activity. */
  name: string
  role: string
  /** What kind of project or activity it was. */
  category: string
  inEnglish: boolean
  /** What the user did, in their own words. */
  told: string
}

export const nothingTold: EntryTold = {
  section: '',
  title: '',
  name: '',
  role: '',
  category: '',
  inEnglish: false,
  told: '',
}

const kinds: Partial<Record<SectionKey, string>> = {
  practice: '工作或实习经历',
  project: '项目经历',
  research: '研究经历',
  schoolyard: '校园活动经历',
  pioneer: '创业经历',
}
const inEnglish = '用英文写'
const labels = { title: '栏目', name: '名称', role: '角色', category: '类别', told: '我做过的事' } as const
type Label = keyof typeof labels
const names = Object.keys(labels) as Label[]

/** The instruction for whoever writes, in words that a model understands as well. */
export function instructionFor(entry: EntryTold) {
  const known = names.filter(name => entry[name].trim()).map(name => `${labels[name]}：${entry[name].trim()}`)
  return [
    `请写一段${(entry.section && kinds[entry.section]) || '经历'}的描述`,
    ...(entry.inEnglish ? [inEnglish] : []),
    ...known,
  ].join('\n')
}

/** What an instruction asks for, and not what somebody did. */
const asks = /^(?:请|麻烦|帮我|给我|为我)|写一?[段份篇个]|应聘|求职|^我?是?一?名?(?:在校生|应届生)|字(?:以内|左右)|^用[中英]文|^(?:突出|强调|体现)[^我\d]*$/
/** Where it comes to what they did: 重点写我带过8个新人. */
const stress = /^请?(?:重点|着重)写|^请?(?:重点|着重)?(?:突出|强调|体现)(?=.*[我\d])/

/** Reads such an instruction back. Whoever writes their own tells in it what they did. */
export function readInstruction(instruction: string): EntryTold {
  const lines = instruction.split('\n')
  const said = (name: Label) => {
    const line = lines.findIndex(line => line.startsWith(`${labels[name]}：`))
    const end = name === 'told' ? lines.length : line + 1
    return line < 0 ? '' : lines.slice(line, end).join('\n').slice(labels[name].length + 1)
  }
  const section = (Object.keys(kinds) as SectionKey[]).find(key => lines[0].includes(kinds[key]!))
  const isOurs = lines[0].endsWith('的描述')
  return {
    section: section ?? (/项目/.test(instruction) ? 'project' : /工作|实习|岗位/.test(instruction) ? 'practice' : ''),
    title: said('title'),
    name: said('name'),
    role: said('role'),
    category: said('category'),
    inEnglish: lines.includes(inEnglish) || /用英文|in English/i.test(instruction),
    told: isOurs
      ? said('told')
      : instruction
          .split(/(?<=[，。；\n])/)
          .map(part => part.replace(stress, ''))
          .filter(part => !asks.test(part))
          .join(''),
  }
}
