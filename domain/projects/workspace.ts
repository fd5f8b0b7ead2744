import type { ArticleInfo, Flag, QuestionInfo, ServiceItem, ShownCourse, Stored } from '../records'
import { isBlank } from '../community/writing'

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
  /** What can be used so many times: the rights that came with it, under the task that uses them. */
  rights: Record<number, number>
  /** The coupon for a text question that came with it, 0 for none, and the orders of its courses. */
  couponId: number
  courseOrders: number[]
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
  /** 0 later, 2 today, 1 now, -1 over. */
  ifEnd: 0 | 1 | 2 | -1
}

export interface LessonDay { classDate: string, projectAdmitCourseDetailsList: ProjectLesson[] }

/** Something to read or to fill in. */
export interface ProjectResource {
  id: number
  name: string
  /** Who wrote a book, or where a programme is to be had. */
  author: string
  text: string
}

/** A file that somebody hands in with their homework. */
export interface PracticeFile { id: number, name: string, suffix: string, size: number, url: string }

/** What somebody writes for a homework. */
export interface PracticeWork {
  title: string
  /** Rich text. */
  content: string
  projectPracticeSubmitFileList: PracticeFile[]
}

export interface PracticeSubmit extends Stored, PracticeWork {
  userId: number
  practiceId: number
  /** 0 not handed in, 3 handed in, 1 the teacher has answered. */
  status: 0 | 1 | 3
  gmtSubmit: string
  /** What the teacher says. */
  remark: string
  /** What is being written. It takes the place of the rest once it is handed in, and not before. */
  draft: PracticeWork | null
}

export const practiceState = (submit?: Pick<PracticeSubmit, 'status'> | null) =>
  submit ? ({ 0: '已编辑·未提交', 1: '已批改', 3: '已提交' } as const)[submit.status] : '待完成'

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
  projectPracticeSubmit: PracticeSubmit | null
  projectResourcesInfoList: ProjectResource[]
}

/** The work of somebody in the same class. */
export interface ClassmatesWork extends Pick<PracticeSubmit, 'id' | 'title' | 'gmtSubmit'> { userName: string, headImg: string }

/** A tutor's service that comes with a project. */
export interface IncludedService {
  name: string
  /** How often it can still be had, and how often it was. */
  left: number
  used: number
  /** What is ordered for nothing. A text question has none: its coupon waits with the others. */
  offer: { tutorId: number, serviceId: number } | null
}

/** A question of an earlier participant, with its answer. */
export interface AskedBefore { question: string, text: string, userName: string, day: number, answer: string }

/** One task of a workspace. */
export interface ProjectTask {
  taskId: number
  projectType: ProjectType
  linkId: number
  /** What is left of it, and what is done. */
  firstNum: number
  secondNum: number
  /** It came with the project, beside what every project has. */
  ifAdd: Flag
}

/** A task with all that its own page shows. */
export interface WholeProjectTask extends ProjectTask {
  projectAdmitCourseDateList?: LessonDay[]
  onlineCourseInfoList?: (ShownCourse & { orderId: number, ifEvaluate: boolean, viewedNum: number })[]
  projectResourcesInfoList?: ProjectResource[]
  questionInfoList?: QuestionInfo[]
  askedBefore?: AskedBefore[]
  answerer?: string
  includedServices?: IncludedService[]
  userOrderRelateServiceList?: ServiceItem[]
  projectPracticalInfoList?: ProjectPractice[]
}

/** What the workspace shows of the whole. */
export interface Workspace extends Pick<Participation, 'projectType' | 'userName' | 'ifConfirm' | 'ifAgreement'>, Pick<ProjectClass, 'gmtStart' | 'gmtEnd'> {
  linkId: number
  projectName: string
  projectCoverImg: string
  /** Who answers questions and reads the homework. */
  answerer: string
  email: string
  /** 0 before, 1 while it runs, -1 afterwards. */
  ifEnd: 0 | 1 | -1
  /** Who holds it, for the agreement. */
  organiser: string
  /** 1 for pupils. */
  projectCrowd: Flag
  /** What was bought of a camp, in its own words. */
  contents: string[]
  articleInfo: Pick<ArticleInfo, 'id' | 'status'> | null
  /** What an earlier participant has written. */
  toldBefore: Pick<ArticleInfo, 'id' | 'title'> | null
  /** How many pieces of homework are still to be handed in. */
  practiceLeft: number
}

/** What keeps somebody from their certificate: the first of these is to be mended. */
export function certificateObstacle({ ifEnd, articleInfo, practiceLeft, ifConfirm }: Pick<Workspace, 'ifEnd' | 'articleInfo' | 'practiceLeft' | 'ifConfirm'>) {
  if (ifEnd === 0)
    return 'ahead'
  if (!articleInfo?.status)
    return 'article'
  if (practiceLeft)
    return 'practice'
  if (ifEnd === 1)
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

/** A project has ended at six in the evening of its last day. */
export function stateOf({ gmtStart, gmtEnd }: Pick<ProjectClass, 'gmtStart' | 'gmtEnd'>, now: string): Workspace['ifEnd'] {
  return now >= `${gmtEnd} 18:00:00` ? -1 : now > `${gmtStart} 00:00:00` ? 1 : 0
}

export const seeOthersWork = '提交作业后可查看其他同学的作业！'

export function practiceFault({ title, content }: Pick<PracticeWork, 'title' | 'content'>) {
  if (!title.trim())
    return '请填写作业标题!'
  return isBlank(content) ? '请填写作业正文!' : ''
}

/** Online lessons have a room of their own once the staff have opened it. */
export const isOnline = (address: string) => /^(?:线上会议室|各组自己的会议室)$/.test(address)
