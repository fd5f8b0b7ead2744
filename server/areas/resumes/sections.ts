import type { ModuleRow, ResumeRecord, SectionItem, User } from '@domain/records'
import type { EntryPath, SectionKey } from '@domain/resumes/sections'
import type { Area, Call } from '../../api'
import { touched } from '@domain/resumes/borrowed'
import { quotedIn } from '@domain/resumes/cases'
import { placeByTime } from '@domain/resumes/newestFirst'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { escapeHtml } from '@domain/richText'
import { Refusal } from '../../refusals'
import { richText } from '../../richText'

type Item = SectionItem & { section: SectionKey }

/** What was written of the entry itself, its rich text clean. */
function written(
  section: SectionKey,
  { id, resumeId, customModuleId, sort, delFlag, borrowed, ...sent }: Partial<SectionItem>,
): Partial<SectionItem> {
  const { form, text } = sections[section]
  return sent[text] === undefined || form === 'cert' ? sent : { ...sent, [text]: richText(sent[text]) }
}

/** What was written before, maybe by an import, doesn't keep anybody from changing the rest. */
function checkPeriod(sent: Partial<SectionItem>, before: Partial<SectionItem> = {}) {
  const { startTime = '', endTime = '', ifNow } = { ...before, ...sent }
  if ((sent.startTime || sent.endTime) && !ifNow && endTime && startTime.slice(0, endTime.length) > endTime)
    throw new Refusal('结束时间早于开始时间')
}

/**
 * What a change leaves of others' texts: of the sample that the entry began with, and of the examples beside the
 * editor.
 */
function marks(section: SectionKey, before: Item, sent: Partial<SectionItem>) {
  const changed = touched(section, before, sent)
  const { borrowedText = before.borrowedText ?? '' } = changed
  const quoted = quotedIn(sent[sections[section].text]).filter(sentence => !borrowedText.includes(sentence))
  return quoted.length ? { ...changed, borrowedText: borrowedText + quoted.map(sentence => `<p>${escapeHtml(sentence)}</p>`).join('') } : changed
}

/** The entries of all eleven kinds of section, by the same rules. */
export const sectionsArea: Area = ({ get, post }, { onlineResumes, resumes }) => {
  const { items, rows } = resumes

  /** All that stand in one section, in their order. Each custom section has its own. */
  const neighbours = ({
    resumeId,
    section,
    customModuleId,
  }: {
    resumeId: number
    section: SectionKey
    customModuleId?: number
  }) => items.find({ resumeId, section, delFlag: 1, ...(section === 'custom' && { customModuleId }) }, { by: 'sort' })

  /** The custom section that an entry belongs to: the named one, or the first. */
  function customRow({ id }: ResumeRecord, wanted?: number): ModuleRow {
    const all = rows.find({ resumeId: id, resumeModule: 'custom', delFlag: wanted ? [-2, 0, 1] : [0, 1] }, { by: 'sort' })
    const row = wanted ? all.find(row => row.id === wanted) : all[0]
    if (!row)
      throw new Refusal('此模块不存在或已删除', 404)
    return row
  }

  for (const section of sectionKeys) {
    const { entity, fields, form, text, paths } = sections[section]

    const add = ({ user, body }: Call<EntryPath<'add'> | EntryPath<'addBlank'>>) => {
      const resume = resumes.changeable(body.resumeId, user)
      const { begun } = body
      const known = (form === 'text' || begun) && items.first({ resumeId: resume.id, section, ...form !== 'text' && { begun } })
      if (known)
        return { data: known, [entity]: known }
      const customModuleId = section === 'custom' ? customRow(resume, body.customModuleId).id : undefined
      const isBlank = body.delFlag === 0
      checkPeriod(body)
      const list = neighbours({ resumeId: resume.id, section, customModuleId })
      const place = Math.min(Math.max(Math.trunc(body.sort ?? 0) || list.length + 1, 1), list.length + 1)
      const own = { [text]: '', ...written(section, body), ...marks(section, {} as Item, body), customModuleId }
      const item = items.insert({ ...own, section, resumeId: resume.id, sort: place, delFlag: isBlank ? 0 : 1 })
      if (!isBlank) {
        resumes.number(list.toSpliced(placeByTime(item, list) ?? place - 1, 0, item))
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

    post(paths.update, ({ user, body }) => {
      const before = resumes.changeableItem(body.id, section, user)
      const delFlag = form === 'groups' ? before.delFlag : body.delFlag ?? before.delFlag
      const sent = written(section, body)
      checkPeriod(sent, before)
      // Nobody makes an example their own by deleting it.
      const changes: Partial<Item> = { ...sent, ...body.delFlag !== 0 && marks(section, before, sent), delFlag }
      // What is deleted doesn't come back with what is added next.
      if (before.delFlag && !delFlag)
        changes.begun = ''
      // Its English words are those of the level that it had.
      if (changes.educationBackground !== undefined && changes.educationBackground !== before.educationBackground)
        changes.educationBackgroundEn = ''
      const item = items.update(before.id, changes) as Item
      const others = neighbours(item).filter(({ id }) => id !== item.id)
      const place = before.delFlag
        ? placeByTime(item, others, before)
        : placeByTime(item, others) ?? item.sort - 1
      if (delFlag && place !== undefined)
        resumes.number(others.toSpliced(place, 0, item))
      if (delFlag)
        resumes.showSection(item)
      const lengthOf = (one: Item) => one.delFlag ? JSON.stringify(one).length : 0
      if (lengthOf(item) > lengthOf(before))
        resumes.checkLength(item.resumeId)
      resumes.touch(item.resumeId)
      if (section === 'education' && resumes.owned(item.resumeId, user).ifOnline)
        onlineResumes.tellSchool(item.resumeId, user)
      // Examples that were taken over are known here alone.
      return { borrowedText: item.borrowedText }
    })

    if (paths.read) {
      // What was never written is empty, not missing.
      const blank = Object.fromEntries(fields.filter(field => !/^if[A-Z]/.test(field)).map(field => [field, '']))
      get(paths.read, ({ user, query }) => {
        const found = items.get(query.id)
        resumes.owned(found?.section === section ? found.resumeId : undefined, user)
        const item = { ...blank, ...found! }
        return { experience: item, [entity]: item }
      })
    }

    // The app has already swapped the two: `lastId` stands above now.
    if (paths.move) {
      get(paths.move, ({ user, query }) => {
        const upper = resumes.changeableItem(query.lastId, section, user) as Item
        const list = neighbours(upper)
        const [to, from] = [query.nextId, query.lastId].map(id => list.findIndex(item => item.id === id))
        if (to >= 0 && to < from)
          resumes.number(list.toSpliced(from, 1).toSpliced(to, 0, upper))
        resumes.touch(upper.resumeId)
      })
    }

    if (paths.sort) {
      post(paths.sort, ({ user, body, params }) => {
        const ids = (body[section] ?? [])
          .map(({ id }) => id)
          .filter(id => section !== 'custom' || items.get(id)?.customModuleId === Number(params.customModuleId))
        const first = resumes.changeableItem(ids[0], section, user) as Item
        resumes.arrange(neighbours(first), ids)
        resumes.touch(first.resumeId)
      })
    }
  }

  const present = (resumeId: unknown, user: User, section: SectionKey) =>
    items.find({ resumeId: resumes.owned(resumeId, user).id, section, delFlag: 1 }, { by: 'sort' })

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
