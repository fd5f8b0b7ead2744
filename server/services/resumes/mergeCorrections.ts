import type { SectionKey } from '@domain/resumes/sections'
import { indexByDate, newestFirst } from '@domain/resumes/newestFirst'
import { sections } from '@domain/resumes/sections'

/** An entry of a section, or a skill. `copyOf` is the `id` of the entry or skill from which it was copied. */
type Entry = Record<string, any>

export const pick = <T extends object, Field extends keyof T>(record: T, fields: readonly Field[]) =>
  Object.fromEntries(fields.map(field => [field, record[field] ?? ''])) as Pick<T, Field>
export const isEqual = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
export const changesIn = (now: object, then: object = {}) =>
  Object.fromEntries(Object.entries(now).filter(([field, value]) => !isEqual(value, then[field as keyof object] ?? '')))

const skillsIn = ({ skillorcertInfoEntityList: skills = [] }: Entry = {}): Entry[] =>
  skills.map((skill: Entry) => ({ ...skill, id: skill.name, copyOf: skill.name }))

/**
 * Applies the corrections of a source to its copy, field by field: `then` and `now` are the source's section before and
 * after them. What the owner has written, changed or removed only in the copy stays, and so does its order.
 */
export function mergeCorrections(section: SectionKey, copy: Entry[], now: Entry[], then: Entry[]): Entry[] {
  const { form, name } = sections[section]
  const isMadeFrom = (list: Entry[], { copyOf }: Entry) => list.some(({ id }) => id === copyOf)
  return now.reduce<Entry[]>((list, { id, ...entry }, place) => {
    const former = then.find(one => one.id === id)
    // The owner may have added the same entry to source and copy, such as a school that the copy required.
    const isSame = (other: Entry) => form === 'text' || (!!other[name] && other[name] === entry[name])
    const match = list.find(({ copyOf }) => copyOf === id) ?? list.find(one => !isMadeFrom(now, one) && isSame(one))
    if (former && !match)
      return list
    const changes: Entry = changesIn(entry, former)
    if (changes.skillorcertInfoEntityList)
      changes.skillorcertInfoEntityList = mergeCorrections(section, skillsIn(match), skillsIn(entry), skillsIn(former))
    // A new entry of a custom section goes where the copies of its neighbours are.
    const neighbours = now.filter(one => one.customModuleId === entry.customModuleId)
    const { customModuleId } = match ?? list.find(one => isMadeFrom(neighbours, one)) ?? entry
    const item = { ...match, ...changes, customModuleId, copyOf: id }
    const others = list.filter(one => one !== match)
    const byTime = newestFirst(item, match ?? {}) ? indexByDate(item, others) : undefined
    return others.toSpliced(byTime ?? (match ? list.indexOf(match) : place), 0, item)
  }, copy).filter(entry => isMadeFrom(now, entry) || !isMadeFrom(then, entry))
}
