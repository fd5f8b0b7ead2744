import type { Step } from '.'

/** Letters and mails stay as their writers have put them, and no longer remember what was true then. */
export const change: Step = ({ jobEmails: { records, sent } }) => {
  const forgotten = { said: undefined, again: undefined } as object
  records.find().forEach(letter => records.updateQuietly(letter, forgotten))
  sent.find().forEach(mail => sent.updateQuietly(mail, forgotten))
}
