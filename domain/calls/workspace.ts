import type { All, ListPage } from '.'
import type { ClassmatesWork, LessonDay, PracticeFile, PracticeSubmit, ProjectLesson, ProjectPractice, WholeProjectTask, Workspace } from '../projects/workspace'
import type { ShownEvaluation } from '../records'
import { each, flag, get, id, longText, number, oneOf, paging, post, text, textUpTo } from '.'
import { longestQuestion, longestQuestionDesc, longestTitle } from '../community/writing'
import { order } from './tutors'

/** A workspace by the way in: an application, a sold programme, or a paid camp. */
const workspace = { projectType: oneOf(0, 1, 2), applyId: id, applyNo: text }
/** A participation, and one of its tasks. */
const task = { linkId: id, taskId: id }

const practice = { practiceId: id, title: textUpTo(longestTitle), content: longText, status: oneOf(0, 3) }
const participation = { id, userName: textUpTo(30), ifConfirm: flag, ifAgreement: flag }
interface Lessons { projectAdmitCourseClassDateNeedList: LessonDay[], dateList: string[] }
interface Lesson {
  courseInfo: ProjectLesson & { tutorNameEn: string }
  projectName: string
  ifEvaluate: boolean
  isTutor: boolean
}
interface Lecture { lectureName: string, lectureOutline: string, tutorName: string, lectureTime: string, lectureAddress: string, ifEnd: ProjectLesson['ifEnd'] }

const workspaceCalls = {
  'app/project/projectadmittask/getProjectManageInfo/:applyNo/:applyId/:projectType': get().gives<{
    veltoProjectApply: Workspace
    projectAdmitTaskList: WholeProjectTask[]
    /** The next three lessons, under their days. */
    projectAdmitCourseClassDateNeedList: LessonDay[]
    /** The homework that is due next. */
    projectPracticalInfo: ProjectPractice | null
  }>(),
  ...each(
    [
      'app/project/projectadmittask/jobtrainingcamporderupdate',
      'app/project/projectadmittask/veltoprojectapplylinkprojectupdate',
    ] as const,
    post(participation),
  ),
  'app/project/projectadmittask/downCert/:applyNo/:applyId/:projectType': get().gives<{ downUrl: string, certId: string }>(),

  'app/project/projectadmittask/getProjectManageInfoByTaskId': get(task).gives<{
    projectAdmitTask: WholeProjectTask
    dateList: string[]
  }>(),
  ...each(
    [
      'app/project/projectadmittask/getProjectManageInfoByTaskListAll',
      'app/project/projectadmittask/getProjectManageInfoByTaskListHistory',
    ] as const,
    get(workspace).gives<Lessons>(),
  ),

  // Homework. A `linkId` is the participation, unless it is said otherwise.
  ...each(
    [
      'app/project/projectadmittask/getPracticalInfoByIdAndIfSubmit',
      'app/project/projectadmittask/getPracticalInfoById',
    ] as const,
    get({ id, linkId: id }).gives<{ projectPracticalInfo: ProjectPractice }>(),
  ),
  'app/project/projectadmittask/getPracticalSubmitByIdPage': get({ ...paging, practiceId: id }).gives<{
    page: ListPage<ClassmatesWork>
  }>(),
  'app/project/projectadmittask/getSubmitPracticalInfoById': get({ submitId: id }).gives<{
    projectPracticalInfo: ProjectPractice
    userName: string
    isOwn: boolean
  }>(),
  ...each(
    [
      'app/project/projectadmittask/projectPracticeSubmitSave',
      'app/project/projectadmittask/projectPracticeSubmitUpdate',
    ] as const,
    post(practice).gives<{ articleInfo: PracticeSubmit }>(),
  ),
  /** Here `linkId` is what is handed in. */
  'app/project/projectadmittask/projectpracticeSubmitfileSave': post({ linkId: id, url: text }).gives<{
    projectPracticeSubmitFileList: PracticeFile[]
  }>(),
  'app/project/projectadmittask/projectpracticesubmitfiledelete/:id': post({ linkId: id }).gives<{
    projectPracticeSubmitFileList: PracticeFile[]
  }>(),
  'app/email/sendemail/sendProjectPracticalInfoFile': post({ email: text, practiceId: id }),

  'app/tutor/userserviceorder/v2/saveFromReservation': post({ ...order, linkId: id }).gives<{ orderId: number }>(),
  'app/project/questioninfo/askQuestionFromProject': post({
    linkId: id,
    question: textUpTo(longestQuestion + 1),
    questionDesc: textUpTo(longestQuestionDesc + 1),
    ifAnonymous: flag,
  }).gives<{ questionId: number }>(),

  // Lessons and lectures
  'app/serviceorder/user/checkUserIfJoin/:id': get().gives<{
    userId: number
    ifTutorCourse: 0 | 1
    ifUserCourse: 0 | 1
  }>(),
  ...each(
    [
      'app/serviceorder/user/getCourseInfoByIdAndUserId/:id/:userId',
      'app/serviceorder/user/getCourseInfoById/:id',
      'project/projectadmitcoursedetails/getCourseInfoByCourseId/:id',
    ] as const,
    get().gives<Lesson>(),
  ),
  'project/projectadmitcourseevaluation/list': get({ ...paging, id }).gives<{ list: ListPage<ShownEvaluation> }>(),
  'project/projectadmitcourseevaluation/checkIfEvalute': post({ linkId: id }).gives<{ num: number }>(),
  'project/projectadmitcourseevaluation/saveEvalute': post({
    linkId: id,
    userScore: number,
    userEvaluation: textUpTo(200),
    ifAnonymous: flag,
  }).gives<{ memberDays: number }>(),
  'app/serviceorder/user/getLectureInfoById/:id': get().gives<{ projectLectureInfo: Lecture }>(),
}
export default workspaceCalls

declare module '.' {
  interface Calls extends All<typeof workspaceCalls> {}
}
