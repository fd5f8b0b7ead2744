import type { CvBasic, SectionItem } from '@domain/records'
import type { PersonField } from './labels'
import type { Line } from './line'
import { applyStatusNames, internshipNames, marriageNames, onceAWeekNames, politicalStatusNames } from '@domain/resumes/resumeCodes'
import { cityTable } from '@domain/tables/cities'
import { industries } from '@domain/tables/industries'
import { monthOf } from './dates'
import { degreeIn, tabbed } from './entries'
import { beforeLabels, fieldNamed, labelled } from './labels'
import { looks } from './looks'

/** Something that is told of a person. What no field takes has none. */
interface Fact { field?: PersonField, value: string | number, text: string }

const codeOf = (names: Record<string, readonly string[]>, text: string) =>
  Object.entries(names).find(([, all]) => all.some(name => text && (name === text || (name.length > text.length && name.endsWith(text)))))?.[0] ?? ''

/** "合肥市蜀山区" and "安徽合肥" as 合肥 */
function cityIn(text: string) {
  const city = cityTable.find(({ cityName, pinyin }) => text.includes(cityName) || text === pinyin)
  return city && text === city.pinyin ? text : city?.cityName ?? ''
}
/** A text that tells a place and nothing else. */
const isPlace = (text: string) => looks.city(text) || (!!cityIn(text) && /^(?:.{2,3}省?|内蒙古|黑龙江)?[\u4E00-\u9FFF]{2,4}(?:市(?:.{1,4}[区县])?)?$/.test(text) && cityIn(text) === text.replace(/^.{2,3}省|市(?:.{1,4}[区县])?$/g, ''))

const phone = /(?<!\d)(?:\+?86[\s-]?)?(1[3-9]\d)[\s-]?(\d{4})[\s-]?(\d{4})(?!\d)/
const abroad = /(?<![\d.])(?:\+|\()?\d[\d\s()-]{7,16}\d(?!\d)/
const email = /(?<![\w.+-])[\w.+-]+@[\w-]+(?:\.[\w-]+)+/
const website = /(?:https?:\/\/|www\.|(?:github|gitee|linkedin|behance|zcool)\.(?:com|io))[\w./?=&%~#:-]*|^(?:[a-z\d-]+\.)+(?:com|cn|net|org|io|me|dev|cc|top|site|app|edu|example)(?:\/\S*)?$/i

/** Whoever writes a resume has grown up: a later month isn't their birthday. */
const isGrown = (month: string) => Number(month.slice(0, 4)) <= new Date().getFullYear() - 15

const number = (text: string) => /\d+(?:\.\d+)?/.exec(text)?.[0] ?? ''

/** What the value behind a label stands for. Nothing where the label can't mean that. */
const readers: Partial<Record<PersonField, (text: string) => string | number>> = {
  name: text => text.replace(/\s(?=[\u4E00-\u9FFF])/g, '').replace(/[（(].*/, ''),
  gender: text => /^男|^male/i.test(text) ? 1 : /^女|^female/i.test(text) ? 2 : '',
  birthday: monthOf,
  phone: text => phone.exec(text)?.slice(1, 4).join('') ?? abroad.exec(text)?.[0] ?? '',
  email: text => email.exec(text)?.[0] ?? '',
  politicalStatus: text => codeOf(politicalStatusNames, text.replace(/^(?:共产|中共)?党员$/, '中共党员')),
  marriage: text => codeOf(marriageNames, text.slice(0, 2)) || codeOf(marriageNames, text),
  targetCityName: text => cityIn(text) || text,
  nowCityName: text => cityIn(text) || text,
  seniority: number,
  height: text => number(text),
  weight: text => number(text),
  applyStatus: text => Number(codeOf(applyStatusNames, text)) || '',
  onceAWeek: text => codeOf(onceAWeekNames, text),
  internship: text => codeOf(internshipNames, text),
  joinTime: text => monthOf(text) && `${monthOf(text)}-01`,
  endTime: monthOf,
  expectSalary: text => text,
}

const political = /^(?:中共)?(?:党员|预备党员)$|^(?:共青)?团员$|^群众$/
const date = '(?:19|20)\\d{2} ?(?:[年./-] ?\\d{1,2}(?: ?月(?:\\d{1,2}日)?|[./-]\\d{1,2})?|年)'

/** What a text without a label tells by itself, the surest first. */
const clear: [field: PersonField, value: (text: string) => string | number | undefined][] = [
  ['email', text => email.exec(text)?.[0]],
  ['phone', text => /^[^\d+(]{0,3}[\d\s()+-]{8,20}(?:[（(].{1,6}[）)])?$/.test(text) ? readers.phone!(text) : undefined],
  ['website', text => website.exec(text)?.[0]],
  ['gender', text => /^(?:男|女|男性|女性|male|female)$/i.test(text) ? readers.gender!(text) : undefined],
  ['birthday', (text) => {
    const month = new RegExp(date).exec(text)?.[0]
    const isTold = /生|born/i.test(text)
    return month && new RegExp(`^(?:\\d{2} ?(?:周岁|岁))?[（( ]*(?:出生于?|生于|born(?: in)?)? ?${date}(?:出生|生人|生)?[）)]?$`, 'i').test(text) && (isTold || isGrown(month)) ? monthOf(month) : undefined
  }],
  ['age', text => /^(?:年龄)?\d{2} ?(?:周岁|岁|years old)$/i.test(text) ? text : undefined],
  ['politicalStatus', text => political.test(text) || codeOf(politicalStatusNames, text) ? readers.politicalStatus!(text) : undefined],
  ['marriage', text => /^(?:已婚|未婚)(?:已育|未育)?$|^(?:un)?married$/i.test(text) ? readers.marriage!(text) : undefined],
  ['ethnic', text => /^(?!民族)[\u4E00-\u9FFF]{1,4}族$/.test(text) ? text : undefined],
  ['height', text => /^1\d{2} ?cm$/i.test(text) ? number(text) : undefined],
  ['weight', text => /^\d{2,3} ?kg$/i.test(text) ? number(text) : undefined],
  ['seniority', text => /^\d{1,2} ?年(?:以上)?(?:的?(?:工作|从业|行业))?经[验历]$|^工作\d{1,2}年$|^\d{1,2}\+? years?(?: of)?(?: experience)?$/i.test(text) ? number(text) : undefined],
  ['expectSalary', text => /^[¥￥]?\d+(?:\.\d+)?[k千万元]?\s*[-~–至]\s*\d+(?:\.\d+)?[k千万元]*(?:[/每]?[月年])?(?:[·*]\d+薪)?$|^(?:薪资)?面议$/i.test(text) ? text : undefined],
  ['grade', text => /^(?:20\d\d届|应届|在校|在职|离职|待业|大[一二三四五]|[硕博研][一二三]|Class of \d{4})/.test(text) && text.length < 20 ? text : undefined],
  ['applyStatus', text => Number(Object.entries(applyStatusNames).find(([, names]) => names.includes(text))?.[0]) || undefined],
  ['educationBackground', text => text.length < 8 && degreeIn(text) !== undefined ? text : undefined],
  ['nowCityName', (text) => {
    const place = text.replace(/^(?:现居住?[地于]?|居住[地于]|现住|住在|坐标|base[d in:]*)\s*/i, '')
    return isPlace(place) ? cityIn(place) || place : undefined
  }],
  ['hometown', text => /^.{2,6}人$/.test(text) && cityIn(text) ? text.replace(/人$/, '') : undefined],
  ['schoolName', text => text.length < 30 && looks.school(text) && !looks.role(text) ? text : undefined],
  ['specialtyName', text => looks.major(text) ? text : undefined],
  ['expectIndustry', text => industries.some(({ name }) => name === text) || /^[\u4E00-\u9FFF/]{2,8}(?:行业|制造业|服务业)$/.test(text) ? text : undefined],
  ['expectJob', text => text.length < 40 && !/[\d@:：]/.test(text) && looks.role(text) ? text : undefined],
]

const clearly = (text: string): Fact | undefined => {
  for (const [field, read] of clear) {
    const value = read(text)
    if (value !== undefined && value !== '')
      return { field, value, text }
  }
}

/** Fields whose values have no blank in them: what follows one is another fact. */
const single = ['name', 'gender', 'birthday', 'email', 'qq', 'ethnic', 'height', 'weight', 'marriage', 'politicalStatus', 'nowCityName', 'targetCityName', 'hometown']

function factsIn(text: string): Fact[] {
  const [label = '', value = ''] = labelled(text) ?? []
  const field = fieldNamed(label)
  if (field) {
    const [own, ...others] = single.includes(field) && /[\u4E00-\u9FFF]/.test(text) && !/^[\u4E00-\u9FFF](?: [\u4E00-\u9FFF])+$/.test(value) ? value.split(/[\s,，;；]+/) : [value]
    const read = readers[field]?.(own) ?? own
    return own ? [{ field: read === '' ? undefined : field, value: read, text: `${label}：${own}` }, ...others.flatMap(factsIn)] : []
  }
  const known = clearly(text)
  if (known)
    return [known]
  // "男，32岁，本科" and "高峰 男 1986.8出生"
  const pieces = text.split(/[\s,，、/;；]+/).filter(Boolean)
  const found = pieces.length > 1 && !label && pieces.every(piece => piece.length <= 20) ? pieces.map(clearly) : []
  return found.some(Boolean) ? found.map((one, index) => one ?? { value: pieces[index], text: pieces[index] }) : [{ value: text, text }]
}

/** What the lines tell, one by one. A label may stand in a cell before its value. */
function factsOf(lines: Line[]): Fact[] {
  const texts = lines.map(tabbed).join('\n')
    .split(/[\t\n|｜•·\p{Co}\p{So}]|\s{2,}| [-–—] /u)
    .flatMap(beforeLabels)
    .map(text => text.replace(/^[^\p{L}\p{N}+(（]+/u, '').trim())
    .filter(Boolean)
    .slice(0, 500)
  const facts: Fact[] = []
  for (let index = 0; index < texts.length; index++) {
    const text = texts[index]
    const next = texts[index + 1] ?? ''
    const isLabel = fieldNamed(text) && !(labelled(text)?.[1])
    if (isLabel && next && !fieldNamed(next) && !labelled(next)?.[1])
      facts.push(...factsIn(`${text.replace(/[:：]\s*$/, '')}：${texts[++index]}`))
    else if (!isLabel)
      facts.push(...factsIn(text))
  }
  return facts
}

/** Each fact about a person that stands alone under its name. */
export function tellsOfPerson(text: string) {
  const [label = '', value = ''] = labelled(text) ?? []
  const field = fieldNamed(label)
  return !!field && !!value && value.length <= 20 && !['schoolName', 'specialtyName', 'educationBackground', 'endTime', 'none', 'age'].includes(field)
}

const notNames = /简历|求职|应聘|意向|信息|中国|大学|学院|男|女|党员|团员|群众|已婚|未婚|全职|兼职/
const titles = /简历|登记表|报名表|应聘表|履历表|^照片|^相片|求职信|^resum[eé]$|curriculum|^cv$/i

function nameIn(facts: Fact[], fileName: string) {
  const texts = facts.filter(({ text }) => !/[:：]/.test(text)).map(({ text }) => text)
  const chinese = (text: string) => /^[\u4E00-\u9FFF]{2,4}$/.test(text.replace(/\s/g, '')) && !notNames.test(text) && !looks.role(text) ? text.replace(/\s/g, '') : ''
  const western = (text: string) => /^[A-Z][A-Za-z'.-]+(?: [A-Z][A-Za-z'.-]*){1,3}(?:, [A-Z]{2,3})?$/.test(text) && !/resume|curriculum|university/i.test(text) && !looks.role(text) ? text : ''
  const titled = (text: string) => titles.test(text) ? text.split(/[^\u4E00-\u9FFF]+|个人|求职|简历|的|应聘/).find(looks.person) ?? '' : ''
  const first = texts.slice(0, 10)
  return first.find(text => looks.person(text) && chinese(text) && !cityIn(text))
    ?? first.map(titled).find(Boolean)
    ?? first.find(western)
    ?? first.find(text => chinese(text) && !cityIn(text))
    // Some people are called like a town.
    ?? first.find((text, index) => !index && chinese(text))
    ?? fileName.split(/[^\u4E00-\u9FFF]+|个人|求职|简历|的/).find(looks.person)
    ?? ''
}

export interface Person {
  basic: Partial<CvBasic>
  /** The school that a form names among the personal details. */
  school?: Partial<SectionItem>
  /** What no field takes. */
  left: string[]
}

/** Who a resume is about, from what stands above its sections and below the title of their wishes. */
export function personIn(lines: Line[], wishes: Line[], fileName: string): Person {
  const marked = (part: Line['part']) => lines.find(line => line.part === part)?.cells
  const [ownName, ownJob = marked('job')?.[0]] = marked('name') ?? []
  const facts = factsOf(lines.filter(({ part }) => !part))
  const wanted = factsOf(wishes).map((fact): Fact => {
    if (fact.field === 'nowCityName')
      return { ...fact, field: 'targetCityName' }
    return fact
  })
  const told = [...wanted, ...facts]
  const name = ownName || told.find(({ field }) => field === 'name')?.value || nameIn(facts, fileName)
  const basic: Partial<Record<PersonField, string | number>> = { name }
  if (ownName && ownJob)
    basic.expectJob = ownJob
  const left: Fact[] = []
  // Labels tell more surely than looks.
  for (const fact of [...told].sort((a, b) => Number(/[:：]/.test(b.text)) - Number(/[:：]/.test(a.text)))) {
    const { field, value, text } = fact
    if (String(name) === text.replace(/\s(?=[\u4E00-\u9FFF])/g, '') || field === 'none' || field === 'age' || (titles.test(text) && text.length < 20))
      continue
    if (field && (basic[field] === undefined || basic[field] === ''))
      basic[field] = typeof value === 'string' ? value.slice(0, 50) : value
    else if (!field || basic[field] !== value)
      left.push(fact)
  }
  const { schoolName, specialtyName = '', educationBackground = '', endTime = '', ...own } = basic
  const degree = degreeIn(String(educationBackground))
  return {
    basic: own as Partial<CvBasic>,
    school: schoolName ? { schoolName: String(schoolName), specialtyName: String(specialtyName).replace(/专业$/, ''), endTime: String(endTime), ...degree !== undefined && { educationBackground: degree } } : undefined,
    left: told.filter(fact => left.includes(fact)).map(({ text }) => text),
  }
}
