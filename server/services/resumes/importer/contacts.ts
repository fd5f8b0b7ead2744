import type { PersonField } from './labels'
import type { Line } from './line'
import type { Part } from './subjects'
import { sections } from '@domain/resumes/sections'
import { periodIn } from './dates'
import { isSection } from './headings'
import { factNamed, fieldNamed, fieldTold, labelled } from './labels'
import { tellsContact } from './line'

/** Entries have these, too. */
const elsewhere: PersonField[] = ['name', 'schoolName', 'specialtyName', 'educationBackground', 'endTime', 'none', 'age']

/** Which fact about a person a text tells, if it tells nothing else. */
function contactIn(text: string): PersonField | undefined {
  if (/^[\w.+-]+@[\w-]+(?:\.[\w-]+)+$/.test(text))
    return 'email'
  if (/^\(?\+?[\d\s()-]{8,18}$/.test(text))
    return periodIn(text) ? undefined : 'phone'
  // Shorter words may begin a sentence: "微信 公众号运营".
  const [label = '', value = ''] = (/^[\u4E00-\u9FFF]{4}|\d{8}/.test(text) ? fieldTold : labelled)(text) ?? []
  const field = value.length <= 60 ? fieldNamed(label) : undefined
  const isOfEntry = factNamed(label) && field !== 'phone'
  return value && field && !isOfEntry && !elsewhere.includes(field) ? field : undefined
}

/** An employer or a project has these, too. */
const shared: (PersonField | undefined)[] = ['nowCityName', 'website', 'grade', 'applyStatus', 'internship']

/** Contacts stand anywhere: those that the head lacks are looked for below the last section, too. */
export function gatherContacts([head, ...others]: Part[]) {
  const above = head.lines.flatMap(({ cells }) => cells).join('\n')
  const isKnown = (field: PersonField) => (field === 'email' && above.includes('@'))
    || (field === 'phone' && tellsContact(above.replaceAll('@', '')))
  const fieldsIn = ({ cells }: Line) => cells.flatMap(cell => cell.split(/ ?[|｜•·\p{Co}] ?/u).filter(Boolean)).map(contactIn)
  // A letter for each line: contacts of a person, those that an entry may have, too, and texts.
  const kindOf = (line: Line) => {
    const fields = fieldsIn(line)
    return fields.some(field => !field || isKnown(field)) ? 't' : fields.every(field => shared.includes(field)) ? 'e' : 'p'
  }
  for (const part of others) {
    const { topic, lines } = part
    if (!isSection(topic))
      continue
    const runs = [...lines.map(kindOf).join('').matchAll(/[ep]+/g)].filter(({ 0: run, index }) =>
      sections[topic].form !== 'dated' || run.includes('p') || (part === others.at(-1) && index + run.length === lines.length))
    const found = runs.flatMap(({ 0: run, index }) => lines.slice(index, index + run.length))
    head.lines.push(...found)
    part.lines = lines.filter(line => !found.includes(line))
  }
}
