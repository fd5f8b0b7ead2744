import { longText } from './calls/fields'

/** By field, what a record may say there as far as its writer knows: what they heard last, and have sent since. */
export type Versions = Record<string, number[]>

/** Tells two messages apart and gives neither away (a hash): there are passwords among them. */
export function trace(text: string) {
  let sum = 0x811C9DC5
  for (let place = 0; place < text.length; place++)
    sum = Math.imul(sum ^ text.charCodeAt(place), 0x01000193)
  return sum >>> 0
}

/** What a text says and shows. The server cleans texts: tags and spaces may come back written in another way. */
export const wordsOf = (text: string) => text
  .replace(/<img[^>]*\/([\w-]+\.\w+)["'][^>]*>/gi, '$1')
  .replace(/<\/?[a-z][^>]*>|&#?\w+;/gi, ' ')
  .replace(/\s+/g, ' ')
  .trim()

export const versionOf = (value: unknown) => typeof value === 'object' && value
  // The server takes texts without what nobody sees.
  ? trace(JSON.stringify(value, (_, one) => typeof one === 'string' ? longText(one) : one))
  // A switch comes back as 0 or 1.
  : trace(wordsOf(longText(typeof value === 'boolean' ? Number(value) : value)).replace(/[\s&<>"']/g, ''))
