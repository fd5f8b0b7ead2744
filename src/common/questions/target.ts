import type { Payment } from '@domain/making'
import { predictionFault } from '@domain/questions/prediction'
import { resumeDigest } from '@domain/resumes/resumeDigest'
import { isLoggedIn } from '@/common/login'
import { http } from '@/common/service'
import { ask } from '@/platform/dialogs'
import { ConnectionFault, Refused } from '@/platform/faults'
import { openPage, useNavigation } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { choosePayment } from './payment'

/** What the questions are predicted for, as its form keeps it on the device. */
export interface InterviewTarget {
  interviewType: string
  /** 1 a job, 2 a school. */
  interviewTypeIndex: 1 | 2
  chooseCvId: number | string
  chooseCvName: string
  /** The resume as one text. */
  resumeInfo: string
  interviewCompanyName: string
  interviewJobId: number | string
  interviewJobName: string
  interviewWorkYear: string
  interviewJobDescription: string
  interviewSchoolName: string
  interviewFurtherType: string
  interviewSchoolDescription: string
  interviewLang: boolean
}

/** A job whose description is being written, and the text so far. */
interface DescribedJob {
  jobId: number | string
  jobName: string
  companyName: string
  workYear: string
  text: string
  /** What was made for it last. */
  made?: string
}

declare module '@/platform/storage' {
  interface Keys {
    'interviewGenerate': Partial<InterviewTarget>
    'describedJob': DescribedJob
    /** A set that was ordered without an answer. The same wish again means this one, which is paid once. */
    'draft.orderedQuestions': { said: string, id: number, payment: Payment }
  }
}

/** Opens the page that describes this job. What was written for the same one and never taken over is there again. */
export function describeJob(page: string, job: DescribedJob) {
  const last = storage.get('describedJob')
  const isSame = last && JSON.stringify({ ...last, text: '', made: undefined }) === JSON.stringify({ ...job, text: '' })
  storage.set('describedJob', { ...job, ...isSame && { made: last.made, text: job.text || last.text } })
  return openPage(page)
}

export const newTarget: InterviewTarget = {
  interviewType: '求职面试',
  interviewTypeIndex: 1,
  chooseCvId: '',
  chooseCvName: '',
  resumeInfo: '',
  interviewCompanyName: '',
  interviewJobId: '',
  interviewJobName: '',
  interviewWorkYear: '',
  interviewJobDescription: '',
  interviewSchoolName: '',
  interviewFurtherType: '',
  interviewSchoolDescription: '',
  interviewLang: false,
}

/** What still has to be filled in. */
export function missingOf(target: InterviewTarget) {
  const fields = target.interviewTypeIndex === 1
    ? [['interviewCompanyName', '目标企业'], ['interviewJobName', '岗位名称'], ['interviewWorkYear', '工作经验'], ['interviewJobDescription', '岗位描述']] as const
    : [['interviewSchoolName', '目标院校'], ['interviewFurtherType', '升学阶段']] as const
  const missing = fields.filter(([field]) => !target[field].trim()).map(([, name]) => name)
  return missing.length ? `请先完善${missing.join('、')}` : ''
}

/** The resume that was chosen; nothing where it was deleted since. */
async function chosenResume(id: number | string) {
  if (!id)
    return
  try {
    return (await http.get('app/cv/getCvInfo', { id })).resume
  }
  catch (fault) {
    if (!(fault instanceof Refused) || fault.code !== 404)
      throw fault
  }
}
/** The same as one text, for whoever asks about it. */
export const resumeInfoOf = async (id: number | string) => resumeDigest((await chosenResume(id))?.info[0])

/** Drops the resume that a form remembers, where it was deleted since. */
export async function forgetDeleted(target: Pick<InterviewTarget, 'chooseCvId' | 'chooseCvName'>) {
  if (!target.chooseCvId || !isLoggedIn())
    return
  const { list } = await http.get('app/getMyResumeList')
  if (!list.some(({ id }) => id === Number(target.chooseCvId)))
    Object.assign(target, { chooseCvId: '', chooseCvName: '' })
}

const ordered = 'draft.orderedQuestions'

/** Whoever reads a set has it, though its order got no answer: the same wish again means another one. */
export function hasArrived(id: number) {
  const last = storage.get(ordered)
  if (last && last.id === id)
    storage.remove(ordered)
}

/** Has questions made, and answers the id of their set; nothing where the user declines or can't pay. */
export async function generateInterview(target: InterviewTarget) {
  const { isHere } = useNavigation()
  const said = JSON.stringify(target)
  const last = storage.get(ordered)
  const before = last && last.said === said ? last : undefined
  const resume = await chosenResume(target.chooseCvId)
  if (!isHere())
    return
  const fault = resume && predictionFault(resume)
  // Before anybody buys points for it.
  if (fault) {
    if (await ask(fault, { yes: '去修改', no: '知道了' }))
      void openPage('/pages/cv/home', { cvId: resume.id })
    return
  }
  const payment = before?.payment ?? await choosePayment('prediction')
  if (!payment)
    return
  const forJob = target.interviewTypeIndex === 1
  const resumeInfo = target.resumeInfo || resumeDigest(resume?.info[0])
  const wanted = {
    interviewType: target.interviewTypeIndex,
    companyName: forJob ? target.interviewCompanyName : target.interviewSchoolName,
    jobId: forJob ? target.interviewJobId : '',
    jobName: forJob ? target.interviewJobName : '',
    workYear: forJob ? target.interviewWorkYear : target.interviewFurtherType,
    jobDescription: forJob ? target.interviewJobDescription : target.interviewSchoolDescription,
    resumeId: target.chooseCvId,
    resumeName: target.chooseCvName,
    resumeInfo,
    interviewLang: target.interviewLang,
  }
  const id = before?.id ?? (await http.post('app/project/interviewinfo/generateInterviewRecord', wanted)).id
  storage.set(ordered, { said, id, payment })
  try {
    await http.post('app/project/interviewinfo/generateInterviewV4', { ...wanted, id, ...payment })
  }
  catch (fault) {
    if (!(fault instanceof ConnectionFault))
      storage.remove(ordered)
    throw fault
  }
  storage.remove(ordered)
  return id
}
