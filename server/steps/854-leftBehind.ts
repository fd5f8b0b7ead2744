import type { Step } from '.'
import { readdirSync } from 'node:fs'
import { notEmpty } from '../store'

/** What was to go with its owner, its link or its link's teacher, and was left behind, goes as it does by now. */
export const change: Step = ({ accounts, files, published, resumeLinks, store, users }) => {
  const links = new Set(resumeLinks.handedIn.find().map(({ shareLinkId }) => shareLinkId))
  links.forEach(id => resumeLinks.records.get(id) || resumeLinks.close(id))
  users.records.find({ deleteFlag: -2 }).forEach(user => accounts.close(user))

  // Of a resume that was handed in and is gone, its mail still tells. News to thousands needn't be read for that.
  const mails = store.records('message')
  mails.find({ by: 'email', userId: notEmpty })
    .filter(({ text, attachments }) => text.includes('交来了简历，见附件。') && !files.find(attachments[0]?.url))
    .forEach(({ id }) => mails.remove({ id }))

  // Of a question that was made from one, the way to answer it.
  const asked = new Set(store.records('interviewInfo').ids({}, 'id'))
  const tips = store.records('interviewReply')
  tips.find({ userId: 0 })
    .filter(({ questionId }) => !asked.has(questionId))
    .forEach(({ id }) => tips.remove({ id }))

  // And of one that was shown as a sample, its picture.
  readdirSync(files.path({ url: '' }))
    .filter(url => /^template-\d{10}/.test(url) && !published.find(/\d+/.exec(url)![0]))
    .forEach(url => files.remove({ url }))
}
