import type { SectionKey } from '@domain/resumes/sections'
import { newestFirst, placeByTime } from '@domain/resumes/newestFirst'
import { sections } from '@domain/resumes/sections'

/** An entry of a section, or a skill. `copyOf` is the `id` of what it was made from. */
export type Entry = Record<string, any>

export const pick = (record: object, fields: readonly string[]) =>
  Object.fromEntries(fields.map(field => [field, record[field as keyof object] ?? '']))
export const same = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
export const changesIn = (now: object, then: object = {}) =>
  Object.fromEntries(Object.entries(now).filter(([field, value]) => !same(value, then[field as keyof object] ?? '')))

const skillsIn = ({ skillorcertInfoEntityList: skills = [] }: Entry = {}): Entry[] =>
  skills.map((skill: Entry) => ({ ...skill, id: skill.name, copyOf: skill.name }))

/**
 * Does to a section of a copy what was done to its original from `then` to `now`, field by field. What its owner has
 * written, changed or removed in the copy alone stays so, and each of the two has its own order.
 */
export function corrected(section: SectionKey, copy: Entry[], now: Entry[], then: Entry[]): Entry[] {
  const { form, name } = sections[section]
  const isMadeFrom = (list: Entry[], { copyOf }: Entry) => list.some(({ id }) => id === copyOf)
  return now.reduce<Entry[]>((list, { id, ...entry }, place) => {
    const before = then.find(one => one.id === id)
    // A school may have been asked for when the copy was made, and new work written down in both.
    const isSame = (one: Entry) => form === 'text' || (!!one[name] && one[name] === entry[name])
    const own = list.find(({ copyOf }) => copyOf === id) ?? list.find(one => !isMadeFrom(now, one) && isSame(one))
    if (before && !own)
      return list
    const changes: Entry = changesIn(entry, before)
    if (changes.skillorcertInfoEntityList)
      changes.skillorcertInfoEntityList = corrected(section, skillsIn(own), skillsIn(entry), skillsIn(before))
    // What is new in a section of their own making goes to what stands beside it there.
    const beside = now.filter(one => one.customModuleId === entry.customModuleId)
    const { customModuleId } = own ?? list.find(one => isMadeFrom(beside, one)) ?? entry
    const item = { ...own, ...changes, customModuleId, copyOf: id }
    const others = list.filter(one => one !== own)
    const byTime = newestFirst(item, own ?? {}) ? placeByTime(item, others) : undefined
    return others.toSpliced(byTime ?? (own ? list.indexOf(own) : place), 0, item)
  }, copy).filter(own => isMadeFrom(now, own) || !isMadeFrom(then, own))
}
