/*
 * Answers for lessons, evaluations and lectures in project and camp classes. Most requests first
 * look the lesson up for the signed-in user and are refused unless that user has a place in the
 * class or teaches it. The check on joining and the evaluation count answer without that refusal.
 * Saving an evaluation can also notify the tutor and give membership days, and the lecture page
 * reshapes the same data as the lesson page.
 */
import type { Area, Call } from '../../api'
import { phases } from '@domain/projects/workspace'
import { escapeHtml } from '@domain/richText'
import { Refusal } from '../../refusals'

/** The reward for the first evaluation of a lesson in a project: days of resume membership. */
const rewardDays = 7

/** The lessons of projects and camps, for participants and tutors. */
export const workspaceLessons: Area = ({ get, post }, services) => {
  const { evaluations, memberships, messages, projectClasses, users, workspaces } = services
  /** Only participants and the tutor can see where a class meets. */
  function lessonFor({ user, params }: Pick<Call<'app/serviceorder/user/getCourseInfoById/:id'>, 'user' | 'params'>) {
    const found = workspaces.lesson(Number(params.id), user)
    if (!found.place && !found.isTutor)
      throw new Refusal('您暂未加入此课程！')
    return found
  }
  // Evaluations are stored under a text key, so lesson 12 is `lesson-12`. Reading, counting and
  // adding must build the same key, or duplicates would go unnoticed.
  const evaluationCount = (lessonId: number, userId: number) => evaluations.records.count({ about: `lesson-${lessonId}`, userId })

  // Bypasses `lessonFor` on purpose: someone outside the class should get two zeros here, not a
  // refusal.
  get('app/serviceorder/user/checkUserIfJoin/:id', ({ user, params }) => {
    const { isTutor, place } = workspaces.lesson(Number(params.id), user)
    return { userId: user.id, ifTutorCourse: isTutor ? 1 : 0, ifUserCourse: place ? 1 : 0 }
  })

  // `courseId` and `userId` come after the spread, so they win over lesson fields of the same
  // name: `courseId` is the id of the class, not of the lesson. Without a tutor, the id is 0 and
  // the name is the teacher of the programme.
  const lessonInfo = (call: Pick<Call<'app/serviceorder/user/getCourseInfoById/:id'>, 'user' | 'params'>) => {
    const { group, lesson, tutor } = lessonFor(call)
    return {
      courseInfo: {
        ...lesson,
        courseId: group.id,
        userId: tutor?.userId ?? 0,
        tutorNameEn: tutor?.tutorNameEn ?? projectClasses.programme(group).teacher,
      },
      projectName: projectClasses.projectName(group),
    }
  }
  // The `:userId` in this path is never read. Access depends on the signed-in user alone.
  get('app/serviceorder/user/getCourseInfoByIdAndUserId/:id/:userId', lessonInfo)
  get('app/serviceorder/user/getCourseInfoById/:id', lessonInfo)
  get('project/projectadmitcoursedetails/getCourseInfoByCourseId/:id', lessonInfo)

  get('project/projectadmitcourseevaluation/list', ({ user, query }) => {
    const { lesson } = lessonFor({ user, params: { id: String(query.id) } })
    return { list: evaluations.page(`lesson-${lesson.id}`, query) }
  })
  post('project/projectadmitcourseevaluation/checkIfEvalute', ({ user, body }) => ({ num: evaluationCount(body.linkId, user.id) }))
  post('project/projectadmitcourseevaluation/saveEvalute', ({ user, body: { linkId, ...evaluation } }) => {
    const { group, lesson, place, tutor } = lessonFor({ user, params: { id: String(linkId) } })
    if (!place)
      throw new Refusal('只有学员可以评价')
    if (lesson.ifEnd === phases.ahead || lesson.ifEnd === phases.soon)
      throw new Refusal('课程开始后才能评价')
    // Nine characters are refused and ten pass. Empty text gets its own message.
    if (evaluation.userEvaluation.length < 10)
      throw new Refusal(evaluation.userEvaluation ? '评价不少于10个字!' : '请输入评价!')
    if (evaluationCount(lesson.id, user.id))
      throw new Refusal('您已评价过这节课')
    // Has to be worked out before the evaluation is added. Afterwards the new record would be
    // counted too, and no evaluation would ever be the first.
    const isFirst = !projectClasses.lessons(group).some(({ id }) => evaluationCount(id, user.id))
    evaluations.addEvaluation(`lesson-${lesson.id}`, user, evaluation, { goodsName: lesson.courseName })
    if (tutor?.userId) {
      const page = `/pages/service/tutor/courseInfo?courseId=${lesson.id}`
      messages.notify(tutor.userId, '收到课程评价', lesson.courseName, page)
    }
    // Life members get 0 days, as do later evaluations in the same project. The client receives
    // the number either way.
    const memberDays = isFirst && !users.get(user.id)!.ifLifeMember ? rewardDays : 0
    if (memberDays)
      memberships.giveResume(user, { days: memberDays })
    return { memberDays }
  })

  // Lectures are online lessons with another page.
  get('app/serviceorder/user/getLectureInfoById/:id', (call) => {
    // Goes through `lessonInfo`, so lectures have the same access check as lessons.
    const { courseInfo, projectName } = lessonInfo(call)
    // The outline becomes one escaped paragraph per line, with the project name as the first. A
    // date such as 2026-03-08 is shown as 2026.03.08.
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
