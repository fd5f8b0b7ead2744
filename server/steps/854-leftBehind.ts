import type { Step } from '.'
import { readdirSync } from 'node:fs'
import { notEmpty } from '../store'

/** Deletes data of closed accounts and deleted links that earlier versions had left behind. */
export const change: Step = ({ accounts, files, publishedSamples, resumeLinks, store, users }) => {
  const links = new Set(resumeLinks.handedIn.find().map(({ shareLinkId }) => shareLinkId))
  links.forEach(id => resumeLinks.records.get(id) || resumeLinks.close(id))
  users.records.find({ deleteFlag: -2 }).forEach(user => accounts.close(user))

  // Mails about resumes submitted to teachers whose file was deleted. `notEmpty` skips the news sent to all users.
  const mails = store.records('message')
  mails.find({ by: 'email', userId: notEmpty })
    .filter(({ text, attachments }) => text.includes('交来了简历，见附件。') && !files.find(attachments[0]?.url))
    .forEach(({ id }) => mails.remove({ id }))

  // Suggested answers to interview questions that were deleted.
  const questionIds = new Set(store.records('interviewInfo').ids({}, 'id'))
  const tips = store.records('interviewReply')
  tips.find({ userId: 0 })
    .filter(({ questionId }) => !questionIds.has(questionId))
    .forEach(({ id }) => tips.remove({ id }))

  // Previews of resumes that are no longer published as samples.
  readdirSync(files.path({ url: '' }))
    .filter(url => /^template-\d{10}/.test(url) && !publishedSamples.find(/\d+/.exec(url)![0]))
    .forEach(url => files.remove({ url }))
}
