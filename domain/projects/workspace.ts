import type { ArticleInfo, Flag, Granted, QuestionInfo, ServiceItem, ServiceOffer, ShownCourse, Stored } from '../records'
import type { EducationEntry } from './applications'
import { isBlank } from '../community/writing'
import { parseLongDate } from '../dates'

/** How somebody came to take part: by an application, a programme that was sold to them, or a camp that they bought. */
export type ProjectType = 0 | 1 | 2

/** All who take part in the same project or camp from the same day on. Its lessons and homework are numbered by it. */
export interface ProjectClass extends Stored {
  /** "project-3" or "camp-1". */
  offer: `${'project' | 'camp'}-${number}`
  /** Its first and its last day. */
  gmtStart: string
  gmtEnd: string
  /** Where lessons online are held; '' until the staff have said so. */
  meetingUrl: string
}

/** That a user takes part. The pages of its tasks name it as their `linkId`. */
export interface Participation extends Stored {
  userId: number
  projectType: ProjectType
  /** The applied project, the sold programme or the order by which they came. */
  sourceId: number
  classId: number
  /** What the certificate is made out to, and whether they have said that it is right. */
  userName: string
  ifConfirm: Flag
  ifAgreement: Flag
  /** 1 where a brother or sister came before by the same account: their homework is their own. */
  ifSibling?: Flag
  /** What can be used so many times: the rights that came with it, under the task that uses them. */
  rights: Record<number, number>
  /** The memberships that came with it. */
  granted?: Granted
  /** The orders of the courses that came with it, and a coupon that came along earlier. */
  courseOrders: number[]
  couponId?: number
}

/** One meeting of a class. */
export interface ProjectLesson {
  id: number
  /** 2 in a room, 3 online, 4 in small groups. */
  taskId: number
  classDate: string
  startTime: string
  endTime: string
  courseName: string
  courseOutline: string
  address: string
  /** An introduction online, before the first day. */
  ifLecture: boolean
  /** 0 later, 2 within the hour, 1 now, -1 over. */
  ifEnd: 0 | 1 | 2 | -1
}

export interface LessonDay { classDate: string, projectAdmitCourseDetailsList: ProjectLesson[] }

/** Something to read or to fill in. */
export interface ProjectResource {
  id: number
  name: string
  /** Who wrote a book, or where a programme is to be had. */
  author: string
  /** What it leads to: the text itself, or an address. */
  jumpUrl: string
  /** What is said of a book, which leads to where it is to be had. */
  text?: string
  /** A path below `FILE_URL`, where it has a picture. */
  icon: string
  /** How many have taken it along. */
  downloadNum?: number
}

/** A file that somebody hands in with their homework. */
export interface PracticeFile { id: number, name: string, suffix: string, size: number, url: string }

/** The size of a file that goes with homework, as "1.5KB" or "3M". */
export function practiceSize(size: number) {
  const [unit, name] = size > 1024 ** 2 ? [1024 ** 2, 'M'] as const : [1024, 'KB'] as const
  return `${Number((size / unit).toFixed(2))}${name}`
}

/** What somebody writes for homework. */
export interface PracticeWork {
  title: string
  /** Rich text. */
  content: string
  projectPracticeSubmitFileList: PracticeFile[]
}

export interface PracticeSubmit extends Stored, PracticeWork {
  userId: number
  practiceId: number
  /** Of siblings with one account, whose it is: the participation of the later one. */
  siblingId?: number | null
  /** 0 not handed in, 3 handed in, 1 the teacher has answered. */
  status: 0 | 1 | 3
  gmtSubmit: string
  /** What the teacher says. */
  remark: string
  /** What is being written. It takes the place of the rest once it is handed in, and not before. */
  draft: PracticeWork | null
}

/** As it is read: what was handed in and when, or for its author what they are writing. */
export interface ShownSubmit extends Omit<PracticeSubmit, 'draft' | 'gmtSubmit'> {
  /** Its author has changed it since, and hasn't handed that in. */
  ifChanged?: boolean
}

/** Whether something that nobody else sees yet is being written. */
export const isBegun = (submit?: Pick<ShownSubmit, 'status' | 'ifChanged'> | null) =>
  !!submit && (!submit.status || !!submit.ifChanged)

export const practiceState = (submit?: Pick<ShownSubmit, 'status' | 'ifChanged'> | null) =>
  isBegun(submit) ? '已编辑·未提交' : submit ? submit.status === 1 ? '已批改' : '已提交' : '待完成'

export interface ProjectPractice {
  id: number
  title: string
  task: string
  /** What good work looks like. */
  goal: string
  gmtDue: string
  fjNum: number
  /** How many of the class have handed it in. */
  submitNum: number
  projectPracticeSubmit: ShownSubmit | null
  projectResourcesInfoList: ProjectResource[]
}

/** The work of somebody in the same class. */
export interface ClassmatesWork extends Pick<ShownSubmit, 'id' | 'title' | 'gmtModify'> { userName: string, headImg: string }

/** A tutor's service that comes with a project, to be ordered for nothing. What no tutor offers any more has no id. */
export type IncludedService = Pick<ServiceOffer, 'id' | 'serviceName' | 'serviceType'> & Partial<ServiceOffer> & {
  ifChoose: true
  /** How often it can still be had, and how often it was. */
  left: number
  used: number
}

/** Every kind of task in the order in which a workspace has them: 0 something to do, 1 a tool, 2 a benefit. */
export const taskKinds = [
  { taskId: 2, taskName: '线下课', showPosition: 0 },
  { taskId: 3, taskName: '直播课', showPosition: 0 },
  { taskId: 4, taskName: '小组会', showPosition: 0 },
  { taskId: 8, taskName: '实践任务', showPosition: 0 },
  { taskId: 1, taskName: '录播课', showPosition: 0 },
  { taskId: 7, taskName: '简历修改', showPosition: 0 },
  { taskId: 18, taskName: '1V1辅导', showPosition: 0 },
  { taskId: 11, taskName: '证书下载', showPosition: 1 },
  { taskId: 12, taskName: '学习资料', showPosition: 1 },
  { taskId: 13, taskName: '课程问答', showPosition: 1 },
  { taskId: 15, taskName: '书籍推荐', showPosition: 1 },
  { taskId: 14, taskName: '软件推荐', showPosition: 1 },
  { taskId: 16, taskName: '发面经', showPosition: 1 },
  { taskId: 5, taskName: '性格测评报告', showPosition: 2 },
  { taskId: 19, taskName: 'AI模拟面试', showPosition: 2 },
  { taskId: 20, taskName: 'AI面试题预测', showPosition: 2 },
  { taskId: 22, taskName: '简历会员', showPosition: 2 },
  { taskId: 23, taskName: '求职会员', showPosition: 2 },
] as const

/** One task of a workspace. */
export interface ProjectTask {
  id: number
  taskId: number
  taskName: string
  projectType: ProjectType
  linkId: number
  showPosition: 0 | 1 | 2
  /** What is left of it, and what is done. Of a benefit: how often it was used, and how often it can be. */
  firstNum: number
  secondNum: number
  /** It came with the project, beside what every project has. */
  ifAdd: Flag
  /** Of the certificate: one can work towards it, it asks for all homework, and what was written about the project. */
  ifStart?: Flag
  certCondition?: Flag
  articleInfo?: Pick<ArticleInfo, 'id' | 'status'> | null
}

/** A task with all that its own page shows. */
export interface WholeProjectTask extends ProjectTask {
  projectAdmitCourseDateList?: LessonDay[]
  onlineCourseInfoList?: (ShownCourse & { ifOpen: Flag, orderId: number, ifEvaluate: boolean, viewedNum: number })[]
  projectResourcesInfoList?: ProjectResource[]
  questionInfoList?: QuestionInfo[]
  tutorServiceItemEntityList?: IncludedService[]
  userOrderRelateServiceList?: ServiceItem[]
  projectPracticalInfoList?: ProjectPractice[]
}

/** What the workspace shows of the whole. */
export interface Workspace extends Pick<Participation, 'userName' | 'ifAgreement' | 'ifConfirm'>, Pick<ProjectClass, 'gmtStart' | 'gmtEnd'> {
  projectName: string
  email: string
  /** 0 before, 1 while it runs, -1 afterwards. */
  ifEnd: 0 | 1 | -1
  /** All homework was handed in. */
  ifGraduation: Flag
  /** What the app names it by, whatever address led here. */
  applyId: number
  /** What it belongs to: a project or camp, and of a project the term. */
  projectId: number
  projectTermId: number
  campProjectId: number
  veltoProjectApplyEduList: EducationEntry[]
  projectCoverImg: string
  /** Who holds it, for the agreement. */
  organiser: string
  /** 1 for pupils. */
  projectCrowd: Flag
  /** What was bought of a camp, in its own words. */
  contents: string[]
}

/** The place in a camp that somebody has bought, by the id of its order. */
export type CampPlace = Pick<Workspace, 'userName' | 'ifConfirm' | 'ifAgreement' | 'ifGraduation'> & { id: number, headImg: string }

/** What keeps somebody from their certificate: the first of these is to be mended. */
export function certificateObstacle(
  { ifEnd, ifGraduation, ifConfirm }: Pick<Workspace, 'ifEnd' | 'ifGraduation' | 'ifConfirm'>,
  { ifStart, certCondition, articleInfo }: Pick<ProjectTask, 'ifStart' | 'certCondition' | 'articleInfo'>,
) {
  if (!ifStart && ifEnd !== -1)
    return ifEnd === 0 ? 'ahead' : 'running'
  if (!articleInfo?.status)
    return 'article'
  if (certCondition && !ifGraduation)
    return 'practice'
  if (ifEnd !== -1)
    return 'running'
  return ifConfirm ? undefined : 'name'
}

export const obstacles: Record<NonNullable<ReturnType<typeof certificateObstacle>>, string> = {
  ahead: '项目还没有开始，结束以后可以下载',
  running: '项目仍在进行中，无法下载',
  article: '撰写项目感言后方可下载',
  practice: '未达到毕业条件，无法下载',
  name: '请先确认证书上的姓名',
}

/** A project has ended once less than a minute is left until six in the evening of its last day. */
export function stateOf({ gmtStart, gmtEnd }: Pick<ProjectClass, 'gmtStart' | 'gmtEnd'>, now: string): Workspace['ifEnd'] {
  return now > `${gmtEnd} 17:59:00` ? -1 : now > `${gmtStart} 00:00:00` ? 1 : 0
}

export const seeOthersWork = '提交作业后可查看其他同学的作业！'

export function practiceFault({ title, content }: Pick<PracticeWork, 'title' | 'content'>) {
  if (!title.trim())
    return '请填写作业标题!'
  return isBlank(content) ? '请填写作业正文!' : ''
}

/** Online lessons have a room of their own once the staff have opened it. */
export const isOnline = (address: string) => /^(?:线上会议室|各组自己的会议室)$/.test(address)
/** How a lesson stands at a moment. */
export function lessonState(
  { classDate, startTime, endTime }: Pick<ProjectLesson, 'classDate' | 'startTime' | 'endTime'>,
  now: Date,
): ProjectLesson['ifEnd'] {
  const until = (time: string) => parseLongDate(`${classDate} ${time}:00`) - now.getTime()
  if (until(startTime) > 0)
    return until(startTime) <= 3_600_000 ? 2 : 0
  return until(endTime) > 0 ? 1 : -1
}

/** Nobody has to go anywhere for it. */
export const isHeldOnline = (address: string) => isOnline(address) || address.startsWith('http')
