import type { EmailSendInfo } from '@domain/records'
import type { Step } from '.'
import { formatDate } from '@domain/dates'
import { escapeHtml } from '@domain/richText'
import { letterFacts } from '../services/jobs/letterFacts'

/** What stood there before it was followed. */
const replaced = (contact: RegExp, before: string, now: string) =>
  before.match(contact)?.find(text => !now.includes(text))

/** Where a mail was followed, it was kept twice. */
type Kept = EmailSendInfo & { again?: Pick<EmailSendInfo, 'emailTitle' | 'emailBody'> }

/** Letters and mails remember what was true of their writer. Until now they were changed where they stood. */
export const change: Step = ({ jobEmails, resumes, store, users }) => {
  const today = formatDate(store.now())
  for (const user of users.records.find()) {
    const asOfNow = jobEmails.asOfNow(user)
    for (const letter of jobEmails.records.find({ userId: user.id })) {
      const { said } = asOfNow(letter)
      // It may name a job that has ended since.
      const named = letter.emailBody.includes('，现在') && resumes.ownEntries(user.onlineCvId, 'practice')
        .map(job => letterFacts({ practice: [{ ...job, ifNow: 1 }] }, undefined, today).一句话介绍自己)
        .find(text => text && letter.emailBody.includes(`，${escapeHtml(text)}，`))
      jobEmails.records.note(letter, { said: { ...said, ...named && { 一句话介绍自己: named } } })
    }
    for (const mail of jobEmails.sent.find({ userId: user.id }) as Kept[]) {
      const { said } = asOfNow(mail)
      const [before, now] = [mail, mail.again ?? mail].map(({ emailTitle, emailBody }) => `${emailTitle} ${emailBody}`)
      const phone = replaced(/1\d\d([- ]?)\d{4}\1\d{4}/g, before, now)
      const email = replaced(/(?<![\w.+-])[\w.+-]+@[\w.-]+\w/g, before, now)
      const former = { ...phone && { 电话: phone }, ...email && { 邮箱: email } }
      jobEmails.sent.note(mail, { said: { ...said, ...former }, again: undefined } as Partial<Kept>)
    }
  }
}
