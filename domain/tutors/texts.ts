import { html, marked } from '../marked'
import texts from './texts.md?raw'

const all = new Map(marked(texts, '#').map(({ fields: [key, title], text }) => [key, { title, text }]))

/** What buyers and tutors can read up on, by its key. */
export function textFor(key: string) {
  const { title, text } = all.get(key)!
  return { title, html: html(text) }
}

/** A text whose headings are questions, or names, with what stands below each. */
export const entriesOf = (key: string) => all.get(key)!.text.split(/^## /m).slice(1).map((entry) => {
  const [name, ...lines] = entry.trim().split('\n')
  return { name, text: lines.join('\n') }
})
