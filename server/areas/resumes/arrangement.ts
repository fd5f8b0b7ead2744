import type { ModuleRow, Sample } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Area } from '../../api'
import type { Source } from '../../services/resumes/resumes'
import { findBeginning, settingsOf } from '@domain/resumes/mall'
import { newestFirst } from '@domain/resumes/newestFirst'
import { findSample, samples } from '@domain/resumes/samples'
import { sections } from '@domain/resumes/sections'
import { Refusal } from '../../refusals'
import { madeOf } from '../../services/resumes/owner'

/** Puts whole resumes in another order. Not a word of their owner's changes. */
export const arrangement: Area = ({ get }, { catalogue, idempotency, resumes, users }) => {
  // Done once more it does no harm, and there may be new entries.
  for (const path of ['app/orderByTimeDesc/:id', 'app/changeCvTmpl/:tmplId/:id'])
    idempotency.holding.set(path, () => false)

  get('app/orderByTimeDesc/:id', ({ user, params }) => {
    const resume = resumes.changeable(params.id, user)
    const dated = (Object.keys(sections) as SectionKey[]).filter(key => ['dated', 'cert'].includes(sections[key].form))
    for (const section of dated) {
      const items = resumes.items.find({ resumeId: resume.id, section, delFlag: 1 }, { by: 'sort' })
      resumes.number(items.sort(newestFirst))
    }
    resumes.touch(resume.id)
  })

  /** Takes over the look, the order and the titles of a kind of resume. Titles that the owner has chosen stay. */
  get('app/changeCvTmpl/:tmplId/:id', ({ user, params }) => {
    const resume = resumes.changeable(params.id, user)
    const chosen = findSample(params.tmplId)
    if (!chosen)
      throw new Refusal('模板不存在')
    const sample = samples.find(({ category, lang }) => category === chosen.category && lang === resume.lang)
    // As a new resume of theirs would begin.
    const rowsOf = (one: Sample) => madeOf({ ...one }, user, { resumes, users }).sort
    const order = rowsOf(sample ?? chosen)
    const place = ({ resumeModule }: ModuleRow) =>
      order.findIndex(row => row.resumeModule === resumeModule) + 1 || order.length + 1
    const begun = catalogue.published.find(resume.tmplId)
    const before = begun && rowsOf(catalogue.suited(begun, users.jobInfo(user) ?? undefined).sample)
    const rows = resumes.rows.find({ resumeId: resume.id }, { by: 'sort' }).sort((a, b) => place(a) - place(b))
    rows.forEach((row, index) => {
      const { resumeModule: key, customModuleName: title } = row
      const titleIn = (some?: Source['sort']) => some?.find(({ resumeModule }) => resumeModule === key)?.customModuleName
      const isGiven = key !== 'custom' && [sections[key].titles[resume.lang][0], titleIn(before)].includes(title)
      resumes.rows.update(row.id, { sort: index + 1, customModuleName: (isGiven && sample && titleIn(order)) || title })
    })
    const look = settingsOf(findBeginning((sample ?? chosen).tmplId)!)
    resumes.records.update(resume.id, { ...look, tmplId: sample?.tmplId ?? resume.tmplId })
  })
}
