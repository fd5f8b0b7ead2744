import { frozenDays } from '../money/earnings'
import { parseOutline, simpleHtml } from '../outline'
import texts from './texts.md?raw'

export const terms = {
  frozenDays,
  keepDays: 90,
  noticeDays: 30,
  quitDays: 7,
  termMonths: 6,
}

const agreements = new Map(parseOutline(texts, '#').map(({ fields: [key, title], text }) => [key, { title, text }]))

/** The title and text of an agreement. Its placeholders are filled from `terms` and `facts`. */
export function agreement(key: string, facts: Record<string, string | number> = {}) {
  const { title, text } = agreements.get(key)!
  const known: Record<string, string | number | undefined> = { ...terms, ...facts }
  return { title, html: simpleHtml(text.replace(/\{(\w+)\}/g, (gap, name) => String(known[name] ?? gap))) }
}
