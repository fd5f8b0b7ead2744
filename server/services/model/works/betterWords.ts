import { escapeHtml, plainText } from '@domain/richText'
import { once } from '../../../once'
import { blocks } from '../../writing/polish'
import { rows as phrases } from '../../writing/told/spoken'
import { wordsIn } from '../../writing/wordLists'
import { asked } from '../asked'
import { figuresIn } from '../values'

/** What somebody is believed for: they have said it, or it isn't so. */
const raising = /负责|管理|带领|指导|组织|设计|提升|提高|[证奖获冠优长师]/
/** Small words, and numerals, which are compared as numbers. */
const small = new RegExp(`^(?:主要|负责|自己|进行|使用|工作|业务|相关|没有|[${[
  '的了着过得在和与及或并以从对把将被让给为由于时中里上下前后至到来去名位个家门次每一日天期间其本人我',
  '余均多没未无通包括能够就都也还会要二两三四五六七八九十百千万几半第',
].join('')}])+$`)

/** The words of a text that the other one hasn't, or has less often. */
function lacking(text: string, other: string) {
  const there = [...wordsIn(other)]
  return wordsIn(text).filter((word) => {
    const place = there.indexOf(word)
    return /\p{Script=Han}/u.test(word) && !(place >= 0 && there.splice(place, 1))
  })
}

/** Words that the house puts for others: 驾驶 for 开. */
const written = once(() => new Set(phrases.flatMap(({ spoken, becomes }) => {
  const [said, better] = [lacking(spoken, becomes), lacking(becomes, spoken)]
  return said.length === 1 && better.length === 1 ? `${said}→${better}` : []
})))
/** 量 and 测量 share a sign. What 每月 and 每周 share says nothing. */
const isSame = (said: string, better: string) =>
  [...said.replace(/[的了每一]/g, '')].some(sign => better.includes(sign)) || written().has(`${said}→${better}`)

/** What no better wording changes: numbers, names in letters, and how often something is denied, or only wished for. */
const firmIn = (text: string) =>
  JSON.stringify([figuresIn(text), text.toLowerCase().match(/[a-z][\w+#]*/g), text.match(/[不没未无想]/g)?.length])

/** Whether a line in better words surely tells neither more nor less: each new word stands for one that went. */
export function tellsTheSame(line: string, better: string) {
  const [gone, come] = [lacking(line, better), lacking(better, line)]
  return firmIn(line) === firmIn(better)
    && gone.every(said => small.test(said) || better.includes(said) || come.some(word => isSame(said, word)))
    && come.every(word => line.includes(word)
      || (!raising.test(word) && (small.test(word) || gone.some(said => isSame(said, word)))))
}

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
