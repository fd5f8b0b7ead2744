import type { Line } from '../document/line'
import type { PersonField } from '../words/labels'
import type { Part } from './part'
import { sections } from '@domain/resumes/sections'
import { hasContact } from '../words/contacts'
import { periodIn } from '../words/dates'
import { isSection } from '../words/headings'
import { entryFieldFor, labelAndValue, personFieldFor, personLabelAndValue } from '../words/labels'

/** Personal details that schools and jobs have, too. Within a section, they don't count as contacts. */
const entryFields: PersonField[] = ['name', 'schoolName', 'specialtyName', 'educationBackground', 'endTime', 'none', 'age']

/** The personal detail in a text that has nothing else: `phone` for "138 1234 5678". */
function contactIn(text: string): PersonField | undefined {
  if (/^[\w.+-]+@[\w-]+(?:\.[\w-]+)+$/.test(text))
    return 'email'
  if (/^\(?\+?[\d\s()-]{8,18}$/.test(text))
    return periodIn(text) ? undefined : 'phone'
  // Without a colon, a label needs four characters or a long number. Other words may begin a sentence: "微信 公众号运营".
  const [label = '', value = ''] = (/^[\u4E00-\u9FFF]{4}|\d{8}/.test(text) ? personLabelAndValue : labelAndValue)(text) ?? []
  const field = value.length <= 60 ? personFieldFor(label) : undefined
  const isOfEntry = entryFieldFor(label) && field !== 'phone'
  return value && field && !isOfEntry && !entryFields.includes(field) ? field : undefined
}

/** Personal details that an employer or a project may have, too, such as a website. */
const sharedFields: (PersonField | undefined)[] = ['nowCityName', 'website', 'grade', 'applyStatus', 'internship']

/** Moves contacts to the first part, which is about the person, if they are within a section and missing at the top. */
export function moveContactsToTop([head, ...others]: Part[]) {
  const headText = head.lines.flatMap(({ cells }) => cells).join('\n')
  const isKnown = (field: PersonField) => (field === 'email' && headText.includes('@'))
    || (field === 'phone' && hasContact(headText.replaceAll('@', '')))
  const fieldsIn = ({ cells }: Line) => cells.flatMap(cell => cell.split(/ ?[|｜•·\p{Co}] ?/u).filter(Boolean)).map(contactIn)
  // One letter for each line: "p" for personal contacts, "e" for those that an entry may have, too, and "t" for texts.
  const kindOf = (line: Line) => {
    const fields = fieldsIn(line)
    return fields.some(field => !field || isKnown(field)) ? 't' : fields.every(field => sharedFields.includes(field)) ? 'e' : 'p'
  }
  for (const part of others) {
    const { topic, lines } = part
    if (!isSection(topic))
      continue
    const runs = [...lines.map(kindOf).join('').matchAll(/[ep]+/g)].filter(({ 0: run, index }) =>
      sections[topic].form !== 'dated' || run.includes('p') || (part === others.at(-1) && index + run.length === lines.length))
    const contactLines = runs.flatMap(({ 0: run, index }) => lines.slice(index, index + run.length))
    head.lines.push(...contactLines)
    part.lines = lines.filter(line => !contactLines.includes(line))
  }
}
