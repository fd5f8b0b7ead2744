import type { Services } from '../services'
import type { Kinds } from '../store'

const inside = (text: string) => JSON.stringify(text).slice(1, -1)

/** Puts right words in place of wrong ones, wherever a text of these records holds them. */
export function correct({ store }: Services, kind: keyof Kinds, words: Record<string, string>) {
  const records = store.records(kind)
  for (const record of records.find()) {
    const text = JSON.stringify(record)
    let corrected = text
    for (const [wrong, right] of Object.entries(words))
      corrected = corrected.replaceAll(inside(wrong), () => inside(right))
    if (corrected !== text)
      records.update(record.id, JSON.parse(corrected))
  }
}
