import type { Payment } from '@domain/aiPayment'
import { isLoggedIn } from '@/common/login'
import { newId } from '@/common/sendOnce'
import { http } from '@/common/service'
import { loadSession } from '@/common/session'
import { toast } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'

/** The settings of a new interview. */
export interface MockTarget {
  id: string
  /** What the questions are for. 0: a job, 1: a job at a certain company, 2: the user's own target. */
  interviewType: 0 | 1 | 2
  jobId: number | string
  jobName: string
  interviewWorkYear: string
  interviewJobDescription: string
  interviewCompanyName: string
  interviewCompanyId: number | string
  interviewerSex: 0 | 1
  interviewLang: boolean
  chooseCvId: number | string
  chooseCvName: string
  /** How the interview was paid. If the response was lost, the payment may have failed. */
  payment?: Payment
}

declare module '@/platform/storage' {
  interface Keys {
    /** The form for the user's own target. */
    mockInterview: MockTarget
    /** The interview that was prepared last, until it begins. */
    nextMock: MockTarget
    /** The job by which the list of jobs is filtered. */
    mockInterviewScreenJob: { jobId: number | '', jobName: string }
    /** The user who has shared the page. */
    shareMockIntUserId: string
    /** The friend who gets AI points when this user finishes an interview. */
    inviteMockIntUserId: string
    mockInterviewSearchHistoryList: string[]
  }
}

export const newMock: MockTarget = {
  id: '',
  interviewType: 2,
  jobId: '',
  jobName: '',
  interviewWorkYear: '',
  interviewJobDescription: '',
  interviewCompanyName: '',
  interviewCompanyId: '',
  interviewerSex: 0,
  interviewLang: false,
  chooseCvId: '',
  chooseCvName: '',
}

const settingsOf = (target: MockTarget) => JSON.stringify({ ...target, id: '', interviewerSex: 0, payment: undefined })

/** Whether any question of the interview has been answered, maybe on another device. */
const hasAnswers = ({ id: mockInterviewId }: MockTarget) =>
  http.get('app/project/interviewmockinfo/getMockInterviewInfo', { mockInterviewId }).then(
    ({ interviewMockInfo }) => interviewMockInfo.interviewMockGenerateList.some(({ answer }) => answer),
    () => false,
  )

/** Prepares an interview. Reuses one with the same settings that is paid but hasn't begun. */
export async function startMock(target: Partial<MockTarget>) {
  const next: MockTarget = { ...newMock, ...target, id: newId(), interviewerSex: Math.random() < 0.5 ? 0 : 1 }
  const last = storage.get('nextMock')
  if (!last || !last.payment || settingsOf(last) !== settingsOf(next) || await hasAnswers(last))
    storage.set('nextMock', next)
  // The user may have signed in since the invitation was last checked.
  await checkInvitation(text => toast(text, 3000))
  await openPage('/pages/mockInterview/note')
}

/** Tells users who have followed a friend's invitation if their interview earns the friend no points. */
export async function checkInvitation(show: (text: string) => void) {
  const inviteUserId = storage.get('inviteMockIntUserId')
  if (!inviteUserId || !isLoggedIn())
    return
  // Users may have opened their own invitation.
  if (inviteUserId === (await loadSession()).userDesId)
    return storage.remove('inviteMockIntUserId')
  const { helpStatus } = await http.get('app/project/interviewmockinfo/checkIfHelp', { inviteUserId })
  if (!helpStatus)
    return
  storage.remove('inviteMockIntUserId')
  show(helpStatus === 1 ? '您已经完成模拟面试助力' : '您已经帮助此用户完成模拟面试助力')
}
