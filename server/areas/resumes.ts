/*
 * Creates resumes, changes their own fields, and manages the rows that stand for their sections.
 * Calls for an existing resume pass through `resumes.owned` before they read or write, and calls
 * for a row first find its resume. A row's `delFlag` tells whether the section is in the resume
 * (1) or left out (0), and `sort` gives its position. Changes to rows end with `touch` on the
 * resume.
 */
import type { Lang, ModuleRow, ResumeRecord } from '@domain/records'
import type { Area, Call } from '../api'
import { refusals } from '@domain/memberships'
import { newResume } from '@domain/newResume'
import { findSample } from '@domain/samples'
import { titleLimit } from '@domain/sections'
import { Refusal } from '../api'
import { emptySource } from '../services/resumes'

/** What the owner can change of a resume itself. Scores, ownership and the online mark are the server's. */
const writable = Object.keys(newResume).filter(field => !['lang', 'tmplId', 'ifOnline', 'delFlag', 'ranking'].includes(field)) as (keyof typeof newResume)[]

/** The fields that were sent, each in the form in which it is kept. */
function changes(body: Record<string, any>): Partial<ResumeRecord> {
  // Null counts as not sent, so it can't clear a field, but an empty string can.
  const sent = writable.filter(field => body[field] !== undefined && body[field] !== null)
  return Object.fromEntries(sent.map((field) => {
    // The default in `newResume` decides the type: '12' becomes 12 where the default is a number,
    // and other values become trimmed text of at most 2000 characters.
    const value = typeof newResume[field] === 'number' ? Number(body[field]) : String(body[field]).trim().slice(0, 2000)
    // One bad value refuses the whole call before anything is stored. Colours need # and three to
    // eight hex digits: '#fff' passes, 'red' doesn't.
    if (Number.isNaN(value) || (/color/i.test(field) && !/^#[\da-f]{3,8}$/i.test(String(value))))
      throw new Refusal('内容格式不正确')
    return [field, value]
  }))
}

export const resumesArea: Area = ({ get, post }, { resumes }) => {
  get('app/cv/addResume', ({ user, query }) => {
    const sample = findSample(query.tmplId)
    // The language of a sample wins over the one in the query. Without a sample, all values except
    // 1 mean 0.
    const lang: Lang = sample?.lang ?? (Number(query.lang) === 1 ? 1 : 0)
    const refusal = refusals.create(user, { langChn: resumes.count(user, 0), langEng: resumes.count(user, 1) }, lang)
    if (refusal)
      throw new Refusal(refusal)
    return { id: resumes.create(user, { ...sample ?? emptySource(lang) }, { lang, tmplId: Number(query.tmplId) || 0 }).id }
  })

  get('app/cv/getCvInfo', ({ user, query }) => ({ resume: resumes.whole(resumes.owned(query.id, user)) }))

  get('app/cv/getCvBasicInfo', ({ user, query }) => ({ cvBasicEntity: resumes.basic(resumes.owned(query.resumeId, user).id) }))

  const update = ({ user, body }: Call) => {
    const resume = resumes.owned(body.id, user)
    if (body.resumeName !== undefined && !String(body.resumeName).trim())
      throw new Refusal('请输入简历名称')
    // `delFlag` isn't among the writable fields, so it is handled apart. Other numbers than 0 are
    // ignored: this call can delete a resume, but not restore it.
    resumes.records.update(resume.id, { ...changes(body), ...Number(body.delFlag) === 0 && { delFlag: 0 } })
  }
  post('app/cv/updateResumeEntity', update)
  post('app/updateResumeEntity', update)

  /** Rows in their order; `education` is left out where it has a fixed place. */
  const rows = (delFlag: 0 | 1, withEducation = true) => ({ user, query }: Call) => {
    const list = resumes.rows.find({ resumeId: resumes.owned(query.resumeId, user).id, delFlag }, { by: 'sort' })
    return { cvModuleEntityList: list.filter(row => withEducation || row.resumeModule !== 'education') }
  }
  get('app/cv/getCvModuleHasAdd', rows(1))
  get('app/cv/getCvModuleNotAdd', rows(0))
  get('app/cv/getCvModuleHasAddNoEdu', rows(1, false))
  get('app/cv/getCvModuleNotAddNoEdu', rows(0, false))

  function titleOf(text: unknown, { lang }: ResumeRecord) {
    const title = String(text).trim()
    if (!title)
      throw new Refusal('请输入模块名称！')
    if (title.length > titleLimit(lang))
      throw new Refusal(`模块名称不能超过${titleLimit(lang)}个字`)
    return title
  }

  post('app/cv/updateResumeModule', ({ user, body }) => {
    const row = resumes.rows.get(body.id)
    // The row may not exist. The later uses of `row!` rely on `owned` refusing an undefined id.
    const resume = resumes.owned(row?.resumeId, user)
    const changed: Partial<ModuleRow> = {}
    if (body.customModuleName !== undefined)
      changed.customModuleName = titleOf(body.customModuleName, resume)
    if (body.delFlag !== undefined) {
      changed.delFlag = Number(body.delFlag) as ModuleRow['delFlag']
      // Only custom sections accept -1. For others the third entry just repeats 0. NaN isn't in
      // the list, so it is refused too.
      if (![1, 0, row!.resumeModule === 'custom' ? -1 : 0].includes(changed.delFlag))
        throw new Refusal('此模块不能删除')
    }
    // Written once after both checks, so a refused `delFlag` doesn't leave a changed title behind.
    resumes.rows.update(row!.id, changed)
    resumes.touch(resume.id)
  })

  /** Only custom sections are added this way: all others have their row from the beginning. */
  post('app/cv/addResumeModule', ({ user, body }) => {
    const resume = resumes.owned(body.resumeId, user)
    // Sections that are left out count as well, so the new number comes after theirs: after 4
    // follows 5, and without rows it starts at 1.
    const last = resumes.rows.first({ resumeId: resume.id }, { by: 'sort', latestFirst: true })
    const cvModule = resumes.rows.insert({
      resumeId: resume.id,
      resumeModule: 'custom',
      customModuleName: titleOf(body.customModuleName ?? '自定义模块', resume),
      sort: (last?.sort ?? 0) + 1,
      delFlag: 1,
    })
    resumes.touch(resume.id)
    return { cvModule }
  })

  /** The rows take the order in which they are sent; those that weren't sent follow. */
  post('app/cv/updateMoveResumeModule', ({ user, body }) => {
    const sent = (Array.isArray(body.sort) ? body.sort : []).map((row: Partial<ModuleRow>) => Number(row?.id))
    const resume = resumes.owned(resumes.rows.get(sent[0])?.resumeId, user)
    // With rows 5, 6, 7, 8 and sent ids 7, 5, the places are 1, 2, 0, 2. The sort is stable, so
    // the order becomes 7, 5, 6, 8, and row 8 needs no update.
    const place = (row: ModuleRow) => sent.includes(row.id) ? sent.indexOf(row.id) : sent.length
    resumes.rows.find({ resumeId: resume.id }, { by: 'sort' })
      .sort((a, b) => place(a) - place(b))
      .forEach((row, index) => row.sort !== index + 1 && resumes.rows.update(row.id, { sort: index + 1 }))
    resumes.touch(resume.id)
  })
}
