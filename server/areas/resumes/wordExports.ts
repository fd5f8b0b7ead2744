/*
 * Turns a resume into a Word document in the background. Starting an export checks the request,
 * stores a job and answers with its token at once, while the document is still being written. The
 * second route looks the token up and returns the job's current result. Jobs live in a map in
 * memory, so a restart forgets them and their tokens then report a failure.
 */
import type { User } from '@domain/records'
import type { Area } from '../../api'
import type { PrintedResume } from '../../services/resumes/printer'
import { randomUUID } from 'node:crypto'
import { refusals } from '@domain/money/memberships'
import { refuseWordExport } from '@domain/resumes/exports'
import { resumeFileName } from '@domain/resumes/fileName'
import { userKey } from '../../http/caller'
import { wordExportLimits } from '../../limits'
import { refuseIf } from '../../refusals'
import { WorkerPool } from '../../services/workerPool'

/** How many milliseconds a finished document can be requested again, as a response may get lost. */
const keepTime = 10 * 60_000

/**
 * The result is sent to the client as it is, so anything added to it becomes visible there.
 */
interface WordJob { userId: number, until: number, result: { status: 'Doing' | 'Done' | 'Failed', fileurl?: string, name?: string } }

const writer = new WorkerPool(wordExportLimits, '这份简历太长，无法生成Word文件')

/** Resumes as Word documents. The app starts an export, and then asks for its result until it is done. */
export const wordExports: Area = ({ get }, { resumes, files, printer, store }) => {
  const jobs = new Map<string, WordJob>()

  async function write({ resume, basic }: PrintedResume, user: User, site: string) {
    // A failed layout is logged and becomes undefined, so the document is still written, only
    // without pictures.
    const layout = await printer.pageLayout({ resume, basic }).catch(fault => void console.error('Word export without pictures:', fault))
    const word = await writer.run(userKey(user), 'writeWord', { resume, basic }, layout || undefined)
    const { url, name } = files.storeTemporary(word, resumeFileName({ resume, basic }, 'docx'), user)
    return { fileurl: `${site}/file/images/${url}`, name }
  }

  get('ignore/toPdf/resumeToWord/v2/:id', ({ user, params, query, site }) => {
    const source = resumes.toPrint(params.id, user)
    refuseIf(refuseWordExport(source.resume.styleId, query.from === 'sheet' ? 'sheet' : 'page'))
    refuseIf(refusals.word(user), 403)

    const now = store.now().getTime()
    // Expired jobs are removed only when somebody starts an export, so a token can work for longer
    // than the keep time.
    jobs.forEach(({ until }, token) => until < now && jobs.delete(token))
    const token = randomUUID()
    const job: WordJob = { userId: user.id, until: now + keepTime, result: { status: 'Doing' } }
    jobs.set(token, job)
    // Deliberately not awaited. Both outcomes replace the result on the job object that the map
    // already holds, and the failure handler also keeps a rejection from going unhandled.
    write(source, user, site).then(file => job.result = { ...file, status: 'Done' }, (fault) => {
      console.error('Word export failed:', fault)
      job.result = { status: 'Failed' }
    })
    return { response: { result: { token } } }
  })

  get('ignore/toPdf/downWordResume/:token', ({ user, params: { token } }) => {
    const job = jobs.get(token)
    // An unknown token and the token of another user get the same answer as a failed export, so
    // the reply doesn't tell whether a job exists.
    return { response: { result: job?.userId === user.id ? job.result : { status: 'Failed' } } }
  })
}
