import type { ResumeRecord } from '@domain/records'
import type { Area, Call } from '../../api'
import { titleLimit } from '@domain/resumes/sections'
import { Refusal } from '../../refusals'

/** Which sections a resume has, in which order and under which titles. */
export const resumeModules: Area = ({ get, post }, { idempotency, resumes }) => {
  /** Rows in their order; `education` is left out where it has a fixed place. */
  const rows = (delFlag: 0 | 1, withEducation = true) => ({ user, query }: Call<'app/cv/getCvModuleHasAdd'>) => {
    const list = resumes.rows.find({ resumeId: resumes.owned(query.resumeId, user).id, delFlag }, { by: 'sort' })
    return { cvModuleEntityList: list.filter(row => withEducation || row.resumeModule !== 'education') }
  }
  get('app/cv/getCvModuleHasAdd', rows(1))
  get('app/cv/getCvModuleNotAdd', rows(0))
  get('app/cv/getCvModuleHasAddNoEdu', rows(1, false))
  get('app/cv/getCvModuleNotAddNoEdu', rows(0, false))

  function checkTitle(title: string, { lang }: ResumeRecord) {
    if (!title)
      throw new Refusal('请输入模块名称！')
    if (title.length > titleLimit(lang))
      throw new Refusal(`模块名称不能超过${titleLimit(lang)}个字`)
  }

  post('app/cv/updateResumeModule', ({ user, body: { id, ...changes } }) => {
    const row = resumes.rows.get(id)
    const resume = resumes.changeable(row?.resumeId, user)
    if (changes.customModuleName !== undefined)
      checkTitle(changes.customModuleName, resume)
    if (changes.delFlag === -1 && row!.resumeModule !== 'custom')
      throw new Refusal('此模块不能删除')
    if (changes.delFlag === 0 && row!.resumeModule === 'education' && resume.ifOnline)
      throw new Refusal('在线简历要有教育经历，不能隐藏')
    resumes.rows.update(id, changes)
    resumes.touch(resume.id)
  })

  // Asked once more, it finds by itself the one that is still without an entry.
  idempotency.holding.set('app/cv/addResumeModule', () => false)

  /**
   * Only custom sections are added this way: all others have their row from the beginning. It is nowhere to be seen
   * before its first entry.
   */
  post('app/cv/addResumeModule', ({ user, body: { resumeId, customModuleName = '自定义模块' } }) => {
    const resume = resumes.changeable(resumeId, user)
    checkTitle(customModuleName, resume)
    const last = resumes.rows.first({ resumeId: resume.id }, { by: 'sort', latestFirst: true })
    const row = { resumeId: resume.id, resumeModule: 'custom', delFlag: -2 } as const
    const begun = resumes.rows.first(row) ?? resumes.rows.insert({ ...row, customModuleName, sort: 0 })
    return { cvModule: resumes.rows.update(begun.id, { customModuleName, sort: (last?.sort ?? 0) + 1 }) }
  })

  /** The rows take the order in which they are sent; those that weren't sent follow. */
  post('app/cv/updateMoveResumeModule', ({ user, body }) => {
    const ids = body.sort.map(({ id }) => id)
    const resume = resumes.changeable(resumes.rows.get(ids[0])?.resumeId, user)
    resumes.arrange(resumes.rows.find({ resumeId: resume.id }, { by: 'sort' }), ids, resumes.rows)
    resumes.touch(resume.id)
  })
}
