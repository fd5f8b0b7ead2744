import type { Resume, ResumeRecord, SectionEntry, SkillEntry, Stored, User } from '@domain/records'
import type { ProblemLocation } from '@domain/resumes/resumeProblems'
import type { SectionKey } from '@domain/resumes/sections'
import type { Provides, Services } from '..'
import { findEntries, isBorrowed, withoutBorrowed, withoutBorrowedContent } from '@domain/resumes/borrowed'
import { basicRules } from '@domain/resumes/onlineResume'
import { emptyPerson } from '@domain/resumes/personalDetails'
import { sectionKeys, sections, sectionStates } from '@domain/resumes/sections'
import { shownResume } from '@domain/resumes/shownResume'
import { changesIn, isEqual, mergeCorrections, pick } from './mergeCorrections'

type Entry = Partial<SectionEntry>
type Lists = Record<SectionKey, Entry[]>
/** The content of a resume: personal data and contacts, and the entries of each section. */
type Content = { contacts: object } & Lists

declare module '../../store' {
  interface Kinds {
    /**
     * Which resume (the source) a copy was made from. `content` is what the source contained when the copy last took it
     * over, and `left` what it contained when the owner last declined to apply its corrections to the copy.
     */
    resumeOrigin: Stored & { resumeId: number, sourceId: number, content: Content, left?: Content }
  }
}

declare module '..' {
  interface Services { corrections: Corrections }
}

export const provides: Provides = { corrections: services => new Corrections(services) }

/** The basic information that corrections can change. The wanted job isn't included, as it comes from the account. */
export const correctableFields = Object.keys(emptyPerson) as (keyof typeof emptyPerson)[]

const bySection = (listOf: (key: SectionKey) => Entry[]) =>
  Object.fromEntries(sectionKeys.map(key => [key, listOf(key)])) as Lists

const textFieldsOf = (lists: Lists) => bySection(key =>
  lists[key].map(({ skillorcertInfoEntityList: skills, ...entry }) => ({
    ...pick(entry, ['id', ...sections[key].fields]),
    ...skills && { skillorcertInfoEntityList: skills.map(skill => pick(skill, ['name', 'describe']) as SkillEntry) },
  })))

/**
 * The online resume, which employers see, is a copy of another resume, its source. If the owner later corrects the
 * source, the same corrections can be applied to the online resume. The owner is asked before the online resume is
 * sent, and only once about corrections that they decline.
 */
export class Corrections {
  private origins

  constructor(private services: Pick<Services, 'onlineResumes' | 'resumes' | 'store' | 'users'>) {
    this.origins = services.store.records('resumeOrigin')
  }

  remember(copy: ResumeRecord, source: ResumeRecord) {
    this.origins.insert({ resumeId: copy.id, sourceId: source.id, content: this.contentOf(source) })
  }

  /**
   * Makes `source`, a copy of the online resume, the online resume's new source, unless the former source still exists.
   */
  replaceSource(source: ResumeRecord, online: ResumeRecord) {
    const { resumes } = this.services
    const formerOrigin = this.origins.first({ resumeId: online.id })
    if (resumes.findOwned(formerOrigin?.sourceId, { id: online.userId }))
      return
    this.origins.remove({ resumeId: online.id })
    resumes.entries.find({ resumeId: source.id })
      .forEach(({ id, copyOf }) => copyOf && resumes.entries.update(copyOf, { copyOf: id }))
    this.remember(online, source)
  }

  /** The current content of a resume. Hidden sections are returned as they were in `then`, an earlier content. */
  private contentOf(resume: ResumeRecord, then?: Content): Content {
    const { resumes } = this.services
    const ownContent = withoutBorrowed(resumes.whole(resume))
    const [[lists], [shown]] = [ownContent.info, shownResume(ownContent).info]
    const entries = bySection(key => lists[key].flatMap((item): Entry[] =>
      !then || shown[key].includes(item) ? [item] : then[key].filter(({ id }) => id === item.id)))
    return { ...textFieldsOf(entries), contacts: pick(resumes.basic(resume.id), correctableFields) }
  }

  /**
   * Returns how corrections in the source would change the online resume, or undefined if they would change nothing.
   */
  private pendingCorrections({ id, onlineCvId }: User) {
    const { resumes } = this.services
    const origin = this.origins.first({ resumeId: onlineCvId })
    const source = origin && resumes.findOwned(origin.sourceId, { id })
    if (!source)
      return undefined
    const { content: then, left } = origin
    const now = this.contentOf(source, then)
    const online = resumes.whole(resumes.records.get(onlineCvId)!)
    const { info: [lists] } = online
    const after = bySection(key => mergeCorrections(key, lists[key], now[key], then[key]))
    const basic = resumes.basic(onlineCvId)
    // Corrections don't remove what applications require: the photo may be left out of the source on purpose.
    const changes = Object.entries(changesIn(now.contacts, then.contacts))
      .filter(([field, value]) => value || !basicRules.some(rule => rule.field === field.replace(/Id$/, '')))
    const newBasic = { ...basic, ...Object.fromEntries(changes) }
    const { info: [shown] } = shownResume(online)
    // Hidden sections of the online resume can't be outdated, as employers don't see them.
    const isVisible = (key: SectionKey) => !lists[key].length || shown[key].length > 0
    const visibleText = (content: Lists) => textFieldsOf(bySection(key => isVisible(key) ? content[key] : []))
    const changesOnline = !isEqual(newBasic, basic) || !isEqual(visibleText(after), visibleText(lists))
    return changesOnline && !isEqual(now, left) ? { origin, now, then, online, after, basic, newBasic } : undefined
  }

  /**
   * Returns whether to ask the owner about corrections. `lost` names what they would remove or replace in the online
   * resume: entries, or 基本信息.
   */
  describePending(user: User) {
    const pending = this.pendingCorrections(user)
    if (!pending)
      return { ifCorrected: false, lost: [] }
    const { then, online, after, basic, newBasic } = pending
    const isReplaced = (fields: readonly string[], ...versions: Partial<Record<string, unknown>>[]) =>
      fields.some(field => new Set(versions.map(version => version[field] ?? '')).size === 3)
    const lost = findEntries((item, key) => {
      const entry = after[key].find(({ id }) => id === item.id)
      const previous = then[key].find(({ id }) => [item.copyOf, entry?.copyOf].includes(id)) ?? {}
      return !entry || isReplaced(sections[key].fields, previous, item, entry)
    })(online).map(({ name }) => name)
    const isBasicReplaced = isReplaced(correctableFields, { ...then.contacts }, { ...basic }, newBasic)
    return { ifCorrected: true, lost: isBasicReplaced ? ['基本信息', ...lost] : lost }
  }

  /**
   * Finds entries in the online resume and its source that still have text of a sample, which employers don't see.
   * Entries for which the owner has written something else since are left out.
   */
  withheld(online: Resume): ProblemLocation[] {
    const { resumes } = this.services
    const source = resumes.findOwned(this.origins.first({ resumeId: online.id })?.sourceId, { id: online.userId })
    const { info: [ownSections] } = withoutBorrowed(online)
    const textOf = (key: SectionKey, item: Entry = {}) =>
      [item[sections[key].text], item.skillorcertInfoEntityList?.map(({ name }) => name)]
    const withheldIn = findEntries((item, key) => {
      // The summary and education needn't be listed: without the owner's own text in both, the online resume can't be
      // sent.
      if (!isBorrowed(item) || key === 'personal' || key === 'education')
        return false
      const copy = ownSections[key].find(({ id, copyOf }) => [id, copyOf].includes(item.id))
      return copy
        ? isEqual(textOf(key, copy), textOf(key, withoutBorrowedContent(key, item)))
        : !ownSections[key].length
    })
    return [online, ...source ? [resumes.whole(source)] : []].flatMap(resume =>
      withheldIn(resume).map(place => ({ ...place, cvId: resume.id })))
  }

  /** Declines the current corrections. The owner is asked again only after correcting the source further. */
  decline(user: User) {
    const pending = this.pendingCorrections(user)
    if (pending)
      this.origins.update(pending.origin.id, { left: pending.now })
  }

  apply(user: User) {
    const { onlineResumes, resumes, store, users } = this.services
    const pending = this.pendingCorrections(user)
    if (!pending)
      return
    const { origin, now, then, online, after, basic, newBasic } = pending
    store.transaction(() => {
      resumes.basics.update(newBasic.id, pick(newBasic, correctableFields))
      if (newBasic.birthday !== basic.birthday)
        users.records.update(user.id, { birthday: newBasic.birthday })
      for (const key of sectionKeys.filter(key => !isEqual(now[key], then[key])))
        resumes.replaceEntries(online.id, key, after[key].map(entry => this.inOwnSection(entry, online)))
      this.origins.update(origin.id, { content: now, left: undefined })
      onlineResumes.updateProfileSchool(online.id, user)
      resumes.touch(online.id)
    })
  }

  /** Moves a new entry of a custom section to the section of the online resume that has the same title. */
  private inOwnSection(entry: Entry, { id: resumeId, sort }: Resume): Partial<SectionEntry> {
    const { sections } = this.services.resumes
    const row = sections.get(entry.customModuleId)
    if (!row || row.resumeId === resumeId)
      return entry
    const section = { resumeId, resumeModule: 'custom', customModuleName: row.customModuleName } as const
    const { hidden, shown } = sectionStates
    const target = sections.first({ ...section, delFlag: [hidden, shown] })
      ?? sections.insert({ ...section, delFlag: shown, sort: sort.length + 1 })
    return { ...entry, customModuleId: target.id }
  }
}
