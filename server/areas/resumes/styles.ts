/*
 * Answers which templates can be applied to a resume, as lists found by school, by the user's
 * collection or by style class. The school routes are open to guests, and the others need a user.
 * Both collection routes share one function that turns collected ids into typed entries, and the
 * second route then keeps only the design kind.
 */
import type { CollectedTemplate, User } from '@domain/records'
import type { School } from '@domain/tables/schools'
import type { Area } from '../../api'
import { templates } from '@domain/resumes/paper/templates'
import { universityTemplates } from '@domain/resumes/paper/university'
import { templateKinds } from '@domain/resumes/templateKinds'
import { schools } from '@domain/tables/schools'

/** Templates for existing resumes: those of schools, and those that the user has collected. */
export const styles: Area = ({ get, guest }, { catalogue }) => {
  // An unknown school gives an empty list and no school info instead of a refusal.
  const ofSchool = (school?: School) => ({
    universityTmplList: school ? universityTemplates(school) : [],
    schoolInfo: school && { id: school.id, schoolName: school.name },
  })
  // School ids are positions counted from one, so id 3 reads index 2. An id of 0 or a text that is
  // no number finds nothing.
  guest.get('modulecases/universitytmpl/getUniversityTmplListByUniversityId/:id', ({ params }) => ofSchool(schools[Number(params.id) - 1]))
  guest.get('modulecases/universitytmpl/getUniversityTmplListByUniversityName', ({ query }) =>
    ofSchool(schools.find(({ name, nameEn }) => [name, nameEn].includes(query.schoolName))))

  const collected = (user: User) => catalogue.collected.of(user).flatMap((tmplIdCh): CollectedTemplate[] => {
    const { styleId, sample, school } = catalogue.published.find(tmplIdCh) ?? {}
    // Leaves out sample resumes, because users collect a sample for its text, not for its style.
    if (!styleId || sample!.tmplId === tmplIdCh)
      return []
    // A collected style that belongs to the school's own templates is told as a university
    // template, and one without a match as a design.
    const universityTmplInfo = universityTemplates(school).find(template => template.styleId === styleId)
    return [universityTmplInfo
      ? { ifStyle: templateKinds.university, tmplIdCh, styleId, universityTmplInfo }
      : { ifStyle: templateKinds.design, tmplIdCh, styleId, tmplStyleInfo: catalogue.style(styleId, user) }]
  })
  get('app/modulecases/tmplstyle/getStyleAndUniversityTmplListByCollection', ({ user }) => ({ list: collected(user) }))
  get('app/modulecases/tmplstyle/getTmplstyleListByCollection', ({ user }) => ({
    list: collected(user).filter(({ ifStyle }) => ifStyle === templateKinds.design),
  }))
  get('app/modulecases/tmplstyle/getTmplstyleListByClass', ({ user, query: { classId } }) => ({
    list: templates
      .filter(({ badge, styleClass }) => !badge && (!classId || styleClass.includes(String(classId))))
      .map(({ styleId }) => catalogue.style(styleId, user)),
  }))
}
