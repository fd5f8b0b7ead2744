import type { Area, Call } from '../../api'
import { escapeHtml } from '@domain/richText'
import { Refusal } from '../../refusals'

/** A resume membership for the first lesson of a project that somebody evaluates, in days. */
const reward = 7

/** The lessons of projects and camps: for those who take part, and for the tutor who gives them. */
export const workspaceLessons: Area = ({ get, post }, services) => {
  const { evaluations, memberships, messages, projectClasses, users, workspaces } = services
  /** Nobody else is told where a class meets. */
  function lessonFor({ user, params }: Pick<Call<'app/serviceorder/user/getCourseInfoById/:id'>, 'user' | 'params'>) {
    const found = workspaces.lesson(Number(params.id), user)
    if (!found.place && !found.isTutor)
      throw new Refusal('您暂未加入此课程！')
    return found
  }
  const said = (lessonId: number, userId: number) => evaluations.records.count({ about: `lesson-${lessonId}`, userId })

  get('app/serviceorder/user/checkUserIfJoin/:id', ({ user, params }) => {
    const { isTutor, place } = workspaces.lesson(Number(params.id), user)
    return { userId: user.id, ifTutorCourse: isTutor ? 1 : 0, ifUserCourse: place ? 1 : 0 }
  })

  const whole = (call: Pick<Call<'app/serviceorder/user/getCourseInfoById/:id'>, 'user' | 'params'>) => {
    const { group, lesson, tutor } = lessonFor(call)
    return {
      courseInfo: {
        ...lesson,
        courseId: group.id,
        userId: tutor?.userId ?? 0,
        tutorNameEn: tutor?.tutorNameEn ?? projectClasses.programme(group).answerer,
      },
      projectName: projectClasses.projectName(group),
    }
  }
  get('app/serviceorder/user/getCourseInfoByIdAndUserId/:id/:userId', whole)
  get('app/serviceorder/user/getCourseInfoById/:id', whole)
  get('project/projectadmitcoursedetails/getCourseInfoByCourseId/:id', whole)

  get('project/projectadmitcourseevaluation/list', ({ user, query }) => {
    const { lesson } = lessonFor({ user, params: { id: String(query.id) } })
    return { list: evaluations.page(`lesson-${lesson.id}`, query) }
  })
  post('project/projectadmitcourseevaluation/checkIfEvalute', ({ user, body }) => ({ num: said(body.linkId, user.id) }))
  post('project/projectadmitcourseevaluation/saveEvalute', ({ user, body: { linkId, ...words } }) => {
    const { group, lesson, place, tutor } = lessonFor({ user, params: { id: String(linkId) } })
    if (!place)
      throw new Refusal('只有学员可以评价')
    if (lesson.ifEnd === 0 || lesson.ifEnd === 2)
      throw new Refusal('课程开始后才能评价')
    if (words.userEvaluation.length < 10)
      throw new Refusal(words.userEvaluation ? '评价不少于10个字!' : '请输入评价!')
    if (said(lesson.id, user.id))
      throw new Refusal('您已评价过这节课')
    const isFirst = !projectClasses.lessons(group).some(({ id }) => said(id, user.id))
    evaluations.say(`lesson-${lesson.id}`, user, words, { goodsName: lesson.courseName })
    if (tutor?.userId) {
      const page = `/pages/service/tutor/courseInfo?courseId=${lesson.id}`
      messages.notify(tutor.userId, '收到课程评价', lesson.courseName, page)
    }
    const memberDays = isFirst && !users.get(user.id)!.ifLifeMember ? reward : 0
    if (memberDays)
      memberships.giveResume(user, { days: memberDays })
    return { memberDays }
  })

  // Whoever speaks to a class online gives a lecture.
  get('app/serviceorder/user/getLectureInfoById/:id', (call) => {
    const { courseInfo, projectName } = whole(call)
    const { courseName, courseOutline, tutorNameEn, classDate, startTime, endTime, address, ifEnd } = courseInfo
    return {
      projectLectureInfo: {
        lectureName: courseName,
        lectureOutline: [projectName, ...courseOutline.split('\n')].map(line => `<p>${escapeHtml(line)}</p>`).join(''),
        tutorName: tutorNameEn,
        lectureTime: `${classDate.replaceAll('-', '.')} ${startTime}–${endTime}`,
        lectureAddress: address,
        showType: 1,
        ifEnd,
      },
    }
  })
}
