import type { ResumeRecord } from '@domain/records'
import type { Area, Call } from '../../api'
import { sectionStates, titleLimit } from '@domain/resumes/sections'
import { Refusal } from '../../refusals'

/** The sections of a resume, with their order and titles. */
export const resumeModules: Area = ({ get, post }, { idempotency, resumes }) => {
  /** The shown or hidden sections in order. `withEducation` is false for pages where education has a fixed place. */
  const rows = (delFlag: 0 | 1, withEducation = true) => ({ user, query }: Call<'app/cv/getCvModuleHasAdd'>) => {
    const list = resumes.sections.find({ resumeId: resumes.owned(query.resumeId, user).id, delFlag }, { by: 'sort' })
    return { cvModuleEntityList: list.filter(row => withEducation || row.resumeModule !== 'education') }
  }
  get('app/cv/getCvModuleHasAdd', rows(sectionStates.shown))
  get('app/cv/getCvModuleNotAdd', rows(sectionStates.hidden))
  get('app/cv/getCvModuleHasAddNoEdu', rows(sectionStates.shown, false))
  get('app/cv/getCvModuleNotAddNoEdu', rows(sectionStates.hidden, false))

  function checkTitle(title: string, { lang }: ResumeRecord) {
    if (!title)
      throw new Refusal('请输入模块名称！')
    if (title.length > titleLimit(lang))
      throw new Refusal(`模块名称不能超过${titleLimit(lang)}个字`)
  }

  post('app/cv/updateResumeModule', ({ user, body: { id, ...changes } }) => {
    const row = resumes.sections.get(id)
    const resume = resumes.changeable(row?.resumeId, user)
    if (changes.customModuleName !== undefined)
      checkTitle(changes.customModuleName, resume)
    if (changes.delFlag === sectionStates.deleted && row!.resumeModule !== 'custom')
      throw new Refusal('此模块不能删除')
    if (changes.delFlag === sectionStates.hidden && row!.resumeModule === 'education' && resume.ifOnline)
      throw new Refusal('在线简历要有教育经历，不能隐藏')
    resumes.sections.update(id, changes)
    resumes.touch(resume.id)
  })

  // Repeating the call does no harm: it returns the custom section that still has no entry.
  idempotency.validityChecks.set('app/cv/addResumeModule', () => false)

  /** Adds a custom section, which is hidden until it has an entry. All other sections exist from the beginning. */
  post('app/cv/addResumeModule', ({ user, body: { resumeId, customModuleName = '自定义模块' } }) => {
    const resume = resumes.changeable(resumeId, user)
    checkTitle(customModuleName, resume)
    const last = resumes.sections.first({ resumeId: resume.id }, { by: 'sort', latestFirst: true })
    const row = { resumeId: resume.id, resumeModule: 'custom', delFlag: sectionStates.empty } as const
    const added = resumes.sections.first(row) ?? resumes.sections.insert({ ...row, customModuleName, sort: 0 })
    return { cvModule: resumes.sections.update(added.id, { customModuleName, sort: (last?.sort ?? 0) + 1 }) }
  })

  /** Sorts the sections in the order of the request. Sections that the request omits come last. */
  post('app/cv/updateMoveResumeModule', ({ user, body }) => {
    const ids = body.sort.map(({ id }) => id)
    const resume = resumes.changeable(resumes.sections.get(ids[0])?.resumeId, user)
    resumes.arrange(resumes.sections.find({ resumeId: resume.id }, { by: 'sort' }), ids, resumes.sections)
    resumes.touch(resume.id)
  })
}
