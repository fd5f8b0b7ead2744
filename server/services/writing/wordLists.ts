/** A table that begins with named lists of words (`@name`), and the rows below its head. */
export function listsAndRows(text: string) {
  const lines = text.trimEnd().split('\n')
  const head = lines.findIndex(line => !line.startsWith('@'))
  const lists: Record<string, string[]> = {}
  const wordsOf = (names = '') => names.split(',').flatMap(name => lists[name] ?? [name])
  for (const [name, list] of lines.slice(0, head).map(line => line.split('\t'))) lists[name] = wordsOf(list)
  return { lists, wordsOf, lines: lines.slice(head + 1) }
}

export const escaped = (word: string) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')

/** The pattern for any of the words, the longest first. */
export const oneOf = (words: string[]) =>
  `(?:${words
    .toSorted((a, b) => b.length - a.length)
    .map(escaped)
    .join('|')})`

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })
const cut = new Map<string, readonly string[]>()

/** The words of a text. Who reads one asks for the same again and again. A long text takes minutes in one piece. */
export function wordsIn(text: string) {
  const pieces = text.match(/.{1,500}/gs) ?? []
  const words = cut.get(text) ?? pieces.flatMap(piece => Array.from(segmenter.segment(piece), ({ segment }) => segment))
  if (cut.size > 2000)
    cut.clear()
  cut.set(text, words)
  return words
}

/** Quotations, titles, questions to the user, addresses and Word's own list marks are nobody's to change. */
const untouched
  = /[\uE000-\uF8FF]|<[^<>]+>|&\w+;|“[^“”]*”|"[^"]*"|‘[^‘’]*’|《[^《》]*》|【[^【】]*】|\[[^[\]]*\]|https?:\/\/\S+|(?<![\w.+-])[\w.+-]+@[\w.-]+/g

/** Works on a text whose quotations and addresses stand aside, each as a single sign. */
export function aroundQuotations(text: string, change: (text: string) => string) {
  const kept: string[] = []
  const open = text.replace(untouched, part => String.fromCharCode(0xE000 + kept.push(part) - 1))
  return change(open).replace(/[\uE000-\uF8FF]/g, sign => kept[sign.charCodeAt(0) - 0xE000])
}
