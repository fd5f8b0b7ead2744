/*
 * Lists the templates of schools and keeps each user's collection of templates. A collected
 * template is stored as a single number, and collected turns that number back into a style and a
 * school when the list is read. Numbers without a known style may be stored, but are left out of
 * the list.
 */
import type { Stored } from '@domain/records'
import type { CollectedTemplate } from '@domain/resume/university'
import type { School } from '@domain/tables/schools'
import type { Area } from '../api'
import { templateOf } from '@domain/resume/templates'
import { universityTemplates } from '@domain/resume/university'
import { schools } from '@domain/tables/schools'

/** What resumes can wear: templates of schools, and those that a user has collected. */
export const styles: Area = ({ get, post, guest }, { store }) => {
  const collection = store.records<Stored & { userId: number, tmplResumeId: number }>('collectedTemplate')

  // An unknown school gives an empty list and no schoolInfo, not an error.
  const ofSchool = (school?: School) => ({
    universityTmplList: school ? universityTemplates(school) : [],
    schoolInfo: school && { id: school.id, schoolName: school.name },
  })
  // School ids count from 1, so id 1 is at index 0. An id beyond the table finds undefined, which
  // ofSchool accepts.
  guest.get('modulecases/universitytmpl/getUniversityTmplListByUniversityId/:id', ({ params }) => ofSchool(schools[Number(params.id) - 1]))
  // The whole name has to match, in either language.
  guest.get('modulecases/universitytmpl/getUniversityTmplListByUniversityName', ({ query }) => ofSchool(schools.find(({ name, nameEn }) => [name, nameEn].includes(query.schoolName))))
  guest.get('app/tmplmall/getBasicsUniversityTmplList', () => ({ universityTmplList: universityTemplates() }))

  /** Collected samples of the mall are none of these templates. */
  function collected(tmplIdCh: number): CollectedTemplate[] {
    // The number holds both parts: 12034 is style 34 of school 12, and 34 alone is style 34 with
    // school 0. Style ids therefore have to stay below 1000.
    const [schoolId, styleId] = [Math.floor(tmplIdCh / 1000), tmplIdCh % 1000]
    const template = templateOf(styleId)
    if (!template)
      return []
    // Styles with a badge come from the templates of a school. School 0 isn't in the table, so
    // universityTemplates then gets undefined, as when it's called without a school.
    return template.badge
      ? [{ ifStyle: 2, tmplIdCh, styleId, universityTmplInfo: universityTemplates(schools[schoolId - 1]).find(one => one.styleId === styleId) }]
      : [{ ifStyle: 1, tmplIdCh, styleId }]
  }

  get('app/modulecases/tmplstyle/getStyleAndUniversityTmplListByCollection', ({ user }) => ({
    list: collection.find({ userId: user.id }, { latestFirst: true }).flatMap(({ tmplResumeId }) => collected(tmplResumeId)),
  }))

  post('app/common/collectToTmpl', ({ user, body }) => {
    // '12034.7' is stored as 12034, and text that isn't a number as 0.
    const wanted = { userId: user.id, tmplResumeId: Math.trunc(Number(body.tmplResumeId)) || 0 }
    // Collecting the same template twice leaves one record.
    if (!collection.count(wanted))
      collection.insert(wanted)
  })

  get('app/common/cancleCollectToTmpl', ({ user, query }) => {
    collection.remove({ userId: user.id, tmplResumeId: query.id ?? 0 })
  })
}
