import type { Stored, User } from '@domain/records'
import type { Area, Call } from '../api'
import type { Printed } from '../services/printer'
import { formatDate } from '@domain/dates'
import { fileName } from '@domain/fileName'
import { refusals } from '@domain/memberships'
import { isEmail } from '@domain/validators'
import { Refusal } from '../api'

/** A file that a user took along, by its day. */
interface Download extends Stored { userId: number, day: string }

export const exports: Area = ({ get, post }, { now, store, resumes, files, printer, outbox }) => {
  const downloads = store.records<Download>('download')

  const printed = (id: unknown, user: User): Printed => {
    const resume = resumes.whole(resumes.owned(id, user))
    return { resume, basic: resumes.basic(resume.id) }
  }

  const today = (user: User) => downloads.count({ userId: user.id, day: formatDate(now()) })

  /** Counts a file unless making it fails. The export sheet has a daily limit, the download pages have none. */
  async function counted<Result>({ user, query }: Call, make: () => Promise<Result>) {
    const refusal = query.from === 'sheet' && refusals.download(user, today(user))
    if (refusal)
      throw new Refusal(refusal, 403)
    const { id } = downloads.insert({ userId: user.id, day: formatDate(now()) })
    try {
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
  const toSend = async ({ params, user }: Call) => ({ cvName: (await attachment(params.id, user)).url })
  get('app/ignore/toPdf/resumeToPdfTemp/V3/:id', toSend)
  get('app/ignore/toPdf/resumeToPdfTemp/:id', toSend)
  get('ignore/toPdf/resumeToPdfTemp/:id', toSend)

  post('app/email/sendemail/sendCvToEmail', async ({ user, body: { resumeId, receivedBy } }) => {
    if (!isEmail(String(receivedBy ?? '')))
      throw new Refusal('请输入正确的邮箱地址')
    const { url, name } = await attachment(resumeId, user)
    outbox.mail(receivedBy, name.replace(/\.pdf$/, ''), '您好，附件是我的简历，请查收。', [{ url, name }])
  })
}
