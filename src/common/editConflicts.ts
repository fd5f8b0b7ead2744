import type { Versions } from '@domain/versions'
import { versionOf, wordsOf } from '@domain/versions'
import { ask, message } from '@/platform/dialogs'

/** Adds that these fields stand on the server so. What was sent after that may still be on its way. */
export const withServerValues = (versions: Versions, fields: object): Versions =>
  ({ ...versions, ...Object.fromEntries(Object.entries(fields).map(([field, value]) => {
    const [version, known] = [versionOf(value), versions[field] ?? []]
    return [field, known.includes(version) ? known.slice(known.indexOf(version)) : [version]]
  })) })

/** Adds that these fields are on their way to it: the answer may get lost. */
export const withSentValues = (versions: Versions, fields: Record<string, unknown>): Versions =>
  Object.fromEntries(Object.entries(versions).map(([field, known]) =>
    [field, field in fields ? [...new Set([...known, versionOf(fields[field])])] : known]))

/** Whether a field was changed elsewhere since something was typed into it here. */
export const isChangedElsewhere = (known: number[] | undefined, value: unknown, typed: unknown) =>
  !!known && ![...known, versionOf(typed)].includes(versionOf(value))

/** A picture is stored under a name that tells a reader nothing. */
const nameless = (text: string) => text.replace(/[\w-]{16,}\.(?:png|jpe?g|gif|webp)/gi, '［图片］')

/** The part of a text, a list, a number or a day in which it differs from another one. Codes tell a reader nothing. */
function difference(value: unknown, other: unknown) {
  const [text, beside] = [value, other].map(one => typeof [one].flat()[0] === 'string' ? nameless(wordsOf(String(one))) : '')
  if (text === beside || !/\p{L}|\d{7}|\d{4}-\d/u.test(`${text} ${beside}`))
    return
  const same = [...text].findIndex((letter, place) => letter !== beside[place])
  const start = same < 0 ? text.length : same
  const from = start > 12 ? start - 6 : 0
  const shown = text.slice(from, from + 36)
  return shown ? `${from ? '…' : ''}${shown}${from + 36 < text.length ? '…' : ''}` : '（空）'
}

/**
 * Something was typed `here` and not saved, and the same fields were changed `elsewhere`. Answers whether what was
 * typed here stays; nothing if the user went back instead.
 */
export function askWhichToKeep(here: Record<string, unknown>, elsewhere: Record<string, unknown>) {
  // A notice says that what was typed is back: that isn't decided yet.
  message('')
  const [texts = ''] = Object.keys(here).flatMap((field) => {
    const [one, other] = [difference(here[field], elsewhere[field]), difference(elsewhere[field], here[field])]
    return one && other ? `\n\n这里写的：\n${one}\n\n别处改的：\n${other}` : []
  })
  return ask(`这里写的还没有保存，别处也改过。${texts}`, { title: '用哪一份？', yes: '用这里写的', no: '用别处改的' })
}
