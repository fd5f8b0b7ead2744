import type { SectionKey } from '@domain/resumes/sections'
import { sections } from '@domain/resumes/sections'

/** An entry of a section, or a skill. `copyOf` is the `id` of what it was made from. */
export type Entry = Record<string, any>

export const pick = (record: object, fields: readonly string[]) =>
  Object.fromEntries(fields.map(field => [field, record[field as keyof object] ?? '']))
export const same = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
export const changesIn = (now: object, then: object = {}) =>
  Object.fromEntries(Object.entries(now).filter(([field, value]) => !same(value, then[field as keyof object] ?? '')))

/**
 * What tells of the same as an entry of the original counts as made from that: a school may have been asked for when
 * the copy was made, and new work written down in both.
 */
function matched(section: SectionKey, copy: Entry[], now: Entry[]) {
  const { form, name } = sections[section]
  const free = now.filter(({ id }) => !copy.some(({ copyOf }) => copyOf === id))
  return copy.map((own) => {
    const isSame = (one: Entry) => form === 'text' || (!!own[name] && own[name] === one[name])
    const place = now.some(({ id }) => id === own.copyOf) ? -1 : free.findIndex(isSame)
    return place < 0 ? own : { ...own, copyOf: free.splice(place, 1)[0].id }
  })
}

const skillsIn = ({ skillorcertInfoEntityList: skills = [] }: Entry = {}): Entry[] =>
  skills.map((skill: Entry) => ({ ...skill, id: skill.name, copyOf: skill.name }))

function merged(copy: Entry[], now: Entry[], then: Entry[]): Entry[] {
  const taken = now.flatMap(({ id, ...entry }) => {
    const before = then.find(one => one.id === id)
    const own = copy.find(({ copyOf }) => copyOf === id)
    if (before && !own)
      return []
    const changes: Entry = changesIn(entry, before)
    if (changes.skillorcertInfoEntityList)
      changes.skillorcertInfoEntityList = merged(skillsIn(own), skillsIn(entry), skillsIn(before))
    return [{ ...own, ...changes, ...own?.customModuleId && { customModuleId: own.customModuleId }, copyOf: id }]
  })
  const isMade = ({ copyOf }: Entry) => [...now, ...then].some(({ id }) => id === copyOf)
  return [...taken, ...copy.filter(one => !isMade(one))]
}

/**
 * Does to a section of a copy what was done to its original from `then` to `now`, field by field. What its owner has
 * written, changed or removed in the copy alone stays so.
 */
export const corrected = (section: SectionKey, copy: Entry[], now: Entry[], then: Entry[]) =>
  same(now, then) ? copy : merged(matched(section, copy, now), now, then)
