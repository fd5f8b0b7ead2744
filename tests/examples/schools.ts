/*
 * Prepares sample records for the school pages and returns the query values that open them. The
 * user is first enrolled at the school of an existing homework link, then applies as a partner of
 * a school. Accepting that application yields the link and member ids on which the handed-in
 * resumes, the gift claim and the tutor pages build, so the steps can't be reordered.
 */
import type { LinkField } from '@domain/schools/links'
import type { SubjectExamples } from '.'
import { linkFieldNames } from '@domain/schools/links'
import { partnerStates } from '@domain/schools/partners'

/** The user is a student of one partner school, and an employee of another. */
export default (({ giftActivities, resumeLinks, schoolGifts, schoolPartners, schoolStudents, store, users }, user) => {
  const homework = store.records('shareLink').first({ ifHomework: 1 })!
  // A new student, because there are only a few sample students, which are meant for manual tests.
  const student = schoolStudents.enrol({ schoolId: homework.schoolId, studentId: `2024${user.id}`, userName: '林知秋', className: '软件工程2402班' })
  // `enrol` is given no account, so this second step ties the student to the user.
  schoolStudents.records.update(student.id, { userId: user.id })

  const application = {
    name: '林知秋',
    school: '青榆工业大学',
    city: '沈阳',
    department: '就业指导中心',
    departmentNature: 1,
    departmentNatureDesc: '',
    post: '科长',
    workNumber: '0117',
    phone: '13800000000',
    email: 'lin@qingyu.example',
    useNum: '1200',
    certificate: 'sample/person1.svg',
  }
  // Both ids are 0 while the application isn't accepted; `accept` below returns the ids that the
  // rest uses.
  const applied = store
    .records('schoolPartner')
    .insert({
      ...application,
      userId: user.id,
      signUrl: 'sample/person1.svg',
      status: partnerStates.notAccepted,
      reason: '',
      contractUrl: '',
      shareLinkId: 0,
      memberId: 0,
    })
  const { shareLinkId: linkId, memberId } = schoolPartners.accept(applied.id)
  // Gives each link field an empty string, so the two resumes differ in nothing but `name` and
  // `url`.
  const emptyFields = Object.fromEntries(linkFieldNames.map(field => [field, ''])) as Record<LinkField, string>
  for (const name of ['尚北辰', '车小满'])
    resumeLinks.handedIn.insert({ ...emptyFields, name, shareLinkId: linkId, userId: 0, cvId: 0, url: `${name}.pdf` })
  giftActivities.claim(users.create({ nickName: '隋远', tel: '13900000055' }), memberId, 'somebody')

  return {
    pages: {
      'pages/school/': { schoolAbbr: 'qichuan', linkId: homework.id },
      'pages/school-tutor/': { linkId, memberId, userId: user.userDesId, id: memberId, tel: user.tel },
      'pages/school-tutor/receiveMember': { linkId: schoolGifts.records.first({ activityId: memberId })!.id },
      'pages/cert/': { certId: 'ZD2025081607' },
      'pages/project/agreement': { applyId: applied.id },
    },
  }
}) satisfies SubjectExamples
