import type { Lang, ResumeSection } from '@domain/records'
import { sections } from '@domain/resumes/sections'
import { isSection, topicOf } from '../importer/words/headings'
import table from './titles.tsv?raw'
import { dictionary, namePairs } from './words'

const translateTitle = dictionary(() => namePairs(table))

/** Translates only the end of an unknown title: 驻村经历 becomes EXPERIENCE. */
const translateByEnd = (to: Lang, title: string) =>
  [...title].map((_, start) => translateTitle(`…${title.slice(start)}`, to)).find(Boolean)

/**
 * Translates the title of a section, such as 教学经历 as TEACHING EXPERIENCE. Unknown titles get the usual title of the
 * section that they stand for, or stay as they are.
 */
export function translateSectionTitle(to: Lang, { resumeModule: key, customModuleName: title }: Pick<ResumeSection, 'customModuleName' | 'resumeModule'>) {
  const { titles } = sections[key]
  if (!title || title === '自定义模块' || title === titles[1 - to][0])
    return titles[to][0]
  const translation = translateTitle(title, to)
  if (translation)
    return translation
  const topic = topicOf(title, true)
  // Languages and hobbies are skills, too, but the usual title is for technical ones.
  if (topic === 'skill')
    return ['技能', 'SKILLS'][to]
  return isSection(topic) && topic !== 'custom' ? sections[topic].titles[to][0] : translateByEnd(to, title) ?? title
}
