import type { FieldVersions } from '@domain/fieldVersions'
import { versionOf, visibleContent } from '@domain/fieldVersions'
import { ask, message } from '@/platform/dialogs'

/**
 * Records that the server now has these values. Values that were sent later stay listed, because they may still arrive.
 */
export const withServerValues = (versions: FieldVersions, fields: object): FieldVersions =>
  ({ ...versions, ...Object.fromEntries(Object.entries(fields).map(([field, value]) => {
    const [version, known] = [versionOf(value), versions[field] ?? []]
    return [field, known.includes(version) ? known.slice(known.indexOf(version)) : [version]]
  })) })

/**
 * Records that these values are being sent. If the response gets lost, the server may have either these or the old
 * values.
 */
export const withSentValues = (versions: FieldVersions, fields: Record<string, unknown>): FieldVersions =>
  Object.fromEntries(Object.entries(versions).map(([field, known]) =>
    [field, field in fields ? [...new Set([...known, versionOf(fields[field])])] : known]))

/** Whether the server's value is neither one that this device has seen or sent, nor what the user has typed. */
export const isChangedElsewhere = (known: number[] | undefined, value: unknown, typed: unknown) =>
  !!known && ![...known, versionOf(typed)].includes(versionOf(value))

/** Replaces the file names of pictures, which mean nothing to the user. */
const hideFileNames = (text: string) => text.replace(/[\w-]{16,}\.(?:png|jpe?g|gif|webp)/gi, '［图片］')

/**
 * An excerpt of `value` around the first difference to `other`. Undefined for codes, which mean nothing to the user.
 */
function difference(value: unknown, other: unknown) {
  const [text, otherText] = [value, other]
    .map(one => typeof [one].flat()[0] === 'string' ? hideFileNames(visibleContent(String(one))) : '')
  if (text === otherText || !/\p{L}|\d{7}|\d{4}-\d/u.test(`${text} ${otherText}`))
    return
  const index = [...text].findIndex((letter, index) => letter !== otherText[index])
  const start = index < 0 ? text.length : index
  const from = start > 12 ? start - 6 : 0
  const excerpt = text.slice(from, from + 36)
  return excerpt ? `${from ? '…' : ''}${excerpt}${from + 36 < text.length ? '…' : ''}` : '（空）'
}

/**
 * Asks which values to keep where the user's unsaved input (`here`) conflicts with changes saved `elsewhere`. Returns
 * true to keep the input, false to keep the saved values, and undefined if the user went back.
 */
export function askWhichToKeep(here: Record<string, unknown>, elsewhere: Record<string, unknown>) {
  // Hides the notice that unsaved input was restored, because the user may now discard it.
  message('')
  const [differences = ''] = Object.keys(here).flatMap((field) => {
    const [own, other] = [difference(here[field], elsewhere[field]), difference(elsewhere[field], here[field])]
    return own && other ? `\n\n这里写的：\n${own}\n\n别处改的：\n${other}` : []
  })
  return ask(`这里写的还没有保存，别处也改过。${differences}`, { title: '用哪一份？', yes: '用这里写的', no: '用别处改的' })
}
