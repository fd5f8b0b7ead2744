import type { Line } from '../line'
import { nestingMark, toLine } from '../line'

/** An element in the structure tree of a tagged PDF, such as an "H2" with a text in it. */
export interface Node { role?: string, type?: string, id?: string, children?: Node[] }

/** A text, and its position on the page. */
export interface PlacedText { text: string, x: number, y: number }

type Texts = Map<string, PlacedText[]>

const find = (node: Node, role: string): Node | undefined =>
  node.role === role ? node : node.children?.map(child => find(child, role)).find(Boolean)
const contents = (node: Node): Node[] => node.type === 'content' ? [node] : (node.children ?? []).flatMap(contents)

/** Whether an element is a block. Parts of a line may have the same tags, but contain no further elements. */
const isBlock = ({ role = '', children }: Node) => ['Div', 'NonStruct'].includes(role) && !!children?.some(child => child.role)

/** Removes line breaks, and spaces that only separate Chinese from Latin words. */
const withoutBreaks = (text: string) =>
  text
    .replace(/(?<=[\u3000-\u9FFF，；：）“”-])\n/g, '')
    .replace(/\s+/g, ' ')
    .trim()
    .replace(
      /(?<=[\u4E00-\u9FFF，。；：、）“”]) (?=[\u0021-\u007E])|(?<=[\u0021-\u007E]) (?=[\u4E00-\u9FFF（“”])/g,
      '',
    )

const textsIn = (node: Node, texts: Texts) => contents(node).flatMap(({ id }) => texts.get(id!) ?? [])
const written = (node: Node, texts: Texts) => withoutBreaks(textsIn(node, texts).map(({ text }) => text).join(''))
const placeOf = (node: Node, texts: Texts) => textsIn(node, texts).find(({ text }) => text.trim()) ?? { x: 0, y: 0 }

/** The texts of all innermost elements, in order. */
const cellsOf = (node: Node, texts: Texts): string[] =>
  node.role === 'Link' || !node.children?.some(child => child.role)
    ? [written(node, texts)]
    : node.children.flatMap(child => cellsOf(child, texts))

/** The personal data at the top of the page. */
function headOf(node: Node, texts: Texts): Line[] {
  const name = find(node, 'H1')!
  const job = find(node, 'P')
  // A label belongs to the fact after it.
  const facts = cellsOf(node, texts).filter(Boolean).reduce<string[]>((all, text) =>
    /[:：]$/.test(all.at(-1) ?? '') ? [...all.slice(0, -1), all.at(-1) + text] : [...all, text], [])
  const wanted = job && written(job, texts)
  return [
    { ...toLine([written(name, texts)]), markedAs: 'name' },
    ...facts.slice(1).map(fact => ({ ...toLine([fact]), ...fact === wanted && { markedAs: 'job' as const } })),
  ]
}

const beginsWithYear = /^(?:[A-Z][a-z]+\.? )?(?:19|20)\d{2}/
const isDate = (text: string) => /^(?:[A-Z][a-z]+\.? )?(?:19|20)\d{2}\S{0,4}(?:\s?[-–]|$)/.test(text)

/** The cells of a row. */
function rowOf(block: Node, texts: Texts) {
  const text = written(block, texts)
  // A period is a single cell.
  if (beginsWithYear.test(text) || !isBlock(block))
    return [text].filter(Boolean)
  return block.children!.flatMap(child => cellsOf(child, texts)).filter(cell => /[^\s-]/.test(cell))
}

/** An entry, which begins with rows of cells or with its dates. */
function entryOf({ children = [] }: Node, texts: Texts): Line[] {
  const [first, ...others] = children
  const isDated = others.length > 0 && first.role === 'P' && isDate(written(first, texts))
  const dates = isDated ? [written(first, texts)] : []
  const blocks = isDated ? others : children
  const left = Math.min(...blocks.filter(({ role }) => role === 'P').map(block => placeOf(block, texts).x))

  const lines: Line[] = []
  let height: number | undefined
  for (const block of blocks) {
    const { x, y } = placeOf(block, texts)
    const isFirst = !lines.length
    if (block.role === 'P') {
      const text = written(block, texts)
      const nesting = nestingMark.repeat(Math.round((x - left) / 15))
      lines.push(toLine(isFirst && isDated ? [text, ...dates] : [nesting + text]))
      height = undefined
      continue
    }
    const cells = rowOf(block, texts)
    if (height !== undefined && Math.abs(height - y) < 2)
      lines.at(-1)!.cells.push(...cells)
    else
      lines.push({ ...toLine(cells), markedAs: isFirst ? 'entry' : 'title', cells: isFirst ? [...cells, ...dates] : cells })
    height = y
  }
  return lines.map(one => one.markedAs ? { ...one, isPoint: false, text: one.cells.join(' ') } : one)
}

function sectionOf({ children = [] }: Node, texts: Texts): Line[] {
  const title = children.find(child => child.role === 'H2')
  return [
    ...title ? [{ ...toLine([written(title, texts)]), markedAs: 'section' as const }] : [],
    ...children
      .filter(child => child !== title && child.role)
      .flatMap(child => isBlock(child) ? entryOf(child, texts) : [toLine([written(child, texts)])]),
  ]
}

/**
 * Reads a page by its tags, if it was printed from an HTML article, like this app's resumes: the person, titles,
 * headings of entries, and whole paragraphs. Returns undefined if the tags don't cover all text of the page.
 */
export function taggedLines(page: Node, texts: Texts): Line[] | undefined {
  const article = find(page, 'Art')
  if (!article?.children || !(find(article, 'H2') || find(article, 'P')))
    return
  const isHead = (part: Node) => !part.children?.some(child => child.role === 'H2') && find(part, 'H1')
  const lines = article.children
    .flatMap(part => isHead(part) ? headOf(part, texts) : sectionOf(part, texts))
    .filter(({ text }) => text)
  // HTML articles of other programs may have another structure, such as one article for each entry.
  const letters = (text: string) => text.replace(/[^\p{L}\p{N}]/gu, '').length
  return letters(lines.map(({ text }) => text).join('')) >= letters(written(page, texts)) ? lines : undefined
}
