import type { Resume, SectionItem } from '../records'
import type { SectionKey } from './sections'
import { isEmptyHtml } from '../richText'
import { isBreak, isNone } from './breaks'
import { sections } from './sections'

const withoutIt = (item: SectionItem): SectionItem =>
  JSON.parse(JSON.stringify(item), (_, value) => typeof value === 'string' && isNone(value) ? '' : value)

/** What a resume tells, without 无 and entries that say no more. A time without work is known by its 无, and stays. */
export function withoutNone(info: Resume['info'][0]): Resume['info'][0] {
  return Object.fromEntries(Object.entries(info).map(([key, items]) => {
    const { name, role = name, text } = sections[key as SectionKey]
    const telling = [name, role, text, 'educationBackground', 'skillorcertInfoEntityList']
    return [key, items.flatMap((item: SectionItem) => {
      const said = withoutIt(item)
      return telling.some(field => !isEmptyHtml(said[field])) ? [isBreak(item) ? item : said] : []
    })]
  })) as typeof info
}
