import type { Resume } from '../records'
import { escapeHtml, isEmptyHtml, plainLines } from '../richText'
import { finishedLines, ownResume } from './borrowed'

/**
 * What speaks for somebody stands in their account, for all who read their applications, and often in the summary of
 * their resume as well. Both are read one below the other.
 */

/** As much as the account's field takes. */
export const longestAdvantage = 140

const sentence = /(?:[^\n。！？；!?;.]|\.(?!\s|$))+[。！？；!?;.]*/gm
const sentencesIn = (text: string) => text.match(sentence) ?? []

/** The summary that a resume shows, as one text. */
export const summaryOf = ({ sort, info: [{ personal = [] }] }: Pick<Resume, 'info' | 'sort'>) =>
  sort.some(({ resumeModule, isShow }) => resumeModule === 'personal' && isShow)
    ? personal.filter(({ isShow }) => isShow).map(({ description = '' }) => description).join('')
    : ''

/** What the account begins with: whole sentences of the owner's own summary, as many as it takes. */
export function advantageIn(resume: Resume) {
  const text = finishedLines(summaryOf(ownResume(resume)))
  const places = [...text.matchAll(sentence)].map(({ 0: words, index }) => ({ from: index, to: index + words.length }))
  const first = places.find(({ from, to }) => to - from <= longestAdvantage)
  const last = places.filter(({ to }) => first && to <= first.from + longestAdvantage).at(-1)
  return text.slice(first?.from, last?.to ?? 0).trim().replace(/[；;]$/, '。')
}

const bare = (text: string) => text.replace(/[\s\p{P}]/gu, '').toLowerCase()
/** Whether a text says all of a sentence. */
function saidIn(text: string) {
  const said = bare(text)
  return (words: string) => !!bare(words) && said.includes(bare(words))
}

/** Both as employers read them: what both say stands once, where it says more. */
export function withoutEcho(advantage: string, summary: string) {
  const said = plainLines(summary)
  const isSaid = saidIn(said)
  const lines = plainLines(advantage)
    .split('\n')
    .map(line => sentencesIn(line).filter(words => !isSaid(words)).join(''))
    .filter(line => line.trim())
  const left = sentencesIn(said)
    .filter(saidIn(lines.join('')))
    .reduce((html, words) => html.replace(escapeHtml(words.trim()), ''), summary)
    .replace(/<(li|p)\b[^<>]*>\s*<\/\1>/g, '')
  return { lines, summary: isEmptyHtml(left) ? '' : left }
}
