/** An entry of a parsed text: the fields of its first line, and the lines that continue it. */
export interface OutlineEntry {
  fields: string[]
  text: string
  /** Returns the subentries that begin with a mark: `tutor.below('*')` are a tutor's services. */
  below: (mark: string) => OutlineEntry[]
}

/**
 * Parses our own format for texts in files. An entry is a line with a mark, a space, and fields separated by " | ".
 * With the levels "# ## *" and the marks "+ ?", the function returns the "#" entries, which contain "##" entries, which
 * contain "*" entries. Entries with "+" and "?" belong to the last entry above them. A line without a known mark
 * continues the text above it.
 */
export function parseOutline(text: string, levels: string, marks = '') {
  const opening = levels.split(' ')
  const marksInUse = new Set([...opening, ...marks.split(' ')].filter(Boolean))
  const root = entry([])
  const openEntries = [root]
  let latest = root
  for (const line of text.split('\n').filter(line => line.trim())) {
    const [, mark = '', content = ''] = /^(\S+) (.*)$/.exec(line) ?? []
    if (!marksInUse.has(mark)) {
      latest.text += `${latest.text && '\n'}${line}`
      continue
    }
    const level = opening.indexOf(mark)
    if (level >= 0)
      openEntries.length = Math.min(openEntries.length, level + 1)
    latest = entry(content.split(' | ').map(field => field.trim()))
    openEntries.at(-1)!.below(mark).push(latest)
    if (level >= 0)
      openEntries.push(latest)
  }
  return root.below(opening[0])
}

function entry(fields: string[]): OutlineEntry {
  const subentries: Record<string, OutlineEntry[]> = {}
  return { fields, text: '', below: mark => subentries[mark] ??= [] }
}

/** Converts a text to HTML. "## " begins a heading, and "- " a list entry. */
export const simpleHtml = (text: string) => text.trim()
  .replace(/^(?!- |## )(.+)$/gm, '<p>$1</p>')
  .replace(/^## (.+)$/gm, '<h3>$1</h3>')
  .replace(/^- (.+)$/gm, '<li>$1</li>')
  .replace(/(?:<li>.+<\/li>\n?)+/g, '<ul>$&</ul>')
  .replace(/\n/g, '')
