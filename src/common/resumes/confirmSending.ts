import type { Problem } from '@domain/resumes/resumeProblems'
import type { Query } from '@/platform/address'
import { withoutBorrowed } from '@domain/resumes/borrowed'
import { resumeTitle } from '@domain/resumes/fileName'
import { http } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { ask } from '@/platform/dialogs'
import { openPage, returnTo } from '@/platform/pages'
import { stack, visiblePage } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { editorOf } from './editor'
import { openSection } from './openSection'
import { loadResume } from './resumeCache'

declare module '@/platform/storage' {
  interface Keys {
    /** Problems in resumes that the user has chosen to ignore. */
    letOut: string[]
  }
}

/** Loads a resume as it is printed. `isSent` means that the app sends it, and the user doesn't just download it. */
export async function loadPrintedResume(id: number, isSent = false) {
  const [{ resume, withheld }, { cvBasicEntity: basic }, { user, userJobInfo }] = await Promise.all([
    http.get('app/cv/getCvInfo', { id }),
    http.get('app/cv/getCvBasicInfo', { resumeId: id }),
    loadSession(),
  ])
  if (!resume.ifOnline || !user)
    return { resume, basic }
  const { resumeForEmployers } = await import('@domain/resumes/resumeForEmployers')
  const ownContent = { ...withoutBorrowed(resume), ...isSent && { ifHideInfo: 0 as const } }
  return { ...resumeForEmployers({ resume: ownContent, basic }, user, userJobInfo), withheld: isSent ? withheld : [] }
}

interface SendOptions {
  /** Who receives the resumes. */
  reader?: string
  /** Whether the resume is shared as a link, which always shows the current version. */
  asLink?: boolean
  /**
   * Whether the user downloads the resume. When the app sends an online resume, it always includes the contact details.
   */
  isDownload?: boolean
  /** Whether the resumes are sent by email. The user then needs an email address for replies. */
  byMail?: boolean
  /** Another problem to mention in the dialog. */
  otherProblem?: string
}

/**
 * The online resume is a copy of another resume. If the original has changed since, asks the user whether to apply the
 * changes to the copy first. Returns false if they cancel.
 */
async function offerCorrections(ids: number[]) {
  const { user } = await loadSession()
  if (!user || !ids.includes(user.onlineCvId))
    return true
  const { ifCorrected, lost } = await http.get('app/filecollection/getMyAllFileList')
  if (!ifCorrected)
    return true
  const losses = lost.length ? `。用新的，会换掉或去掉在线简历里原来的${lost.map(name => `“${name}”`).join('、')}` : ''
  const taking = await ask(`你改过简历，在线简历里还是旧内容${losses}`, { yes: '用新的内容发出', no: '仍用旧的' })
  if (taking !== undefined)
    await http.post(taking ? 'app/cv/takeCorrections' : 'app/cv/leaveCorrections')
  return taking !== undefined
}

/**
 * Before resumes are sent, shared or downloaded, this lists all their problems in one dialog, except for those that the
 * user has ignored before. Returns whether to continue. Otherwise the first problem opens in its editor.
 */
export async function confirmSending(
  ids: (number | string | undefined)[],
  { reader = '招聘方', asLink, isDownload, byMail, otherProblem = '' }: SendOptions = {},
) {
  const resumeIds = [...new Set(ids.map(Number).filter(Boolean))]
  const isSent = !asLink && !isDownload
  if (isSent && !await offerCorrections(resumeIds))
    return false
  // Imported on demand, as it needs the parser for rich text, which lists of resumes don't.
  const { findProblems, describeProblems } = await import('@domain/resumes/resumeProblems')
  const isAnswerable = !byMail || !!(await http.get('app/email/emailbody/select')).senderEmail
  const ignored = storage.get('letOut') || []
  const keyOf = (id: number, { fault, name }: Problem) => [id, fault, name].join(' ')
  const resumes = await Promise.all(resumeIds.map(async (id) => {
    const printedResume = await loadPrintedResume(id, isSent)
    const problems = findProblems(printedResume, { forEmployers: reader === '招聘方', isAnswerable, graduationYear: session.user?.graduationYear })
      // The user may have ignored hidden contact details for a link. Before an application, they are asked every time.
      .filter(problem => (isSent && problem.fault === 'hidden') || !ignored.includes(keyOf(id, problem)))
    return { id, title: resumeTitle(printedResume.resume, printedResume.basic), problems }
  }))
  const unfinished = resumes.filter(({ problems }) => problems.length)
  // If resumes are attached, `findProblems` has already reported a missing email address.
  const unanswerable = isAnswerable || resumes.length ? [] : describeProblems([{ fault: 'unanswerable', name: '' }], reader)
  if (!unfinished.length && !otherProblem && !unanswerable.length)
    return true

  const texts = unfinished.map(({ title, problems }) =>
    [...resumes.length > 1 ? [`「${title}」`] : [], ...describeProblems(problems, reader)].join('\n'))
  const problemList = [otherProblem, ...unanswerable, ...texts].filter(Boolean).join('\n')
  const isFixing = await ask(problemList, { title: '还有地方没准备好', yes: '去修改', no: isDownload ? '仍要下载' : '仍要发出' })
  if (isFixing && unfinished.length)
    void openProblem(unfinished[0])
  else if (isFixing && !otherProblem && unanswerable.length)
    void openPage('/pages/user/set/updateEmail')
  if (isFixing === false)
    storage.set('letOut', [...ignored, ...unfinished.flatMap(({ id, problems }) => problems.map(problem => keyOf(id, problem)))])
  return isFixing === false
}

/** Opens the first problem in its editor, above the resume's page. Returns to that page if it is already open. */
async function openProblem({ id, problems }: { id: number, problems: Problem[] }) {
  const [{ fault, rowId, itemId, cvId = id }] = problems
  // Contact details are shown and hidden on the export page.
  const [path, query]: [string, Query] = problems.every(({ fault }) => fault === 'hidden')
    ? ['pages/cv/downCvV3', { resumeId: id }]
    : [editorOf(cvId), { cvId }]
  const resume = itemId ? await loadResume(cvId) : undefined
  const row = resume?.sort.find(row => row.id === rowId)
  if (!stack.some(({ route }) => route.path === path))
    void openPage(path, query)
  else if (visiblePage.value?.route.path !== path)
    await returnTo(path)
  if (row)
    void openSection(resume!, row, { itemId, ofText: fault === 'gap' })
}
