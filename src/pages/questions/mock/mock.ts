import type { Payment } from '@domain/making'
import { isLoggedIn } from '@/common/login'
import { newId } from '@/common/sendOnce'
import { http } from '@/common/service'
import { loadSession } from '@/common/session'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'

/** What the next interview is for, as its pages hand it on. */
export interface MockTarget {
  id: string
  /** 0 questions of the bank, 1 of a company's exam set, 2 for a job of one's own. */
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
  /** What it was paid with, or may have been. */
  payment?: Payment
}

declare module '@/platform/storage' {
  interface Keys {
    /** The form for a job of one's own, which outlives interviews for others. */
    mockInterview: MockTarget
    nextMock: MockTarget
    /** The job to which the list of jobs is narrowed down, with those close to it. */
    mockInterviewScreenJob: { jobId: number | '', jobName: string }
    /** Who has shared the interviews with this user, and whom a finished one would help. */
    shareMockIntUserId: string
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

const said = (target: MockTarget) => JSON.stringify({ ...target, id: '', interviewerSex: 0, payment: undefined })

/** Whether it was held on another device. */
const isBegun = ({ id: mockInterviewId }: MockTarget) =>
  http.get('app/project/interviewmockinfo/getMockInterviewInfo', { mockInterviewId }).then(
    ({ interviewMockInfo }) => interviewMockInfo.interviewMockGenerateList.some(({ answer }) => answer),
    () => false,
  )

/** Where the last one may be paid and its room wasn't entered, the same once more is that interview. */
export async function startMock(target: Partial<MockTarget>) {
  const next: MockTarget = { ...newMock, ...target, id: newId(), interviewerSex: Math.random() < 0.5 ? 0 : 1 }
  const last = storage.get('nextMock')
  if (!last || !last.payment || said(last) !== said(next) || await isBegun(last))
    storage.set('nextMock', next)
  await openPage('/pages/mockInterview/note')
}

/** Whoever came by a friend's invitation is told where their interview wouldn't help any more. */
export async function checkIfHelp(tell: (text: string) => void) {
  const inviteUserId = storage.get('inviteMockIntUserId')
  if (!inviteUserId || !isLoggedIn())
    return
  // Whoever tries their own invitation out has helped nobody.
  if (inviteUserId === (await loadSession()).userDesId)
    return storage.remove('inviteMockIntUserId')
  const { helpStatus } = await http.get('app/project/interviewmockinfo/checkIfHelp', { inviteUserId })
  if (!helpStatus)
    return
  storage.remove('inviteMockIntUserId')
  tell(helpStatus === 1 ? '您已经完成模拟面试助力' : '您已经帮助此用户完成模拟面试助力')
}
