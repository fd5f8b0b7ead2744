import type { ResumeCounts } from '@domain/money/memberships'
import type { CvBasic, Resume, ResumeRecord, ResumeSection, SectionEntry, SkillEntry, Stored, User } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Deadlines } from '../deadlines'
import { randomBytes } from 'node:crypto'
import { planStates } from '@domain/career/steps'
import { addDays, formatDate } from '@domain/dates'
import { refusals, resumeLock } from '@domain/money/memberships'
import { isBorrowed, withoutBorrowed } from '@domain/resumes/borrowed'
import { editableFields, newResume, skillGroups } from '@domain/resumes/newResume'
import { hasName } from '@domain/resumes/onlineResume'
import { emptyBasic } from '@domain/resumes/personalDetails'
import { resumeForEmployers } from '@domain/resumes/resumeForEmployers'
import { sectionKeys, sections, sectionStates } from '@domain/resumes/sections'
import { shownResume } from '@domain/resumes/shownResume'
import { schools } from '@domain/tables/schools'
import { printLimits } from '../../limits'
import { Refusal, refuseIf, requireOwn } from '../../refusals'
import { hasEnded, monthOf } from './periods'

/** The school whose name is shown in place of a badge picture, as for "badge/12". */
export const schoolOfBadge = (badge = '') => schools[Number(/^badge\/(\d+)$/.exec(badge)?.[1]) - 1]

interface Sortable { id: number, sort: number }
interface SortableRecords { update: (id: number, changes: { sort: number }) => unknown }

/** An entry as it is stored: all sections share one table. */
export type StoredEntry = SectionEntry & { section: SectionKey }

declare module '../../store' {
  interface Kinds {
    resume: ResumeRecord
    resumeModule: ResumeSection
    resumeItem: StoredEntry
    skillEntry: SkillEntry
    cvBasic: CvBasic
  }
}

declare module '..' {
  interface Services { resumes: Resumes }
}

export const provides: Provides = { resumes: ({ deadlines, store }) => new Resumes(store, deadlines) }

/** Resumes with their sections, entries and basic information, whole or in parts. */
export class Resumes {
  readonly records
  readonly sections
  readonly entries
  /** The skills, certificates and hobbies in the groups of the section `skillOrCert`. Each group is an entry. */
  readonly skills
  readonly basics

  constructor(readonly store: Store, private deadlines: Deadlines) {
    this.records = store.records('resume')
    this.sections = store.records('resumeModule')
    this.entries = store.records('resumeItem')
    this.skills = store.records('skillEntry')
    this.basics = store.records('cvBasic')
    // A career report that was paid for may still need the resume: try again a day later.
    deadlines.on('deletedResume', id =>
      store.records('careerPlan').count({ cvId: id, status: planStates.unlocked }) ? this.delete(id) : this.empty([id]))
  }

  /** The earlier name of `entries`, for test tools outside this repository. */
  get items() {
    return this.entries
  }

  /** Returns the user's own resume, or throws. Every access by an id goes through here. */
  owned(id: unknown, user: { id: number }) {
    const resume = this.records.get(id)
    return requireOwn(resume?.delFlag ? resume : undefined, user)
  }

  /** Like `owned`, but returns undefined if the resume was deleted or belongs to another user. */
  findOwned(id: unknown, user: { id: number }) {
    const resume = this.records.get(id)
    return resume?.delFlag && resume.userId === user.id ? resume : undefined
  }

  /**
   * Like `owned`, but also throws if the resume is locked because a membership has ended. Call this before every
   * change.
   */
  changeable(id: unknown, user: User) {
    const resume = this.owned(id, user)
    refuseIf(refusals.edit({ ifUsable: this.isUsable(resume, user) }))
    return resume
  }

  isUsable(resume: ResumeRecord, user: User) {
    return resume.ifOnline || resume.serviceItemId ? 1 : resumeLock(user, this.exceptOnline(user)).ifUsable(resume)
  }

  /** Returns an entry of the user's own resume, to be changed. */
  changeableEntry(id: unknown, section: SectionKey, user: User) {
    const entry = this.entries.get(id)
    this.changeable(entry?.section === section ? entry.resumeId : undefined, user)
    return entry!
  }

  /** The user's resumes, last changed first, without the copies that tutors revise. */
  of(user: { id: number }) {
    // Only `userId` goes into the query, so that SQLite uses its index: nearly all resumes match the other conditions.
    return this.records
      .find({ userId: user.id }, { by: 'gmtModify', latestFirst: true })
      .filter(({ delFlag, serviceItemId }) => delFlag && !serviceItemId)
  }

  /** The user's resumes without the online resume. */
  exceptOnline(user: { id: number }) {
    return this.of(user).filter(({ ifOnline }) => !ifOnline)
  }

  /** How many resumes the user has in each language, the online resume not counted. */
  counts(user: { id: number }): ResumeCounts {
    const resumes = this.exceptOnline(user)
    const langEng = resumes.filter(({ lang }) => lang).length
    return { langChn: resumes.length - langEng, langEng }
  }

  /** Numbers the `sort` of a list from 1 on. */
  renumber(list: Sortable[], records: SortableRecords = this.entries) {
    list.forEach(({ id, sort }, index) => sort !== index + 1 && records.update(id, { sort: index + 1 }))
  }

  /** Sorts a list by the given ids. Records that aren't among them follow. */
  arrange(list: Sortable[], ids: number[], records?: SortableRecords) {
    const place = ({ id }: Sortable) => ids.includes(id) ? ids.indexOf(id) : ids.length
    this.renumber(list.sort((a, b) => place(a) - place(b)), records)
  }

  /** Shows the section of a new entry, in case it was hidden. */
  showSection({ resumeId, section, customModuleId }: Pick<StoredEntry, 'resumeId' | 'section' | 'customModuleId'>) {
    const row = section === 'custom' ? this.sections.get(customModuleId) : this.sections.first({ resumeId, resumeModule: section })
    if (row && row.delFlag !== sectionStates.shown)
      this.sections.update(row.id, { delFlag: sectionStates.shown })
  }

  /** Refuses resumes that are too long to print: reading them would slow down the server for all users. */
  checkLength(resumeId: number) {
    const entries = this.entries.find({ resumeId, delFlag: 1 })
    const skills = this.skills.find({ mainId: entries.map(({ id }) => id) })
    if (JSON.stringify([entries, skills]).length > printLimits.text)
      throw new Refusal('简历内容过长，请精简后再试')
  }

  /** Updates the time of the resume's last change. */
  touch(resumeId: number) {
    this.records.update(resumeId, {})
  }

  /** The whole resume as only its owner may see it. Removed sections, and removed or blank entries, are left out. */
  whole(resume: ResumeRecord): Resume {
    const ownSections = this.sections.find({ resumeId: resume.id }, { by: 'sort' })
    const removed: unknown[] = ownSections
      .filter(({ delFlag }) => delFlag === sectionStates.deleted)
      .map(({ id }) => id)
    const entries = this.entries
      .find({ resumeId: resume.id, delFlag: 1 }, { by: 'sort' })
      .filter(({ customModuleId }) => !removed.includes(customModuleId))
    const groups = entries.filter(({ section }) => section === 'skillOrCert').map(({ id }) => id)
    const skills = groups.length ? this.skills.find({ mainId: groups }, { by: 'sort' }) : []
    const lists = sectionKeys.map(key => [key, entries.filter(({ section }) => section === key).map(entry => ({
      ...entry,
      isShow: true,
      // A missing end date is the only missing field that views point out.
      ifAddBackground: entry.startTime && !entry.endTime && !entry.ifNow ? 'endTime' : '',
      ...key === 'skillOrCert' && { skillorcertInfoEntityList: skills.filter(({ mainId }) => mainId === entry.id) },
    }))])
    const shownSchool = schoolOfBadge(resume.schoolBadge) ?? schools[resume.schoolId - 1]
    return {
      ...resume,
      universityName: shownSchool ? shownSchool[resume.lang ? 'nameEn' : 'name'] : '',
      sort: ownSections.map(section => ({ ...section, isShow: section.delFlag === sectionStates.shown })),
      info: [Object.fromEntries(lists)],
    }
  }

  /** The resume without hidden sections. Everything that other people get to see goes through here. */
  shown(resume: ResumeRecord) {
    return shownResume(this.whole(resume))
  }

  /** What other people get to see, without text that still comes from a sample. */
  withoutSamples(resume: ResumeRecord) {
    return withoutBorrowed(this.shown(resume))
  }

  /** Removes text that still comes from a sample. What the owner has written stays, even within the same entry. */
  removeSamples(resume: ResumeRecord) {
    const { info: [lists] } = this.whole(resume)
    const { info: [ownLists] } = withoutBorrowed({ info: [lists] })
    for (const section of sectionKeys) {
      const { form, fields } = sections[section]
      for (const item of lists[section].filter(isBorrowed)) {
        const remaining: SectionEntry | undefined = ownLists[section].find(({ id }) => id === item.id)
        if (form === 'groups') {
          this.skills.remove({
            id: item.skillorcertInfoEntityList!.filter(({ borrowed }) => borrowed).map(({ id }) => id),
          })
        }
        else if (remaining) {
          this.entries.update(item.id, { ...Object.fromEntries(fields.map(field => [field, remaining[field]])), borrowed: 0, borrowedText: '' })
        }
        else {
          this.entries.update(item.id, { delFlag: 0 })
        }
      }
    }
  }

  /** Deletes the content of resumes, but not their own records. */
  empty(resumeId: number[]) {
    const groups = this.entries.find({ resumeId, section: 'skillOrCert' }).map(({ id }) => id)
    this.skills.remove({ mainId: groups })
    ;[this.entries, this.sections, this.basics, this.store.records('resumeOrigin')].forEach(parts => parts.remove({ resumeId }))
  }

  /** Deletes all resumes of a user for good, and the revisions that tutors made of them. */
  erase({ id: userId }: { id: number }) {
    const serviceItemId = this.store.records('serviceItem').find({ userId }).map(({ id }) => id)
    const ids = [{ userId }, { serviceItemId }].flatMap(condition => this.records.find(condition)).map(({ id }) => id)
    this.empty(ids)
    this.records.remove({ id: ids })
    // Photos that this user improved as a tutor now belong to the owner of the resume.
    const files = this.store.records('file')
    for (const { id, url } of files.find({ userId })) {
      const owner = this.records.get(this.basics.first({ headImg: url })?.resumeId)?.userId
      if (owner)
        files.update(id, { userId: owner })
    }
  }

  /** The user's own resume as it is printed. The online resume goes to employers, and so leaves out sample text. */
  toPrint(id: unknown, user: { id: number }) {
    const resume = this.owned(id, user)
    const shown = this.shown(resume)
    return this.withBasic(resume, resume.ifOnline ? withoutBorrowed(shown) : shown)
  }

  /** Adds the basic information. For the online resume, the owner's account completes it. */
  withBasic({ id, userId, ifOnline }: ResumeRecord, whole: Resume) {
    const [copy, owner] = [{ resume: whole, basic: this.basic(id) }, this.store.records('user').get(userId)]
    return ifOnline && owner
      ? resumeForEmployers(copy, owner, this.store.records('userJobInfo').first({ userId }))
      : copy
  }

  basic(resumeId: number) {
    return this.basics.first({ resumeId }) ?? this.basics.insert({ ...emptyBasic, resumeId })
  }

  /** The user's name for employers. Many users have given their name in a resume, but not in their account. */
  nameOf(user: User) {
    const nameIn = (id: number) => id ? this.basic(id).name : ''
    const others = this.exceptOnline(user).sort((a, b) => a.lang - b.lang)
    return [nameIn(user.onlineCvId), user.userName, ...others.map(({ id }) => nameIn(id))]
      .find(name => hasName({ name })) ?? ''
  }

  /** Deletes a resume. Its content is deleted a day later, so that work in progress can still read it. */
  delete(id: number) {
    this.records.update(id, { delFlag: 0 })
    this.deadlines.set('deletedResume', id, addDays(this.store.now(), 1))
    this.store.records('sampleApplication').remove({ resumeId: id, status: 'submitted' })
  }

  /** Copies a resume, or only the given `part` of it. */
  copy(resume: ResumeRecord, changes: Partial<ResumeRecord> = {}, part = this.whole(resume)) {
    const { info: [info], ...rest } = part
    return this.create({ id: resume.userId }, { ...rest, info, basic: this.basic(resume.id) }, changes)
  }

  /** The entries of a section, without those that still come from a sample. */
  ownEntries(resumeId: number | number[], section: SectionKey) {
    return this.entries.find({ resumeId, section, delFlag: 1 }).filter(({ borrowed }) => !borrowed)
  }

  /**
   * Returns a function that tells by a company's names whether the user works there now. Current employers must not
   * learn that the user is looking for another job.
   */
  employerMatcher(user: { id: number }) {
    const now = monthOf(formatDate(this.store.now()))
    const employers = this.ownEntries(this.of(user).map(({ id }) => id), 'practice')
      .filter(job => !hasEnded(job, now))
      .map(({ companyName = '' }) => companyName.toLowerCase())
      // Some users without an employer write 无 as the company's name.
      .filter(({ length }) => length > 1)
    return (...names: string[]) => names.filter(Boolean).map(name => name.toLowerCase()).some(name =>
      employers.some(employer => employer.includes(name) || name.startsWith(employer)))
  }

  /** Creates a resume from a sample or another resume. */
  create(user: { id: number }, source: Source, changes: Partial<ResumeRecord> = {}) {
    return this.store.transaction(() => {
      const copied = [...editableFields, 'lang' as const, 'tmplId' as const].filter(field => source[field] !== undefined)
      const style = Object.fromEntries(copied.map(field => [field, source[field]]))
      const resume = this.records.insert({ ...newResume, ...style, ...changes, userId: user.id, desId: randomBytes(12).toString('base64url') } as ResumeRecord)
      this.basics.insert({ ...emptyBasic, ...copyableFields(source.basic), resumeId: resume.id })

      // The only custom section of a sample has no id, and its entries have no `customModuleId`.
      const customRows = new Map<number | undefined, number>()
      source.sort.filter(row => row.delFlag >= sectionStates.hidden).forEach((row, index) => {
        const { id } = this.sections.insert({
          resumeId: resume.id,
          resumeModule: row.resumeModule,
          customModuleName: row.customModuleName,
          sort: index + 1,
          delFlag: row.delFlag,
        })
        if (row.resumeModule === 'custom')
          customRows.set(row.id, id)
      })

      for (const section of sectionKeys) {
        this.addEntries(resume.id, section, (source.info[section] ?? []).map(item => ({
          ...item,
          id: undefined,
          copyOf: item.id,
          ...section === 'custom' && { customModuleId: customRows.get(item.customModuleId) },
        })))
      }
      return resume
    })
  }

  private addEntries(resumeId: number, section: SectionKey, entries: Partial<SectionEntry>[]) {
    entries.forEach((entry, index) => {
      const { skillorcertInfoEntityList = [], ...fields } = copyableFields(entry)
      const place = { section, resumeId, sort: index + 1, delFlag: 1 }
      const record = { ...fields, ...place } as StoredEntry
      const { id } = entry.id ? this.entries.update(entry.id, record) : this.entries.insert(record)
      skillorcertInfoEntityList.forEach(({ name, describe = '', borrowed }: SkillEntry, place: number) =>
        this.skills.insert({ mainId: id, name, describe, borrowed, sort: place + 1 }))
    })
  }

  /**
   * Replaces the entries of a section. A section that was empty is shown, but one that the owner has hidden stays
   * hidden. Entries that were there before keep their ids, because an open form may still save to them.
   */
  replaceEntries(resumeId: number, section: SectionKey, entries: Partial<SectionEntry>[]) {
    const former = this.entries.find({ resumeId, section, delFlag: 1 })
    this.skills.remove({ mainId: former.map(({ id }) => id) })
    this.entries.remove({ id: former.map(({ id }) => id).filter(id => !entries.some(entry => entry.id === id)) })
    this.addEntries(resumeId, section, entries)
    entries.filter(({ customModuleId }) => !former.some(old => old.customModuleId === customModuleId))
      .forEach(entry => this.showSection({ ...entry, resumeId, section }))
  }
}

/** What a new resume is created from: a sample of `domain/resumes/samples` or another resume. */
export interface Source extends Partial<ResumeRecord> {
  basic: Partial<CvBasic>
  sort: (Pick<ResumeSection, 'resumeModule' | 'customModuleName' | 'delFlag'> & { id?: number })[]
  info: Partial<Record<SectionKey, Partial<SectionEntry>[]>>
}

/** Moves hidden sections to their usual place, so that they don't appear at the end once they get an entry. */
export const placeHidden = <Row extends Source['sort'][number]>(sort: Row[]) =>
  sort.filter(row => row.delFlag === sectionStates.hidden).reduce((placed, row) => {
    // Education and work experience come first, in either order.
    const place = Math.max(sectionKeys.indexOf(row.resumeModule), 2)
    const previousIndex = placed.findLastIndex(({ resumeModule }) => sectionKeys.indexOf(resumeModule) < place)
    return placed.toSpliced(previousIndex + 1, 0, row)
  }, sort.filter(row => row.delFlag !== sectionStates.hidden))

/** The source of an empty resume, with the usual sections shown. */
export function emptySource(lang: 0 | 1): Source {
  const shown = ['education', 'practice', 'project', 'schoolyard', 'skillOrCert', 'personal']
  return {
    lang,
    basic: {},
    sort: sectionKeys.map(key => ({
      resumeModule: key,
      customModuleName: sections[key].titles[lang][0],
      delFlag: shown.includes(key) ? sectionStates.shown : sectionStates.hidden,
    })),
    info: { skillOrCert: skillGroups(lang) },
  }
}

/** Drops what a copy of a record must not take over: its id, its times, and fields that are computed for views. */
function copyableFields<T extends object>(record: T) {
  const { id, gmtCreate, gmtModify, begun, isShow, ifAddBackground, ...fields }
    = record as T & Stored & Partial<SectionEntry>
  return fields as unknown as Omit<T, keyof Stored>
}
