import { escapeHtml, plainText } from '@domain/richText'
import { blocks, polish } from '../../writing/polish'
import { asked } from '../asked'
import { numbersIn, unproven } from '../unfounded'

const isEnglish = (text: string) => !/[\u3400-\u9FFF]/.test(text)
/** Lines that can be written anew: emphasis within one would be lost, and in English any word may be a name. */
const isOpen = (part: string) => !part.includes('<') && !!plainText(part) && !isEnglish(part)
const openLines = (html: string) => html.split(blocks).filter(isOpen).map(plainText)

export const polishing = asked({
  rules: polish,
  suits: ({ html }) => openLines(html).length > 0,
  task: `把简历描述的每一行改得更清楚、更有力：动词开头，去掉口语和空话，意思、事实和数字都不变，不加新的内容。
lines里有几行，就按同样的顺序回答几行；已经写得好的一行原样写回。`,
  given: ({ html }) => ({ lines: openLines(html) }),
  form: { lines: ['text'] },
  claims: unproven,
  written({ lines }, _, { html }) {
    const before = openLines(html)
    const isWhole
      = lines.length === before.length
        && before.every((line, index) => numbersIn(line).every(number => numbersIn(lines[index]).includes(number)))
    const left = [...lines]
    return isWhole
      ? html
          .split(blocks)
          .map(part => (isOpen(part) ? escapeHtml(left.shift()!) : part))
          .join('')
      : undefined
  },
})
