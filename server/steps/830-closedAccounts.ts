import type { Step } from '.'

/**
 * What closed accounts have left with tutors and teachers goes, as it does by now when somebody leaves, and what those
 * that were joined to another one have left in the community.
 */
export const change: Step = ({ files, profiles, resumeLinks, resumes, revisions, store, tutors, users }) => {
  const links = resumeLinks.records.find()
  const isHandedIn = ({ to, subject }: { to: string, subject: string }) =>
    links.some(({ mailbox, title }) => mailbox === to && subject.startsWith(`${title}：`))
  for (const user of users.records.find({ deleteFlag: -2 })) {
    revisions.leave(user)
    resumes.erase(user)
    tutors.erase(user)
    profiles.erase(user)
    // Of what was handed in, only its mail still tells.
    const mails = store.records('message').find({ userId: user.id }).filter(isHandedIn)
    mails.flatMap(({ attachments }) => attachments).forEach(file => files.remove(file))
  }
  const certificates = store.records('certificate')
  const isLeft = ({ participationId = 0 }) => participationId && !store.records('participation').get(participationId)
  certificates.find().filter(isLeft).forEach(({ id }) => certificates.update(id, { idCard: '' }))
}
