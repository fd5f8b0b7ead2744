import type { Step } from '.'
import { ownSummary } from '@domain/resumes/advantage'
import { escapeHtml, isEmptyHtml, plainLines } from '@domain/richText'

const sentencesIn = (text: string) => text.match(/(?:[^\n。！？；!?;.]|\.(?!\s|$))+[。！？；!?;.]*/g) ?? []
const bare = (text: string) => text.replace(/[\s\p{P}]/gu, '').toLowerCase()
/** Whether a text says all of a sentence. */
function saidIn(text: string) {
  const said = bare(text)
  return (words: string) => !!bare(words) && said.includes(bare(words))
}

/**
 * What accounts say of their owners was made of the summary of their online resume, and employers read once what both
 * said. It stands in one of them from now on: as they have read it, and where it is corrected.
 */
export const change: Step = ({ resumes, users }) => {
  for (const resume of resumes.records.find({ ifOnline: 1, delFlag: 1 })) {
    const user = users.records.get(resume.userId)
    const summary = user && !isEmptyHtml(user.personalAdvantage) ? ownSummary(resumes.whole(resume)) : ''
    if (!user || isEmptyHtml(summary))
      continue
    const said = plainLines(summary)
    const isSaid = saidIn(said)
    const linesLeft = plainLines(user.personalAdvantage)
      .split('\n')
      .map(line => sentencesIn(line).filter(words => !isSaid(words)).join(''))
    const told = linesLeft.filter(line => line.trim()).join('\n')
    users.records.note(user, { personalAdvantage: escapeHtml(told) })
    const item = resumes.items.first({ resumeId: resume.id, section: 'personal', delFlag: 1 })!
    const left = sentencesIn(said)
      .filter(saidIn(told))
      .reduce((html, words) => html.replace(escapeHtml(words.trim()), ''), item.description)
      .replace(/<(li|p)\b[^<>]*>\s*<\/\1>/g, '')
    resumes.items.note(item, { description: isEmptyHtml(left) ? '' : left })
  }
}
