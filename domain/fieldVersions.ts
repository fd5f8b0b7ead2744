import { longText } from './calls/fields'

/**
 * For each field, hashes of the values that a device knows: the last value that the device received, and the values
 * that it has sent since.
 */
export type FieldVersions = Record<string, number[]>

/** A hash of a text. The text may be a password, so it mustn't be stored itself. */
export function hashOf(text: string) {
  let hash = 0x811C9DC5
  for (let index = 0; index < text.length; index++)
    hash = Math.imul(hash ^ text.charCodeAt(index), 0x01000193)
  return hash >>> 0
}

/**
 * The words and pictures of a text. Tags and spaces are ignored, as the server may change them when it sanitizes the
 * text.
 */
export const visibleContent = (text: string) => text
  .replace(/<img[^>]*\/([\w-]+\.\w+)["'][^>]*>/gi, '$1')
  .replace(/<\/?[a-z][^>]*>|&#?\w+;/gi, ' ')
  .replace(/\s+/g, ' ')
  .trim()

export const versionOf = (value: unknown) => typeof value === 'object' && value
  // The server removes invisible characters.
  ? hashOf(JSON.stringify(value, (_, item) => typeof item === 'string' ? longText(item) : item))
  // The server returns a boolean as 0 or 1.
  : hashOf(visibleContent(longText(typeof value === 'boolean' ? Number(value) : value)).replace(/[\s&<>"']/g, ''))
