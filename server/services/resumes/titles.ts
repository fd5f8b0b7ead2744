import type { Lang, ModuleRow } from '@domain/records'
import { sections } from '@domain/resumes/sections'
import { rows } from '@domain/tables/rows'
import { once } from '../../once'
import { isSection, topicOf } from './importer/headings'
import table from './titles.tsv?raw'

const plain = (title: string) => title.replace(/[\s:：]/g, '').replace('&', 'and').toLowerCase()

/** What sections are called, by each of their names in the other language. The first of several is the usual one. */
const named = once(() => {
  const pairs = rows<{ english: string, chinese: string }>(table)
    .map(({ english, chinese }) => [chinese, english].map(names => names.split('、')))
  return [0, 1].map(to => new Map(pairs.flatMap(names => names[1 - to].map(name => [plain(name), names[to][0]]))))
})

/** What the end of a title says: whatever was done before it, 驻村经历 is experience. */
function byEnd(to: Lang, title: string) {
  const text = plain(title)
  return [...text].map((_, start) => named()[to].get(`…${text.slice(start)}`)).find(Boolean)
}

/**
 * The title of a section in the other language: 教学经历 is TEACHING EXPERIENCE, though it stands where activities do.
 * A title that isn't known is called like the kind that it means; one that means none stays.
 */
export function titleIn(to: Lang, { resumeModule: key, customModuleName: title }: Pick<ModuleRow, 'customModuleName' | 'resumeModule'>) {
  const { titles } = sections[key]
  if (!title || title === '自定义模块' || title === titles[1 - to][0])
    return titles[to][0]
  const known = named()[to].get(plain(title))
  if (known)
    return known
  const topic = topicOf(title, true)
  // Languages and hobbies are skills, but not technical ones.
  if (topic === 'skill')
    return ['技能', 'SKILLS'][to]
  return isSection(topic) && topic !== 'custom' ? sections[topic].titles[to][0] : byEnd(to, title) ?? title
}
