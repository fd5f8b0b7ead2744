/*
 * Connects the routes for collecting resumes to the link service. A student opens a link, asks
 * whether it is meant for them, fetches contact details from a resume and hands it in. The teacher
 * then reads what has arrived and can send it back. A queue at the desk offers the same removal to
 * staff, so both ways end in one service method.
 */
import type { ShownLink } from '@domain/calls/schools'
import type { SchoolStudent } from '@domain/records'
import type { ShareLink } from '@domain/schools/links'
import type { Area } from '../../api'
import { asTeacher } from '@domain/schools/links'
import { reachable } from '../../services/people/names'
import { shownSchool } from './students'

/** Each link is a folder of its own. Its teacher has a name there: no number is told. */
const shown = ({ mailbox, ...link }: ShareLink): ShownLink => ({
  ...link,
  nickName: '',
  tel: '',
  folderId: link.id,
  folderUrl: '',
  imgUrl: 'share/resumes.svg',
})

/**
 * Names each field that may leave the server, so new fields of a student record stay inside until
 * they are added here. The school name comes from the link, not from the student.
 */
function told({ schoolId, userName, studentId, className, startYear, profession }: SchoolStudent, schoolName: string) {
  return { schoolId, userName, studentId, className, startYear, profession, schoolName }
}

/** Teachers collect resumes by a link, as homework or from whoever wants to. */
export const resumeLinksArea: Area = (
  { get, post, guest, waiting },
  { desk, resumeLinks: links, resumes, schoolHomework, store, users },
) => {
  guest.get('app/sch/getShareLinkInfoById/:linkShareId', ({ params }) => {
    const link = links.get(params.linkShareId)
    const school = store.records('partnerSchool').get(link.schoolId)
    // A link whose school has no partner record still opens, with null for the school.
    return { schoolInfo: school ? shownSchool(school) : null, shareLinkEntity: shown(link) }
  })

  get('app/sch/checkWithinTheRangeFromShareCv', ({ user, query }) => {
    const link = links.get(query.linkShareId)
    const student = schoolHomework.student(link, user)
    // A voluntary link takes everyone. For homework, only a user with a matching student record is
    // in range.
    return {
      ifInRange: !link.ifHomework || !!student,
      ifSubmit: !!links.of(user, link),
      schStudentInfo: student ? told(student, link.school) : {},
    }
  })

  get('app/getCvBasicInfoByResumeId/:resumeId', ({ user, params }) => {
    // Ownership is settled before the details are read, and missing details become empty texts.
    const { name = '', phone = '', email = '' } = resumes.basic(resumes.owned(params.resumeId, user).id)
    return { cvBasicEntity: { name, phone, email } }
  })
  for (const path of ['school/schsharecv/save', 'app/share/sharecv/save'] as const)
    waiting.post(path, ({ user, body }) => links.handIn(user, body))

  // What has come is for the teacher alone.
  get('app/share/sharelink/getShareLinkInfoById/:id', ({ user, params }) => {
    const link = links.get(params.id)
    // Other users get the link with an empty list, not a refusal.
    const shareCvList
      = link.userId === user.id ? links.handedIn.find({ shareLinkId: link.id }, { latestFirst: true }) : []
    return {
      shareLinkEntity: {
        ...shown(link),
        shareCvList: shareCvList.map(({ id, name, phone, className, gmtCreate, url }) =>
          ({ id, name, phone, className, gmtCreate, url })),
      },
    }
  })
  post('app/share/sharecv/sendBack', ({ user, body }) => links.sendBack(body.id, user))

  // Students are promised this where their teacher can't be reached.
  desk.queues.push({
    title: '交给老师的简历',
    lookup: '学生的手机号或邮箱',
    choices: ['撤下'],
    remark: '',
    ifAnytime: true,
    ifFinal: true,
    // A contact that belongs to nobody searches for user 0, which keeps the filter in place.
    // Dropping it would list the resumes of everyone.
    waiting: (one, first, sought) => links.handedIn
      .find({ ...sought && { userId: users.ownerOf(sought)?.id ?? 0 }, ...one }, { latestFirst: true, ...first })
      .map(({ id, name, className, userId, gmtCreate, shareLinkId }) => {
        const { school, title, userName } = links.get(shareLinkId)
        const details = `${reachable(users.get(userId))}，${gmtCreate.slice(0, 16)}交给${school}的${asTeacher(userName)}`
        // Trimming removes the leading space that an empty class name leaves.
        return { id, title: `${className} ${name} · ${title}`.trim(), details }
      }),
    // There is one choice, so the id is all that a decision needs. No user is passed, unlike in
    // the teacher's route.
    decide: id => links.sendBack(id),
  })
}
