import { cleanHtml } from '../../richText'

/** A piece of text with the same formatting. */
export interface Run {
  text: string
  strong?: boolean
  italic?: boolean
  underline?: boolean
  strike?: boolean
  link?: string
  /** Placeholder for missing content. Never printed. */
  hint?: boolean
}

export interface Paragraph {
  /** Empty for a blank line. */
  runs: Run[]
  align?: 'center' | 'right' | 'justify'
  /** Bullet or number of a list item: "•" or "1.". */
  mark?: string
  /** Left margin in px, in addition to that of the entry. */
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
/** Replaces the bullets that Word uses, which exist only in its own fonts. */
const decode = (text: string) => text.replace(/&(?:amp|lt|gt|quot);/g, found => entities[found]).replace(/[\uE000-\uF8FF]/g, '•')

const address = /(https?:\/\/[\w./?=&%~#:+@-]*[\w/]|[\w.+-]{1,64}@[\w-]+(?:\.[\w-]+)+)/

/** Turns URLs and email addresses in plain text into links. */
const linked = (run: Run): Run[] => run.text.split(address).flatMap((text, index) =>
  index % 2 ? [{ ...run, text, link: /^https?:/.test(text) ? text : `mailto:${text}` }] : text ? [{ ...run, text }] : [])

interface OpenTag {
  tag: string
  attributes: string
  /** Number of items so far in a numbered list, or of paragraphs in an item. */
  count: number
}

const isNumbered = (list: OpenTag, item: OpenTag) => /data-list/.test(item.attributes) ? /="ordered"/.test(item.attributes) : list.tag === 'ol'

function createParagraph(openTags: OpenTag[]): Paragraph {
  const paragraph: Paragraph = { runs: [] }
  const align = openTags
    .map(({ attributes }) => /(?:text-align:|ql-align-)(center|right|justify)/.exec(attributes)?.[1])
    .findLast(Boolean)
  if (align)
    paragraph.align = align as Paragraph['align']

  const lists = openTags.filter(({ tag }) => tag === 'ul' || tag === 'ol')
  const list = lists.at(-1)
  const item = openTags.findLast(({ tag }) => tag === 'li')
  if (list && item) {
    paragraph.indent = 20 * (lists.length - 1 + Number(/ql-indent-(\d)/.exec(item.attributes)?.[1] ?? 0))
    if (item.count++ === 0)
      paragraph.mark = isNumbered(list, item) ? `${++list.count}.` : '•'
  }
  return paragraph
}

/** Converts the HTML of an editor to paragraphs. */
export function paragraphsOf(html: unknown): Paragraph[] {
  const paragraphs: Paragraph[] = []
  const openTags: OpenTag[] = []
  let current: Paragraph | undefined

  function startParagraph() {
    const paragraph = createParagraph(openTags)
    paragraphs.push(paragraph)
    return paragraph
  }

  for (const [, closing, tag, attributes = '', written = ''] of cleanHtml(html).matchAll(/<(\/?)(\w+)\b([^>]*)>|([^<]+)/g)) {
    if (!tag) {
      const text = decode(written).replace(/[ \t\r\n]+/g, ' ')
      if (!current && text === ' ')
        continue
      current ??= startParagraph()
      const link = /href="([^"]*)"/.exec(openTags.findLast(({ tag }) => tag === 'a')?.attributes ?? '')?.[1]
      const run: Run = { text, ...Object.assign({}, ...openTags.map(({ tag }) => emphasis[tag])) }
      current.runs.push(...link ? [{ ...run, link: decode(link) }] : linked(run))
    }
    else if (tag === 'br') {
      // A second <br> in a row is a blank line.
      if (!current)
        startParagraph()
      current = undefined
    }
    else {
      if (blocks.includes(tag))
        current = undefined
      if (closing)
        openTags.splice(openTags.findLastIndex(openTag => openTag.tag === tag), 1)
      else
        openTags.push({ tag, attributes, count: 0 })
    }
  }
  const hasText = ({ runs }: Paragraph) => runs.some(run => run.text.trim())
  return paragraphs
    .slice(Math.max(0, paragraphs.findIndex(hasText)), paragraphs.findLastIndex(hasText) + 1)
    .filter(paragraph => hasText(paragraph) || !paragraph.mark)
}

/** Approximate width of a text in em: a Chinese character has the width 1, a Latin one about half. */
export const lengthOf = (runs: Run[]) => [...runs.map(run => run.text).join('')].reduce((sum, char) => sum + (char > '\u2E7F' ? 1 : 0.55), 0)

/** Approximate width of a URL or an email address in em. More exact for wide letters, as it must fit on one line. */
export const addressLength = (text: string) => lengthOf([{ text }]) + (text.match(/[A-Zmw@]/g)?.length ?? 0) / 4
