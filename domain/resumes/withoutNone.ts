import type { Resume, SectionItem } from '../records'
import type { SectionKey } from './sections'
import { isEmptyHtml } from '../richText'
import { isNone } from './breaks'
import { sections } from './sections'

/** What a resume tells, without 无 and entries that say no more. */
export function withoutNone(info: Resume['info'][0]): Resume['info'][0] {
  const said: typeof info = JSON.parse(JSON.stringify(info), (_, value) => typeof value === 'string' && isNone(value) ? '' : value)
  return Object.fromEntries(Object.entries(said).map(([key, items]) => {
    const { name, role = name, text } = sections[key as SectionKey]
    const telling = [name, role, text, 'educationBackground', 'skillorcertInfoEntityList']
    return [key, items.filter((item: SectionItem) => telling.some(field => !isEmptyHtml(item[field])))]
  })) as typeof info
}
