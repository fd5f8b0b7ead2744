/** Years and days are no measure of what somebody has done; "三个账户" counts as well as "3个账户". */
export const hasFigure = (line: string) =>
  /\d|[二两三四五六七八九十百千万]多?[个家位人次件张份篇场道部条台套户款稿桌单项种本成]/.test(
    line.replace(/(?:19|20)\d\d(?:\s*[年./-]\s*\d{1,2})?(?:\s*[月./-]\s*\d{1,2}日?)?|\d{1,2}月/g, ''),
  )

const escaped = (word: string) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
/** "Go" isn't in "Google", nor "Java" in "JavaScript"; but "SQL" is in "MySQL". */
const pattern = (word: string) => /^[a-z]+$/i.test(word)
  ? word.length < 4 && !['SQL', 'CAD'].includes(word) ? `(?<![a-z])${word}(?![a-z])` : word === 'Java' ? 'Java(?!Script)' : word
  : escaped(word).replace('…', '.{0,8}')
const matchers = new Map<string, RegExp>()
/** "上…课" has room for what stands between. */
function matcher(word: string) {
  const known = matchers.get(word) ?? new RegExp(pattern(word), 'i')
  matchers.set(word, known)
  return known
}
const denial = /没有?学过|没用过|没接触|不会|不熟|不懂|零基础/
/** Nobody has learned to handle complaints by having none. */
const noComplaints = /(?:零|无|没有?)(?:(?!处理|解决)[^，。；,;！!]){0,6}投诉过?/g
/** Whether a text tells of one of the words, and doesn't deny it. */
export const tellsOf = (text: string, words: string[]) =>
  text.replace(noComplaints, '').split(/[，。；,;！!]/).some(part => !denial.test(part) && words.some(word => matcher(word).test(part)))
