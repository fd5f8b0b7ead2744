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

/** Adds what a list lacks of another one, behind what it follows there. */
const woven = (list: Entry[], other: Entry[]) => other.reduce<Entry[]>((all, one, place) =>
  all.includes(one) ? all : all.toSpliced(all.indexOf(other[place - 1]) + 1, 0, one), list)

function merged(copy: Entry[], now: Entry[], then: Entry[]): Entry[] {
  const told = [...now, ...then]
  const taken = now.flatMap(({ id, ...entry }): Entry[] => {
    const before = then.find(one => one.id === id)
    const own = copy.find(({ copyOf }) => copyOf === id)
    if (before && !own)
      return []
    const changes: Entry = changesIn(entry, before)
    if (changes.skillorcertInfoEntityList)
      changes.skillorcertInfoEntityList = merged(skillsIn(own), skillsIn(entry), skillsIn(before))
    // What is new goes to the section of what stands beside it.
    const beside = told.filter(one => one.customModuleId === entry.customModuleId).map(one => one.id)
    const { customModuleId } = own ?? copy.find(({ copyOf }) => beside.includes(copyOf)) ?? {}
    return [{ ...own, ...changes, ...customModuleId && { customModuleId }, copyOf: id }]
  })
  const isMade = ({ copyOf }: Entry) => told.some(({ id }) => id === copyOf)
  const kept = copy.flatMap(own => taken.find(({ id }) => id === own.id) ?? (isMade(own) ? [] : own))
  const orderIn = (list: Entry[], other: Entry[]) =>
    list.map(({ id }) => id).filter(id => other.some(one => one.id === id))
  // Its owner's order stays, unless the original has another one by now.
  const isMoved = !same(orderIn(now, then), orderIn(then, now))
  return (isMoved ? [taken, kept] : [kept, taken]).reduce(woven, [])
}

/**
 * Does to a section of a copy what was done to its original from `then` to `now`, field by field. What its owner has
 * written, changed, moved or removed in the copy alone stays so.
 */
export const corrected = (section: SectionKey, copy: Entry[], now: Entry[], then: Entry[]) =>
  same(now, then) ? copy : merged(matched(section, copy, now), now, then)
