import type { Resume } from '@domain/records'
import type { ExportPlace } from '@domain/resumes/exports'
import type { Reply } from '@/common/service'
import { API_GET_RESUMEIMGREVIEWVDOWN2, API_GET_RESUMETOPDFAPPV3, FILE_URL } from '@/common/config'
import { allowed } from '@/common/money/memberGate'
import { accepted, http } from '@/common/service'
import { toast, waitFor } from '@/platform/dialogs'
import { download } from '@/platform/files'

/** What the server answers when it has made a file. */
export interface MadeFile { url: string, name: string }

/** Whether the server agreed. A refusal that a membership would lift offers one. */
function granted(reply: Reply) {
  if (reply.code === 403)
    void allowed(reply.msg)
  return reply.code !== 403 && accepted(reply)
}

async function take(path: string, params: Record<string, string | number>, note: string) {
  await waitFor('简历生成中', async () => {
    const file = await http.get<MadeFile>(path, params)
    if (!granted(file))
      return
    await download(FILE_URL + file.url, file.name)
    toast(note)
  })
}

/** `cvDownloadSizeType` 0 is A4, 1 is Letter. */
export const downPdf = ({ id }: Pick<Resume, 'id'>, from: ExportPlace, cvDownloadSizeType: number | string = 0) =>
  take(`${API_GET_RESUMETOPDFAPPV3}/${id}`, { resumeId: id, from, cvDownloadSizeType }, '简历下载成功')

export const saveImg = ({ id }: Pick<Resume, 'id'>, from: ExportPlace) =>
  take(API_GET_RESUMEIMGREVIEWVDOWN2, { resumeId: id, from }, '简历图片已下载')

interface Conversion { response: { result: { token: string, status: string, fileurl: string, name: string } } }

const pause = (ms: number) => new Promise(done => setTimeout(done, ms))

/** Has a Word document written, and asks for it until it is ready. */
export async function downWord({ id }: Pick<Resume, 'id'>, from: ExportPlace) {
  await waitFor('下载中...', async () => {
    const start = await http.get<Conversion>(`ignore/toPdf/resumeToWord/v2/${id}`, { from })
    if (!granted(start))
      return
    for (let wait = 200; ; wait = 1000) {
      await pause(wait)
      const reply = await http.get<Conversion>(`ignore/toPdf/downWordResume/${start.response.result.token}`)
      const { status, fileurl, name } = reply.response.result
      if (status === 'Doing')
        continue
      if (status !== 'Done')
        return toast('下载失败，请稍后重试')
      await download(FILE_URL + fileurl, name)
      return toast('简历下载成功')
    }
  })
}
