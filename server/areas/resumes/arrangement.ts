import type { ResumeSection, Sample } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Area } from '../../api'
import type { Source } from '../../services/resumes/resumes'
import { findResumeTemplate, initialSettings } from '@domain/resumes/mall'
import { newestFirst } from '@domain/resumes/newestFirst'
import { findSample, samples } from '@domain/resumes/samples'
import { sections } from '@domain/resumes/sections'
import { Refusal } from '../../refusals'
import { personalized } from '../../services/resumes/owner'

/** Sorts the entries of a resume by date, or changes its template with the order and default titles of its sections. */
export const arrangement: Area = ({ get }, { catalogue, idempotency, resumes, users }) => {
  // Repeated calls run again, because the resume may have new entries since the first call.
  for (const path of ['app/orderByTimeDesc/:id', 'app/changeCvTmpl/:tmplId/:id'])
    idempotency.validityChecks.set(path, () => false)

  get('app/orderByTimeDesc/:id', ({ user, params }) => {
    const resume = resumes.changeable(params.id, user)
    const dated = (Object.keys(sections) as SectionKey[]).filter(key => ['dated', 'cert'].includes(sections[key].form))
    for (const section of dated) {
      const items = resumes.entries.find({ resumeId: resume.id, section, delFlag: 1 }, { by: 'sort' })
      resumes.renumber(items.sort(newestFirst))
    }
    resumes.touch(resume.id)
  })

  /** Applies the style, order and titles of another kind of resume. Titles that the owner has chosen stay. */
  get('app/changeCvTmpl/:tmplId/:id', ({ user, params }) => {
    const resume = resumes.changeable(params.id, user)
    const chosenSample = findSample(params.tmplId)
    if (!chosenSample)
      throw new Refusal('模板不存在')
    const sample = samples.find(({ category, lang }) => category === chosenSample.category && lang === resume.lang)
    // The order and titles that the sections would have in a new resume of this user.
    const sectionsOf = (source: Sample) => personalized({ ...source }, user, { resumes, users }).sort
    const order = sectionsOf(sample ?? chosenSample)
    const place = ({ resumeModule }: ResumeSection) =>
      order.findIndex(row => row.resumeModule === resumeModule) + 1 || order.length + 1
    const template = catalogue.published.find(resume.tmplId)
    const previousOrder = template
      && sectionsOf(catalogue.withBestSample(template, users.jobInfo(user) ?? undefined).sample)
    const rows = resumes.sections.find({ resumeId: resume.id }, { by: 'sort' }).sort((a, b) => place(a) - place(b))
    rows.forEach((row, index) => {
      const { resumeModule: key, customModuleName: title } = row
      const titleIn = (list?: Source['sort']) => list?.find(({ resumeModule }) => resumeModule === key)?.customModuleName
      const defaultTitles = [sections[key].titles[resume.lang][0], titleIn(previousOrder)]
      const hasDefaultTitle = key !== 'custom' && defaultTitles.includes(title)
      const newTitle = (hasDefaultTitle && sample && titleIn(order)) || title
      resumes.sections.update(row.id, { sort: index + 1, customModuleName: newTitle })
    })
    const style = initialSettings(findResumeTemplate((sample ?? chosenSample).tmplId)!)
    resumes.records.update(resume.id, { ...style, tmplId: sample?.tmplId ?? resume.tmplId })
  })
}
