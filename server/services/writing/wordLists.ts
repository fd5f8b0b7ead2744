/** Reads a table that begins with named lists of words (`@name`). `lines` are the rows below its header. */
export function listsAndRows(text: string) {
  const lines = text.trimEnd().split('\n')
  const head = lines.findIndex(line => !line.startsWith('@'))
  const lists: Record<string, string[]> = {}
  const wordsOf = (names = '') => names.split(',').flatMap(name => lists[name] ?? [name])
  for (const [name, list] of lines.slice(0, head).map(line => line.split('\t'))) lists[name] = wordsOf(list)
  return { lists, wordsOf, lines: lines.slice(head + 1) }
}

export const escaped = (word: string) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')

/** A pattern for any of the words. Longer ones come first. */
export const anyOfPattern = (words: string[]) =>
  `(?:${words
    .toSorted((a, b) => b.length - a.length)
    .map(escaped)
    .join('|')})`

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })
const cache = new Map<string, readonly string[]>()

/**
 * Splits a text into words. They are cached, as the same text is asked for again and again. Long texts are split in
 * pieces first, because they would take minutes as a whole.
 */
export function wordsIn(text: string) {
  const pieces = text.match(/.{1,500}/gs) ?? []
  const words = cache.get(text) ?? pieces.flatMap(piece =>
    Array.from(segmenter.segment(piece), ({ segment }) => segment))
  if (cache.size > 2000)
    cache.clear()
  cache.set(text, words)
  return words
}

/** Quotations, titles, questions to the user, addresses, and Word's own list marks, which must not be changed. */
const protectedText
  = /[\uE000-\uF8FF]|<[^<>]+>|&\w+;|“[^“”]*”|"[^"]*"|‘[^‘’]*’|《[^《》]*》|【[^【】]*】|\[[^[\]]*\]|https?:\/\/\S+|(?<![\w.+-])[\w.+-]+@[\w.-]+/g

/** Changes a text without its quotations and addresses: single characters stand for them meanwhile. */
export function aroundQuotations(text: string, change: (text: string) => string) {
  const kept: string[] = []
  const replaced = text.replace(protectedText, part => String.fromCharCode(0xE000 + kept.push(part) - 1))
  return change(replaced).replace(/[\uE000-\uF8FF]/g, sign => kept[sign.charCodeAt(0) - 0xE000])
}
