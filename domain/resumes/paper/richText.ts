import { cleanHtml } from '../../richText'

/** A piece of text in one form. */
export interface Run {
  text: string
  strong?: boolean
  italic?: boolean
  underline?: boolean
  strike?: boolean
  link?: string
  /** Stands where the owner has written nothing yet. Never printed. */
  hint?: boolean
}

export interface Paragraph {
  /** None in a blank line. */
  runs: Run[]
  align?: 'center' | 'right' | 'justify'
  /** What stands before an item of a list: "•", or its number. */
  mark?: string
  /** Left margin in px, beside that of the entry. */
  indent?: number
}

const emphasis: Record<string, Partial<Run>> = {
  strong: { strong: true },
  b: { strong: true },
  h2: { strong: true },
  h3: { strong: true },
  em: { italic: true },
  i: { italic: true },
  u: { underline: true },
  s: { strike: true },
}
const blocks = ['p', 'div', 'li', 'ul', 'ol', 'blockquote', 'h2', 'h3']
const entities: Record<string, string> = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"' }
/** Word marks its lists with signs that only its own fonts have. */
const decode = (text: string) => text.replace(/&(?:amp|lt|gt|quot);/g, found => entities[found]).replace(/[\uE000-\uF8FF]/g, '•')

const address = /(https?:\/\/[\w./?=&%~#:+@-]*[\w/]|[\w.+-]{1,64}@[\w-]+(?:\.[\w-]+)+)/

/** Addresses lead where they say, also when nobody has made links of them. */
const linked = (run: Run): Run[] => run.text.split(address).flatMap((text, index) =>
  index % 2 ? [{ ...run, text, link: /^https?:/.test(text) ? text : `mailto:${text}` }] : text ? [{ ...run, text }] : [])

interface Open {
  tag: string
  attributes: string
  /** Numbered items of a list, or paragraphs of an item, so far. */
  count: number
}

const isNumbered = (list: Open, item: Open) => /data-list/.test(item.attributes) ? /="ordered"/.test(item.attributes) : list.tag === 'ol'

function paragraphIn(open: Open[]): Paragraph {
  const paragraph: Paragraph = { runs: [] }
  const align = open.map(one => /(?:text-align:|ql-align-)(center|right|justify)/.exec(one.attributes)?.[1]).findLast(Boolean)
  if (align)
    paragraph.align = align as Paragraph['align']

  const lists = open.filter(one => one.tag === 'ul' || one.tag === 'ol')
  const list = lists.at(-1)
  const item = open.findLast(one => one.tag === 'li')
  if (list && item) {
    paragraph.indent = 20 * (lists.length - 1 + Number(/ql-indent-(\d)/.exec(item.attributes)?.[1] ?? 0))
    if (item.count++ === 0)
      paragraph.mark = isNumbered(list, item) ? `${++list.count}.` : '•'
  }
  return paragraph
}

/** What users wrote in an editor, as paragraphs. Nothing of the HTML itself is left. */
export function paragraphsOf(html: unknown): Paragraph[] {
  const paragraphs: Paragraph[] = []
  const open: Open[] = []
  let current: Paragraph | undefined

  function begin() {
    const paragraph = paragraphIn(open)
    paragraphs.push(paragraph)
    return paragraph
  }

  for (const [, closing, tag, attributes = '', written = ''] of cleanHtml(html).matchAll(/<(\/?)(\w+)\b([^>]*)>|([^<]+)/g)) {
    if (!tag) {
      const text = decode(written).replace(/[ \t\r\n]+/g, ' ')
      if (!current && text === ' ')
        continue
      current ??= begin()
      const link = /href="([^"]*)"/.exec(open.findLast(one => one.tag === 'a')?.attributes ?? '')?.[1]
      const run: Run = { text, ...Object.assign({}, ...open.map(one => emphasis[one.tag])) }
      current.runs.push(...link ? [{ ...run, link: decode(link) }] : linked(run))
    }
    else if (tag === 'br') {
      // The second of two is a blank line.
      if (!current)
        begin()
      current = undefined
    }
    else {
      if (blocks.includes(tag))
        current = undefined
      if (closing)
        open.splice(open.findLastIndex(one => one.tag === tag), 1)
      else
        open.push({ tag, attributes, count: 0 })
    }
  }
  const hasText = ({ runs }: Paragraph) => runs.some(run => run.text.trim())
  return paragraphs
    .slice(Math.max(0, paragraphs.findIndex(hasText)), paragraphs.findLastIndex(hasText) + 1)
    .filter(one => hasText(one) || !one.mark)
}

/** How wide a text stands, in its own font size: a Chinese character fills a square, a Latin one half of it. */
export const lengthOf = (runs: Run[]) => [...runs.map(run => run.text).join('')].reduce((sum, char) => sum + (char > '\u2E7F' ? 1 : 0.55), 0)

/** The same for an address, which stays whole: most m, w and capitals are wider. */
export const addressLength = (text: string) => lengthOf([{ text }]) + (text.match(/[A-Zmw@]/g)?.length ?? 0) / 4
