import { html, marked } from '../marked'
import texts from './texts.md?raw'

export const terms = {
  freezeDays: 15,
  keepDays: 90,
  noticeDays: 30,
  quitDays: 7,
  termMonths: 6,
}

const all = new Map(marked(texts, '#').map(({ fields: [key, title], text }) => [key, { title, text }]))

/** What somebody agrees to. `facts` stand in its gaps: who runs the app, what was chosen. */
export function agreement(key: string, facts: Record<string, string | number> = {}) {
  const { title, text } = all.get(key)!
  const known: Record<string, string | number | undefined> = { ...terms, ...facts }
  return { title, html: html(text.replace(/\{(\w+)\}/g, (gap, name) => String(known[name] ?? gap))) }
}
