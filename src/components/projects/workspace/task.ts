import type { ProjectLesson, ProjectTask, ProjectTaskDetails, ProjectType, Workspace } from '@domain/projects/workspace'
import { currentTime, formatDate } from '@domain/dates'
import { phases, projectTypes, taskSections, workspaceTaskIds } from '@domain/projects/workspace'
import { shallowRef } from 'vue'
import { dottedDate } from '@/common/filters'
import { requireLogin } from '@/common/login'
import { http } from '@/common/service'
import { useHeadPicture } from '@/components/headPicture'
import { Refused } from '@/platform/errors'
import { onShow, openPage, usePage, useQuery } from '@/platform/pages'

declare module '@/platform/storage' {
  interface Keys {
    /** The default address for mails with homework materials. It comes from the application. */
    projectApplyEmail: string
  }
}

interface TaskLook {
  icon: string
  /** The page of the task. Pages of the workspace get `linkId` and `taskId`. */
  page: string
  /** The texts of the task in a list: the words before its name, its progress, and its button. */
  verb?: string
  count?: (left: number, done: number) => string
  button?: string
}

const workspacePages = '/pages/projectmanage/'
const meeting = {
  icon: 'i-tabler-calendar-event',
  page: `${workspacePages}taskList`,
  verb: '参加',
  count: (left: number, done: number) => `共${left + done}节，已学习${done}节`,
  button: '查日程',
}
const service = {
  page: `${workspacePages}reservationService`,
  verb: '预约',
  count: (left: number, done: number) => `待预约${left}次，已预约${done}次`,
  button: '去预约',
}

const looks: Record<number, TaskLook> = {
  [workspaceTaskIds.courses]: {
    icon: 'i-tabler-player-play',
    page: `${workspacePages}onlineCourse`,
    verb: '观看',
    count: (left, done) => `待观看${left}节，已观看${done}节`,
    button: '去观看',
  },
  [workspaceTaskIds.classroomLessons]: meeting,
  [workspaceTaskIds.onlineLessons]: meeting,
  [workspaceTaskIds.groupMeetings]: meeting,
  [workspaceTaskIds.personalityTest]: { icon: 'i-tabler-mood-search', page: '/pages/personality/info' },
  [workspaceTaskIds.resumeRevisions]: { icon: 'i-tabler-file-pencil', ...service },
  [workspaceTaskIds.homework]: {
    icon: 'i-tabler-pencil',
    page: `${workspacePages}practicalTasks`,
    verb: '做',
    count: (left, done) => `待做${left}项，已完成${done}项`,
    button: '去完成',
  },
  [workspaceTaskIds.certificate]: { icon: 'i-tabler-certificate', page: '' },
  [workspaceTaskIds.materials]: { icon: 'i-tabler-notes', page: `${workspacePages}learningMaterials` },
  [workspaceTaskIds.questions]: { icon: 'i-tabler-help-hexagon', page: `${workspacePages}projectQuestion` },
  [workspaceTaskIds.software]: { icon: 'i-tabler-apps', page: `${workspacePages}software` },
  [workspaceTaskIds.books]: { icon: 'i-tabler-book', page: `${workspacePages}books` },
  [workspaceTaskIds.interviewReport]: { icon: 'i-tabler-message-plus', page: '/pages/community/publishInterview' },
  [workspaceTaskIds.tutoring]: { icon: 'i-tabler-messages', ...service },
  [workspaceTaskIds.mockInterviews]: { icon: 'i-tabler-microphone', page: '/pages/mockInterview/index' },
  [workspaceTaskIds.interviewQuestions]: { icon: 'i-tabler-sparkles', page: '/pages/interview/aiIndex' },
  [workspaceTaskIds.resumeMembership]: { icon: 'i-tabler-crown', page: '/pages/user/member/cvMemberEquity?index=1' },
  [workspaceTaskIds.jobMembership]: { icon: 'i-tabler-briefcase', page: '/pages/user/member/courseEquity?index=0' },
}
export const taskLook = (taskId: number) => looks[taskId]

/** The tasks in a section of the workspace. */
export const tasksAt = (section: keyof typeof taskSections, tasks: ProjectTask[]) =>
  tasks.filter(({ showPosition, taskId }) => showPosition === taskSections[section] && looks[taskId])

const { courses, resumeRevisions, tutoring } = workspaceTaskIds
const includedServices: number[] = [courses, resumeRevisions, tutoring]
/** The tasks for what a project includes besides its lessons, such as tutoring. */
export const benefitsIn = (tasks: ProjectTask[]) => tasks.filter(({ taskId, ifAdd, showPosition }) =>
  ifAdd && looks[taskId] && (showPosition === taskSections.benefits || includedServices.includes(taskId)))

/** The fields by which the addresses of a workspace's pages identify the workspace. */
export interface WorkspaceIds { projectType: string, applyId: string | number, applyNo: string }

/**
 * The ids in the address of the page with participants' questions. There, `linkId` is the term of a project. Sold
 * programmes and camps have no terms, and use the workspace's `applyId` instead. For camps, `applyId` is the camp's id.
 */
function questionIds({ projectType, applyId }: WorkspaceIds, { projectTermId, campProjectId }: Workspace) {
  if (Number(projectType) === projectTypes.camp)
    return { applyId: campProjectId, linkId: applyId }
  return { applyId, linkId: Number(projectType) === projectTypes.soldProgramme ? applyId : projectTermId }
}

export function openProjectTask({ projectType, linkId, taskId }: ProjectTask, ids: WorkspaceIds, workspace: Workspace) {
  const { page } = looks[taskId]
  if (!page.startsWith(workspacePages))
    return openPage(page)
  const { applyId } = ids
  const about = taskId === workspaceTaskIds.questions && questionIds(ids, workspace)
  return openPage(page, { projectType, linkId, taskId, applyId, ...about })
}

export const lessonStates: Record<ProjectLesson['ifEnd'], { name: string, tone: string }> = {
  [phases.over]: { name: '已结束', tone: 'text-ink-faint' },
  [phases.ahead]: { name: '待开始', tone: 'text-ink-faint' },
  [phases.running]: { name: '进行中', tone: 'text-[#12734C]' },
  [phases.soon]: { name: '即将开始', tone: 'text-accent' },
}

/** The deadline of homework. It can still be handed in late. */
export function dueText(gmtDue?: string) {
  if (!gmtDue)
    return ''
  const today = formatDate(currentTime())
  return gmtDue === today ? '今天截止' : `${dottedDate(gmtDue)} 截止${gmtDue < today ? '，仍可补交' : ''}`
}

/** Loads data for participants. If the user isn't one any more, the page shows the error instead of its content. */
export function forParticipants<T>(load: () => Promise<T>) {
  const page = usePage()
  useHeadPicture()
  return () => load().catch((fault) => {
    throw fault instanceof Refused ? new Refused(fault.message, fault.code, page) : fault
  })
}

/** The task of a page. It is loaded again whenever the page is shown. */
export function useTask() {
  const { projectType = '0', linkId = '', taskId = '', applyId = '' } = useQuery()
  void requireLogin()
  const task = shallowRef<ProjectTaskDetails>()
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
