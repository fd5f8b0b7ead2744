import type { ResumeCounts } from '@domain/money/memberships'
import type { CvBasic, ModuleRow, Resume, ResumeRecord, SectionItem, SkillEntry, Stored, User } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Deadlines } from '../deadlines'
import { randomBytes } from 'node:crypto'
import { addDays, formatDate } from '@domain/dates'
import { refusals, resumeLock } from '@domain/money/memberships'
import { isBorrowed, ownResume } from '@domain/resumes/borrowed'
import { employersCopy } from '@domain/resumes/employersCopy'
import { emptyBasic, newResume, skillGroups, writable } from '@domain/resumes/newResume'
import { hasName } from '@domain/resumes/onlineResume'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { shownResume } from '@domain/resumes/shownResume'
import { schools } from '@domain/tables/schools'
import { printing } from '../../limits'
import { check, own, Refusal } from '../../refusals'
import { hasEnded, monthOf } from './periods'

/** The school whose name stands for its badge. Older badges bore numbers of drawings. */
export const schoolNamed = (badge = '') => schools[Number(/^badge\/(\d+)$/.exec(badge)?.[1]) - 1]

interface Placed { id: number, sort: number }
interface Places { update: (id: number, changes: { sort: number }) => unknown }

declare module '../../store' {
  interface Kinds {
    resume: ResumeRecord
    resumeModule: ModuleRow
    resumeItem: SectionItem & { section: SectionKey }
    skillEntry: SkillEntry
    cvBasic: CvBasic
  }
}

declare module '..' {
  interface Services { resumes: Resumes }
}

export const provides: Provides = { resumes: ({ deadlines, store }) => new Resumes(store, deadlines) }

/** Resumes with their rows, entries and basic information, whole or in parts. */
export class Resumes {
  readonly records
  readonly rows
  readonly items
  readonly entries
  readonly basics

  constructor(readonly store: Store, private deadlines: Deadlines) {
    this.records = store.records('resume')
    this.rows = store.records('resumeModule')
    this.items = store.records('resumeItem')
    this.entries = store.records('skillEntry')
    this.basics = store.records('cvBasic')
    // A report that was paid for is still written over it.
    deadlines.on('deletedResume', id =>
      store.records('careerPlan').count({ cvId: id, status: 2 }) ? this.delete(id) : this.empty([id]))
  }

  /** The user's own resume. Every read and change by an id begins here. */
  owned(id: unknown, user: { id: number }) {
    const resume = this.records.get(id)
    return own(resume?.delFlag ? resume : undefined, user)
  }

  /** The resume that a form or an earlier wish remembers. One that was deleted since counts as none. */
  remembered(id: unknown, user: { id: number }) {
    const resume = this.records.get(id)
    return resume?.delFlag && resume.userId === user.id ? resume : undefined
  }

  /** The user's own resume, as long as the end of a membership doesn't keep it closed. Every change begins here. */
  changeable(id: unknown, user: User) {
    const resume = this.owned(id, user)
    check(refusals.edit({ ifUsable: this.isUsable(resume, user) }))
    return resume
  }

  isUsable(resume: ResumeRecord, user: User) {
    return resume.ifOnline || resume.serviceItemId ? 1 : resumeLock(user, this.local(user)).ifUsable(resume)
  }

  /** An entry of the user's own resume, to be changed. */
  changeableItem(id: unknown, section: SectionKey, user: User) {
    const item = this.items.get(id)
    this.changeable(item?.section === section ? item.resumeId : undefined, user)
    return item!
  }

  /** The user's resumes, the latest change first. What a tutor revises stands apart from them. */
  of(user: { id: number }) {
    // Asked for by their owner alone, they are found among thousands at once: the other marks fit nearly all resumes.
    return this.records
      .find({ userId: user.id }, { by: 'gmtModify', latestFirst: true })
      .filter(({ delFlag, serviceItemId }) => delFlag && !serviceItemId)
  }

  /** The same without the online resume. */
  local(user: { id: number }) {
    return this.of(user).filter(({ ifOnline }) => !ifOnline)
  }

  /** How many resumes the user has in each language, the online resume not counted. */
  counts(user: { id: number }): ResumeCounts {
    const all = this.local(user)
    const langEng = all.filter(({ lang }) => lang).length
    return { langChn: all.length - langEng, langEng }
  }

  /** Gives a list the places 1, 2, 3 and so on. */
  number(list: Placed[], records: Places = this.items) {
    list.forEach(({ id, sort }, index) => sort !== index + 1 && records.update(id, { sort: index + 1 }))
  }

  /** Puts a list in the order of the ids; what they don't name follows. */
  arrange(list: Placed[], ids: number[], records?: Places) {
    const place = ({ id }: Placed) => ids.includes(id) ? ids.indexOf(id) : ids.length
    this.number(list.sort((a, b) => place(a) - place(b)), records)
  }

  /** A section is on the resume from its first entry on. */
  showSection({ resumeId, section, customModuleId }: SectionItem) {
    const row = section === 'custom' ? this.rows.get(customModuleId) : this.rows.first({ resumeId, resumeModule: section })
    if (row && row.delFlag !== 1)
      this.rows.update(row.id, { delFlag: 1 })
  }

  /** What is too long for paper is no resume, and whatever reads it would take everybody's time. */
  checkLength(resumeId: number) {
    const items = this.items.find({ resumeId, delFlag: 1 })
    const skills = this.entries.find({ mainId: items.map(({ id }) => id) })
    if (JSON.stringify([items, skills]).length > printing.text)
      throw new Refusal('简历内容过长，请精简后再试')
  }

  /** Says that something of the resume has changed just now. */
  touch(resumeId: number) {
    this.records.update(resumeId, {})
  }

  /** The whole resume, for its owner alone. What was removed and blank entries are not part of it. */
  whole(resume: ResumeRecord): Resume {
    const rows = this.rows.find({ resumeId: resume.id }, { by: 'sort' })
    const removed = rows.filter(({ delFlag }) => delFlag === -1).map(({ id }) => id)
    const items = this.items
      .find({ resumeId: resume.id, delFlag: 1 }, { by: 'sort' })
      .filter(({ customModuleId }) => !removed.includes(customModuleId))
    const groups = items.filter(item => item.section === 'skillOrCert').map(item => item.id)
    const entries = groups.length ? this.entries.find({ mainId: groups }, { by: 'sort' }) : []
    const lists = sectionKeys.map(key => [key, items.filter(item => item.section === key).map(item => ({
      ...item,
      isShow: true,
      // The one gap that views point at.
      ifAddBackground: item.startTime && !item.endTime && !item.ifNow ? 'endTime' : '',
      ...key === 'skillOrCert' && { skillorcertInfoEntityList: entries.filter(entry => entry.mainId === item.id) },
    }))])
    const dressed = schoolNamed(resume.schoolBadge) ?? schools[resume.schoolId - 1]
    return {
      ...resume,
      universityName: dressed ? dressed[resume.lang ? 'nameEn' : 'name'] : '',
      sort: rows.map(row => ({ ...row, isShow: row.delFlag === 1 })),
      info: [Object.fromEntries(lists)],
    }
  }

  /** The same as others may see it: whatever leaves its owner, or is made for others, begins here. */
  shown(resume: ResumeRecord) {
    return shownResume(this.whole(resume))
  }

  /** The same without a word of a sample: what it tells of its owner. */
  told(resume: ResumeRecord) {
    return ownResume(this.shown(resume))
  }

  /** Takes out all that is still a sample's. What its owner has written stays, also within an entry. */
  removeSamples(resume: ResumeRecord) {
    const { info: [lists] } = this.whole(resume)
    const { info: [own] } = ownResume({ info: [lists] })
    for (const section of sectionKeys) {
      const { form, fields } = sections[section]
      for (const item of lists[section].filter(isBorrowed)) {
        const left = own[section].find(({ id }) => id === item.id)
        if (form === 'groups') {
          this.entries.remove({
            id: item.skillorcertInfoEntityList!.filter(({ borrowed }) => borrowed).map(({ id }) => id),
          })
        }
        else if (left) {
          this.items.update(item.id, { ...Object.fromEntries(fields.map(field => [field, left[field]])), borrowed: 0, borrowedText: '' })
        }
        else {
          this.items.update(item.id, { delFlag: 0 })
        }
      }
    }
  }

  /** Removes all that stands in resumes. */
  empty(resumeId: number[]) {
    const groups = this.items.find({ resumeId, section: 'skillOrCert' }).map(({ id }) => id)
    this.entries.remove({ mainId: groups })
    ;[this.items, this.rows, this.basics, this.store.records('resumeOrigin')].forEach(parts => parts.remove({ resumeId }))
  }

  /** Removes all resumes of a user for good, and what tutors have made of them. */
  erase({ id: userId }: { id: number }) {
    const serviceItemId = this.store.records('serviceItem').find({ userId }).map(({ id }) => id)
    const ids = [{ userId }, { serviceItemId }].flatMap(which => this.records.find(which)).map(({ id }) => id)
    this.empty(ids)
    this.records.remove({ id: ids })
    // A photo that they have improved as a tutor is its resume's owner's from now on.
    const files = this.store.records('file')
    for (const { id, url } of files.find({ userId })) {
      const owner = this.records.get(this.basics.first({ headImg: url })?.resumeId)?.userId
      if (owner)
        files.update(id, { userId: owner })
    }
  }

  /** All that a printed page shows of the user's own resume. Employers get no word of a sample. */
  toPrint(id: unknown, user: { id: number }) {
    const resume = this.owned(id, user)
    const shown = this.shown(resume)
    return this.asRead(resume, resume.ifOnline ? ownResume(shown) : shown)
  }

  /** A resume with whom it is about. To the online one belongs what its owner's account says. */
  asRead({ id, userId, ifOnline }: ResumeRecord, whole: Resume) {
    const [copy, owner] = [{ resume: whole, basic: this.basic(id) }, this.store.records('user').get(userId)]
    return ifOnline && owner
      ? employersCopy(copy, owner, this.store.records('userJobInfo').first({ userId }))
      : copy
  }

  basic(resumeId: number) {
    return this.basics.first({ resumeId }) ?? this.basics.insert({ ...emptyBasic, resumeId })
  }

  /** As employers know them: the resume names many who have given their account no name. */
  nameOf(user: User) {
    const nameIn = (id: number) => id ? this.basic(id).name : ''
    const local = this.local(user).sort((one, other) => one.lang - other.lang)
    return [nameIn(user.onlineCvId), user.userName, ...local.map(({ id }) => nameIn(id))]
      .find(name => hasName({ name })) ?? ''
  }

  /** Nobody makes a sample of it any more, either. Once whatever was begun with it is done, all that it said goes. */
  delete(id: number) {
    this.records.update(id, { delFlag: 0 })
    this.deadlines.set('deletedResume', id, addDays(this.store.now(), 1))
    this.store.records('sampleApplication').remove({ resumeId: id, status: 'submitted' })
  }

  /** Makes a copy with everything that stands in the resume, or in the `part` of it that is given. */
  copy(resume: ResumeRecord, changes: Partial<ResumeRecord> = {}, part = this.whole(resume)) {
    const { info: [info], ...whole } = part
    return this.create({ id: resume.userId }, { ...whole, info, basic: this.basic(resume.id) }, changes)
  }

  /** What somebody did themselves: a sample's entries aren't theirs. */
  ownEntries(resumeId: number | number[], section: SectionKey) {
    return this.items.find({ resumeId, section, delFlag: 1 }).filter(({ borrowed }) => !borrowed)
  }

  /**
   * Knows by its names a company where somebody works now, as their resumes say. Nobody there shall hear by chance that
   * they look for something else.
   */
  employersOf(user: { id: number }) {
    const now = monthOf(formatDate(this.store.now()))
    const employers = this.ownEntries(this.of(user).map(({ id }) => id), 'practice')
      .filter(job => !hasEnded(job, now))
      .map(({ companyName = '' }) => companyName.toLowerCase())
      // Some write 无.
      .filter(({ length }) => length > 1)
    return (...names: string[]) => names.filter(Boolean).map(name => name.toLowerCase()).some(name =>
      employers.some(employer => employer.includes(name) || name.startsWith(employer)))
  }

  /** Makes a resume out of a sample or another resume: its style, its rows and its entries. */
  create(user: { id: number }, source: Source, changes: Partial<ResumeRecord> = {}) {
    return this.store.transaction(() => {
      const style = Object.fromEntries([...writable, 'lang', 'tmplId'].filter(field => source[field] !== undefined).map(field => [field, source[field]]))
      const resume = this.records.insert({ ...newResume, ...style, ...changes, userId: user.id, desId: randomBytes(12).toString('base64url') } as ResumeRecord)
      this.basics.insert({ ...emptyBasic, ...copied(source.basic), resumeId: resume.id })

      // A sample has one custom section, and neither it nor its entries name it.
      const customRows = new Map<number | undefined, number>()
      source.sort.filter(row => row.delFlag >= 0).forEach((row, index) => {
        const { id } = this.rows.insert({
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
        this.addItems(resume.id, section, (source.info[section] ?? []).map(item => ({
          ...item,
          id: undefined,
          copyOf: item.id,
          ...section === 'custom' && { customModuleId: customRows.get(item.customModuleId) },
        })))
      }
      return resume
    })
  }

  private addItems(resumeId: number, section: SectionKey, items: Partial<SectionItem>[]) {
    items.forEach((item, index) => {
      const { skillorcertInfoEntityList = [], ...fields } = copied(item)
      const place = { section, resumeId, sort: index + 1, delFlag: 1 }
      const whole = { ...fields, ...place } as SectionItem & { section: SectionKey }
      const { id } = item.id ? this.items.update(item.id, whole) : this.items.insert(whole)
      skillorcertInfoEntityList.forEach(({ name, describe = '', borrowed }: SkillEntry, place: number) =>
        this.entries.insert({ mainId: id, name, describe, borrowed, sort: place + 1 }))
    })
  }

  /**
   * Puts these in the place of all that stands in a section. The first ones show it: what its owner has hidden stays
   * so. Entries that were there stay the same, as something may have been typed into them that isn't sent yet.
   */
  replaceItems(resumeId: number, section: SectionKey, items: Partial<SectionItem>[]) {
    const former = this.items.find({ resumeId, section, delFlag: 1 })
    this.entries.remove({ mainId: former.map(({ id }) => id) })
    this.items.remove({ id: former.map(({ id }) => id).filter(id => !items.some(item => item.id === id)) })
    this.addItems(resumeId, section, items)
    items.filter(({ customModuleId }) => !former.some(one => one.customModuleId === customModuleId))
      .forEach(item => this.showSection({ ...item, resumeId, section } as SectionItem))
  }
}

/** What a new resume can be made of: a sample of `domain/resumes/samples` or another resume. */
export interface Source {
  basic: Partial<CvBasic>
  sort: (Pick<ModuleRow, 'resumeModule' | 'customModuleName' | 'delFlag'> & { id?: number })[]
  info: Partial<Record<SectionKey, Partial<SectionItem>[]>>
  [style: string]: any
}

/** Sections that are still hidden stand where they belong once something is added to them, not at the foot. */
export const placeHidden = <Row extends Source['sort'][number]>(sort: Row[]) =>
  sort.filter(row => !row.delFlag).reduce((placed, row) => {
    // Of school and work, the one that is there goes first.
    const place = Math.max(sectionKeys.indexOf(row.resumeModule), 2)
    const above = placed.findLastIndex(({ resumeModule }) => sectionKeys.indexOf(resumeModule) < place)
    return placed.toSpliced(above + 1, 0, row)
  }, sort.filter(row => row.delFlag))

/** All rows of a resume that has nothing in it yet. */
export function emptySource(lang: 0 | 1): Source {
  const shown = ['education', 'practice', 'project', 'schoolyard', 'skillOrCert', 'personal']
  return {
    lang,
    basic: {},
    sort: sectionKeys.map(key => ({
      resumeModule: key,
      customModuleName: sections[key].titles[lang][0],
      delFlag: shown.includes(key) ? 1 : 0,
    })),
    info: { skillOrCert: skillGroups(lang) },
  }
}

/** What a copy takes over of a record: neither its id and times, nor what was only worked out for views. */
function copied<T extends object>(record: T) {
  const { id, gmtCreate, gmtModify, begun, isShow, ifAddBackground, ...fields }
    = record as T & Stored & Partial<SectionItem>
  return fields as unknown as Omit<T, keyof Stored>
}
