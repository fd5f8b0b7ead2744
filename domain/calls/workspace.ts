import type { All, ListPage } from '.'
import type {
  CampPlace,
  ClassmatesWork,
  LessonDay,
  PracticeFile,
  ProjectLesson,
  ProjectPractice,
  ProjectTask,
  ProjectTaskDetails,
  ShownSubmit,
  Workspace,
} from '../projects/workspace'
import type { ShownEvaluation } from '../records'
import { aliases, flag, get, id, idempotencyKey, longText, number, oneOf, optional, paging, post, text, textUpTo } from '.'
import { longestQuestion, longestQuestionDesc, longestTitle } from '../community/writing'
import { order } from './tutors'

/** Identifies a workspace by its application, its sold programme, or its paid camp. */
const workspace = { projectType: oneOf(0, 1, 2), applyId: id, applyNo: text }
/** A task of a workspace. For questions, `linkId` is the term, project or package that the user asks about. */
const task = { projectType: optional(oneOf(0, 1, 2)), linkId: id, taskId: id }

/** `status` is one of `submitStates`: `submitted` hands the homework in, `draft` or none saves a draft. */
const practice = {
  practiceId: id,
  linkApplyId: optional(id),
  projectType: optional(number),
  title: textUpTo(longestTitle),
  content: longText,
  status: optional(oneOf(0, 3)),
}
const participation = {
  id,
  /** Tells applications from sold programmes, as their ids overlap. */
  projectType: optional(oneOf(0, 1, 2)),
  userName: optional(textUpTo(50)),
  ifConfirm: optional(flag),
  ifAgreement: optional(flag),
}
interface Lessons { projectAdmitCourseClassDateNeedList: LessonDay[], dateList: string[] }
interface Lesson {
  /** The lesson with its course, and the account of its tutor. */
  courseInfo: ProjectLesson & { courseId: number, userId: number, tutorNameEn: string }
  projectName: string
}
interface Lecture {
  lectureName: string
  lectureOutline: string
  tutorName: string
  lectureTime: string
  lectureAddress: string
  showType: 1
  ifEnd: ProjectLesson['ifEnd']
}

const workspaceCalls = {
  'app/project/projectadmittask/getProjectManageInfo/:applyNo/:applyId/:projectType': get().gives<{
    veltoProjectApply: Workspace
    /** The user's place in the camp. Only for workspaces of camps. */
    jobTrainingCampOrder?: CampPlace
    projectAdmitTaskList: ProjectTask[]
    /** The number of open tasks. */
    needNum: number
    /** The next three lessons, grouped by day. */
    projectAdmitCourseClassDateNeedList: LessonDay[]
    /** The homework with the next deadline. */
    projectPracticalInfo: ProjectPractice | null
  }>(),
  ...aliases(
    [
      'app/project/projectadmittask/jobtrainingcamporderupdate',
      'app/project/projectadmittask/veltoprojectapplylinkprojectupdate',
    ] as const,
    post(participation),
  ),
  'app/project/projectadmittask/downCert/:applyNo/:applyId/:projectType': get().gives<{ downUrl: string, certId: string }>(),

  'app/project/projectadmittask/getProjectManageInfoByTaskId': get(task).gives<{
    projectAdmitTask: ProjectTaskDetails
    dateList: string[]
  }>(),
  /** Counts a download of a study material. `linkId` is the id of the user's participation. */
  'app/project/projectadmittask/takeMaterial/:linkId/:id': get(),
  ...aliases(
    [
      'app/project/projectadmittask/getProjectManageInfoByTaskListAll',
      'app/project/projectadmittask/getProjectManageInfoByTaskListHistory',
    ] as const,
    get(workspace).gives<Lessons>(),
  ),

  // Homework
  ...aliases(
    [
      'app/project/projectadmittask/getPracticalInfoByIdAndIfSubmit',
      'app/project/projectadmittask/getPracticalInfoById',
    ] as const,
    get({ id, linkApplyId: optional(id) }).gives<{ projectPracticalInfo: ProjectPractice }>(),
  ),
  /** The homework of other participants, without the homework `submitId`, which the page shows already. */
  'app/project/projectadmittask/getPracticalSubmitByIdPage': get({ ...paging, practiceId: id, submitId: optional(id) }).gives<{
    page: ListPage<ClassmatesWork>
  }>(),
  'app/project/projectadmittask/getSubmitPracticalInfoById': get({ submitId: id }).gives<{
    projectPracticalInfo: ProjectPractice
    userName: string
    isOwn: boolean
    /** Whether the reader still takes part in the project. */
    isMember: boolean
  }>(),
  ...aliases(
    [
      'app/project/projectadmittask/projectPracticeSubmitSave',
      'app/project/projectadmittask/projectPracticeSubmitUpdate',
    ] as const,
    post(practice).gives<{ articleInfo: ShownSubmit }>(),
  ),
  /** `linkId` is the id of the submitted homework. */
  'app/project/projectadmittask/projectpracticeSubmitfileSave': post({
    linkId: id,
    url: text,
    name: text,
    size: optional(number),
    suffix: optional(text),
  }).gives<{
    projectPracticeSubmitFileList: PracticeFile[]
  }>(),
  'app/project/projectadmittask/projectpracticesubmitfiledelete/:id': post().gives<{
    projectPracticeSubmitFileList: PracticeFile[]
  }>(),
  'app/email/sendemail/sendProjectPracticalInfoFile': get({ email: text, practiceId: id }),

  'app/tutor/userserviceorder/v2/saveFromReservation': post({ ...order, taskId: id }).gives<{ orderId: number }>(),
  /** `linkId` is the workspace or the camp, and `termId` the term or the package that the question is about. */
  'app/project/questioninfo/askQuestionFromProject': post({
    projectType: oneOf(0, 1, 2),
    linkId: id,
    termId: id,
    question: textUpTo(longestQuestion + 1),
    questionDesc: textUpTo(longestQuestionDesc + 1),
    ifAnonymous: flag,
    begun: idempotencyKey,
  }).gives<{ questionId: number }>(),

  // Lessons and lectures
  'app/serviceorder/user/checkUserIfJoin/:id': get().gives<{
    userId: number
    ifTutorCourse: 0 | 1
    ifUserCourse: 0 | 1
  }>(),
  ...aliases(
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
