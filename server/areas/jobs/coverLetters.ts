/*
 * Manages cover letters and attachments, and sends the mails that users write. Most routes pass
 * the request on to the `coverLetters` and `attachments` services. Sending is the long path: the
 * fields are checked, the attachments packed, and then one transaction looks for an earlier copy,
 * hands the mail to the outbox and stores it with its `messageId`. The list of sent mails later
 * uses that id to ask for delivery errors.
 */
import type { Draft, EmailSendInfo, User } from '@domain/records'
import type { Area } from '../../api'
import { letterTips } from '@domain/jobs/coverLetters'
import { shortJobName } from '@domain/jobs/jobApplications'
import { taskIds } from '@domain/money/tasks'
import { escapeHtml, isEmptyHtml } from '@domain/richText'
import { isEmail } from '@domain/validators'
import { Refusal, removeOwn, requireOwn } from '../../refusals'
import { richText } from '../../utils/richText'

/** The parts of a mail that the receiver sees, to compare two mails. */
const contentOf = (mail: Draft<EmailSendInfo>) => JSON.stringify([
  ...[mail.receivedBy, mail.emailTitle, mail.emailBody],
  ...mail.emailAttachmentEntityList.map(({ attachmentName }) => attachmentName),
])

/** Cover letters, attachments of applications, and mails that users write themselves. */
export const coverLettersArea: Area = (
  { get, post, put, guest, waiting },
  { store, corrections, coverLetters, attachments, positions, outbox, resumes, tasks },
) => {
  const { sent } = coverLetters
  // Both tasks are judged by what is stored now, so deleting the last attachment or letter makes
  // the task undone again.
  tasks.done[taskIds.uploadAttachment] = user => attachments.of(user).list.length > 0
  tasks.done[taskIds.addLetter] = user => coverLetters.records.count({ userId: user.id }) > 0

  get('app/email/jobemailinfo/getMyJobEmailList', ({ user }) => coverLetters.of(user))
  get('app/email/jobemailinfo/getJobEmailInfoById/:id', ({ user, params }) => ({
    jobEmailInfo: coverLetters.owned(params.id, user),
  }))
  post('app/email/jobemailinfo/save', ({ user, body }) => ({
    jobEmailInfo: coverLetters.create(user, body),
  }))
  // Registers the same two paths for POST and for PUT.
  for (const change of [post, put]) {
    change('app/email/jobemailinfo/update', ({ user, body }) => void coverLetters.update(user, body))
    change(
      'app/email/jobemailinfo/delete/:id',
      ({ user, params }) =>
        removeOwn(coverLetters.records.get(params.id), user, ({ id }) => coverLetters.records.remove({ id })),
    )
  }
  put('app/email/jobemailinfo/copyEmail/:id', ({ user, params }) => coverLetters.copy(user, params.id))
  put('app/email/jobemailinfo/setDefaultEmail', ({ user, body }) => coverLetters.setDefault(user, body.id))
  put('app/email/jobemailinfo/cancelDefaultEmail', ({ user, body }) => coverLetters.clearDefault(user, body.id))
  get('app/email/emailbody/select', ({ user, query: { jobName } }) => ({
    myEmailBodyList: coverLetters
      .of(user)
      .list
      .map(({ id, lang, ifDefault, emailTitle, emailBody }) =>
        ({ id, lang, ifDefault, title: emailTitle, content: emailBody })),
    systemEmailBodyList: coverLetters.templates(user, jobName),
    senderName: resumes.nameOf(user),
    senderEmail: coverLetters.sender(user).email,
  }))
  // The id in the path isn't read: every call gets all tips, numbered from 1.
  guest.get('app/common/cvfilltips/getEmailFillTipsByUseScope/:id', () => ({
    fillTips: letterTips.map((tip, index) => ({ id: index + 1, ...tip })),
  }))

  // The `:type` isn't read either, so both paths answer with the complete list.
  const files = ['app/filecollection/getMyAllFileList', 'app/filecollection/getMyFileList/:type'] as const
  for (const path of files) {
    const allFiles = ({ user }: { user: User }) =>
      ({ ...attachments.of(user), ...corrections.describePending(user) })
    get(path, allFiles)
    put(path, allFiles)
  }
  put('app/filecollection/save', ({ user, body: { url, name } }) => ({
    fileCollection: attachments.add(user, url, name),
  }))
  put('app/filecollection/update', ({ user, body: { id, name } }) => attachments.rename(user, id, name))
  post('app/filecollection/delete/:id', ({ user, params }) => attachments.remove(user, params.id))
  put('app/filecollection/setDefaultFileList', ({ user, body }) => attachments.choose(user, body.fileCollectionList))

  post('app/email/sendemail/checkContacts', ({ user, body }) => ({ fault: coverLetters.faultIn(user, body, body.attachmentList) }))
  waiting.post('app/email/sendemail/send', async ({ user, body }) => {
    // The default attachments are used only if the field is missing. An empty list stays empty.
    const { begun, receivedBy, emailTitle, attachmentList = attachments.of(user).defaultList } = body
    // These checks come before packing, so a mail without a usable receiver or subject costs no
    // work on attachments.
    if (!receivedBy)
      throw new Refusal('请填写收件人邮箱')
    if (!isEmail(receivedBy))
      throw new Refusal('请输入正确的收件人邮箱')
    if (!emailTitle)
      throw new Refusal('请填写邮件主题')
    const emailBody = richText(body.emailBody)
    // The advertised jobs to which the user applies: attached resumes must not say that the user prefers another job.
    const receiversPositions = positions.records.find({ resumeEmail: receivedBy })
      .filter(({ jobName }) => emailTitle.includes(shortJobName(jobName)))
    // Awaited before the transaction, whose callback is synchronous and couldn't wait for it.
    const packed = await attachments.pack(user, attachmentList, receiversPositions)
    // The mail goes out as HTML, so the plain default text has to be escaped. It replaces an empty
    // body only for the receiver; the stored mail keeps the body as the user left it.
    const text = isEmptyHtml(emailBody) ? escapeHtml(coverLetters.defaultText(user, packed)) : emailBody
    // The type of an attachment is read from `attachmentList` at the same index, so `pack` must
    // return one file per entry in the same order. Only the last ending is split off: "cv.v2.pdf"
    // is stored as "cv.v2" and "pdf".
    const mail = {
      userId: user.id,
      begun,
      receivedBy,
      emailTitle,
      emailBody,
      emailAttachmentEntityList: packed.map(({ name, url }, index) => ({
        attachmentName: name.replace(/\.\w+$/, ''),
        attachmentSuffix: name.split('.').at(-1)!,
        attachmentUrl: url,
        attachmentType: attachmentList[index].cvId ? 1 as const : 0 as const,
      })),
    }
    // The search for an earlier copy, the outbox entry and the stored mail belong together: a mail
    // that went out without being stored wouldn't be recognized when the request is repeated.
    store.transaction(() => {
      // The client repeats a request if the response got lost. Then the mail was already sent.
      const alreadySent = begun ? sent.first({ userId: user.id, begun }, { latestFirst: true }) : undefined
      // The same `begun` isn't enough: if the receiver, subject, body or an attachment's name has
      // changed, it is another mail and is sent. A true repeat ends here without an error, so the
      // client sees a success.
      if (alreadySent && contentOf(alreadySent) === contentOf(mail))
        return
      const { id: messageId } = outbox.mail(receivedBy, emailTitle, text, {
        ifHtml: true,
        attachments: packed,
        from: coverLetters.sender(user, packed),
        page: '/pages/job/sendRecord',
      })
      sent.insert({ ...mail, messageId })
    })
  })
  get('app/email/emailsendinfo/list', ({ user, query }) => ({
    list: sent.page({ userId: user.id }, query, {
      // `begun` only serves to recognize repeats and is left out; `messageId` is exchanged for the
      // delivery error.
      show: ({ begun: _, messageId, ...mail }) => ({ ...mail, undelivered: outbox.deliveryErrorOf(messageId) }),
    }),
  }))
  // Returns a sent mail, so that the user can send it again. `cvId` is the resume from which an attachment was created.
  get('app/email/emailsendinfo/getSendEmailInfoById/:id', ({ user, params }) => {
    // The id alone would find anyone's mail, so the owner is compared before anything is returned.
    const mail = requireOwn(sent.get(params.id), user)
    // `cvId` isn't stored with the mail but worked out from the attachment's URL at each call.
    const emailAttachmentEntityList = mail.emailAttachmentEntityList.map(file =>
      ({ ...file, cvId: attachments.resumeIn(file.attachmentUrl, user) }))
    return { emailSendInfoEntity: { ...mail, emailAttachmentEntityList } }
  })
}
