import type { PersonField } from '../words/labels'
import { applyStatusNames, internshipNames, marriageNames, onceAWeekNames, politicalStatusNames } from '@domain/resumes/resumeCodes'
import { email, phoneIn } from '../words/contacts'
import { dayOf, isoMonthOf } from '../words/dates'
import { cityIn, cityOfPlace } from '../words/places'

/** The code of a name in one of the look-up tables. A short form is enough: 党员 for 中共党员. */
function codeOf(names: Record<string, readonly string[]>, text: string) {
  const isMeant = (name: string) => name === text || (name.length > text.length && name.endsWith(text))
  return Object.entries(names).find(([, all]) => text && all.some(isMeant))?.[0] ?? ''
}

/** The number in a text: 175 for 175cm. */
export const numberIn = (text: string) => /\d+(?:\.\d+)?/.exec(text)?.[0] ?? ''

/** Converts a text to the value of a field. Returns nothing if the text doesn't fit the field. */
export type ReadValue = (text: string) => string | number | undefined

/** Convert the text after a label, as in "性别：男". Fields that aren't listed keep their text. */
export const valueReaders: Partial<Record<PersonField, ReadValue>> = {
  // "张三丰（曾用名：张君宝）" has been cut before its second label, which leaves a bracket.
  name: text => text.replace(/(?<![a-z])\s(?=\p{Script=Han})|[（(]$/giu, ''),
  gender: text => /^男|^male/i.test(text) ? 1 : /^女|^female/i.test(text) ? 2 : '',
  birthday: dayOf,
  phone: phoneIn,
  email: text => email.exec(text)?.[0],
  politicalStatus: text => codeOf(politicalStatusNames, text
    .replace(/^(?:共产|中共)?党员$/, '中共党员')
    .replace(/^Communist Youth League Member$/i, '共青团员')
    .replace(/^No Party Affiliation$/i, '群众')
    .replace(/^Democratic Party$/i, '民主党派')),
  marriage: text => codeOf(marriageNames, text.slice(0, 2)) || codeOf(marriageNames, text),
  expectJob: text => /^\d(?![.、]\D)/.test(text) ? '' : text.replace(/^\d[.、]/, '').replace(/ \d[.、]/g, '、'),
  targetCityName: text => (!/[、/,，\s]/.test(text) && cityIn(text)) || text,
  nowCityName: text => cityOfPlace(text) ?? (cityIn(text) || text),
  seniority: numberIn,
  height: numberIn,
  weight: numberIn,
  applyStatus: text => Number(codeOf(applyStatusNames, text)) || '',
  onceAWeek: text => codeOf(onceAWeekNames, text),
  internship: text => codeOf(internshipNames, text),
  joinTime: text => isoMonthOf(text) && `${isoMonthOf(text)}-01`,
  endTime: isoMonthOf,
}
