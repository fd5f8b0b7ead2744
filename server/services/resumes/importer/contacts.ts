import type { PersonField } from './labels'
import type { Part } from './subjects'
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

/** Contacts stand anywhere: those that the head lacks are looked for below the last section, too. */
export function gatherContacts([head, ...others]: Part[]) {
  const above = head.lines.flatMap(({ cells }) => cells).join('\n')
  const isKnown = (field: PersonField) => (field === 'email' && above.includes('@'))
    || (field === 'phone' && tellsContact(above.replaceAll('@', '')))
  const isContact = (text: string) => {
    const field = contactIn(text)
    return !!field && !isKnown(field)
  }
  for (const part of others.filter(({ topic }) => isSection(topic))) {
    const found = part.lines.filter(({ cells }) => cells.every(cell => cell.split(/ ?[|｜•·\p{Co}] ?/u).filter(Boolean).every(isContact)))
    head.lines.push(...found)
    part.lines = part.lines.filter(line => !found.includes(line))
  }
}
