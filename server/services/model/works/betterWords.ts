import { escapeHtml, plainText } from '@domain/richText'
import { rows } from '@domain/tables/rows'
import { once } from '../../../once'
import jobs from '../../professions/duties.tsv?raw'
import { blocks } from '../../writing/polish'
import { rows as phrases } from '../../writing/told/spoken'
import { wordsIn } from '../../writing/wordLists'
import { asked } from '../asked'
import { figuresIn } from '../values'

/** What somebody is believed for: they have said it, or it isn't so. */
const raising = /负责|管理|带领|组织|提升|提高|[证奖获冠优长师]/
/** Words for what people do all day. */
const daily = once(() => {
  const deeds = [...rows<{ duties: string }>(jobs).map(job => job.duties), ...phrases.map(({ becomes }) => becomes)]
  return new Set(deeds.flatMap(wordsIn).filter(word => !raising.test(word)))
})
const joining = /^[的了在和与及或并以从对把为由于时中上下名位余均未无每日期间其本人通过包括参能够]+$/

/** What no better wording changes: numbers, names in letters, and how often something is denied. */
const firmIn = (text: string) =>
  JSON.stringify([figuresIn(text), text.toLowerCase().match(/[a-z][\w+#]*/g), text.match(/[不没未无]/g)?.length])
const clausesIn = (text: string) => text.split(/[，；。：]/).filter(Boolean)
/** Whether enough of a clause is left to know it by. */
const isIn = (text: string) => (clause: string) =>
  [...clause].filter(sign => text.includes(sign)).length * 3 >= clause.length

/** Whether a line in better words surely tells neither more nor less. */
export const tellsTheSame = (line: string, better: string) =>
  firmIn(line) === firmIn(better)
  && clausesIn(line).length >= clausesIn(better).length
  && clausesIn(line).every(isIn(better))
  && wordsIn(better).every(word =>
    line.includes(word) || !/\p{Script=Han}/u.test(word) || joining.test(word) || daily().has(word))

/** In English any word may be a name, emphasis would be lost, and whatever asks 【多少张】 is in the house's words. */
const isOpen = (part: string) => /\p{Script=Han}/u.test(part) && !/[<【]/.test(part)
const openLines = (html: string) => html.split(blocks).filter(isOpen).map(plainText)

/** What rules have written, with each line in better words. One that then tells anything else stays as it was. */
export const inBetterWords = <Facts>(rules: (facts: Facts) => string) => asked({
  rules,
  suits: (_, ruled) => openLines(ruled).length > 0,
  task: `把简历描述的每一行改得更清楚、更有力：动词开头，去掉口语和空话，意思、事实和数字都不变。
不加新的内容，原来没有“负责”“管理”“带领”“提升”的，也不加上。
lines里有几行，就按同样的顺序回答几行；已经写得好的一行原样写回。`,
  given: (_, ruled) => ({ lines: openLines(ruled) }),
  form: { lines: ['text'] },
  // Each line is compared with its own.
  claims: () => [],
  written({ lines }, ruled) {
    const before = openLines(ruled)
    const better = before.map((line, place) => tellsTheSame(line, lines[place] ?? '') && escapeHtml(lines[place]))
    return lines.length === before.length && better.some(Boolean)
      ? ruled.split(blocks).map(part => (isOpen(part) && better.shift()) || part).join('')
      : undefined
  },
})
