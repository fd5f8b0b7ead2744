import type { Resume, ResumeRecord, SectionItem, Stored, User } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Provides, Services } from '..'
import { advantageIn } from '@domain/resumes/advantage'
import { ownResume, placesWhere } from '@domain/resumes/borrowed'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { escapeHtml, plainLines } from '@domain/richText'

type Entry = Partial<SectionItem> & { id: number }
/** What somebody says of themselves: how they are reached, and by section each entry. */
type Content = { contacts: object } & Record<SectionKey, Entry[]>

declare module '../../store' {
  interface Kinds {
    /** What a resume was copied from, what stood there then, and what was corrected since and isn't wanted here. */
    resumeOrigin: Stored & { resumeId: number, sourceId: number, content: Content, left?: Content }
  }
}

declare module '..' {
  interface Services { corrections: Corrections }
}

export const provides: Provides = { corrections: services => new Corrections(services) }

const contacts = ['name', 'phone', 'email', 'wechat', 'qq', 'website']

const pick = (record: object, fields: readonly string[]) =>
  Object.fromEntries(fields.map(field => [field, record[field as keyof object] ?? '']))
const same = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
const changesIn = (now: object, then: object = {}) =>
  Object.fromEntries(Object.entries(now).filter(([field, value]) => !same(value, then[field as keyof object] ?? '')))

const skillsIn = (group?: Partial<SectionItem>) => group?.skillorcertInfoEntityList ?? []

/**
 * What an entry of the copy was made from, or else what tells of the same: their school may have been asked for when
 * the copy was made, and new work written down in both.
 */
function sourceOf(own: Partial<SectionItem>, section: SectionKey, mine: Entry[], now: Entry[]) {
  const { form, name } = sections[section]
  const isSame = (one: Entry) => form === 'text' || (!!own[name] && own[name] === one[name])
  return now.find(({ id }) => id === own.copyOf)
    ?? now.find(one => isSame(one) && !mine.some(({ copyOf }) => copyOf === one.id))
}

/** Brings what somebody corrects in their own resume into the copy that applications use. */
export class Corrections {
  private origins

  constructor(private services: Pick<Services, 'resumes' | 'store' | 'users'>) {
    this.origins = services.store.records('resumeOrigin')
  }

  remember(copy: ResumeRecord, source: ResumeRecord) {
    this.origins.insert({ resumeId: copy.id, sourceId: source.id, content: this.contentOf(source) })
  }

  /** Whoever makes a resume out of the online one corrects that from now on, unless the one before is still there. */
  follow(source: ResumeRecord, online: ResumeRecord) {
    const { resumes } = this.services
    const before = this.origins.first({ resumeId: online.id })
    if (resumes.remembered(before?.sourceId, { id: online.userId }))
      return
    this.origins.remove({ resumeId: online.id })
    resumes.items.find({ resumeId: source.id })
      .forEach(({ id, copyOf }) => copyOf && resumes.items.update(copyOf, { copyOf: id }))
    this.remember(online, source)
  }

  /** What the resume that the online one was copied from says by now, where that is new to the copy and its owner. */
  for({ id, onlineCvId }: User) {
    const origin = this.origins.first({ resumeId: onlineCvId })
    const source = origin && this.services.resumes.remembered(origin.sourceId, { id })
    const now = source && this.contentOf(source, origin.content)
    const isNews = now && !same(now, origin!.content) && !same(now, origin!.left)
    return isNews ? { origin: origin!, now } : undefined
  }

  /** The online resume stays as it is, and nobody asks again until more is corrected. */
  leave(user: User) {
    const found = this.for(user)
    if (found)
      this.origins.update(found.origin.id, { left: found.now })
  }

  /**
   * What taking the corrections over costs the copy: `replaced` was changed in it as well, and differently; `removed`
   * is gone from the resume that it was copied from.
   */
  losses(user: User) {
    const found = this.for(user)
    if (!found)
      return { replaced: [], removed: [] }
    const { origin: { resumeId, content: then }, now } = found
    const isReplaced = (fields: readonly string[], ...versions: Partial<Record<string, unknown>>[]) =>
      fields.some(field => new Set(versions.map(version => version[field] ?? '')).size === 3)
    const { resumes } = this.services
    const copy = resumes.whole(resumes.records.get(resumeId)!)
    const reached = isReplaced(contacts, { ...resumes.basic(resumeId) }, { ...then.contacts }, { ...now.contacts })
    const afterOf = (own: Partial<SectionItem>, section: SectionKey) =>
      sourceOf(own, section, copy.info[0][section], now[section])
    const namesWhere = (isMeant: Parameters<typeof placesWhere>[0]) =>
      placesWhere(isMeant)(copy).map(({ name }) => name)
    const replaced = namesWhere((own, section) => {
      const after = afterOf(own, section)
      const before = then[section].find(({ id }) => [own.copyOf, after?.id].includes(id)) ?? {}
      const fields = sections[section].fields.filter(field => field !== 'customModuleId')
      return !!after && isReplaced(fields, own, before, after)
    })
    return {
      replaced: [...reached ? ['联系方式'] : [], ...replaced],
      removed: namesWhere((own, section) =>
        !afterOf(own, section) && then[section].some(({ id }) => id === own.copyOf)),
    }
  }

  /** Takes over only what was changed there: what its owner has written in the copy alone stays. */
  take(user: User) {
    const { resumes, store, users } = this.services
    const found = this.for(user)
    if (!found)
      return
    const { origin: { id, content: then }, now } = found
    const resume = resumes.owned(user.onlineCvId, user)
    const before = resumes.whole(resume)
    store.transaction(() => {
      resumes.basics.update(resumes.basic(resume.id).id, changesIn(now.contacts, then.contacts))
      for (const section of sectionKeys.filter(key => !same(now[key], then[key])))
        resumes.replaceItems(resume.id, section, this.merged(section, before, now[section], then[section]))
      this.origins.update(id, { content: now, left: undefined })
      // An advantage that only repeats the summary goes on doing so.
      const advantage = advantageIn(resumes.whole(resume))
      if (advantage && plainLines(user.personalAdvantage) === advantageIn(before))
        users.records.update(user.id, { personalAdvantage: escapeHtml(advantage) })
      resumes.tellSchool(resume.id, user)
      resumes.touch(resume.id)
    })
  }

  /** What stands in sections that are hidden by now counts as it was `then`. */
  private contentOf(resume: ResumeRecord, then?: Content) {
    const { resumes } = this.services
    const { info: [own] } = ownResume(resumes.whole(resume))
    const { info: [shown] } = resumes.shown(resume)
    const entryOf = (section: SectionKey, { id, skillorcertInfoEntityList: skills, ...item }: SectionItem) => ({
      id,
      ...pick(item, sections[section].fields),
      ...skills && { skillorcertInfoEntityList: skills.map(skill => pick(skill, ['name', 'describe'])) },
    })
    const lists = sectionKeys.map(section => [section, own[section].flatMap((item): object[] => {
      const isSame = ({ id }: Entry) => id === item.id
      return !then || shown[section].some(isSame) ? [entryOf(section, item)] : then[section].filter(isSame)
    })])
    return { ...Object.fromEntries(lists), contacts: pick(resumes.basic(resume.id), contacts) } as Content
  }

  /** A section of the copy, with what has changed in the one that it was made from. */
  private merged(section: SectionKey, copy: Resume, now: Entry[], then: Entry[]) {
    const mine: Entry[] = copy.info[0][section]
    const taken = now.flatMap(({ id, ...entry }) => {
      const before = then.find(one => one.id === id)
      const own = mine.find(one => sourceOf(one, section, mine, now)?.id === id)
      // Whoever has removed it from the copy goes without.
      if (before && !own)
        return []
      const changes: Partial<SectionItem> = changesIn(entry, before)
      if (changes.skillorcertInfoEntityList) {
        const known = [...skillsIn(entry), ...skillsIn(before)].map(skill => skill.name)
        const added = skillsIn(own).filter(skill => !known.includes(skill.name))
        changes.skillorcertInfoEntityList = [...skillsIn(entry), ...added]
      }
      if (section === 'custom')
        changes.customModuleId = own?.customModuleId ?? this.rowLike(entry.customModuleId, copy)
      return [{ ...own, ...changes, copyOf: id }]
    })
    const isKept = (one: Entry) => !then.some(({ id }) => id === one.copyOf) && !taken.some(({ id }) => id === one.id)
    return [...taken, ...mine.filter(isKept)]
  }

  /** The copy's own section with the same title. */
  private rowLike(id: number, { id: resumeId, sort }: Resume) {
    const { rows } = this.services.resumes
    const { customModuleName } = rows.get(id)!
    const row = { resumeId, resumeModule: 'custom', customModuleName } as const
    return (rows.first({ ...row, delFlag: [0, 1] }) ?? rows.insert({ ...row, delFlag: 1, sort: sort.length + 1 })).id
  }
}
