import type { ProjectLesson, ProjectTask, WholeProjectTask } from '@domain/projects/workspace'
import { formatDate } from '@domain/dates'
import { shallowRef } from 'vue'
import { dotted } from '@/common/filters'
import { membersOnly } from '@/common/login'
import { http } from '@/common/service'
import { onShow, openPage, useQuery } from '@/platform/pages'

declare module '@/platform/storage' {
  interface Keys {
    /** Where the papers of homework are mailed to: the address of the application. */
    projectApplyEmail: string
  }
}

interface TaskKind {
  taskId: number
  name: string
  icon: string
  /** Where it is done; the tasks' own pages get `linkId` and `taskId`. */
  page: string
  /** `row` a task with its counts, `tool` an icon, `card` a feature of the app that can be used so many times. */
  place: 'row' | 'tool' | 'card'
  /** What a row says before the name, its counts and its button. */
  verb?: string
  count?: (left: number, done: number) => string
  button?: string
}

const own = '/pages/projectmanage/'
const meeting = {
  icon: 'i-tabler-calendar-event',
  page: `${own}taskList`,
  place: 'row',
  verb: '参加',
  count: (left: number, done: number) => `共${left + done}节，已上${done}节`,
  button: '查日程',
} as const
const service = {
  page: `${own}reservationService`,
  place: 'row',
  verb: '预约',
  count: (left: number, done: number) => `待预约${left}次，已预约${done}次`,
  button: '去预约',
} as const

/** Every kind of task, in the order in which a workspace shows them. */
export const taskKinds: TaskKind[] = [
  { taskId: 2, name: '线下课', ...meeting },
  { taskId: 3, name: '直播课', ...meeting },
  { taskId: 4, name: '小组会', ...meeting },
  {
    taskId: 8,
    name: '实践任务',
    icon: 'i-tabler-pencil',
    page: `${own}practicalTasks`,
    place: 'row',
    verb: '做',
    count: (left, done) => `待做${left}项，已完成${done}项`,
    button: '去完成',
  },
  {
    taskId: 1,
    name: '录播课',
    icon: 'i-tabler-player-play',
    page: `${own}onlineCourse`,
    place: 'row',
    verb: '观看',
    count: (left, done) => `待观看${left}节，已观看${done}节`,
    button: '去观看',
  },
  { taskId: 7, name: '简历修改', icon: 'i-tabler-file-pencil', ...service },
  { taskId: 18, name: '1V1辅导', icon: 'i-tabler-messages', ...service },
  { taskId: 11, name: '证书下载', icon: 'i-tabler-certificate', page: '', place: 'tool' },
  { taskId: 12, name: '学习资料', icon: 'i-tabler-notes', page: `${own}learningMaterials`, place: 'tool' },
  { taskId: 13, name: '课程问答', icon: 'i-tabler-help-hexagon', page: `${own}projectQuestion`, place: 'tool' },
  { taskId: 15, name: '书籍推荐', icon: 'i-tabler-book', page: `${own}books`, place: 'tool' },
  { taskId: 14, name: '软件推荐', icon: 'i-tabler-apps', page: `${own}software`, place: 'tool' },
  { taskId: 16, name: '发面经', icon: 'i-tabler-message-plus', page: '/pages/community/publishInterview', place: 'tool' },
  { taskId: 5, name: '性格测评报告', icon: 'i-tabler-mood-search', page: '/pages/personality/info', place: 'card' },
  { taskId: 19, name: 'AI模拟面试', icon: 'i-tabler-microphone', page: '/pages/mockInterview/index', place: 'card' },
]
export const kindOf = (taskId: number) => taskKinds.find(kind => kind.taskId === taskId)!

/** The tasks of a workspace that stand in one place, in the order of the table. */
export const tasksAt = (place: TaskKind['place'], tasks: ProjectTask[]) => taskKinds.filter(kind => kind.place === place).flatMap(({ taskId }) => tasks.find(task => task.taskId === taskId) ?? [])

export const openTask = ({ projectType, linkId, taskId }: ProjectTask) =>
  openPage(kindOf(taskId).page, { projectType, linkId, taskId })

export const lessonStates: Record<ProjectLesson['ifEnd'], { name: string, tone: string }> = {
  [-1]: { name: '已结束', tone: 'text-ink-faint' },
  0: { name: '待开始', tone: 'text-ink-faint' },
  1: { name: '进行中', tone: 'text-[#12734C]' },
  2: { name: '即将开始', tone: 'text-accent' },
}

/** Late homework is still read. */
export function dueText(gmtDue: string) {
  const today = formatDate(new Date())
  return gmtDue === today ? '今天截止' : `${dotted(gmtDue)} 截止${gmtDue < today ? '，仍可补交' : ''}`
}

/** The task that a page is about, asked anew each time one comes back to it. */
export function useTask() {
  const { linkId = '', taskId = '' } = useQuery()
  void membersOnly()
  const task = shallowRef<WholeProjectTask>()
  const load = async () => task.value = (await http.get('app/project/projectadmittask/getProjectManageInfoByTaskId', { linkId, taskId })).projectAdmitTask
  onShow(load)
  return { task, linkId, taskId, load }
}
