import type { PersonField } from './labels'
import type { Line } from './line'
import type { Part } from './subjects'
import { sections } from '@domain/resumes/sections'
import { periodIn } from './dates'
import { isSection } from './headings'
import { factNamed, fieldNamed, fieldTold, labelled } from './labels'
import { tellsContact } from './phones'

/** Entries have these, too. */
const elsewhere: PersonField[] = ['name', 'schoolName', 'specialtyName', 'educationBackground', 'endTime', 'none', 'age']

/** Which fact about a person a text tells, if it tells nothing else. */
function contactIn(text: string): PersonField | undefined {
  if (/^[\w.+-]+@[\w-]+(?:\.[\w-]+)+$/.test(text))
    return 'email'
  if (/^[\d\s()+.-]{8,20}$/.test(text))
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
  const isKnown = (field?: PersonField) => (field === 'email' && above.includes('@'))
    || (field === 'phone' && tellsContact(above.replaceAll('@', '')))
  const fieldsIn = ({ cells }: Line) => cells.flatMap(cell => cell.split(/ ?[|｜•·\p{Co}] ?/u).filter(Boolean)).map(contactIn)
  for (const part of others) {
    const { topic, lines } = part
    if (!isSection(topic))
      continue
    const fields = lines.map(fieldsIn)
    const areContacts = fields.map(all => all.every(field => !!field && !isKnown(field)))
    const end = part === others.at(-1) ? areContacts.lastIndexOf(false) : lines.length
    // Beside a 性别 or a phone, an address is that of their owner.
    const isOfEntry = (index: number) => {
      const next = areContacts.indexOf(false, index)
      const neighbours = fields.slice(areContacts.lastIndexOf(false, index) + 1, next < 0 ? undefined : next)
      return sections[topic].form === 'dated' && index < end && neighbours.flat().every(field => shared.includes(field))
    }
    const found = lines.filter((_, index) => areContacts[index] && !isOfEntry(index))
    head.lines.push(...found)
    part.lines = lines.filter(line => !found.includes(line))
  }
}
