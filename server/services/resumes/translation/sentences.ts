import type { Lang, Resume, SectionEntry } from '@domain/records'
import type { Source } from '../resumes'
import { sectionKeys, sections, sectionStates, titleLimit } from '@domain/resumes/sections'
import { shownResume } from '@domain/resumes/shownResume'
import { escapeHtml, plainText } from '@domain/richText'
import { blockTags } from '../../writing/polish'

declare module '../../aiTasks' {
  interface AiTaskTypes {
    /** Lines in the other language. Those that can't be translated are returned unchanged. */
    translation: { facts: { lines: string[], to: Lang }, text: string[] }
  }
}

const chinese = /[\u3400-\u9FFF]/

type Names = [before: string, after: string][]

/** The names of schools, employers and projects in both languages, the longest first. */
function namesOf({ info: [before] }: Resume, after: Source): Names {
  const pairs = sectionKeys
    .filter(key => sections[key].form === 'dated')
    .flatMap(key => before[key].map((item: SectionEntry, place): Names[number] => {
      const { name } = sections[key]
      return [String(item[name] ?? '').trim(), String(after.info[key]?.[place][name] ?? '').trim()]
    }))
  return pairs.filter(([name]) => name.length > 2).toSorted(([a], [b]) => b.length - a.length)
}

/**
 * Prepares a line for the translator: placeholders such as [1] stand for tags and names, and `restore` puts these back.
 */
function withPlaceholders(part: string, names: Names) {
  const replaced: string[] = []
  const replace = (text: string) => `[${replaced.push(text)}]`
  const text = plainText(part.replace(/<[^<>]+>|\[\d+\]/g, replace))
  const line = names.reduce((text, [name, after]) => text.replaceAll(name, () => replace(escapeHtml(after))), text)
  return { part, line, restore: (answer: string) => escapeHtml(answer).replace(/\[(\d+)\]/g, (_, place) => replaced[place - 1]) }
}

const placeholdersIn = (line: string) => line.match(/\[\d+\]/g)?.toSorted().join() ?? ''

/** Translates the sentences of a resume and the titles that its owner has made up, as far as `translate` can. */
export async function translateSentences(
  resume: Resume,
  source: Source & { lang: Lang },
  translate: (lines: string[]) => Promise<string[]>,
) {
  const names = namesOf(resume, source)
  // The translator may be a model elsewhere, which must not read hidden sections.
  const { info: [shown] } = shownResume(resume)
  const texts = [
    ...source.sort.flatMap(({ customModuleName, delFlag }) =>
      delFlag === sectionStates.shown ? escapeHtml(customModuleName) : []),
    ...sectionKeys.flatMap(key =>
      shown[key].flatMap((item: SectionEntry) => [item[sections[key].text], item.borrowedText])),
  ]
  const isForeign = (line: string) => chinese.test(line) === (source.lang === 1) && /[a-z\u3400-\u9FFF]/i.test(line)
  const lines = [...new Set(texts.flatMap(text => String(text ?? '').split(blockTags)))]
    .map(part => withPlaceholders(part, names))
    .filter(({ line }) => isForeign(line.replace(/\[\d+\]/g, '')))

  const answers = lines.length ? await translate(lines.map(({ line }) => line)) : []
  const translations = new Map<string, string>()
  lines.forEach(({ part, line, restore }, place) => {
    const answer = answers[place]
    // Without all of its placeholders, the line would lose a name or a tag.
    if (answer !== line && placeholdersIn(answer) === placeholdersIn(line))
      translations.set(part, restore(answer))
  })
  const translated = (text: unknown) => String(text ?? '').split(blockTags).map(part => translations.get(part) ?? part).join('')

  const sort = source.sort.map((row) => {
    const title = plainText(translated(escapeHtml(row.customModuleName)))
    return { ...row, customModuleName: title.length > titleLimit(source.lang) ? row.customModuleName : title }
  })
  const info = Object.fromEntries(sectionKeys.map(key => [
    key,
    source.info[key]?.map((item) => {
      const changed = [sections[key].text, 'borrowedText' as const].filter(field => item[field])
      return { ...item, ...Object.fromEntries(changed.map(field => [field, translated(item[field])])) }
    }),
  ]))
  return { ...source, sort, info }
}
