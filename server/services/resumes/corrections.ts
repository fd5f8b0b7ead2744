import type { Resume, ResumeRecord, SectionItem, Stored, User } from '@domain/records'
import type { Place } from '@domain/resumes/openPlaces'
import type { SectionKey } from '@domain/resumes/sections'
import type { Provides, Services } from '..'
import type { Entry } from './corrected'
import { isBorrowed, ownPart, ownResume, placesWhere } from '@domain/resumes/borrowed'
import { basicRules } from '@domain/resumes/onlineResume'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { shownResume } from '@domain/resumes/shownResume'
import { changesIn, corrected, pick, same } from './corrected'

type Lists = Record<SectionKey, Entry[]>
/** What somebody says of themselves: who they are and how they are reached, and by section each entry. */
type Content = { contacts: object } & Lists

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

/** What they look for stands in their account. */
export const facts = [
  ...['name', 'phone', 'email', 'wechat', 'qq', 'website', 'headImg', 'headImgId', 'gender', 'birthday', 'birthdayShow'],
  ...['nowCityName', 'grade', 'seniority', 'height', 'weight', 'ethnic', 'hometown', 'marriage', 'politicalStatus'],
]

const byKey = (listOf: (key: SectionKey) => Entry[]) =>
  Object.fromEntries(sectionKeys.map(key => [key, listOf(key)])) as Lists

const wordsIn = (lists: Lists) => byKey(key => lists[key].map(({ skillorcertInfoEntityList: skills, ...entry }) => ({
  ...pick(entry, ['id', ...sections[key].fields]),
  ...skills && { skillorcertInfoEntityList: skills.map((skill: Entry) => pick(skill, ['name', 'describe'])) },
})))

/**
 * The online resume is a copy, and remembers what its original said when it was made. What has been corrected in that
 * since can be done to the copy, too. Its owner is asked before it leaves, and not again for what they leave out.
 */
export class Corrections {
  private origins

  constructor(private services: Pick<Services, 'onlineResumes' | 'resumes' | 'store' | 'users'>) {
    this.origins = services.store.records('resumeOrigin')
  }

  remember(copy: ResumeRecord, source: ResumeRecord) {
    this.origins.insert({ resumeId: copy.id, sourceId: source.id, content: this.said(source) })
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

  /** What a resume says by now. Sections that are hidden count as they were `then`. */
  private said(resume: ResumeRecord, then?: Content): Content {
    const { resumes } = this.services
    const own = ownResume(resumes.whole(resume))
    const [[lists], [shown]] = [own.info, shownResume(own).info]
    const known = byKey(key => lists[key].flatMap((item): Entry[] =>
      !then || shown[key].includes(item) ? [item] : then[key].filter(({ id }) => id === item.id)))
    return { ...wordsIn(known), contacts: pick(resumes.basic(resume.id), facts) }
  }

  /** The online resume, and what the corrections would make of it, where that is something else. */
  private found({ id, onlineCvId }: User) {
    const { resumes } = this.services
    const origin = this.origins.first({ resumeId: onlineCvId })
    const source = origin && resumes.remembered(origin.sourceId, { id })
    if (!source)
      return undefined
    const { content: then, left } = origin
    const now = this.said(source, then)
    const online = resumes.whole(resumes.records.get(onlineCvId)!)
    const { info: [lists] } = online
    const after = byKey(key => corrected(key, lists[key], now[key], then[key]))
    const basic = resumes.basic(onlineCvId)
    // Nobody can apply without a photo: whoever takes theirs out of their own resume means that alone.
    const changes = Object.entries(changesIn(now.contacts, then.contacts))
      .filter(([field, value]) => value || !basicRules.some(rule => rule.field === field.replace(/Id$/, '')))
    const reached = { ...basic, ...Object.fromEntries(changes) }
    const { info: [shown] } = shownResume(online)
    // What is hidden there can't be old to anybody.
    const isRead = (key: SectionKey) => !lists[key].length || shown[key].length > 0
    const wordsRead = (some: Lists) => wordsIn(byKey(key => isRead(key) ? some[key] : []))
    const isNews = !same(now, left) && !(same(reached, basic) && same(wordsRead(after), wordsRead(lists)))
    return isNews ? { origin, now, then, online, after, basic, reached } : undefined
  }

  /** What their owner is asked. `lost` names what would go from the online resume, or be replaced there. */
  question(user: User) {
    const found = this.found(user)
    if (!found)
      return { ifCorrected: false, lost: [] }
    const { then, online, after, basic, reached } = found
    const isReplaced = (fields: readonly string[], ...versions: Partial<Record<string, unknown>>[]) =>
      fields.some(field => new Set(versions.map(version => version[field] ?? '')).size === 3)
    const lost = placesWhere((own, key) => {
      const entry = after[key].find(({ id }) => id === own.id)
      const before = then[key].find(({ id }) => [own.copyOf, entry?.copyOf].includes(id)) ?? {}
      return !entry || isReplaced(sections[key].fields, before, own, entry)
    })(online).map(({ name }) => name)
    const isReached = isReplaced(facts, { ...then.contacts }, { ...basic }, reached)
    return { ifCorrected: true, lost: isReached ? ['基本信息', ...lost] : lost }
  }

  /**
   * What employers don't get because it is still a sample's, in the online resume or in its original: sentences of an
   * entry, or a whole section. It isn't missed once its owner has written something else there.
   */
  withheld(online: Resume): Place[] {
    const { resumes } = this.services
    const source = resumes.remembered(this.origins.first({ resumeId: online.id })?.sourceId, { id: online.userId })
    const { info: [sent] } = ownResume(online)
    const said = (key: SectionKey, item: Entry = {}) =>
      [item[sections[key].text], item.skillorcertInfoEntityList?.map(({ name }: Entry) => name)]
    const withheldIn = placesWhere((item, key) => {
      // What employers need of these two is asked for anyway.
      if (!isBorrowed(item) || key === 'personal' || key === 'education')
        return false
      const copy = sent[key].find(({ id, copyOf }) => [id, copyOf].includes(item.id))
      return copy ? same(said(key, copy), said(key, ownPart(key, item))) : !sent[key].length
    })
    return [online, ...source ? [resumes.whole(source)] : []].flatMap(resume =>
      withheldIn(resume).map(place => ({ ...place, cvId: resume.id })))
  }

  /** The online resume stays as it is, and nobody asks again until more is corrected. */
  leave(user: User) {
    const found = this.found(user)
    if (found)
      this.origins.update(found.origin.id, { left: found.now })
  }

  take(user: User) {
    const { onlineResumes, resumes, store, users } = this.services
    const found = this.found(user)
    if (!found)
      return
    const { origin, now, then, online, after, basic, reached } = found
    store.transaction(() => {
      resumes.basics.update(reached.id, pick(reached, facts))
      if (reached.birthday !== basic.birthday)
        users.records.update(user.id, { birthday: reached.birthday })
      for (const key of sectionKeys.filter(key => !same(now[key], then[key])))
        resumes.replaceItems(online.id, key, after[key].map(entry => this.placed(entry, online)))
      this.origins.update(origin.id, { content: now, left: undefined })
      onlineResumes.tellSchool(online.id, user)
      resumes.touch(online.id)
    })
  }

  /** What is new in a section of its owner's making goes to the online resume's own with the same title. */
  private placed(entry: Entry, { id: resumeId, sort }: Resume): Partial<SectionItem> {
    const { rows } = this.services.resumes
    const row = rows.get(entry.customModuleId)
    if (!row || row.resumeId === resumeId)
      return entry
    const like = { resumeId, resumeModule: 'custom', customModuleName: row.customModuleName } as const
    const own = rows.first({ ...like, delFlag: [0, 1] }) ?? rows.insert({ ...like, delFlag: 1, sort: sort.length + 1 })
    return { ...entry, customModuleId: own.id }
  }
}
