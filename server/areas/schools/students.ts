/*
 * Lets guests look up partner schools and passes the sign-in of their students on to
 * schoolStudents. The lookups read the partnerSchool records directly, and what they show of a
 * single school is cut down by shownSchool. Checking the student and choosing a password are open
 * to guests, while binding a phone needs a user who is already signed in.
 */
import type { PartnerSchool } from '@domain/records'
import type { Area } from '../../api'

export const shownSchool = ({ id: schoolId, schoolName, schoolAbbr, motto }: PartnerSchool) => ({
  schoolId,
  schoolName,
  schoolAbbr,
  motto,
})

/** Students of partner schools sign in with their number. */
export const schoolStudentsArea: Area = ({ guest, post, waiting }, { schoolStudents, store }) => {
  const schools = store.records('partnerSchool')
  // Gives the first school that fits, or null, which the callers pass on as it is.
  const found = (where: Partial<PartnerSchool>) => {
    const school = schools.first(where)
    return school ? shownSchool(school) : null
  }

  guest.get('school/schregistrationinfo/getSchoolInfoBySchoolAbbrNoLogin', ({ query: { schoolAbbr } }) => ({ schRegistrationInfo: found({ schoolAbbr }) }))
  // An empty text is contained in any name, so a search without one lists all partner schools.
  guest.get('school/schregistrationinfo/getSchoolListByKeyword/:text?', ({ params: { text = '' } }) => ({
    list: schools
      .find()
      .filter(({ schoolName }) => schoolName.includes(text))
      .map(({ id, schoolName: value }) => ({ id, value })),
  }))
  // The name has to match exactly here, unlike in the keyword search above.
  guest.get('app/sch/checkSchIfCooperation', ({ query: { schoolName } }) => {
    const schRegistrationInfo = found({ schoolName })
    return { ifCooperate: !!schRegistrationInfo, schRegistrationInfo }
  })

  waiting.guest.post('app/sch/checkSchStudentInfo', ({ body, caller }) => schoolStudents.signIn(body, caller))
  waiting.guest.post('app/sch/resetInitialPwd', ({ body, caller }) => schoolStudents.choosePassword(body, caller))
  post('app/sch/studentLoginBindPhone', ({ user, body, token, caller }) => schoolStudents.bindPhone(user, body, token, caller))
}
