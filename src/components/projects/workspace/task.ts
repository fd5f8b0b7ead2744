import type { ProjectLesson, ProjectTask, ProjectType, WholeProjectTask, Workspace } from '@domain/projects/workspace'
import { formatDate, present } from '@domain/dates'
import { shallowRef } from 'vue'
import { dotted } from '@/common/filters'
import { membersOnly } from '@/common/login'
import { http } from '@/common/service'
import { useHeadPicture } from '@/components/headPicture'
import { Refused } from '@/platform/faults'
import { onShow, openPage, usePage, useQuery } from '@/platform/pages'

declare module '@/platform/storage' {
  interface Keys {
    /** Where the papers of homework are mailed to: the address of the application. */
    projectApplyEmail: string
  }
}

interface TaskLook {
  icon: string
  /** Where it is done; the tasks' own pages get `linkId` and `taskId`. */
  page: string
  /** What a row says before the name, its counts and its button. */
  verb?: string
  count?: (left: number, done: number) => string
  button?: string
}

const own = '/pages/projectmanage/'
const meeting = {
  icon: 'i-tabler-calendar-event',
  page: `${own}taskList`,
  verb: '参加',
  count: (left: number, done: number) => `共${left + done}节，已学习${done}节`,
  button: '查日程',
}
const service = {
  page: `${own}reservationService`,
  verb: '预约',
  count: (left: number, done: number) => `待预约${left}次，已预约${done}次`,
  button: '去预约',
}

const looks: Record<number, TaskLook> = {
  1: {
    icon: 'i-tabler-player-play',
    page: `${own}onlineCourse`,
    verb: '观看',
    count: (left, done) => `待观看${left}节，已观看${done}节`,
    button: '去观看',
  },
  2: meeting,
  3: meeting,
  4: meeting,
  5: { icon: 'i-tabler-mood-search', page: '/pages/personality/info' },
  7: { icon: 'i-tabler-file-pencil', ...service },
  8: {
    icon: 'i-tabler-pencil',
    page: `${own}practicalTasks`,
    verb: '做',
    count: (left, done) => `待做${left}项，已完成${done}项`,
    button: '去完成',
  },
  11: { icon: 'i-tabler-certificate', page: '' },
  12: { icon: 'i-tabler-notes', page: `${own}learningMaterials` },
  13: { icon: 'i-tabler-help-hexagon', page: `${own}projectQuestion` },
  14: { icon: 'i-tabler-apps', page: `${own}software` },
  15: { icon: 'i-tabler-book', page: `${own}books` },
  16: { icon: 'i-tabler-message-plus', page: '/pages/community/publishInterview' },
  18: { icon: 'i-tabler-messages', ...service },
  19: { icon: 'i-tabler-microphone', page: '/pages/mockInterview/index' },
  20: { icon: 'i-tabler-sparkles', page: '/pages/interview/aiIndex' },
  22: { icon: 'i-tabler-crown', page: '/pages/user/member/cvMemberEquity?index=1' },
  23: { icon: 'i-tabler-briefcase', page: '/pages/user/member/courseEquity?index=0' },
}
export const lookOf = (taskId: number) => looks[taskId]

/** What stands in one place of a workspace: 0 its tasks, 1 its tools, 2 features of the app. */
export const tasksAt = (place: ProjectTask['showPosition'], tasks: ProjectTask[]) =>
  tasks.filter(({ showPosition, taskId }) => showPosition === place && looks[taskId])

/** What came with a project beside its lessons. */
export const benefitsIn = (tasks: ProjectTask[]) => tasks.filter(({ taskId, ifAdd, showPosition }) =>
  ifAdd && looks[taskId] && (showPosition === 2 || [1, 7, 18].includes(taskId)))

/** How the pages of a workspace name it to one another. */
export interface Way { projectType: string, applyId: string | number, applyNo: string }

/** Questions are about a term, a project or a package: that names them in place of the workspace. */
function aboutOf({ projectType, applyId }: Way, { projectTermId, campProjectId }: Workspace) {
  if (projectType === '2')
    return { applyId: campProjectId, linkId: applyId }
  return { applyId, linkId: projectType === '1' ? applyId : projectTermId }
}

export function openTask({ projectType, linkId, taskId }: ProjectTask, way: Way, workspace: Workspace) {
  const { page } = looks[taskId]
  return page.startsWith(own)
    ? openPage(page, { projectType, linkId, taskId, applyId: way.applyId, ...taskId === 13 && aboutOf(way, workspace) })
    : openPage(page)
}

export const lessonStates: Record<ProjectLesson['ifEnd'], { name: string, tone: string }> = {
  [-1]: { name: '已结束', tone: 'text-ink-faint' },
  0: { name: '待开始', tone: 'text-ink-faint' },
  1: { name: '进行中', tone: 'text-[#12734C]' },
  2: { name: '即将开始', tone: 'text-accent' },
}

/** Late homework is still read. */
export function dueText(gmtDue?: string) {
  if (!gmtDue)
    return ''
  const today = formatDate(present())
  return gmtDue === today ? '今天截止' : `${dotted(gmtDue)} 截止${gmtDue < today ? '，仍可补交' : ''}`
}

/**
 * Loads what only those see who take part. Whoever doesn't any more reads that in place of what stood there. All these
 * pages begin with the same picture.
 */
export function forParticipants<T>(load: () => Promise<T>) {
  const page = usePage()
  useHeadPicture()
  return () => load().catch((fault) => {
    throw fault instanceof Refused ? new Refused(fault.message, fault.code, page) : fault
  })
}

/** The task that a page is about, asked anew each time one comes back to it. */
export function useTask() {
  const { projectType = '0', linkId = '', taskId = '', applyId = '' } = useQuery()
  void membersOnly()
  const task = shallowRef<WholeProjectTask>()
  const load = forParticipants(async () =>
    (task.value = (
      await http.get('app/project/projectadmittask/getProjectManageInfoByTaskId', {
        projectType: Number(projectType) as ProjectType,
        linkId,
        taskId,
      })
    ).projectAdmitTask))
  onShow(load)
  return { task, projectType, linkId, taskId, applyId, load }
}
