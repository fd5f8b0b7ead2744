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
  if (/^\+?[\d\s()-]{8,18}$/.test(text))
    return periodIn(text) ? undefined : 'phone'
  // Shorter words may begin a sentence: "微信 公众号运营".
  const [label = '', value = ''] = (/^[\u4E00-\u9FFF]{4}|\d{8}/.test(text) ? fieldTold : labelled)(text) ?? []
  const field = value.length <= 60 ? fieldNamed(label) : undefined
  const isOfEntry = factNamed(label) && field !== 'phone'
  return value && field && !isOfEntry && !elsewhere.includes(field) ? field : undefined
}

/** By these one reaches somebody. An address, a website or a state may be those of an employer or a project, too. */
const direct: (PersonField | undefined)[] = ['phone', 'email', 'wechat', 'qq']

/** Contacts stand anywhere: those that the head lacks are looked for below the last section, too. */
export function gatherContacts([head, ...others]: Part[]) {
  const above = head.lines.flatMap(({ cells }) => cells).join('\n')
  const isKnown = (field?: PersonField) => (field === 'email' && above.includes('@'))
    || (field === 'phone' && tellsContact(above.replaceAll('@', '')))
  const fieldsIn = ({ cells }: Line) => cells.flatMap(cell => cell.split(/ ?[|｜•·\p{Co}] ?/u).filter(Boolean)).map(contactIn)
  const isContact = (line: Line) => fieldsIn(line).every(field => !!field && !isKnown(field))
  for (const part of others) {
    const { topic, lines } = part
    if (!isSection(topic))
      continue
    const end = part === others.at(-1) ? lines.findLastIndex(line => !isContact(line)) : lines.length
    const isOfEntry = (line: Line) => sections[topic].form === 'dated' && !fieldsIn(line).every(field => direct.includes(field))
    const found = lines.filter((line, index) => isContact(line) && (index > end || !isOfEntry(line)))
    head.lines.push(...found)
    part.lines = lines.filter(line => !found.includes(line))
  }
}
