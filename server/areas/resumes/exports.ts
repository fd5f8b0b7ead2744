import type { Stored, User } from '@domain/records'
import type { Area, Call } from '../../api'
import { formatDate } from '@domain/dates'
import { refusals } from '@domain/money/memberships'
import { resumeFileName } from '@domain/resumes/fileName'
import { isEmail } from '@domain/validators'
import { Refusal, refuseIf } from '../../refusals'

/** A file that a user has downloaded, with its day. */
interface Download extends Stored { userId: number, day: string }

declare module '../../store' {
  interface Kinds {
    download: Download
  }
}

/** Resumes as PDF or as a picture, to download or to send. */
export const exports: Area = (
  { get, waiting },
  { now, store, resumes, files, printer, attachments, coverLetters, outbox, idempotency },
) => {
  const downloads = store.records('download')
  /** The owners' ids of all files that are being created. These files also count towards the daily limit. */
  const runningExports: number[] = []
  const downloadsToday = ({ id: userId }: User) =>
    downloads.count({ userId, day: formatDate(now()) }) + runningExports.filter(id => id === userId).length

  function temporaryFile(bytes: Uint8Array, fileName: string, user: User) {
    const { url, name } = files.storeTemporary(bytes, fileName, user)
    return { url, name }
  }

  /**
   * Creates a file, and counts it as a download if that succeeds. Requests from the export sheet have a daily limit,
   * and can't use settings for members only. Requests from the download pages have neither limit.
   */
  async function countDownload<Result>(
    user: User,
    resumeId: unknown,
    from: string | undefined,
    create: () => Promise<Result>,
  ) {
    if (from === 'sheet') {
      refuseIf(
        refusals.downloadDesign(user, resumes.owned(resumeId, user)) ?? refusals.download(user, downloadsToday(user)),
        403,
      )
    }
    const download = { userId: user.id, day: formatDate(now()) }
    runningExports.push(user.id)
    try {
      const result = await create()
      downloads.insert(download)
      return result
    }
    finally {
      runningExports.splice(runningExports.indexOf(user.id), 1)
    }
  }

  /** Whether a repeated call gets the same file again: only if the resume hasn't changed since. */
  function isCurrent(
    { url }: { url: string },
    { user, params, query }: { user: User, params: { id?: unknown }, query: { resumeId?: unknown } },
  ) {
    const file = files.find(url, user)
    return !!file && file.gmtCreate > resumes.owned(params.id ?? query.resumeId, user).gmtModify
  }
  for (const path of ['app/ignore/toPdf/resumeToPdfApp/V3/:id', 'ignore/toPdf/app/resumeImgReviewDown/v3'])
    idempotency.validityChecks.set(path, isCurrent)

  get('app/checkCvDownNum', ({ user }) => ({ ifDown: !refusals.download(user, downloadsToday(user)) }))

  waiting.get('app/ignore/toPdf/resumeToPdfApp/V3/:id', ({ user, params: { id }, query }) => countDownload(user, id, query.from, async () => {
    const source = resumes.toPrint(id, user)
    const pdf = await printer.pdf(source, query.cvDownloadSizeType === 1 ? 'Letter' : 'A4')
    return temporaryFile(pdf, resumeFileName(source, 'pdf'), user)
  }))

  waiting.get('ignore/toPdf/app/resumeImgReviewDown/v3', ({ user, query: { resumeId, from } }) => countDownload(user, resumeId, from, async () => {
    const source = resumes.toPrint(resumeId, user)
    return temporaryFile(await printer.picture(source), resumeFileName(source, 'png'), user)
  }))

  /** Previews on the download pages don't count as downloads. */
  async function review({ user, query }: Call<'ignore/toPdf/app/resumeImgReview'>) {
    return temporaryFile(await printer.preview(resumes.toPrint(query.resumeId, user)), '简历预览.webp', user)
  }
  waiting.get('ignore/toPdf/app/resumeImgReview', review)
  waiting.get('ignore/toPdf/app/resumeImgReview/v2', review)

  // Unlike downloads, PDFs for sending are kept as attachments.
  const createAttachment = async ({ params, user }: Call<'ignore/toPdf/resumeToPdfTemp/:id'>) => ({ cvName: (await attachments.print(params.id, user)).url })
  waiting.get('app/ignore/toPdf/resumeToPdfTemp/V3/:id', createAttachment)
  waiting.get('app/ignore/toPdf/resumeToPdfTemp/:id', createAttachment)
  waiting.get('ignore/toPdf/resumeToPdfTemp/:id', createAttachment)

  waiting.post('app/email/sendemail/sendCvToEmail', async ({ user, body: { receivedBy, emailTitle, attachmentList } }) => {
    if (!isEmail(receivedBy))
      throw new Refusal('请输入正确的邮箱地址')
    const packed = await attachments.pack(user, attachmentList)
    if (!packed.length)
      throw new Refusal('请添加附件')
    outbox.mail(receivedBy, emailTitle || '我的简历', coverLetters.defaultText(user, packed), {
      attachments: packed,
      from: coverLetters.sender(user, packed),
    })
  })
}
