import type { Line } from './line'
import { line, nested } from './line'

/** What a PDF says of its parts: "H2" with a text in it, and so on. */
export interface Node { role?: string, type?: string, id?: string, children?: Node[] }

/** A text of the page, and where it stands. */
export interface Tagged { text: string, x: number, y: number }

type Texts = Map<string, Tagged[]>

const find = (node: Node, role: string): Node | undefined =>
  node.role === role ? node : node.children?.map(child => find(child, role)).find(Boolean)
const contents = (node: Node): Node[] => node.type === 'content' ? [node] : (node.children ?? []).flatMap(contents)

/** What holds other parts. Newer browsers no longer tell a block from a piece of a line by its tag. */
const isBlock = ({ role = '', children }: Node) => ['Div', 'NonStruct'].includes(role) && !!children?.some(child => child.role)

/** Without the ends of lines, and the blanks that only set Chinese and Latin words apart. */
const close = (text: string) => text.replace(/(?<=[\u3000-\u9FFF，；：）“”-])\n/g, '').replace(/\s+/g, ' ').trim().replace(/(?<=[\u4E00-\u9FFF，。；：、）“”]) (?=[\u0021-\u007E])|(?<=[\u0021-\u007E]) (?=[\u4E00-\u9FFF（“”])/g, '')

/**
 * A page that was printed from an article, such as our own resumes, by its tags: who it is about, titles, the headings
 * of entries, and paragraphs however many lines they took. Nothing where the tags tell less.
 */
export function taggedLines(page: Node, texts: Texts): Line[] | undefined {
  const article = find(page, 'Art')
  if (!article?.children || !(find(article, 'H2') || find(article, 'P')))
    return

  const written = (node: Node) => close(contents(node).flatMap(({ id }) => texts.get(id!) ?? []).map(({ text }) => text).join(''))
  const placeOf = (node: Node) =>
    contents(node)
      .flatMap(({ id }) => texts.get(id!) ?? [])
      .find(({ text }) => text.trim()) ?? { x: 0, y: 0 }
  /** Every text that stands alone, one after the other. */
  const cellsOf = (node: Node): string[] => node.role === 'Link' || !node.children?.some(child => child.role) ? [written(node)] : node.children.flatMap(cellsOf)

  function head(node: Node): Line[] {
    const name = find(node, 'H1')
    const job = find(node, 'P')
    // A name for a fact belongs to what follows.
    const facts = cellsOf(node).filter(Boolean).reduce<string[]>((all, text) => /[:：]$/.test(all.at(-1) ?? '') ? [...all.slice(0, -1), all.at(-1) + text] : [...all, text], [])
    return name ? [{ ...line([written(name)]), part: 'name' }, ...facts.slice(1).map(fact => ({ ...line([fact]), ...job && fact === written(job) && { part: 'job' as const } }))] : facts.map(fact => line([fact]))
  }

  /** An entry begins with rows of cells, or with its dates. */
  function entry(node: Node): Line[] {
    const lines: Line[] = []
    let height: number | undefined
    const [first, ...others] = node.children ?? []
    const isDated = others.length && first.role === 'P' && /^(?:[A-Z][a-z]+\.? )?(?:19|20)\d{2}\S{0,4}(?:\s?[-–]|$)/.test(written(first))
    const dates = isDated ? written(first) : undefined
    const blocks = isDated ? others : node.children ?? []
    const left = Math.min(...blocks.filter(({ role }) => role === 'P').map(block => placeOf(block).x))
    blocks.forEach((block) => {
      const text = written(block)
      if (block.role === 'P') {
        height = undefined
        lines.push(
          line(
            dates && !lines.length ? [text, dates] : [nested.repeat(Math.round((placeOf(block).x - left) / 15)) + text],
          ),
        )
        return
      }
      const cells = isBlock(block) ? block.children!.flatMap(cellsOf).filter(cell => /[^\s-]/.test(cell)) : [text]
      // The two halves of a period are one.
      const whole = /^(?:[A-Z][a-z]+\.? )?(?:19|20)\d{2}/.test(text) ? [text] : cells
      if (height !== undefined && Math.abs(height - placeOf(block).y) < 2)
        Object.assign(lines.at(-1)!, { cells: [...lines.at(-1)!.cells, ...whole.filter(Boolean)] })
      else
        lines.push({ ...line(whole), part: lines.length ? 'title' : 'entry', cells: [...whole.filter(Boolean), ...dates && !lines.length ? [dates] : []] })
      height = placeOf(block).y
    })
    return lines.map(one => one.part ? { ...one, isPoint: false, text: one.cells.join(' ') } : one)
  }

  return article.children.flatMap((part) => {
    const title = part.children?.find(child => child.role === 'H2')
    if (!title && find(part, 'H1'))
      return head(part)
    const rest = part.children?.filter(child => child !== title && child.role) ?? []
    return [...title ? [{ ...line([written(title)]), part: 'section' as const }] : [], ...rest.flatMap(child => isBlock(child) ? entry(child) : [line([written(child)])])]
  }).filter(({ text }) => text)
}
