import type { Payment } from '@domain/aiPayment'
import { predictionError } from '@domain/questions/prediction'
import { resumeDigest } from '@domain/resumes/resumeDigest'
import { isLoggedIn } from '@/common/login'
import { http } from '@/common/service'
import { ask } from '@/platform/dialogs'
import { ConnectionError, Refused } from '@/platform/errors'
import { openPage, useNavigation } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { choosePayment } from './payment'

/** The form for predicting questions, as stored on the device. */
export interface InterviewTarget {
  interviewType: string
  /** 1: for a job, 2: for a school. */
  interviewTypeIndex: 1 | 2
  chooseCvId: number | string
  chooseCvName: string
  /** The resume as plain text. */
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
  /** The job description that was generated last. */
  made?: string
}

declare module '@/platform/storage' {
  interface Keys {
    'interviewGenerate': Partial<InterviewTarget>
    'describedJob': DescribedJob
    /**
     * A request for questions whose response was lost. `said` is its form as JSON: a retry with the same form isn't
     * paid again.
     */
    'draft.orderedQuestions': { said: string, id: number, payment: Payment }
  }
}

/** Opens the page for writing a job description, with the unsaved text if there is one for the same job. */
export function openJobDescription(page: string, job: DescribedJob) {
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

/** An error message with the fields that are still empty, or ''. */
export function missingOf(target: InterviewTarget) {
  const fields = target.interviewTypeIndex === 1
    ? [['interviewCompanyName', '目标企业'], ['interviewJobName', '岗位名称'], ['interviewWorkYear', '工作经验'], ['interviewJobDescription', '岗位描述']] as const
    : [['interviewSchoolName', '目标院校'], ['interviewFurtherType', '升学阶段']] as const
  const missing = fields.filter(([field]) => !target[field].trim()).map(([, name]) => name)
  return missing.length ? `请先完善${missing.join('、')}` : ''
}

/** Loads the chosen resume. Returns `undefined` if it was deleted. */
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
/** The chosen resume as plain text. */
export const resumeTextOf = async (id: number | string) => resumeDigest((await chosenResume(id))?.info[0])

/** Removes the resume from a form if it was deleted. */
export async function forgetDeleted(target: Pick<InterviewTarget, 'chooseCvId' | 'chooseCvName'>) {
  if (!target.chooseCvId || !isLoggedIn())
    return
  const { list } = await http.get('app/getMyResumeList')
  if (!list.some(({ id }) => id === Number(target.chooseCvId)))
    Object.assign(target, { chooseCvId: '', chooseCvName: '' })
}

const pendingKey = 'draft.orderedQuestions'

/** Call this when a set of questions is shown. The next request with the same form then creates another set. */
export function markReceived(id: number) {
  const last = storage.get(pendingKey)
  if (last && last.id === id)
    storage.remove(pendingKey)
}

/** Requests a set of questions and returns its id, or `undefined` if the user declines or can't pay. */
export async function generateQuestions(target: InterviewTarget) {
  const { isHere } = useNavigation()
  const content = JSON.stringify(target)
  const last = storage.get(pendingKey)
  const pending = last && last.said === content ? last : undefined
  const resume = await chosenResume(target.chooseCvId)
  if (!isHere())
    return
  const fault = resume && predictionError(resume)
  // Checks the resume before the payment, so that users don't buy points in vain.
  if (fault) {
    if (await ask(fault, { yes: '去修改', no: '知道了' }))
      void openPage('/pages/cv/home', { cvId: resume.id })
    return
  }
  const payment = pending?.payment ?? await choosePayment('prediction')
  if (!payment)
    return
  const forJob = target.interviewTypeIndex === 1
  const resumeInfo = target.resumeInfo || resumeDigest(resume?.info[0])
  const fields = {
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
  const id = pending?.id ?? (await http.post('app/project/interviewinfo/generateInterviewRecord', fields)).id
  storage.set(pendingKey, { said: content, id, payment })
  try {
    await http.post('app/project/interviewinfo/generateInterviewV4', { ...fields, id, ...payment })
  }
  catch (fault) {
    if (!(fault instanceof ConnectionError))
      storage.remove(pendingKey)
    throw fault
  }
  storage.remove(pendingKey)
  return id
}
