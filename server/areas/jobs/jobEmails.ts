/*
 * Registers the calls for cover letters, for the files that users attach, and for mails that they
 * write themselves. Letters and files are mostly left to `jobEmails` and `enclosures`, but sending
 * is put together here: the input is checked, the attachments are packed, and one transaction then
 * hands the mail to the outbox and keeps a row in `sent`. The row's `messageId` ties it to the
 * outbox, from which the list of sent mails learns what wasn't delivered.
 */
import type { Draft, EmailSendInfo, User } from '@domain/records'
import type { Area } from '../../api'
import { shortJobName } from '@domain/jobs/jobApplications'
import { letterTips } from '@domain/jobs/letters'
import { taskIds } from '@domain/money/tasks'
import { escapeHtml, isEmptyHtml } from '@domain/richText'
import { isEmail } from '@domain/validators'
import { own, Refusal, removeOwn } from '../../refusals'
import { richText } from '../../utils/richText'

/** What the receiver sees of a mail, to compare two of them. */
const contentOf = (mail: Draft<EmailSendInfo>) => JSON.stringify([
  ...[mail.receivedBy, mail.emailTitle, mail.emailBody],
  ...mail.emailAttachmentEntityList.map(({ attachmentName }) => attachmentName),
])

/** Cover letters, attachments of applications, and mails that users write themselves. */
export const jobEmails: Area = (
  { get, post, put, guest, waiting },
  { store, corrections, jobEmails, enclosures, positions, outbox, resumes, tasks },
) => {
  const { sent } = jobEmails
  // Both checks look at what the user has at the moment, so they turn false again once the last
  // file or letter is gone.
  tasks.done[taskIds.uploadAttachment] = user => enclosures.of(user).list.length > 0
  tasks.done[taskIds.addLetter] = user => jobEmails.records.count({ userId: user.id }) > 0

  get('app/email/jobemailinfo/getMyJobEmailList', ({ user }) => jobEmails.of(user))
  get('app/email/jobemailinfo/getJobEmailInfoById/:id', ({ user, params }) => ({
    jobEmailInfo: jobEmails.owned(params.id, user),
  }))
  post('app/email/jobemailinfo/save', ({ user, body }) => ({
    jobEmailInfo: jobEmails.create(user, body),
  }))
  // Updating and deleting answer to POST and PUT alike. `void` drops the result of the update, so
  // the app gets no data from it.
  for (const change of [post, put]) {
    change('app/email/jobemailinfo/update', ({ user, body }) => void jobEmails.update(user, body))
    change(
      'app/email/jobemailinfo/delete/:id',
      ({ user, params }) =>
        removeOwn(jobEmails.records.get(params.id), user, ({ id }) => jobEmails.records.remove({ id })),
    )
  }
  put('app/email/jobemailinfo/copyEmail/:id', ({ user, params }) => jobEmails.copy(user, params.id))
  put('app/email/jobemailinfo/setDefaultEmail', ({ user, body }) => jobEmails.setDefault(user, body.id))
  put('app/email/jobemailinfo/cancelDefaultEmail', ({ user, body }) => jobEmails.clearDefault(user, body.id))
  // `jobName` only affects the templates. The user's own letters are listed whatever the job, with
  // title and body under the same short names.
  get('app/email/emailbody/select', ({ user, query: { jobName } }) => ({
    myEmailBodyList: jobEmails
      .of(user)
      .list
      .map(({ id, lang, ifDefault, emailTitle, emailBody }) =>
        ({ id, lang, ifDefault, title: emailTitle, content: emailBody })),
    systemEmailBodyList: jobEmails.templates(user, jobName),
    senderName: resumes.nameOf(user),
    senderEmail: jobEmails.sender(user).email,
  }))
  // The id in the path isn't read: the answer has the whole list of tips, numbered from 1 by their
  // place in it.
  guest.get('app/common/cvfilltips/getEmailFillTipsByUseScope/:id', () => ({
    fillTips: letterTips.map((tip, index) => ({ id: index + 1, ...tip })),
  }))

  const files = ['app/filecollection/getMyAllFileList', 'app/filecollection/getMyFileList/:type'] as const
  for (const path of files) {
    // One handler serves both paths with both methods. It doesn't read `:type`, so the list is the
    // same for whichever type is asked.
    const allFiles = ({ user }: { user: User }) =>
      ({ ...enclosures.of(user), ...corrections.question(user) })
    get(path, allFiles)
    put(path, allFiles)
  }
  put('app/filecollection/save', ({ user, body: { url, name } }) => ({
    fileCollection: enclosures.keep(user, url, name),
  }))
  put('app/filecollection/update', ({ user, body: { id, name } }) => enclosures.rename(user, id, name))
  post('app/filecollection/delete/:id', ({ user, params }) => enclosures.remove(user, params.id))
  put('app/filecollection/setDefaultFileList', ({ user, body }) => enclosures.choose(user, body.fileCollectionList))

  post('app/email/sendemail/checkContacts', ({ user, body }) => ({ fault: jobEmails.faultIn(user, body, body.attachmentList) }))
  waiting.post('app/email/sendemail/send', async ({ user, body }) => {
    // The default files only stand in for a missing list. An empty list is kept and sends the mail
    // without attachments.
    const { begun, receivedBy, emailTitle, attachmentList = enclosures.of(user).defaultList } = body
    if (!receivedBy)
      throw new Refusal('请填写收件人邮箱')
    if (!isEmail(receivedBy))
      throw new Refusal('请输入正确的收件人邮箱')
    if (!emailTitle)
      throw new Refusal('请填写邮件主题')
    const emailBody = richText(body.emailBody)
    // The receiver's positions: attached resumes must not mention wishes for other jobs.
    const receiversPositions = positions.records.find({ resumeEmail: receivedBy })
      .filter(({ jobName }) => emailTitle.includes(shortJobName(jobName)))
    // Packing is awaited here because the callback of the transaction below is synchronous.
    const attachments = await enclosures.pack(user, attachmentList, receiversPositions)
    // An empty body is replaced by the default text in the mail only, while `sent` keeps the body
    // as the user left it. The default is plain text and must be escaped, as the mail goes out as
    // HTML.
    const text = isEmptyHtml(emailBody) ? escapeHtml(jobEmails.defaultText(user, attachments)) : emailBody
    // 简历.v2.pdf is stored as the name 简历.v2 and the suffix pdf. `attachmentList[index]` relies on
    // `pack` returning the attachments in the order of the list, one for one.
    const mail = {
      userId: user.id,
      begun,
      receivedBy,
      emailTitle,
      emailBody,
      emailAttachmentEntityList: attachments.map(({ name, url }, index) => ({
        attachmentName: name.replace(/\.\w+$/, ''),
        attachmentSuffix: name.split('.').at(-1)!,
        attachmentUrl: url,
        attachmentType: attachmentList[index].cvId ? 1 as const : 0 as const,
      })),
    }
    // Nothing is awaited between the look for an earlier mail and the insert, so of two equal
    // requests that were packed at the same time, the later one finds the row of the first.
    store.transaction(() => {
      // A repeated request: the response to the first one got lost.
      const alreadySent = begun ? sent.first({ userId: user.id, begun }, { latestFirst: true }) : undefined
      // `begun` alone isn't enough, as the user may change a mail and send it again from the same
      // page. Only the latest mail with that `begun` is compared: after A and then B, sending A
      // once more goes out.
      if (alreadySent && contentOf(alreadySent) === contentOf(mail))
        return
      const { id: messageId } = outbox.mail(receivedBy, emailTitle, text, {
        ifHtml: true,
        attachments,
        from: jobEmails.sender(user, attachments),
        page: '/pages/job/sendRecord',
      })
      sent.insert({ ...mail, messageId })
    })
  })
  get('app/email/emailsendinfo/list', ({ user, query }) => ({
    list: sent.page({ userId: user.id }, query, {
      // `begun` and `messageId` only serve the server, so the list leaves them out and tells
      // whether the mail was undelivered instead.
      show: ({ begun: _, messageId, ...mail }) => ({ ...mail, undelivered: outbox.undelivered(messageId) }),
    }),
  }))
  // For sending the mail again. `cvId` is the resume from which an attachment was created.
  get('app/email/emailsendinfo/getSendEmailInfoById/:id', ({ user, params }) => {
    const mail = own(sent.get(params.id), user)
    // The stored row only says by `attachmentType` that a file came from a resume, not from which,
    // so the resume is found again through the file's address.
    const emailAttachmentEntityList = mail.emailAttachmentEntityList.map(file =>
      ({ ...file, cvId: enclosures.resumeIn(file.attachmentUrl, user) }))
    return { emailSendInfoEntity: { ...mail, emailAttachmentEntityList } }
  })
}
