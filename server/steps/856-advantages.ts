import type { Step } from '.'
import { ownSummary } from '@domain/resumes/strengths'
import { escapeHtml, isEmptyHtml, plainLines } from '@domain/richText'

const sentence = /(?:[^\n。！？；!?;.]|\.(?!\s|$))+[。！？；!?;.]*/g
/** From stop to stop, whatever these are: Java isn't said in JavaScript. */
const bare = (text: string) =>
  `|${text.toLowerCase().replace(/[\n，、：。！？；,:!?;.]+/g, '|').replace(/\s/g, '')}|`.replace(/\|+/g, '|')
/** Whether a text says all of a sentence. */
function saidIn(text: string) {
  const said = bare(text)
  return (words: string) => bare(words) !== '|' && said.includes(bare(words))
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
    const isSaid = saidIn(plainLines(summary))
    const before = plainLines(user.personalAdvantage)
    const told = before.replace(sentence, words => isSaid(words) ? '' : words)
    if (told !== before)
      users.records.updateQuietly(user, { personalAdvantage: escapeHtml(told.split('\n').filter(line => /\p{L}/u.test(line)).join('\n').trim()) })
    const isTold = saidIn(told)
    for (const item of resumes.items.find({ resumeId: resume.id, section: 'personal', delFlag: 1 })) {
      const { description = '' } = item
      const left = description
        .replace(/<(li|p)\b[^<>]*>.*?<\/\1>|^[^<]+$/gs, (block: string) => isTold(plainLines(block)) ? '' : block)
        .replace(/<(ul|ol)\b[^<>]*><\/\1>/g, '')
      if (left !== description)
        resumes.items.updateQuietly(item, { description: isEmptyHtml(left) ? '' : left })
    }
  }
}
