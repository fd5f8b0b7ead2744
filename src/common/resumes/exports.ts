import type { CallParams } from '@domain/calls'
import type { Resume } from '@domain/records'
import type { ExportPlace } from '@domain/resumes/exports'
import type { OpenPage } from '@/platform/stack'
import { refusals } from '@domain/money/memberships'
import { refuseWordExport } from '@domain/resumes/exports'
import { FILE_URL } from '@/common/config'
import { allowed, offerMembership } from '@/common/money/memberGate'
import { isUnanswered } from '@/common/sendOnce'
import { fillPath, http } from '@/common/service'
import { loadSession } from '@/common/session'
import { message, toast, withSpinner } from '@/platform/dialogs'
import { ConnectionError } from '@/platform/errors'
import { download } from '@/platform/files'
import { visiblePage } from '@/platform/stack'
import { confirmSending } from './confirmSending'

/** The page that is currently exporting a file. */
let busy: OpenPage | undefined

/** Ignores further taps during an export, as each file counts towards the daily limit. */
async function oneAtATime(exportFile: () => Promise<unknown>) {
  const page = visiblePage.value
  if (busy === page)
    return
  busy = page
  try {
    await exportFile()
  }
  finally {
    busy = undefined
  }
}

type ExportedResume = Pick<Resume, 'id'> & Partial<Pick<Resume, 'resumeName' | 'styleId' | 'cvBgId'>>

/**
 * Whether the user may export a file. This is checked before they are asked to fix the resume. Only exports from
 * `ExportSheet` are limited. A retry after a lost response may exceed the daily limit.
 */
export async function mayExport({ styleId = 0, cvBgId = 0 }: ExportedResume, from: ExportPlace, address = '') {
  if (from !== 'sheet')
    return true
  const [{ user }, { ifDown }] = await Promise.all([loadSession(), http.get('app/checkCvDownNum')])
  const filesToday = ifDown || isUnanswered(address) ? 0 : Infinity
  return allowed(user && (refusals.downloadDesign(user, { styleId, cvBgId }) ?? refusals.download(user, filesToday)))
}

/** Exports a file and downloads it. `fallbackPath` is for servers whose response doesn't contain a URL. */
const downloadFile = <P extends 'app/ignore/toPdf/resumeToPdfApp/V3/:id' | 'ignore/toPdf/app/resumeImgReviewDown/v3'>(
  resume: ExportedResume,
  from: ExportPlace,
  path: P,
  fields: CallParams<P>,
  fallbackPath: string,
  note: string,
) => oneAtATime(async () => {
  const { id, resumeName = '简历' } = resume
  const { address } = fillPath(path, fields)
  if (!await mayExport(resume, from, address) || !await confirmSending([id], { isDownload: true }))
    return
  await withSpinner('简历生成中', async () => {
    const save = (made: unknown) => {
      const { url = fallbackPath, name = resumeName + fallbackPath.slice(fallbackPath.lastIndexOf('.')) } = made as { url?: string, name?: string }
      return download(FILE_URL + url, name)
    }
    if (await http.generateFile(path, fields, save).catch(offerMembership))
      toast(note)
  })
})

/** `cvDownloadSizeType` 0 is A4, 1 is Letter. */
export const downPdf = (resume: ExportedResume, from: ExportPlace, cvDownloadSizeType: number | string = 0) =>
  downloadFile(resume, from, 'app/ignore/toPdf/resumeToPdfApp/V3/:id', { id: resume.id, from, cvDownloadSizeType }, `app_cv_pdf/${resume.id}.pdf`, '简历下载成功')

export const saveImg = (resume: ExportedResume, from: ExportPlace) =>
  downloadFile(resume, from, 'ignore/toPdf/app/resumeImgReviewDown/v3', { resumeId: resume.id, from }, `resume/html2img/${resume.id}.png`, '简历图片已下载')

const pause = (ms: number) => new Promise(done => setTimeout(done, ms))

/** The file's URL with our own host: behind a proxy, the server may not know its public host name. */
const addressOf = (fileurl: string) => new URL(fileurl.split('/file/images/').at(-1)!, FILE_URL).href

/** Requests a Word document, and polls until it is ready. */
export const downWord = ({ id, resumeName = '简历' }: ExportedResume, from: ExportPlace) => oneAtATime(async () => {
  const [{ user }, { resume }] = await Promise.all([loadSession(), http.get('app/cv/getCvInfo', { id })])
  const refusal = refuseWordExport(resume.styleId, from)
  // Checked before users are offered a membership, so that they don't buy one in vain.
  if (refusal)
    return message(refusal)
  if (!await allowed(user && refusals.word(user)) || !await confirmSending([id], { isDownload: true }))
    return
  await withSpinner('下载中...', async () => {
    const start = await http.get('ignore/toPdf/resumeToWord/v2/:id', { id, from }).catch(offerMembership)
    if (!start)
      return
    let failures = 0
    for (let wait = 200; ; wait = 1000) {
      await pause(wait)
      const reply = await http.get('ignore/toPdf/downWordResume/:token', { token: start.response.result.token }).catch((fault) => {
        // Polling can continue: the next request gets the same response.
        if (!(fault instanceof ConnectionError) || ++failures > 5)
          throw fault
      })
      if (!reply)
        continue
      const { status, fileurl = '', name = `${resumeName}.docx` } = reply.response.result
      if (status === 'Doing')
        continue
      if (status !== 'Done')
        return toast('下载失败，请稍后重试')
      await download(addressOf(fileurl), name)
      return toast('简历下载成功')
    }
  })
})
