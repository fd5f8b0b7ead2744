import type { ArticleInfo, Flag, GrantedItems, QuestionInfo, ServiceItem, ServiceOffer, ShownCourse, Stored } from '../records'
import type { EducationEntry } from './projectApplications'
import { isBlank } from '../community/writing'
import { parseLongDate } from '../dates'

/** How a user has joined a project: by an application, by a programme that was sold to them, or by buying a camp. */
export const projectTypes = { application: 0, soldProgramme: 1, camp: 2 } as const
export type ProjectType = typeof projectTypes[keyof typeof projectTypes]

/** The kinds of tasks in a workspace, by their `taskId`. */
export const workspaceTaskIds = {
  courses: 1,
  classroomLessons: 2,
  onlineLessons: 3,
  groupMeetings: 4,
  personalityTest: 5,
  resumeRevisions: 7,
  homework: 8,
  certificate: 11,
  materials: 12,
  questions: 13,
  software: 14,
  books: 15,
  interviewReport: 16,
  tutoring: 18,
  mockInterviews: 19,
  interviewQuestions: 20,
  resumeMembership: 22,
  jobMembership: 23,
} as const

/**
 * A class: everybody who starts the same project or camp on the same day. Ids of lessons and homework contain the `id`
 * of the class.
 */
export interface ProjectClass extends Stored {
  /** The project or camp of the class: "project-3" or "camp-1". */
  offer: `${'project' | 'camp'}-${number}`
  /** The first and the last day of the class. */
  gmtStart: string
  gmtEnd: string
  /** The link for online lessons; '' until the staff have entered it. */
  meetingUrl: string
}

/** A user's place in a class. The addresses of task pages contain its id as `linkId`. */
export interface Participation extends Stored {
  userId: number
  projectType: ProjectType
  /** The applied project, the sold programme or the order through which the user joined. */
  sourceId: number
  classId: number
  /** The name on the certificate, and whether the user has confirmed it. */
  userName: string
  ifConfirm: Flag
  ifAgreement: Flag
  /** 1: a sibling already takes part with the same account. Each sibling has their own homework. */
  ifSibling?: Flag
  /** Ids of the prepaid uses of AI services (`aiTasks.grant`), by the id of their task. */
  rights: Record<number, number>
  /** Memberships that are included in the project. */
  granted?: GrantedItems
  /** Ids of the orders for courses that are included, and the coupon that earlier versions included. */
  courseOrders: number[]
  couponId?: number
}

/**
 * Values of `ifEnd`: whether a lesson or a whole project has begun or ended. `soon`: a lesson begins within the hour.
 */
export const phases = { ahead: 0, soon: 2, running: 1, over: -1 } as const
type Phase = typeof phases[keyof typeof phases]

/** A lesson of a class. */
export interface ProjectLesson {
  id: number
  /** Whether the lesson takes place in a classroom, online or in small groups: one of `workspaceTaskIds`. */
  taskId: number
  classDate: string
  startTime: string
  endTime: string
  courseName: string
  courseOutline: string
  address: string
  /** Whether the lesson is an online introduction before the first day. */
  ifLecture: boolean
  ifEnd: Phase
}

export interface LessonDay { classDate: string, projectAdmitCourseDetailsList: ProjectLesson[] }

/** A study material, a form, a book or a program. */
export interface ProjectResource {
  id: number
  name: string
  /** The author of a book, or where to get a program. */
  author: string
  /** The text of the material, or a link to it. */
  jumpUrl: string
  /** The description of a book. */
  text?: string
  /** A path below `FILE_URL`; '' without a picture. */
  icon: string
  downloadNum?: number
}

/** A file that is handed in with homework. */
export interface PracticeFile { id: number, name: string, suffix: string, size: number, url: string }

/** The size of a file that goes with homework, as "1.5KB" or "3M". */
export function practiceSize(size: number) {
  const [unit, name] = size > 1024 ** 2 ? [1024 ** 2, 'M'] as const : [1024, 'KB'] as const
  return `${Number((size / unit).toFixed(2))}${name}`
}

/** The text and files of a user's homework. */
export interface PracticeWork {
  title: string
  /** Rich text. */
  content: string
  projectPracticeSubmitFileList: PracticeFile[]
}

export const submitStates = { draft: 0, submitted: 3, reviewed: 1 } as const

export interface PracticeSubmit extends Stored, PracticeWork {
  userId: number
  practiceId: number
  /** For siblings with one account: the participation of the sibling who joined later. */
  siblingId?: number | null
  status: typeof submitStates[keyof typeof submitStates]
  gmtSubmit: string
  /** The teacher's comment on the homework. */
  remark: string
  /** The current draft. When the user submits the draft, its content replaces the fields above. */
  draft: PracticeWork | null
}

/** Homework as pages show it: the submitted version, or for its author the current draft. */
export interface ShownSubmit extends Omit<PracticeSubmit, 'draft' | 'gmtSubmit'> {
  /** The author has made changes, but hasn't submitted them. */
  ifChanged?: boolean
}

/** Whether there is a draft that only its author can see. */
export const hasDraft = (submit?: Pick<ShownSubmit, 'status' | 'ifChanged'> | null) =>
  !!submit && (!submit.status || !!submit.ifChanged)

export const practiceState = (submit?: Pick<ShownSubmit, 'status' | 'ifChanged'> | null) =>
  hasDraft(submit) ? '已编辑·未提交' : submit ? submit.status === submitStates.reviewed ? '已批改' : '已提交' : '待完成'

export interface ProjectPractice {
  id: number
  title: string
  task: string
  /** What good homework must achieve. */
  goal: string
  gmtDue: string
  /** The number of materials that belong to the task. */
  fjNum: number
  /** How many participants of the class have submitted this homework. */
  submitNum: number
  projectPracticeSubmit: ShownSubmit | null
  projectResourcesInfoList: ProjectResource[]
}

export interface ClassmatesWork extends Pick<ShownSubmit, 'id' | 'title' | 'gmtModify'> { userName: string, headImg: string }

/** A tutor's service that is included in a project. It has no id if no tutor offers the service any more. */
export type IncludedService = Pick<ServiceOffer, 'id' | 'serviceName' | 'serviceType'> & Partial<ServiceOffer> & {
  ifChoose: true
  /** How often the participant can still use the service, and has already used it. */
  left: number
  used: number
}

/** The sections of a workspace: the values of `showPosition`. */
export const taskSections = { tasks: 0, tools: 1, benefits: 2 } as const

/** All kinds of tasks in the order of a workspace. */
export const workspaceTaskKinds = [
  { taskId: workspaceTaskIds.classroomLessons, taskName: '线下课', showPosition: taskSections.tasks },
  { taskId: workspaceTaskIds.onlineLessons, taskName: '直播课', showPosition: taskSections.tasks },
  { taskId: workspaceTaskIds.groupMeetings, taskName: '小组会', showPosition: taskSections.tasks },
  { taskId: workspaceTaskIds.homework, taskName: '实践任务', showPosition: taskSections.tasks },
  { taskId: workspaceTaskIds.courses, taskName: '录播课', showPosition: taskSections.tasks },
  { taskId: workspaceTaskIds.resumeRevisions, taskName: '简历修改', showPosition: taskSections.tasks },
  { taskId: workspaceTaskIds.tutoring, taskName: '1V1辅导', showPosition: taskSections.tasks },
  { taskId: workspaceTaskIds.certificate, taskName: '证书下载', showPosition: taskSections.tools },
  { taskId: workspaceTaskIds.materials, taskName: '学习资料', showPosition: taskSections.tools },
  { taskId: workspaceTaskIds.questions, taskName: '课程问答', showPosition: taskSections.tools },
  { taskId: workspaceTaskIds.books, taskName: '书籍推荐', showPosition: taskSections.tools },
  { taskId: workspaceTaskIds.software, taskName: '软件推荐', showPosition: taskSections.tools },
  { taskId: workspaceTaskIds.interviewReport, taskName: '发面经', showPosition: taskSections.tools },
  { taskId: workspaceTaskIds.personalityTest, taskName: '性格测评报告', showPosition: taskSections.benefits },
  { taskId: workspaceTaskIds.mockInterviews, taskName: 'AI模拟面试', showPosition: taskSections.benefits },
  { taskId: workspaceTaskIds.interviewQuestions, taskName: 'AI面试题预测', showPosition: taskSections.benefits },
  { taskId: workspaceTaskIds.resumeMembership, taskName: '简历会员', showPosition: taskSections.benefits },
  { taskId: workspaceTaskIds.jobMembership, taskName: '求职会员', showPosition: taskSections.benefits },
] as const

export interface ProjectTask {
  id: number
  taskId: number
  taskName: string
  projectType: ProjectType
  linkId: number
  showPosition: typeof taskSections[keyof typeof taskSections]
  /** How many items are left to do. For tests, mock interviews and interview questions: how often they were used. */
  firstNum: number
  /** How many items are done. For tests, mock interviews and interview questions: how often they can be used in all. */
  secondNum: number
  /** 1: an extra besides the lessons, which not every project includes. */
  ifAdd: Flag
  /** Only for the task `certificate`: 1 if users can already work towards it. */
  ifStart?: Flag
  /** Only for the task `certificate`: 1 if it requires all homework. */
  certCondition?: Flag
  /** Only for the task `certificate`: the user's article about the project. */
  articleInfo?: Pick<ArticleInfo, 'id' | 'status'> | null
}

/** A task with all that its own page shows. */
export interface ProjectTaskDetails extends ProjectTask {
  projectAdmitCourseDateList?: LessonDay[]
  onlineCourseInfoList?: (ShownCourse & { ifOpen: Flag, orderId: number, ifEvaluate: boolean, viewedNum: number })[]
  projectResourcesInfoList?: ProjectResource[]
  questionInfoList?: QuestionInfo[]
  tutorServiceItemEntityList?: IncludedService[]
  userOrderRelateServiceList?: ServiceItem[]
  projectPracticalInfoList?: ProjectPractice[]
}

/** The data for a workspace's main page. */
export interface Workspace extends Pick<Participation, 'userName' | 'ifAgreement' | 'ifConfirm'>, Pick<ProjectClass, 'gmtStart' | 'gmtEnd'> {
  projectName: string
  email: string
  ifEnd: Exclude<Phase, typeof phases.soon>
  /** 1: the participant has submitted all homework. */
  ifGraduation: Flag
  /** The `applyId` for links to this workspace. The address from which the user came may have had none. */
  applyId: number
  /** The id of the project or camp. */
  projectId: number
  /** The term of a project that the user applied for; 0 for sold programmes and camps. */
  projectTermId: number
  /** A copy of `projectId` for camps; 0 for projects. */
  campProjectId: number
  veltoProjectApplyEduList: EducationEntry[]
  projectCoverImg: string
  /** The organiser of the project, whom the agreement names. */
  organiser: string
  /** 1: the project is for pupils. */
  projectCrowd: Flag
  /** What the bought package of a camp contains. */
  contents: string[]
}

/** A user's place in a camp. `id` is that of the order. */
export type CampPlace = Pick<Workspace, 'userName' | 'ifConfirm' | 'ifAgreement' | 'ifGraduation'> & { id: number, headImg: string }

/** Returns the first condition for the certificate that the participant doesn't meet yet. */
export function certificateObstacle(
  { ifEnd, ifGraduation, ifConfirm }: Pick<Workspace, 'ifEnd' | 'ifGraduation' | 'ifConfirm'>,
  { ifStart, certCondition, articleInfo }: Pick<ProjectTask, 'ifStart' | 'certCondition' | 'articleInfo'>,
) {
  if (!ifStart && ifEnd !== phases.over)
    return ifEnd === phases.ahead ? 'ahead' : 'running'
  if (!articleInfo?.status)
    return 'article'
  if (certCondition && !ifGraduation)
    return 'practice'
  if (ifEnd !== phases.over)
    return 'running'
  return ifConfirm ? undefined : 'name'
}

export const obstacleTexts: Record<NonNullable<ReturnType<typeof certificateObstacle>>, string> = {
  ahead: '项目还没有开始，结束以后可以下载',
  running: '项目仍在进行中，无法下载',
  article: '撰写项目感言后方可下载',
  practice: '未达到毕业条件，无法下载',
  name: '请先确认证书上的姓名',
}

/** A project is over from 17:59 on its last day. */
export function stateOf({ gmtStart, gmtEnd }: Pick<ProjectClass, 'gmtStart' | 'gmtEnd'>, now: string): Workspace['ifEnd'] {
  if (now > `${gmtEnd} 17:59:00`)
    return phases.over
  return now > `${gmtStart} 00:00:00` ? phases.running : phases.ahead
}

export const submitToSeeOthers = '提交作业后可查看其他同学的作业！'

export function practiceError({ title, content }: Pick<PracticeWork, 'title' | 'content'>) {
  if (!title.trim())
    return '请填写作业标题!'
  return isBlank(content) ? '请填写作业正文!' : ''
}

/** Whether a lesson is online, but the staff haven't entered its meeting link yet. */
export const awaitsMeetingLink = (address: string) => /^(?:线上会议室|各组自己的会议室)$/.test(address)
/** The state of a lesson at a given time. */
export function lessonState(
  { classDate, startTime, endTime }: Pick<ProjectLesson, 'classDate' | 'startTime' | 'endTime'>,
  now: Date,
): ProjectLesson['ifEnd'] {
  const until = (time: string) => parseLongDate(`${classDate} ${time}:00`) - now.getTime()
  if (until(startTime) > 0)
    return until(startTime) <= 3_600_000 ? phases.soon : phases.ahead
  return until(endTime) > 0 ? phases.running : phases.over
}

/** Whether a lesson is online, with or without a meeting link yet. */
export const isOnlineLesson = (address: string) => awaitsMeetingLink(address) || address.startsWith('http')
