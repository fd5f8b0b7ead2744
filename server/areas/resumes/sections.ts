import type { CallInput } from '@domain/calls'
import type { ResumeRecord, ResumeSection, SectionEntry, User } from '@domain/records'
import type { EntryPath, SectionKey } from '@domain/resumes/sections'
import type { Area, Call } from '../../api'
import type { StoredEntry } from '../../services/resumes/resumes'
import { clearedMarks } from '@domain/resumes/borrowed'
import { sentencesFromExamples } from '@domain/resumes/cases'
import { indexByDate } from '@domain/resumes/newestFirst'
import { sectionKeys, sections, sectionStates } from '@domain/resumes/sections'
import { escapeHtml } from '@domain/richText'
import { Refusal } from '../../refusals'
import { richText } from '../../utils/richText'

/** The fields of an entry that its owner can edit, with sanitized rich text. */
function ownFields(
  section: SectionKey,
  { id, resumeId, customModuleId, sort, delFlag, borrowed, ...changes }: Partial<SectionEntry>,
): Partial<SectionEntry> {
  const { form, text } = sections[section]
  return changes[text] === undefined || form === 'cert' ? changes : { ...changes, [text]: richText(changes[text]) }
}

/** Checks the dates only if they are changed: wrong dates from an import must not block other changes. */
function checkPeriod(changes: Partial<SectionEntry>, previous: Partial<SectionEntry> = {}) {
  const { startTime = '', endTime = '', ifNow } = { ...previous, ...changes }
  if ((changes.startTime || changes.endTime) && !ifNow && endTime && startTime.slice(0, endTime.length) > endTime)
    throw new Refusal('结束时间早于开始时间')
}

/**
 * Marks the texts of a changed entry that the user hasn't written: texts from the sample resume with which the entry
 * began, and from the examples beside the editor.
 */
function borrowedMarks(section: SectionKey, previous: Partial<SectionEntry>, changes: Partial<SectionEntry>) {
  const changed = clearedMarks(section, previous, changes)
  const { borrowedText = previous.borrowedText ?? '' } = changed
  const copied = sentencesFromExamples(changes[sections[section].text])
    .filter(sentence => !borrowedText.includes(sentence))
  return copied.length ? { ...changed, borrowedText: borrowedText + copied.map(sentence => `<p>${escapeHtml(sentence)}</p>`).join('') } : changed
}

/** The entries of all eleven kinds of section. */
export const sectionsArea: Area = ({ get, post }, { onlineResumes, resumes }) => {
  const { entries } = resumes

  /** The entries of a section in their order. Each custom section has its own. */
  const entriesOf = ({
    resumeId,
    section,
    customModuleId,
  }: {
    resumeId: number
    section: SectionKey
    customModuleId?: number
  }) => entries.find({ resumeId, section, delFlag: 1, ...(section === 'custom' && { customModuleId }) }, { by: 'sort' })

  /** The custom section that an entry belongs to: the named one, or the first. */
  function customSectionOf({ id }: ResumeRecord, wanted?: number): ResumeSection {
    const { empty, hidden, shown } = sectionStates
    const delFlag = wanted ? [empty, hidden, shown] : [hidden, shown]
    const customSections = resumes.sections.find({ resumeId: id, resumeModule: 'custom', delFlag }, { by: 'sort' })
    const row = wanted ? customSections.find(row => row.id === wanted) : customSections[0]
    if (!row)
      throw new Refusal('此模块不存在或已删除', 404)
    return row
  }

  /** Sorts an entry by date. If it has no date, and was deleted or blank before, it returns to its former place. */
  function moveToItsDate(entry: StoredEntry, previous: StoredEntry) {
    const others = entriesOf(entry).filter(({ id }) => id !== entry.id)
    const place = previous.delFlag
      ? indexByDate(entry, others, previous)
      : indexByDate(entry, others) ?? entry.sort - 1
    if (place !== undefined)
      resumes.renumber(others.toSpliced(place, 0, entry))
  }

  for (const section of sectionKeys) {
    const { entity, fields, form, text, paths } = sections[section]

    const add = ({ user, body }: Call<EntryPath<'add'> | EntryPath<'addBlank'>>) => {
      const resume = resumes.changeable(body.resumeId, user)
      const { begun } = body
      const existing = (form === 'text' || begun) && entries.first({ resumeId: resume.id, section, ...form !== 'text' && { begun } })
      if (existing)
        return { data: existing, [entity]: existing }
      const customModuleId = section === 'custom' ? customSectionOf(resume, body.customModuleId).id : undefined
      const isBlank = body.delFlag === 0
      checkPeriod(body)
      const list = entriesOf({ resumeId: resume.id, section, customModuleId })
      const place = Math.min(Math.max(Math.trunc(body.sort ?? 0) || list.length + 1, 1), list.length + 1)
      const own = { [text]: '', ...ownFields(section, body), ...borrowedMarks(section, {}, body), customModuleId }
      const item = entries.insert({ ...own, section, resumeId: resume.id, sort: place, delFlag: isBlank ? 0 : 1 })
      if (!isBlank) {
        resumes.renumber(list.toSpliced(indexByDate(item, list) ?? place - 1, 0, item))
        resumes.showSection(item)
        resumes.checkLength(resume.id)
      }
      resumes.touch(resume.id)
      return { data: item, [entity]: item }
    }
    for (const path of [paths.add, paths.addBlank]) {
      if (path)
        post(path, add)
    }

    function changesOf(previous: StoredEntry, body: CallInput<EntryPath<'update'>>): Partial<StoredEntry> {
      const delFlag = form === 'groups' ? previous.delFlag : body.delFlag ?? previous.delFlag
      const submitted = ownFields(section, body)
      checkPeriod(submitted, previous)
      // Deleting an entry doesn't change which of its texts are marked as copied from a sample.
      const marks = body.delFlag !== 0 && borrowedMarks(section, previous, submitted)
      const changes: Partial<StoredEntry> = { ...submitted, ...marks, delFlag }
      // Clears the idempotency key of a deleted entry. Otherwise the same form couldn't add another entry.
      if (previous.delFlag && !delFlag)
        changes.begun = ''
      // A new level of education also needs another English name of the degree.
      if (changes.educationBackground !== undefined && changes.educationBackground !== previous.educationBackground)
        changes.educationBackgroundEn = ''
      return changes
    }

    post(paths.update, ({ user, body }) => {
      const previous = resumes.changeableEntry(body.id, section, user)
      const item = entries.update(previous.id, changesOf(previous, body))
      if (item.delFlag) {
        moveToItsDate(item, previous)
        resumes.showSection(item)
      }
      const lengthOf = (entry: StoredEntry) => entry.delFlag ? JSON.stringify(entry).length : 0
      if (lengthOf(item) > lengthOf(previous))
        resumes.checkLength(item.resumeId)
      resumes.touch(item.resumeId)
      if (section === 'education' && resumes.owned(item.resumeId, user).ifOnline)
        onlineResumes.updateProfileSchool(item.resumeId, user)
      // Only the server knows which texts come from examples.
      return { borrowedText: item.borrowedText }
    })

    if (paths.read) {
      // Fields that were never filled in are empty, not missing.
      const blank = Object.fromEntries(fields.filter(field => !/^if[A-Z]/.test(field)).map(field => [field, '']))
      get(paths.read, ({ user, query }) => {
        const stored = entries.get(query.id)
        resumes.owned(stored?.section === section ? stored.resumeId : undefined, user)
        const item = { ...blank, ...stored! }
        return { experience: item, [entity]: item }
      })
    }

    // The app has already swapped the two entries: `lastId` is above now.
    if (paths.move) {
      get(paths.move, ({ user, query }) => {
        const upper = resumes.changeableEntry(query.lastId, section, user)
        const list = entriesOf(upper)
        const [to, from] = [query.nextId, query.lastId].map(id => list.findIndex(item => item.id === id))
        if (to >= 0 && to < from)
          resumes.renumber(list.toSpliced(from, 1).toSpliced(to, 0, upper))
        resumes.touch(upper.resumeId)
      })
    }

    if (paths.sort) {
      post(paths.sort, ({ user, body, params }) => {
        const ids = (body[section] ?? [])
          .map(({ id }) => id)
          .filter(id => section !== 'custom' || entries.get(id)?.customModuleId === Number(params.customModuleId))
        const first = resumes.changeableEntry(ids[0], section, user)
        resumes.arrange(entriesOf(first), ids)
        resumes.touch(first.resumeId)
      })
    }
  }

  const present = (resumeId: unknown, user: User, section: SectionKey) =>
    entries.find({ resumeId: resumes.owned(resumeId, user).id, section, delFlag: 1 }, { by: 'sort' })

  get('app/cv/getCvEducationByResumeId', ({ user, query }) => ({ cvEducationExperienceEntityList: present(query.resumeId, user, 'education') }))
  get('app/cv/getEduByCvId', ({ user, query }) => ({ list: present(query.resumeId, user, 'education') }))
  get('resume/cveducationexperience/getInfoByCvId/:resumeId', ({ user, params }) => ({ list: present(params.resumeId, user, 'education') }))
  get('app/cv/getCvCertListByResumeId', ({ user, query }) => ({ cvCertInfoEntityList: present(query.resumeId, user, 'cert') }))
  get('app/cv/getCustomItemInfo', ({ user, query }) => ({
    customInfoEntity: present(query.resumeId, user, 'custom').find(
      item => item.customModuleId === query.customModuleId,
    ),
  }))
}
