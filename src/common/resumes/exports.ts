import type { Sent } from '@domain/calls'
import type { Resume } from '@domain/records'
import type { ExportPlace } from '@domain/resumes/exports'
import type { OpenPage } from '@/platform/stack'
import { refusals } from '@domain/money/memberships'
import { refuseWord } from '@domain/resumes/exports'
import { API_GET_CV_INFO, API_GET_RESUMEIMGREVIEWVDOWN2, API_GET_RESUMETOPDFAPPV3, FILE_URL } from '@/common/config'
import { allowed, offerMembership } from '@/common/money/memberGate'
import { isUnanswered } from '@/common/sendOnce'
import { fillPath, http } from '@/common/service'
import { loadSession } from '@/common/session'
import { message, toast, waitFor } from '@/platform/dialogs'
import { ConnectionFault } from '@/platform/faults'
import { download } from '@/platform/files'
import { top } from '@/platform/stack'
import { mayLeave } from './mayLeave'

/** The page on which a file is being made. */
let busy: OpenPage | undefined

/** Each file counts towards those of the day: a second tap, while the first still asks, makes none. */
async function oneAtATime(make: () => Promise<unknown>) {
  const page = top.value
  if (busy === page)
    return
  busy = page
  try {
    await make()
  }
  finally {
    busy = undefined
  }
}

type Exported = Pick<Resume, 'id'> & Partial<Pick<Resume, 'resumeName' | 'styleId' | 'cvBgId'>>

/**
 * Whoever can't have a file hears that before anything is to be mended for it. The sheet alone has limits; one that was
 * made already and hasn't come is within them.
 */
export async function mayTake({ styleId = 0, cvBgId = 0 }: Exported, from: ExportPlace, address = '') {
  if (from !== 'sheet')
    return true
  const [{ user }, { ifDown }] = await Promise.all([loadSession(), http.get('app/checkCvDownNum')])
  const today = ifDown || isUnanswered(address) ? 0 : Infinity
  return allowed(user && (refusals.look(user, { styleId, cvBgId }) ?? refusals.download(user, today)))
}

/** Some servers keep each file where its resume's id leads; ours names one that nobody can guess. */
const take = <P extends typeof API_GET_RESUMETOPDFAPPV3 | typeof API_GET_RESUMEIMGREVIEWVDOWN2>(
  resume: Exported,
  from: ExportPlace,
  path: P,
  fields: Sent<P>,
  place: string,
  note: string,
) => oneAtATime(async () => {
  const { id, resumeName = '简历' } = resume
  if (!await mayTake(resume, from, fillPath(path, fields).address) || !await mayLeave([id], { toKeep: true }))
    return
  await waitFor('简历生成中', async () => {
    const save = (made: unknown) => {
      const { url = place, name = resumeName + place.slice(place.lastIndexOf('.')) } = made as { url?: string, name?: string }
      return download(FILE_URL + url, name)
    }
    if (await http.make(path, fields, save).catch(offerMembership))
      toast(note)
  })
})

/** `cvDownloadSizeType` 0 is A4, 1 is Letter. */
export const downPdf = (resume: Exported, from: ExportPlace, cvDownloadSizeType: number | string = 0) =>
  take(resume, from, API_GET_RESUMETOPDFAPPV3, { id: resume.id, from, cvDownloadSizeType }, `app_cv_pdf/${resume.id}.pdf`, '简历下载成功')

export const saveImg = (resume: Exported, from: ExportPlace) =>
  take(resume, from, API_GET_RESUMEIMGREVIEWVDOWN2, { resumeId: resume.id, from }, `resume/html2img/${resume.id}.png`, '简历图片已下载')

const pause = (ms: number) => new Promise(done => setTimeout(done, ms))

/** Behind a proxy a server may not know by which name it was reached: its own files are below ours in any case. */
const addressOf = (fileurl: string) => new URL(fileurl.split('/file/images/').at(-1)!, FILE_URL).href

/** Has a Word document written, and asks for it until it is ready. */
export const downWord = ({ id, resumeName = '简历' }: Exported, from: ExportPlace) => oneAtATime(async () => {
  const [{ user }, { resume }] = await Promise.all([loadSession(), http.get(API_GET_CV_INFO, { id })])
  const refusal = refuseWord(resume.styleId, from)
  // Nobody becomes a member for what they won't get.
  if (refusal)
    return message(refusal)
  if (!await allowed(user && refusals.word(user)) || !await mayLeave([id], { toKeep: true }))
    return
  await waitFor('下载中...', async () => {
    const start = await http.get('ignore/toPdf/resumeToWord/v2/:id', { id, from }).catch(offerMembership)
    if (!start)
      return
    let lost = 0
    for (let wait = 200; ; wait = 1000) {
      await pause(wait)
      const reply = await http.get('ignore/toPdf/downWordResume/:token', { token: start.response.result.token }).catch((fault) => {
        // The next answer says the same.
        if (!(fault instanceof ConnectionFault) || ++lost > 5)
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
