import type { SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Fact } from './facts'
import type { EntryFact } from './labels'
import { isFreelance } from '@domain/resumes/breaks'
import { sections } from '@domain/resumes/sections'
import { degreeIn, withoutDegree } from './degrees'
import { isNote } from './facts'
import { looks } from './looks'

type Field = 'name' | 'place' | 'role'
const fields: Field[] = ['name', 'place', 'role']

/** How well a text fits to a field, by its look and by its place among the others. Below 0 it doesn't. */
type Judges = Record<Field, (text: string, place: number) => number>

const points = (is: boolean, worth: number) => is ? worth : 0
const inEducation: Judges = {
  name: (text, place) => 0.2 + points(looks.school(text), 4) - points(looks.major(text), 3) - place * 0.1,
  place: text => looks.college(text) ? 2.5 : -2,
  role: (text, place) => 1 + points(looks.major(text), 2) - points(looks.school(text), 3) - place * 0.1,
}
/** 成交35套, 拉赞助5000元 */
const isAmount = (text: string) => /\d[万亿]?[元个名次套台单人]$/.test(text)
const isSomebody = (text: string) => [looks.company, looks.school, looks.club, isFreelance].some(look => look(text))
const elsewhere: Judges = {
  name: (text, place) => 3.5 + points(isSomebody(text), 3) - points(isAmount(text), 4)
    - points(looks.role(text), 2) - points(looks.department(text), 0.5) - place * 0.1,
  place: (text, place) => 0.1 + points(looks.department(text), 2) - points(/\d/.test(text), 1)
    - points(looks.role(text), 2) - points(text.includes('、'), 1) - place * 0.01,
  role: (text, place) => 0.6 + points(looks.role(text), 3)
    - points(looks.company(text), 2) - points(looks.department(text), 1) - points(/^\d{4}年?$/.test(text), 3) + place * 0.05,
}
/** Projects aren't called like employers, and a part of the team may be all that somebody says of their own. */
const inProject: Judges = {
  name: (text, place) => 3.5 - points(looks.role(text), 2) - points(isAmount(text), 4) - place * 0.1,
  place: () => -1,
  role: (text, place) => 0.6 + points(looks.role(text), 3) + place * 0.05,
}

interface Arrangement { score: number, found: Partial<Record<Field, string>> }

/** Gives each field the text that fits it, so that all together fit best. */
function arranged(texts: string[], [field, ...others]: Field[], judges: Judges): Arrangement {
  if (!field)
    return { score: 0, found: {} }
  return texts.reduce((best, text, place) => {
    const own = text ? judges[field](text, place) : -1
    if (own < 0)
      return best
    const { score, found } = arranged(texts.with(place, ''), others, judges)
    return own + score > best.score ? { score: own + score, found: { ...found, [field]: text } } : best
  }, arranged(texts, others, judges))
}

/** "西安交通大学材料学院" and "护理学（本科）" hold two facts each. */
function inSchool(text: string): string[] {
  const [, before, note] = /^(.+?)[（(]([^（()）]+)[）)]$/.exec(text) ?? []
  if (note && (degreeIn(note) !== undefined || /985|211|双一流|QS/.test(note)))
    return [...inSchool(before), note]
  const [, school, more] = /^(.{2,}?(?:大学|学院))(.{2,})$/.exec(text) ?? []
  const isOne = !more || looks.isSchool(text) || /^学院|^[（(]|分校|校区|(?:中学|小学|学校|职业(?:技术)?学院)$/.test(more)
  return isOne ? [text] : [school, ...inSchool(more)]
}

const employers = '公司|集团|政府|银行|酒楼|餐厅|超市|商场|学校|小学|中学|大学|幼儿园|(?:服务|培训|体检)中心|工作室|物业|加油站|社区|委会|[店厂馆局所院社]'
const employed = new RegExp(`^([^（）]{2,}(?:${employers}))(?![长部组铺会区]|工作者)(.{2,12})$`)
const besideLatin = /^(?![高中初]级|资深|[兼全]职|实习|助理|负责)([\u4E00-\u9FFF]{2,}) +([a-z].{1,15})$/i
/** "绵阳中学语文教师" and "腾讯 UI设计师" name an employer and a job, where nothing else does. */
function atWork(text: string): string[] {
  const [, employer, role] = employed.exec(text) ?? besideLatin.exec(text) ?? []
  return role && looks.role(role) && !looks.role(employer) ? [employer, role] : [text]
}

/** What was studied and where, without degrees and words that only say so. */
const studies = (texts: string[]) => texts
  .map(text => looks.school(text) ? text : withoutDegree(text))
  .filter(text => text && !/^(?:专业|学历|学位|毕业|in|of)$/.test(text))

/** "Team Lead, Customer Support" names a department where something else says for whom. */
function withDepartments(facts: Fact[]): Fact[] {
  const names = facts.filter(({ text, is }) => is === 'name' || (!is && !looks.city(text)))
  return facts.flatMap((fact): Fact[] => {
    const [, role = '', place = ''] = /^([\x20-\x7E]+?), ([\x20-\x7E]+)$/.exec(fact.text) ?? []
    const isBoth = !fact.is && names.length > 1 && looks.role(role) && !looks.role(place) && !looks.company(place)
    return isBoth ? [{ text: role }, { text: place, is: 'place' }] : [fact]
  })
}

/** What the parts of a heading are, by the kind of section. What has no place among them goes to the text below. */
export function named(section: SectionKey, given: Fact[]): { item: Partial<SectionItem>, left: string[] } {
  const isEducation = section === 'education'
  const facts = sections[section].place && !isEducation ? withDepartments(given) : given
  const told = (fact: EntryFact) => facts.find(({ is }) => is === fact)?.text
  const city = told('city') ?? facts.find(({ text, is }) => !is && looks.city(text))?.text ?? ''
  const texts = facts.filter(({ text, is }) => !is && text !== city).map(({ text }) => text)
  const free = isEducation
    ? texts.flatMap(text => text.split(degreeIn(text) ? /[，、；;]|,\s/ : /[，、]/)).flatMap(inSchool)
    : texts.flatMap(text => /[\u4E00-\u9FFF]/.test(text) ? [text] : text.split(/,\s+(?!(?:Inc|Ltd|LLC|Co|LLP)\b)/))
  const degree = isEducation ? degreeIn([told('degree') ?? '', ...free, told('role') ?? ''].join('\n')) : undefined

  const own = fields.filter(field => sections[section][field])
  const isRunTogether = section === 'practice' && free.length === 1
  const named = isEducation ? studies(free) : isRunTogether ? atWork(free[0]) : free
  // Nobody writes what they were in a project without its name.
  const isName = named.length === 1 && !own.includes('place')
  const { found } = arranged(
    named.filter(text => !isNote(text)).slice(0, 7),
    own.filter(field => !told(field) && (field === 'name' || !isName)),
    isEducation ? inEducation : section === 'project' || section === 'research' ? inProject : elsewhere,
  )
  // "回民街 自己开店" names no job.
  const { role = '', name = '' } = found
  if (name.startsWith('自己') && !looks.role(role) && named.indexOf(role) < named.indexOf(name))
    delete found.role
  const value = (field: Field) => {
    const text = told(field) ?? found[field] ?? ''
    return field === 'role' ? text.replace(/^担任|专业$/g, '') : text
  }
  const taken: EntryFact[] = ['text', 'more', 'city', ...own, ...degree === undefined ? [] : ['degree' as const]]
  // What a label says a second time, or of what this kind of section doesn't have.
  const unused = facts.filter(({ text, is }) => is && (!taken.includes(is) || (told(is) !== text && is !== 'text' && is !== 'more')))
  return {
    item: {
      city,
      ...degree !== undefined && { educationBackground: degree },
      ...Object.fromEntries(own.map(field => [sections[section][field], value(field)])),
    },
    left: [...named.filter(text => !Object.values(found).includes(text)), ...unused.map(({ text }) => text)],
  }
}
