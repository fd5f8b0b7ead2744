/*
 * Turns one marked-up text into resume contents and tutor's remarks for three stages of a
 * revision. `revisedBy` parses it, and `resumeOf` and `remarksOf` then pick lines from the outline
 * by their marks. Content lines begin with a number, which `linesOf` cuts off for the resume,
 * while `remarksOf` uses it to join a remark with its line, objection and answer.
 */
import type { OutlineEntry } from '@domain/outline'
import type { CvBasic, Remark, SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Source } from '../../services/resumes/resumes'
import { formatDate } from '@domain/dates'
import { parseOutline } from '@domain/outline'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { cityInEnglish, cityTable } from '@domain/tables/cities'
import revisionTexts from './tutorRevisions.md?raw'

/** In the texts, the sample student graduates in June 2027. Moves all years so that it is always the next June. */
export function inLastYear(text: string, now: Date) {
  // In June 2027 the shift is 0. From July 2027 it is 2027 + 1 - 2027 = 1, so 2027 becomes 2028
  // and 2024 becomes 2025, and the distances between years stay the same.
  const [year, month] = formatDate(now).split('-').map(Number)
  const shift = year + Number(month > 6) - 2027
  return text.replace(/\b20\d\d/g, original => String(Number(original) + shift))
}

/** The student's original (`-`), the tutor's first version (`+`), and the second one after objections (`=`). */
export const versions = ['came', 'first', 'second'] as const
type Version = typeof versions[number]

export const revisedBy = (now: Date) => parseOutline(inLastYear(revisionTexts, now), '# ## *', '~ ! - + = > < :')

/** The lines of a version. Lines such as `city=杭州` are returned separately, as fields of the entry. */
function linesOf(record: OutlineEntry, version: Version) {
  const [original, first, second] = ['-', '+', '='].map(mark => record.below(mark).map(({ fields, text }) => fields.slice(1).join(' | ') + text))
  const isField = (line: string) => /^\w+=/.test(line)
  // An entry without `=` lines keeps the tutor's first version in the second one.
  const lines = version === 'came' ? original : version === 'second' && second.length ? second : first
  // Later pairs win in `Object.fromEntries`, so `city=上海` under `+` overrides `city=杭州` under `-`.
  // A field that the tutor left alone keeps its original value.
  const fields = [...original, ...version === 'came' ? [] : first].filter(isField).map(line => line.split('='))
  return { fields: Object.fromEntries(fields) as Record<string, string>, lines: lines.filter(line => !isField(line)) }
}

/** The content of the resume in this version. */
export function resumeOf(
  { fields: [, , , lang], below }: OutlineEntry,
  version: Version,
  person: Partial<CvBasic>,
): Source {
  // Both revised versions share the `went` order, so sections may differ from the original's. The
  // outline must have a matching `~` line, or this throws.
  const order = below('~').find(({ fields: [name] }) => name.startsWith(version === 'came' ? 'came' : 'went'))!.fields[1].split(',')
  const parts = new Map(below('##').map(part => [part.fields[0], part]))
  const info: Source['info'] = {}
  for (const key of order.filter(key => key !== 'basic') as SectionKey[]) {
    const part = parts.get(key)!
    const field = sections[key].text
    if (key === 'skillOrCert') {
      const entries = linesOf(part, version).lines.map(line => line.split('/'))
      // The Set keeps the order of first appearance: `A/x`, `B/y`, `A/z` give group A with type
      // "1" holding x and z, then B with type "2".
      info[key] = [...new Set(entries.map(([group]) => group))].map((customName, index) => ({
        customName,
        type: String(index + 1),
        skillorcertInfoEntityList: entries
          .filter(([group]) => group === customName)
          .map(([, name, describe = '']) => ({ name, describe })) as SectionEntry['skillorcertInfoEntityList'],
      }))
    }
    else if (sections[key].form === 'text') {
      info[key] = [{ [field]: linesOf(part, version).lines.map(line => `<p>${line}</p>`).join('') }]
    }
    else {
      info[key] = part.below('*').flatMap((record) => {
        const { fields, lines } = linesOf(record, version)
        const { educationBackground, ...heading } = Object.fromEntries(record.fields.map(field => field.split('=')))
        const degree = educationBackground && { educationBackground: Number(educationBackground) }
        const list = `<ul>${lines.map(line => `<li>${line}</li>`).join('')}</ul>`
        // An entry without content lines in this version is left out. Fields from the lines are
        // spread last, so they override the heading.
        return lines.length ? [{ ...heading, ...degree, ...fields, [field]: list }] : []
      })
    }
  }
  const city = lang === 'en' && cityTable.find(({ cityName }) => cityName === person.nowCityName)
  // Sections outside the order still get a place in `sort`, at the end and with `delFlag` 0. In
  // `basic`, values from the outline win over those of `person`.
  return {
    lang: lang === 'en' ? 1 : 0,
    basic: { ...person, ...city && { nowCityName: cityInEnglish(city) }, ...linesOf(parts.get('basic')!, version).fields },
    sort: [...order.filter(key => key !== 'basic') as SectionKey[], ...sectionKeys.filter(key => !order.includes(key))]
      .map(key => ({
        resumeModule: key,
        customModuleName: parts.get(key)?.fields[1] ?? sections[key].titles[lang === 'en' ? 1 : 0][0],
        delFlag: order.includes(key) ? 1 : 0,
      })),
    info,
  }
}

/** The tutor's remarks on a resume. The second version only has remarks to which the student objected, with replies. */
export function remarksOf(text: OutlineEntry, version: Version): Remark[] {
  const places = [text, ...text.below('##'), ...text.below('##').flatMap(part => part.below('*'))]
  const entriesWith = (mark: string) => places.flatMap(place => place.below(mark))
    .map(({ fields: [lineNumber, ...words] }) => [lineNumber, words.join(' | ')] as const)
  // Numbers must be unique across the whole resume, as a later duplicate would replace the earlier
  // line.
  const lines = new Map(entriesWith('-'))
  const replies = { objection: new Map(entriesWith('>')), answer: new Map(entriesWith('<')) }
  const usefulVerbs = text.below('##').flatMap(part => part.below(':')).map(({ fields: [word, ...notes] }) => `${word}：${notes.join('，')}`)
  // Numeric sorting puts 9 before 10. A remark numbered 0 belongs to no line; any other number
  // needs a `-` line, or `replace` fails on undefined. For display, `city=杭州` becomes 杭州 and
  // `A/x/` becomes `A · x`.
  const remarks = entriesWith('!').sort(([a], [b]) => Number(a) - Number(b)).map(([lineNumber, remark]): Remark => ({
    text: remark,
    ...lineNumber !== '0' && { line: lines.get(lineNumber)!.replace(/^\w+=/, '').replace(/\/$/, '').replaceAll('/', ' · ') },
    ...replies.objection.has(lineNumber) && { objection: replies.objection.get(lineNumber) },
    ...version === 'second' && { answer: replies.answer.get(lineNumber) },
  }))
  return version === 'second'
    ? remarks.filter(({ objection }) => objection)
    : [...remarks, ...usefulVerbs.length ? [{ text: `你用得上的动词\n${usefulVerbs.join('\n')}` }] : []]
}
