import type { Resume } from '@domain/records'
import type { ExportPlace } from '@domain/resumes/exports'
import type { OpenPage } from '@/platform/stack'
import { API_GET_RESUMEIMGREVIEWVDOWN2, API_GET_RESUMETOPDFAPPV3, FILE_URL } from '@/common/config'
import { offerMembership } from '@/common/money/memberGate'
import { http } from '@/common/service'
import { toast, waitFor } from '@/platform/dialogs'
import { download } from '@/platform/files'
import { top } from '@/platform/stack'
import { mayBePrinted } from './printable'
import { mayLeave } from './samplesLeft'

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

const take = (id: number, make: () => Promise<{ url: string, name: string }>, note: string) => oneAtATime(async () => {
  if (!await mayLeave(id) || !await mayBePrinted(id))
    return
  await waitFor('简历生成中', async () => {
    const file = await make().catch(offerMembership)
    if (!file)
      return
    await download(FILE_URL + file.url, file.name)
    toast(note)
  })
})

/** `cvDownloadSizeType` 0 is A4, 1 is Letter. */
export const downPdf = ({ id }: Pick<Resume, 'id'>, from: ExportPlace, cvDownloadSizeType: number | string = 0) =>
  take(id, () => http.get(API_GET_RESUMETOPDFAPPV3, { id, from, cvDownloadSizeType }), '简历下载成功')

export const saveImg = ({ id }: Pick<Resume, 'id'>, from: ExportPlace) =>
  take(id, () => http.get(API_GET_RESUMEIMGREVIEWVDOWN2, { resumeId: id, from }), '简历图片已下载')

const pause = (ms: number) => new Promise(done => setTimeout(done, ms))

/** Has a Word document written, and asks for it until it is ready. */
export const downWord = ({ id }: Pick<Resume, 'id'>, from: ExportPlace) => oneAtATime(async () => {
  if (!await mayLeave(id))
    return
  await waitFor('下载中...', async () => {
    const start = await http.get('ignore/toPdf/resumeToWord/v2/:id', { id, from }).catch(offerMembership)
    if (!start)
      return
    for (let wait = 200; ; wait = 1000) {
      await pause(wait)
      const reply = await http.get('ignore/toPdf/downWordResume/:token', { token: start.response.result.token })
      const { status, fileurl, name } = reply.response.result
      if (status === 'Doing')
        continue
      if (status !== 'Done')
        return toast('下载失败，请稍后重试')
      await download(FILE_URL + fileurl!, name!)
      return toast('简历下载成功')
    }
  })
})
