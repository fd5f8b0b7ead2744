/*
 * Turns a user's resumes into PDF, PNG and Word files and answers with the URL under which each
 * can be fetched. Downloads run through `counted`, which stores a row before the file is made and
 * takes it back if making fails; previews and attachments skip the count. PDFs and pictures are
 * made while the request waits, whereas a Word document is built in the background: one route
 * starts a job and returns a token, and a second one is polled with that token.
 */
import type { Stored, User } from '@domain/records'
import type { Area, Call } from '../api'
import type { Printed } from '../services/printer'
import { randomUUID } from 'node:crypto'
import { formatDate } from '@domain/dates'
import { withoutWord } from '@domain/exports'
import { fileName } from '@domain/fileName'
import { refusals } from '@domain/memberships'
import { resumeTree } from '@domain/resume/tree'
import { isEmail } from '@domain/validators'
import { Refusal } from '../api'

/** A file that a user took along, by its day. */
interface Download extends Stored { userId: number, day: string }

interface WordJob { userId: number, result: { status: 'Doing' | 'Done' | 'Failed', fileurl?: string, name?: string } }

export const exports: Area = ({ get, post }, { now, store, resumes, files, printer, outbox }) => {
  const downloads = store.records<Download>('download')

  // Ids arrive straight from a path, query or body, hence `unknown`. Each goes through
  // `resumes.owned` together with the user before the resume is loaded.
  const printed = (id: unknown, user: User): Printed => {
    const resume = resumes.whole(resumes.owned(id, user))
    return { resume, basic: resumes.basic(resume.id) }
  }

  // Rows are matched by their day string, so the count is back at zero once the date changes,
  // without any reset.
  const today = (user: User) => downloads.count({ userId: user.id, day: formatDate(now()) })

  /**
   * Counts a file unless making it fails. The export sheet has a daily limit and refuses what is for members, the
   * download pages do neither.
   */
  async function counted<Result>({ user, query, params }: Call, make: () => Promise<Result>) {
    // The PDF route has the id in its path, the picture route in its query. The daily limit is
    // only looked at if `look` found nothing to refuse.
    const refusal = query.from === 'sheet'
      && (refusals.look(user, resumes.owned(params.id ?? query.resumeId, user)) ?? refusals.download(user, today(user)))
    if (refusal)
      throw new Refusal(refusal, 403)
    // Inserted before the file is made, so that a second request arriving in the meantime already
    // finds this row in `today`.
    const { id } = downloads.insert({ userId: user.id, day: formatDate(now()) })
    try {
      // The `await` matters: a bare `return make()` would leave the `try` before the promise
      // rejects, and a failed file would stay counted.
      return await make()
    }
    catch (fault) {
      downloads.remove({ id })
      throw fault
    }
  }

  get('app/checkCvDownNum', ({ user }) => ({ ifDown: !refusals.download(user, today(user)) }))

  get('app/ignore/toPdf/resumeToPdfApp/V3/:id', call => counted(call, async () => {
    const source = printed(call.params.id, call.user)
    // Only the number 1 selects Letter. A missing parameter becomes NaN and gives A4.
    const pdf = await printer.pdf(source, Number(call.query.cvDownloadSizeType) === 1 ? 'Letter' : 'A4')
    return lent(source, '.pdf', pdf, call.user)
  }))

  get('ignore/toPdf/app/resumeImgReviewDown/v3', call => counted(call, () => picture(call)))

  async function picture({ user, query }: Call) {
    const source = printed(query.resumeId, user)
    return lent(source, '.png', await printer.picture(source), user)
  }
  // What the download pages show is no download.
  get('ignore/toPdf/app/resumeImgReview', picture)
  get('ignore/toPdf/app/resumeImgReview/v2', picture)

  function lent({ resume }: Printed, type: string, bytes: Uint8Array, user: User) {
    const { url, name } = files.lend(bytes, fileName(resume.resumeName) + type, user)
    return { url, name }
  }

  /** A PDF that stays, to be sent to someone. */
  async function attachment(id: unknown, user: User) {
    const source = printed(id, user)
    return files.keep(await printer.pdf(source), `${fileName(source.resume.resumeName)}.pdf`, user)
  }
  // `cvName` carries the URL of the kept file, not its name.
  const toSend = async ({ params, user }: Call) => ({ cvName: (await attachment(params.id, user)).url })
  get('app/ignore/toPdf/resumeToPdfTemp/V3/:id', toSend)
  get('app/ignore/toPdf/resumeToPdfTemp/:id', toSend)
  get('ignore/toPdf/resumeToPdfTemp/:id', toSend)

  post('app/email/sendemail/sendCvToEmail', async ({ user, body: { resumeId, receivedBy } }) => {
    if (!isEmail(String(receivedBy ?? '')))
      throw new Refusal('请输入正确的邮箱地址')
    const { url, name } = await attachment(resumeId, user)
    // The subject is the file name without its ending: "cv.pdf" is mailed as "cv".
    outbox.mail(receivedBy, name.replace(/\.pdf$/, ''), '您好，附件是我的简历，请查收。', [{ url, name }])
  })

  // Shared by the two Word routes and held in memory, so a restart forgets the jobs and their
  // tokens then answer Failed.
  const jobs = new Map<string, WordJob>()

  async function word({ resume, basic }: Printed, user: User) {
    const { wordOf } = await import('../services/word')
    const bytes = await wordOf(resumeTree(resume, basic, { mode: 'print' })!, await printer.scenery({ resume, basic }))
    const { url, name } = files.lend(bytes, `${fileName(resume.resumeName)}.docx`, user)
    return { fileurl: url, name }
  }

  get('ignore/toPdf/resumeToWord/v2/:id', ({ user, params, query }) => {
    const source = printed(params.id, user)
    const refusal = refusals.word(user)
    if (refusal)
      throw new Refusal(refusal, 403)
    // The download sheet and the pages have separate lists, so a template may be refused in one
    // and allowed in the other.
    if (withoutWord[query.from === 'sheet' ? 'sheet' : 'page'].includes(source.resume.styleId))
      throw new Refusal('此模板暂不支持下载Word格式,请切换其他模板！')

    const token = randomUUID()
    const job: WordJob = { userId: user.id, result: { status: 'Doing' } }
    jobs.set(token, job)
    // Not awaited, so the token is returned at once. The second callback turns a failure into a
    // status that the next poll reports, instead of an unhandled rejection.
    word(source, user).then(made => job.result = { ...made, status: 'Done' }, (fault) => {
      console.error('no Word document:', fault)
      job.result = { status: 'Failed' }
    })
    return { response: { result: { token } } }
  })

  get('ignore/toPdf/downWordResume/:token', ({ user, params: { token } }) => {
    const job = jobs.get(token)
    // An unknown token gives undefined here, so it gets the same answer as a job of another user.
    // Below this check the job exists.
    if (job?.userId !== user.id)
      return { response: { result: { status: 'Failed' } } }
    // A finished result is handed out once. `job` still holds it for this answer, but another poll
    // with the same token gets Failed.
    if (job.result.status !== 'Doing')
      jobs.delete(token)
    return { response: { result: job.result } }
  })
}
