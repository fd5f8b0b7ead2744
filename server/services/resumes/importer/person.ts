import type { CvBasic, SectionItem } from '@domain/records'
import type { PersonField } from './labels'
import type { Line } from './line'
import type { PersonFact } from './personFields'
import { isNameOf } from '../translation/names'
import { degreeIn } from './degrees'
import { isChinese, looks } from './looks'
import { isTitle, nameIn } from './names'
import { personFacts } from './personFacts'
import { contactsIn, isMobile } from './personFields'
import { homeIn } from './places'

export interface Person {
  basic: Partial<CvBasic>
  /** The school that a form names among the personal details, and how it does. */
  school?: Partial<SectionItem>
  schoolTexts: string[]
  /** What no field takes. */
  left: string[]
}

/** A Chinese name is often written in Latin letters, too. */
const isName = (text: string, name: string) => text.replace(/^(?:我|本人)?[叫是]|^(?:本人|姓名)|\s(?=[\u4E00-\u9FFF])|(?<=[\u4E00-\u9FFF]) [A-Z ()]+$|^[A-Z ]+ (?=[\u4E00-\u9FFF])/gi, '') === name
  || (isChinese(name) && text.includes(' ') && isNameOf(text, { userName: name, userEnglishName: '' }))

/** WeChat goes by the number of the phone. */
const isSamePhone = ({ text }: PersonFact) => /^微信同号|^同微信/.test(text)

type Told = Partial<Record<PersonField, string | number>>

function schoolOf({ schoolName, specialtyName = '', educationBackground = '', endTime = '' }: Told) {
  // Forms call it so: 大专 is another level there.
  const written = String(educationBackground).replace(/^大学$/, '大学本科')
  const degree = degreeIn(written) ?? degreeIn(written.split('/')[0])
  // "学历：高中" tells of a school, too. In English such letters may be a place.
  return schoolName || isChinese(written)
    ? ({
        // Resumes show no level below 中专.
        schoolName: schoolName ?? (degree ? '' : written),
        specialtyName: String(specialtyName).replace(/专业$/, ''),
        endTime,
        ...(degree !== undefined && { educationBackground: degree }),
      } as Partial<SectionItem>)
    : undefined
}

/** Takes each fact into its field. What finds none, or one that is taken, is left. */
function fill(told: Told, facts: PersonFact[]): PersonFact[] {
  const left: PersonFact[] = []
  // Labels tell more surely than looks, and whoever names two phones is reached by the one they carry.
  const sureness = ({ field, value, text }: PersonFact) => Number(/[:：]/.test(text)) + (field === 'phone' && isMobile(value) ? 2 : 0)
  for (const fact of facts.toSorted((a, b) => sureness(b) - sureness(a))) {
    const { field, value } = fact
    const known = field && told[field]
    const before = facts[facts.indexOf(fact) - 1]
    if (field && (known === undefined || known === ''))
      // Half an address leads nowhere.
      told[field] = typeof value === 'string' ? value.slice(0, ['email', 'website'].includes(field) ? 200 : 50) : value
    // "求职意向：出纳 / 会计助理"
    else if (known !== value && (field === 'targetCityName' || (field === 'expectJob' && before?.field === field && !left.includes(before))))
      told[field] = `${known}、${value}`
    // Where somebody is registered says no more than where they are from.
    else if (!field || (known !== value && field !== 'hometown'))
      left.push(fact)
  }
  return left
}

/** Our own resumes name the city first of all that isn't a contact, also one that nobody here knows. */
function withPlace(facts: PersonFact[]): PersonFact[] {
  const contacts = ['phone', 'email', 'wechat', 'qq', 'website']
  const place = facts[facts.findLastIndex(({ field }) => contacts.includes(field!)) + 1]
  return facts.map(fact => fact === place && !fact.field && !/[:：\d]/.test(fact.text) ? { ...fact, field: 'nowCityName' } : fact)
}

/** Who a resume is about, from what stands above its sections and below the title of their wishes. */
export function personIn(lines: Line[], wishes: Line[], fileName: string): Person {
  const marked = (part: Line['part']) => lines.find(line => line.part === part)?.cells
  const [ownName, ownJob = marked('job')?.[0]] = marked('name') ?? []
  const [{ text: wish } = { text: '' }, ...otherWishes] = wishes
  // "安保经理、特勤" names jobs, also those that nobody here knows.
  const isJobs = !otherWishes.length && /^[^\s\d:：|｜，；。]{2,20}$/.test(wish) && !homeIn(wish)
  const wishedFor: PersonFact[] = isJobs ? [{ field: 'expectJob', value: wish, text: wish }] : personFacts(wishes)
  const isJobTold = wishedFor.some(({ field }) => field === 'expectJob')
  // "HRBP | 20-30K | 北京"
  const wanted = wishedFor.map((fact, index): PersonFact => fact.field === 'nowCityName'
    ? { ...fact, field: 'targetCityName' }
    : !index && !fact.field && !isJobTold && fact.text.length < 20 ? { ...fact, field: 'expectJob' } : fact)
  const facts = personFacts(lines.filter(({ part }) => !part))
  // 会计 and 翻译 are majors, too, but hardly without a school or a degree.
  const isJob = ![...wanted, ...facts].some(({ field }) => ['expectJob', 'schoolName', 'educationBackground'].includes(field!))
  const above = (ownName ? withPlace(facts) : facts).map((fact): PersonFact =>
    isJob && fact.field === 'specialtyName' && fact.value === fact.text && looks.role(fact.text) ? { ...fact, field: 'expectJob' } : fact)
  const all = [...wanted, ...above]
  const name = ownName || String(all.find(({ field }) => field === 'name')?.value
    ?? nameIn(above.map(({ text }) => text).filter(text => !/^[^（(]*[:：]/.test(text)), fileName))

  const told: Told = { name, ...ownName && ownJob && { expectJob: ownJob } }
  const left = fill(told, all.filter(({ field, text }) => field !== 'none' && !isName(text, name) && !isTitle(text)))
  // "有意请致电13916000104", and "配偶：李强，13900000001" where no other number is told
  for (const { phone, email } of [...left, ...all.filter(({ value }) => value === '')].map(({ text }) => contactsIn(text)))
    Object.assign(told, phone && !told.phone && { phone }, email && !told.email && { email })
  if (left.some(isSamePhone))
    told.wechat ??= told.phone
  // Other things may stand beside it.
  told.phone ??= contactsIn(String(told.wechat)).phone
  const { schoolName, specialtyName, educationBackground, endTime, age, ...basic } = told
  const school = schoolOf(told)
  // An age without a birthday has no field of its own, but belongs beside what somebody does now.
  if (age && !basic.birthday) {
    const years = /\d+/.exec(String(age))?.[0]
    const said = years ? years + (all.some(({ text }) => isChinese(text)) ? '岁' : ' years old') : age
    basic.grade = [basic.grade, said].filter(Boolean).join('，')
  }
  /** 初中毕业 */
  const isLowDegree = ({ field }: PersonFact) => !!school && !school.educationBackground && field === 'educationBackground'
  return {
    // An age needs the day, which hardly anybody writes: the paper says of them what theirs did.
    basic: { ...basic, ...basic.birthday && { birthdayShow: 1 } } as Partial<CvBasic>,
    school,
    schoolTexts: all
      .filter(fact => isLowDegree(fact) || ['schoolName', 'specialtyName'].includes(fact.field!)
        || (fact.field === 'endTime' && fact.text.endsWith('毕业')))
      .map(({ text }) => text),
    // "学历：MBA" tells no school.
    left: all
      .filter(fact => (left.includes(fact) && !isSamePhone(fact))
        || (!school && fact.field === 'educationBackground' && isChinese(fact.text)))
      .map(({ text }) => text),
  }
}
