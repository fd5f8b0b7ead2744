/** A line of a text that was written for the app: its fields, and the lines without a mark that continue it. */
export interface Marked {
  fields: string[]
  text: string
  /** What stands below it with this mark: `tutor.below('*')` are a tutor's services. */
  below: (mark: string) => Marked[]
}

/**
 * Reads lines of a mark, a blank and fields between " | ". Each mark of `levels` opens an entry that holds what
 * follows:
 * `marked(text, '# ## *', '+ ?')` answers the entries "#", which hold "##", which hold "*", and "+" and "?" stand below
 * whichever was opened last. A line with any other mark, or none, continues the text above it.
 */
export function marked(text: string, levels: string, marks = '') {
  const opening = levels.split(' ')
  const known = new Set([...opening, ...marks.split(' ')].filter(Boolean))
  const all = entry([])
  const open = [all]
  let last = all
  for (const line of text.split('\n').filter(line => line.trim())) {
    const [, mark = '', rest = ''] = /^(\S+) (.*)$/.exec(line) ?? []
    if (!known.has(mark)) {
      last.text += `${last.text && '\n'}${line}`
      continue
    }
    const level = opening.indexOf(mark)
    if (level >= 0)
      open.length = Math.min(open.length, level + 1)
    last = entry(rest.split(' | ').map(field => field.trim()))
    open.at(-1)!.below(mark).push(last)
    if (level >= 0)
      open.push(last)
  }
  return all.below(opening[0])
}

function entry(fields: string[]): Marked {
  const lines: Record<string, Marked[]> = {}
  return { fields, text: '', below: mark => lines[mark] ??= [] }
}

/** Texts are written with "## " before a heading and "- " before an entry of a list. */
export const html = (text: string) => text.trim()
  .replace(/^(?!- |## )(.+)$/gm, '<p>$1</p>')
  .replace(/^## (.+)$/gm, '<h3>$1</h3>')
  .replace(/^- (.+)$/gm, '<li>$1</li>')
  .replace(/(?:<li>.+<\/li>\n?)+/g, '<ul>$&</ul>')
  .replace(/\n/g, '')
