import type { Step } from '.'
import { ownSummary } from '@domain/resumes/strengths'
import { escapeHtml, isEmptyHtml, plainLines } from '@domain/richText'

const sentence = /(?:[^\n。！？；!?;.]|\.(?!\s|$))+[。！？；!?;.]*/g
/** Reduces a text to its clauses, separated by "|". So "Java" isn't found in "JavaScript". */
const clausesOf = (text: string) =>
  `|${text.toLowerCase().replace(/[\n，、：。！？；,:!?;.]+/g, '|').replace(/\s/g, '')}|`.replace(/\|+/g, '|')
/** Returns a function that tells whether the text contains a sentence. */
function containedIn(text: string) {
  const clauses = clausesOf(text)
  return (words: string) => clausesOf(words) !== '|' && clauses.includes(clausesOf(words))
}

/**
 * The summary of the online resume was also copied to the account (`personalAdvantage`). Employers see both texts, so a
 * sentence that was corrected in one remained in the other. Deletes the repetitions.
 */
export const change: Step = ({ resumes, users }) => {
  for (const resume of resumes.records.find({ ifOnline: 1, delFlag: 1 })) {
    const user = users.records.get(resume.userId)
    const summary = user && !isEmptyHtml(user.personalAdvantage) ? ownSummary(resumes.whole(resume)) : ''
    if (!user || isEmptyHtml(summary))
      continue
    const isInSummary = containedIn(plainLines(summary))
    const before = plainLines(user.personalAdvantage)
    const shortened = before.replace(sentence, words => isInSummary(words) ? '' : words)
    if (shortened !== before)
      users.records.updateQuietly(user, { personalAdvantage: escapeHtml(shortened.split('\n').filter(line => /\p{L}/u.test(line)).join('\n').trim()) })
    const isInAccount = containedIn(shortened)
    for (const item of resumes.entries.find({ resumeId: resume.id, section: 'personal', delFlag: 1 })) {
      const { description = '' } = item
      const rest = description
        .replace(/<(li|p)\b[^<>]*>.*?<\/\1>|^[^<]+$/gs, (block: string) => isInAccount(plainLines(block)) ? '' : block)
        .replace(/<(ul|ol)\b[^<>]*><\/\1>/g, '')
      if (rest !== description)
        resumes.entries.updateQuietly(item, { description: isEmptyHtml(rest) ? '' : rest })
    }
  }
}
