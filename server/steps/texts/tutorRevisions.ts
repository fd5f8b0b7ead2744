import type { OutlineEntry } from '@domain/outline'
import type { CvBasic, Remark, SectionItem } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Source } from '../../services/resumes/resumes'
import { formatDate } from '@domain/dates'
import { parseOutline } from '@domain/outline'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { cityInEnglish, cityTable } from '@domain/tables/cities'
import revisionTexts from './tutorRevisions.md?raw'

/** The texts tell of somebody who leaves school in June 2027. Whenever the samples come, that is the next June. */
export function inLastYear(text: string, now: Date) {
  const [year, month] = formatDate(now).split('-').map(Number)
  const later = year + Number(month > 6) - 2027
  return text.replace(/\b20\d\d/g, known => String(Number(known) + later))
}

/** A text as it came (`-`), as it went back (`+`), and where its writer had objections, as it went back again (`=`). */
export const versions = ['came', 'first', 'second'] as const
type Version = typeof versions[number]

export const revisedBy = (now: Date) => parseOutline(inLastYear(revisionTexts, now), '# ## *', '~ ! - + = > < :')

/** The lines of a version. Those that name a field, as `city=杭州`, belong to the heading. */
function linesOf(record: OutlineEntry, version: Version) {
  const [came, went, again] = ['-', '+', '='].map(mark => record.below(mark).map(({ fields, text }) => fields.slice(1).join(' | ') + text))
  const isField = (line: string) => /^\w+=/.test(line)
  const lines = version === 'came' ? came : version === 'second' && again.length ? again : went
  const fields = [...came, ...version === 'came' ? [] : went].filter(isField).map(line => line.split('='))
  return { fields: Object.fromEntries(fields) as Record<string, string>, lines: lines.filter(line => !isField(line)) }
}

/** A resume in one of its versions. */
export function resumeOf(
  { fields: [, , , lang], below }: OutlineEntry,
  version: Version,
  person: Partial<CvBasic>,
): Source {
  const order = below('~').find(({ fields: [one] }) => one.startsWith(version === 'came' ? 'came' : 'went'))!.fields[1].split(',')
  const parts = new Map(below('##').map(part => [part.fields[0], part]))
  const info: Source['info'] = {}
  for (const key of order.filter(key => key !== 'basic') as SectionKey[]) {
    const part = parts.get(key)!
    const field = sections[key].text
    if (key === 'skillOrCert') {
      const entries = linesOf(part, version).lines.map(line => line.split('/'))
      info[key] = [...new Set(entries.map(([group]) => group))].map((customName, index) => ({
        customName,
        type: String(index + 1),
        skillorcertInfoEntityList: entries
          .filter(([group]) => group === customName)
          .map(([, name, describe = '']) => ({ name, describe })) as SectionItem['skillorcertInfoEntityList'],
      }))
    }
    else if (sections[key].form === 'text') {
      info[key] = [{ [field]: linesOf(part, version).lines.map(line => `<p>${line}</p>`).join('') }]
    }
    else {
      info[key] = part.below('*').flatMap((record) => {
        const { fields, lines } = linesOf(record, version)
        const { educationBackground, ...heading } = Object.fromEntries(record.fields.map(one => one.split('=')))
        const degree = educationBackground && { educationBackground: Number(educationBackground) }
        const list = `<ul>${lines.map(line => `<li>${line}</li>`).join('')}</ul>`
        return lines.length ? [{ ...heading, ...degree, ...fields, [field]: list }] : []
      })
    }
  }
  const city = lang === 'en' && cityTable.find(({ cityName }) => cityName === person.nowCityName)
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

/** What was remarked beside the lines; the second time what was said about it. */
export function remarksOf(text: OutlineEntry, version: Version): Remark[] {
  const places = [text, ...text.below('##'), ...text.below('##').flatMap(part => part.below('*'))]
  const all = (mark: string) => places.flatMap(place => place.below(mark))
    .map(({ fields: [which, ...words] }) => [which, words.join(' | ')] as const)
  const lines = new Map(all('-'))
  const said = { objection: new Map(all('>')), answer: new Map(all('<')) }
  const words = text.below('##').flatMap(part => part.below(':')).map(({ fields: [word, ...notes] }) => `${word}：${notes.join('，')}`)
  const remarks = all('!').sort(([a], [b]) => Number(a) - Number(b)).map(([which, remark]): Remark => ({
    text: remark,
    ...which !== '0' && { line: lines.get(which)!.replace(/^\w+=/, '').replace(/\/$/, '').replaceAll('/', ' · ') },
    ...said.objection.has(which) && { objection: said.objection.get(which) },
    ...version === 'second' && { answer: said.answer.get(which) },
  }))
  return version === 'second'
    ? remarks.filter(({ objection }) => objection)
    : [...remarks, ...words.length ? [{ text: `你用得上的动词\n${words.join('\n')}` }] : []]
}
