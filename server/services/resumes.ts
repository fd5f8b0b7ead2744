import type { CvBasic, Lang, ModuleRow, Resume, ResumeRecord, SectionItem, SkillEntry, Stored } from '@domain/records'
import type { SectionKey } from '@domain/sections'
import type { Store } from '../store'
import { randomBytes } from 'node:crypto'
import { emptyBasic, newResume } from '@domain/newResume'
import { sectionKeys, sections } from '@domain/sections'
import { own } from '../api'

/** Resumes with their rows, entries and basic information, whole or in parts. */
export class Resumes {
  readonly records
  readonly rows
  readonly items
  readonly entries
  readonly basics

  constructor(private store: Store) {
    this.records = store.records<ResumeRecord>('resume')
    this.rows = store.records<ModuleRow>('resumeModule')
    this.items = store.records<SectionItem & { section: SectionKey }>('resumeItem')
    this.entries = store.records<SkillEntry>('skillEntry')
    this.basics = store.records<CvBasic>('cvBasic')
  }

  /** The user's own resume. Every read and change by an id begins here. */
  owned(id: unknown, user: { id: number }) {
    const resume = this.records.get(id)
    return own(resume?.delFlag ? resume : undefined, user)
  }

  /** The user's resumes, the latest change first. The online resume stands apart from them. */
  listed(user: { id: number }) {
    return this.records.find({ userId: user.id, ifOnline: 0, delFlag: 1 }, { by: 'gmtModify', latestFirst: true })
  }

  /** How many resumes the user has in a language, the online resume not counted. */
  count(user: { id: number }, lang: Lang) {
    return this.records.count({ userId: user.id, lang, ifOnline: 0, delFlag: 1 })
  }

  /** Says that something of the resume has changed just now. */
  touch(resumeId: number) {
    this.records.update(resumeId, {})
  }

  /** The whole resume. Removed and blank entries are not part of it. */
  whole(resume: ResumeRecord): Resume {
    const items = this.items.find({ resumeId: resume.id, delFlag: 1 }, { by: 'sort' })
    const groups = items.filter(item => item.section === 'skillOrCert').map(item => item.id)
    const entries = groups.length ? this.entries.find({ mainId: groups }, { by: 'sort' }) : []
    const lists = sectionKeys.map(key => [key, items.filter(item => item.section === key).map(item => ({
      ...item,
      isShow: true,
      ...key === 'skillOrCert' && { nameClick: true, skillorcertInfoEntityList: entries.filter(entry => entry.mainId === item.id) },
    }))])
    const rows = this.rows.find({ resumeId: resume.id }, { by: 'sort' })
    return { ...resume, sort: rows.map(row => ({ ...row, isShow: row.delFlag === 1 })), info: [Object.fromEntries(lists)] }
  }

  basic(resumeId: number) {
    return this.basics.first({ resumeId }) ?? this.basics.insert({ ...emptyBasic, resumeId })
  }

  /** Makes a resume out of a sample or another resume: its style, its rows and its entries. */
  create(user: { id: number }, source: Source, changes: Partial<ResumeRecord> = {}) {
    return this.store.transaction(() => {
      const style = Object.fromEntries(Object.keys(newResume).filter(field => source[field] !== undefined).map(field => [field, source[field]]))
      const resume = this.records.insert({ ...newResume, ...style, ...changes, userId: user.id, desId: randomBytes(12).toString('base64url') } as ResumeRecord)
      this.basics.insert({ ...emptyBasic, ...without(source.basic), resumeId: resume.id })

      const rowIds = new Map<number | undefined, number>()
      source.sort.filter(row => row.delFlag >= 0).forEach((row, index) => {
        const { id } = this.rows.insert({ resumeId: resume.id, resumeModule: row.resumeModule, customModuleName: row.customModuleName, sort: index + 1, delFlag: row.delFlag })
        rowIds.set(row.id, id)
        if (row.resumeModule === 'custom' && !rowIds.has(undefined))
          rowIds.set(undefined, id)
      })

      for (const section of sectionKeys) {
        (source.info[section] ?? []).forEach((item, index) => {
          const { skillorcertInfoEntityList = [], ...fields } = without(item)
          const { id } = this.items.insert({
            ...fields,
            section,
            resumeId: resume.id,
            sort: index + 1,
            delFlag: 1,
            ...section === 'custom' && { customModuleId: rowIds.get(item.customModuleId) ?? rowIds.get(undefined) },
          } as SectionItem & { section: SectionKey })
          skillorcertInfoEntityList.forEach(({ name, describe = '' }: SkillEntry, place: number) =>
            this.entries.insert({ mainId: id, name, describe, sort: place + 1 }))
        })
      }
      return resume
    })
  }
}

/** What a new resume can be made of: a sample of `domain/samples` or another resume. */
export interface Source {
  basic: Partial<CvBasic>
  sort: (Pick<ModuleRow, 'resumeModule' | 'customModuleName' | 'delFlag'> & { id?: number })[]
  info: Partial<Record<SectionKey, Partial<SectionItem>[]>>
  [style: string]: any
}

/** All rows of a resume that has nothing in it yet. */
export function emptySource(lang: 0 | 1): Source {
  const shown = ['education', 'practice', 'project', 'schoolyard', 'skillOrCert', 'personal']
  return {
    lang,
    basic: {},
    sort: sectionKeys.map(key => ({ resumeModule: key, customModuleName: sections[key].titles[lang][0], delFlag: shown.includes(key) ? 1 : 0 })),
    info: {},
  }
}

function without<T extends object>(record: T) {
  const { id, gmtCreate, gmtModify, isShow, ...fields } = record as T & Stored & { isShow?: boolean }
  return fields as unknown as Omit<T, keyof Stored>
}
