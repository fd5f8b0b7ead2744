import type { CvBasic, SectionEntry } from '@domain/records'
import type { Line } from '../document/line'
import type { PersonField } from '../words/labels'
import type { PersonFact } from './recognize'
import { isNameOf } from '../../translation/names'
import { contactsIn, hasMobile } from '../words/contacts'
import { degreeIn } from '../words/degrees'
import { isChinese, looksLike } from '../words/looksLike'
import { cityOfPlace } from '../words/places'
import { isDocumentTitle, nameIn } from './names'
import { personFacts } from './separateFacts'

export interface Person {
  basic: Partial<CvBasic>
  /** The school among the personal details. `schoolTexts` are the texts that it comes from. */
  school?: Partial<SectionEntry>
  schoolTexts: string[]
  /** Texts that fit no field. */
  unusedTexts: string[]
}

/** Whether a text only repeats the person's name, as "我叫王芳" and "Wang Fang" do. */
const isName = (text: string, name: string) => text.replace(/^(?:我|本人)?[叫是]|^(?:本人|姓名)|\s(?=[\u4E00-\u9FFF])|(?<=[\u4E00-\u9FFF]) [A-Z ()]+$|^[A-Z ]+ (?=[\u4E00-\u9FFF])/gi, '') === name
  || (isChinese(name) && text.includes(' ') && isNameOf(text, { userName: name, userEnglishName: '' }))

/** Whether a text says that the WeChat account is the phone number. */
const isSamePhone = ({ text }: PersonFact) => /^微信同号|^同微信/.test(text)

/** What is known of the person, by field. */
type Values = Partial<Record<PersonField, string | number>>

/** The person's school. A degree such as "学历：高中" is enough to add a school. */
function schoolOf({ schoolName, specialtyName = '', educationBackground = '', endTime = '' }: Values) {
  // In forms, 大学 means 本科, as 大专 is a choice of its own.
  const degreeText = String(educationBackground).replace(/^大学$/, '大学本科')
  const degree = degreeIn(degreeText) ?? degreeIn(degreeText.split('/')[0])
  // In English, the letters of a degree may be a place: "MA".
  return schoolName || isChinese(degreeText)
    ? ({
        // Resumes have no degree below 中专, so a lower degree is written in place of the school's name.
        schoolName: schoolName ?? (degree ? '' : degreeText),
        specialtyName: String(specialtyName).replace(/专业$/, ''),
        endTime,
        ...(degree !== undefined && { educationBackground: degree }),
      } as Partial<SectionEntry>)
    : undefined
}

/** Puts each fact into its field. Returns the facts that have no field, or whose field is taken. */
function fillFields(values: Values, facts: PersonFact[]): PersonFact[] {
  const unused: PersonFact[] = []
  // Facts with a label are more certain. Of two phone numbers, the mobile number is used.
  const certainty = ({ field, value, text }: PersonFact) => Number(/[:：]/.test(text)) + (field === 'phone' && hasMobile(value) ? 2 : 0)
  for (const fact of facts.toSorted((a, b) => certainty(b) - certainty(a))) {
    const { field, value } = fact
    const existing = field && values[field]
    const previousFact = facts[facts.indexOf(fact) - 1]
    if (field && (existing === undefined || existing === ''))
      // Email and web addresses may be longer than other values, as half an address would be useless.
      values[field] = typeof value === 'string' ? value.slice(0, ['email', 'website'].includes(field) ? 200 : 50) : value
    // Several wanted jobs or cities: "求职意向：出纳 / 会计助理".
    else if (existing !== value && (field === 'targetCityName' || (field === 'expectJob' && previousFact?.field === field && !unused.includes(previousFact))))
      values[field] = `${existing}、${value}`
    // A second hometown is only the place of registration, which a resume needn't mention.
    else if (!field || (existing !== value && field !== 'hometown'))
      unused.push(fact)
  }
  return unused
}

/**
 * In files that this app created, the city follows the contacts. There, a city is recognized even if no table has it.
 */
function withCity(facts: PersonFact[]): PersonFact[] {
  const contacts = ['phone', 'email', 'wechat', 'qq', 'website']
  const place = facts[facts.findLastIndex(({ field }) => contacts.includes(field!)) + 1]
  return facts.map(fact => fact === place && !fact.field && !/[:：\d]/.test(fact.text) ? { ...fact, field: 'nowCityName' } : fact)
}

/** Reads the lines below a title such as 求职意向. */
function wantedFacts(lines: Line[]): PersonFact[] {
  const [{ text: first } = { text: '' }, ...others] = lines
  // "安保经理、特勤" are jobs, even if they aren't in the table of jobs.
  if (!others.length && /^[^\s\d:：|｜，；。]{2,20}$/.test(first) && !cityOfPlace(first))
    return [{ field: 'expectJob', value: first, text: first }]
  const facts = personFacts(lines)
  const hasWantedJob = facts.some(({ field }) => field === 'expectJob')
  // The city and the job that the applicant wants, without labels: "HRBP | 20-30K | 北京".
  return facts.map((fact, index): PersonFact => fact.field === 'nowCityName'
    ? { ...fact, field: 'targetCityName' }
    : !index && !fact.field && !hasWantedJob && fact.text.length < 20 ? { ...fact, field: 'expectJob' } : fact)
}

/** Adds contacts that are only in a text, such as "有意请致电13916000104". */
function addContacts(values: Values, unused: PersonFact[], all: PersonFact[]) {
  // The phone number of a relative counts if there is no other: "配偶：李强，13900000001".
  for (const { phone, email } of [...unused, ...all.filter(({ value }) => value === '')].map(({ text }) => contactsIn(text)))
    Object.assign(values, phone && !values.phone && { phone }, email && !values.email && { email })
  if (unused.some(isSamePhone))
    values.wechat ??= values.phone
  // The phone number may be in the text about the WeChat account.
  values.phone ??= contactsIn(String(values.wechat)).phone
}

/** An age without a birthday has no field of its own, so that it is added to the current state: 在职，28岁. */
function stateWithAge({ grade, age }: Values, isInChinese: boolean) {
  const years = /\d+/.exec(String(age))?.[0]
  const ageText = years ? years + (isInChinese ? '岁' : ' years old') : age
  return [grade, ageText].filter(Boolean).join('，')
}

/** Reads the person from the lines above all sections, and from those below a title such as 求职意向. */
export function readPerson(lines: Line[], wishes: Line[], fileName: string): Person {
  const marked = (part: Line['markedAs']) => lines.find(line => line.markedAs === part)?.cells
  const [ownName, ownJob = marked('job')?.[0]] = marked('name') ?? []
  const wanted = wantedFacts(wishes)
  const facts = personFacts(lines.filter(({ markedAs }) => !markedAs))
  // 会计 and 翻译 are jobs as well as majors. Without a school or a degree, the job is meant.
  const isJob = ![...wanted, ...facts].some(({ field }) => ['expectJob', 'schoolName', 'educationBackground'].includes(field!))
  const fromHead = (ownName ? withCity(facts) : facts).map((fact): PersonFact =>
    isJob && fact.field === 'specialtyName' && fact.value === fact.text && looksLike.role(fact.text) ? { ...fact, field: 'expectJob' } : fact)
  const all = [...wanted, ...fromHead]
  const name = ownName || String(all.find(({ field }) => field === 'name')?.value
    ?? nameIn(fromHead.map(({ text }) => text).filter(text => !/^[^（(]*[:：]/.test(text)), fileName))

  const values: Values = { name, ...ownName && ownJob && { expectJob: ownJob } }
  const unused = fillFields(values, all.filter(({ field, text }) => field !== 'none' && !isName(text, name) && !isDocumentTitle(text)))
  addContacts(values, unused, all)
  if (values.age && !values.birthday)
    values.grade = stateWithAge(values, all.some(({ text }) => isChinese(text)))
  const school = schoolOf(values)
  const { schoolName, specialtyName, educationBackground, endTime, age, ...basic } = values
  /** A degree such as 初中毕业, which resumes don't have. */
  const isLowDegree = ({ field }: PersonFact) => !!school && !school.educationBackground && field === 'educationBackground'
  return {
    // Show the birthday as it was written. The age can't be told without the day, which is rarely given.
    basic: { ...basic, ...basic.birthday && { birthdayShow: 1 } } as Partial<CvBasic>,
    school,
    schoolTexts: all
      .filter(fact => isLowDegree(fact) || ['schoolName', 'specialtyName'].includes(fact.field!)
        || (fact.field === 'endTime' && fact.text.endsWith('毕业')))
      .map(({ text }) => text),
    // Without a school, a degree such as "学历：MBA" is returned as a text.
    unusedTexts: all
      .filter(fact => (unused.includes(fact) && !isSamePhone(fact))
        || (!school && fact.field === 'educationBackground' && isChinese(fact.text)))
      .map(({ text }) => text),
  }
}
