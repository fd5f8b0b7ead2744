import { parseOutline, simpleHtml } from '../outline'
import texts from './texts.md?raw'

/** The rule for buyers who can't keep an appointment with a tutor. */
export const freeChange = '提前二十四小时告诉导师，免费改一次'

const sections = new Map(parseOutline(texts.replace('{freeChange}', freeChange), '#')
  .map(({ fields: [key, title], text }) => [key, { title, text }]))

/** A help text for buyers and tutors, by its key. */
export function textFor(key: string) {
  const { title, text } = sections.get(key)!
  return { title, html: simpleHtml(text) }
}

/** The parts of a text with headings, such as questions and answers. */
export const textParts = (key: string) => sections.get(key)!.text.split(/^## /m).slice(1).map((entry) => {
  const [name, ...lines] = entry.trim().split('\n')
  return { name, text: lines.join('\n') }
})
