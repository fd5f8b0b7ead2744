import type { Step } from '.'

/**
 * Closing or merging an account didn't delete the data that tutors, teachers and the community had of the user. Now it
 * does. Deletes this data for accounts that were closed earlier.
 */
export const change: Step = ({ files, profiles, resumeLinks, resumes, revisions, store, tutors, users }) => {
  const links = resumeLinks.records.find()
  const hasSubmission = ({ to, subject }: { to: string, subject: string }) =>
    links.some(({ mailbox, title }) => mailbox === to && subject.startsWith(`${title}：`))
  for (const user of users.records.find({ deleteFlag: -2 })) {
    revisions.buyerLeft(user)
    resumes.erase(user)
    tutors.erase(user)
    profiles.erase(user)
    // Resumes that were submitted to teachers have no record any more, and can only be found by their mail.
    const mails = store.records('message').find({ userId: user.id }).filter(hasSubmission)
    mails.flatMap(({ attachments }) => attachments).forEach(file => files.remove(file))
  }
  const certificates = store.records('certificate')
  const isOrphaned = ({ participationId = 0 }) => participationId && !store.records('participation').get(participationId)
  certificates.find().filter(isOrphaned).forEach(({ id }) => certificates.update(id, { idCard: '' }))
}
