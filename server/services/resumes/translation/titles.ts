import type { Lang, ModuleRow } from '@domain/records'
import { sections } from '@domain/resumes/sections'
import { isSection, topicOf } from '../importer/headings'
import table from './titles.tsv?raw'
import { dictionary, pairsIn } from './words'

const named = dictionary(() => pairsIn(table))

/** What the end of a title says: whatever was done before it, 驻村经历 is experience. */
const byEnd = (to: Lang, title: string) =>
  [...title].map((_, start) => named(`…${title.slice(start)}`, to)).find(Boolean)

/**
 * The title of a section in the other language: 教学经历 is TEACHING EXPERIENCE, though it stands where activities do.
 * A title that isn't known is called like the kind that it means; one that means none stays.
 */
export function titleIn(to: Lang, { resumeModule: key, customModuleName: title }: Pick<ModuleRow, 'customModuleName' | 'resumeModule'>) {
  const { titles } = sections[key]
  if (!title || title === '自定义模块' || title === titles[1 - to][0])
    return titles[to][0]
  const known = named(title, to)
  if (known)
    return known
  const topic = topicOf(title, true)
  // Languages and hobbies are skills, but not technical ones.
  if (topic === 'skill')
    return ['技能', 'SKILLS'][to]
  return isSection(topic) && topic !== 'custom' ? sections[topic].titles[to][0] : byEnd(to, title) ?? title
}
