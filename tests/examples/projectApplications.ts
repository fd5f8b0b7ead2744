/*
 * Starts three project applications and takes each to a different point: one with only an
 * education entry, one with all personal details for the contract, and one that is refused. Each
 * page gets the number of the application that fits it.
 */
import type { SubjectExamples } from '.'
import { projectStates } from '@domain/projects/projectApplications'

export default (({ projectApplications: applications, projects }, user) => {
  // Chooses the first project for this crowd and its first open term. Without either, the
  // destructuring throws. The user's id at the end of the number keeps applications of different
  // users apart.
  function begin(projectCrowd: 0 | 1, applyNo: string) {
    const [{ id }] = projects.records.find({ projectCrowd })
    const [{ id: termId }] = projects.openTerms(projects.get(id))
    return applications.choose(user, { id: 0, applyNo: `${applyNo}${user.id}`, projectCrowd, shareUserId: 0, choices: [{ id, termId }] })
  }
  const [general, pupil, decided] = [begin(0, '20260101080'), begin(1, '20260102080'), begin(0, '20260103080')]
  // Only a complete application can be signed.
  applications.records.update(pupil.id, {
    userName: '李小明',
    firstName: 'LI',
    lastName: 'XIAOMING',
    sex: '男',
    idCard: '110101201301011234',
    birthTime: '2013-01-01',
    phone: '13800000000',
    email: 'xiaoming@example.com',
    wechat: 'xiaoming',
    schoolName: '河湾小学',
    schoolGrade: '六年级',
    emergencyContact: '李强',
    emergencyContactRelation: '父亲',
    emergencyContactPhone: '13800000001',
  })
  const entry = { applicationId: general.id, userId: user.id, place: 1 }
  applications.education.insert({ ...entry, schoolName: '临江大学', specialtyName: '设计', startTime: '2024', educationBackground: '本科', gpa: '' })
  const [applied] = applications.projectsOf(decided)
  // The inner call runs first: the project is submitted, and the record it returns is then refused
  // with a reason.
  applications.setState(applications.setState(applied, projectStates.submitted), projectStates.refused, '没有写会做哪一样')

  // `pages/project/apply` is also the beginning of `applyV2` and `applyResult`. They replace
  // `applyNo` with their own, but keep the empty `projectId`.
  const query = { applyNo: general.applyNo, projectId: '' }
  return {
    pages: {
      'pages/project/apply': query,
      'pages/project/applyV2': { applyNo: pupil.applyNo },
      'pages/project/applyResult': { applyNo: decided.applyNo, applyLinkId: applied.id },
      'pages/project/contract': { applyNo: pupil.applyNo },
      'pages/project/cropper': query,
    },
  }
}) satisfies SubjectExamples
