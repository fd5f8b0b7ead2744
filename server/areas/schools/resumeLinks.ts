/*
 * Lets teachers gather resumes through links and lets students answer them. The guest route shows
 * a link, the range check tells a student whether they may and already did submit, and two paths
 * with one handler accept the resume. Submissions are read back from the link service, where
 * teachers and staff can also have them removed. Whatever leaves here about links or students
 * passes through the two helpers below.
 */
import type { ShownLink } from '@domain/calls/schools'
import type { SchoolStudent } from '@domain/records'
import type { ShareLink } from '@domain/schools/links'
import type { Area } from '../../api'
import { asTeacher } from '@domain/schools/links'
import { shownSchool } from './schoolStudents'

/** The link without its teacher's mailbox and phone number. Clients expect a folder id, and get the link's own. */
const shown = ({ mailbox, ...link }: ShareLink): ShownLink => ({
  ...link,
  nickName: '',
  tel: '',
  folderId: link.id,
  folderUrl: '',
  imgUrl: 'share/resumes.svg',
})

/**
 * Copies an explicit set of fields, so that the rest of the student record isn't sent. The caller
 * supplies the school name, because it is taken from the link.
 */
function studentFields(student: SchoolStudent, schoolName: string) {
  const { schoolId, userName, studentId, className, startYear, profession } = student
  return { schoolId, userName, studentId, className, startYear, profession, schoolName }
}

/** Links by which teachers collect resumes, as homework or voluntarily. */
export const resumeLinksArea: Area = (
  { get, post, guest, waiting },
  { desk, resumeLinks, resumes, schoolHomework, store, userLabels, users },
) => {
  guest.get('app/sch/getShareLinkInfoById/:linkShareId', ({ params }) => {
    const link = resumeLinks.get(params.linkShareId)
    const school = store.records('partnerSchool').get(link.schoolId)
    // The school can be null when no partner record matches the link, while the link itself is
    // still shown.
    return { schoolInfo: school ? shownSchool(school) : null, shareLinkEntity: shown(link) }
  })

  get('app/sch/checkWithinTheRangeFromShareCv', ({ user, query }) => {
    const link = resumeLinks.get(query.linkShareId)
    const student = schoolHomework.student(link, user)
    // Being in range needs a student record only for homework: without one, a homework link gives
    // false and a voluntary link gives true.
    return {
      ifInRange: !link.ifHomework || !!student,
      ifSubmit: !!resumeLinks.of(user, link),
      schStudentInfo: student ? studentFields(student, link.school) : {},
    }
  })

  get('app/getCvBasicInfoByResumeId/:resumeId', ({ user, params }) => {
    // The resume must be the caller's own before its details are read. Details that were never
    // filled in are sent as empty texts.
    const { name = '', phone = '', email = '' } = resumes.basic(resumes.owned(params.resumeId, user).id)
    return { cvBasicEntity: { name, phone, email } }
  })
  for (const path of ['school/schsharecv/save', 'app/share/sharecv/save'] as const)
    waiting.post(path, ({ user, body }) => resumeLinks.handIn(user, body))

  // Only the teacher who created the link can see the submitted resumes.
  get('app/share/sharelink/getShareLinkInfoById/:id', ({ user, params }) => {
    const link = resumeLinks.get(params.id)
    // The query runs only for the link's creator. Anybody else gets an empty list along with the
    // link.
    const shareCvList
      = link.userId === user.id ? resumeLinks.handedIn.find({ shareLinkId: link.id }, { latestFirst: true }) : []
    return {
      shareLinkEntity: {
        ...shown(link),
        shareCvList: shareCvList.map(({ id, name, phone, className, gmtCreate, url }) =>
          ({ id, name, phone, className, gmtCreate, url })),
      },
    }
  })
  post('app/share/sharecv/sendBack', ({ user, body }) => resumeLinks.sendBack(body.id, user))

  // Students are told that the staff can remove their resume if the teacher can't be reached.
  desk.queues.push({
    title: '交给老师的简历',
    lookup: '学生的手机号或邮箱',
    choices: ['撤下'],
    remark: '',
    ifAnytime: true,
    ifFinal: true,
    // Without a search, the queue lists submissions of all users. A search that matches no account
    // uses user id 0, so that it doesn't turn into the full list.
    waiting: (byId, limit, search) => resumeLinks.handedIn
      .find({ ...search && { userId: users.ownerOf(search)?.id ?? 0 }, ...byId }, { latestFirst: true, ...limit })
      .map(({ id, name, className, userId, gmtCreate, shareLinkId }) => {
        const { school, title, userName } = resumeLinks.get(shareLinkId)
        // The first 16 characters of the creation time are kept, which cuts a full timestamp after
        // the minutes.
        const details = `${userLabels.of(userId)}，${gmtCreate.slice(0, 16)}交给${school}的${asTeacher(userName)}`
        return { id, title: `${className} ${name} · ${title}`.trim(), details }
      }),
    // Staff act without being the link's teacher, so only the submission's id is passed, while the
    // teacher's route also passes the user.
    decide: id => resumeLinks.sendBack(id),
  })
}
