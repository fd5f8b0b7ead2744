import type { Step } from '.'

/** Letters and mails are no longer updated when personal data changes. Deletes the fields that this needed. */
export const change: Step = ({ coverLetters: { records, sent } }) => {
  const deletedFields = { said: undefined, again: undefined } as object
  records.find().forEach(letter => records.updateQuietly(letter, deletedFields))
  sent.find().forEach(mail => sent.updateQuietly(mail, deletedFields))
}
