import type { Services } from '../services'
import type { Kinds } from '../store'

const escaped = (text: string) => JSON.stringify(text).slice(1, -1)

/** Replaces texts in all fields of the records of a kind. The keys of `words` are the wrong texts. */
export function correct({ store }: Services, kind: keyof Kinds, words: Record<string, string>) {
  const records = store.records(kind)
  for (const record of records.find()) {
    const text = JSON.stringify(record)
    let corrected = text
    for (const [wrong, right] of Object.entries(words))
      corrected = corrected.replaceAll(escaped(wrong), () => escaped(right))
    if (corrected !== text)
      records.update(record.id, JSON.parse(corrected))
  }
}
