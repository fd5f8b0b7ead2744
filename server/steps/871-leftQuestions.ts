import type { Step } from '.'

/** Closing an account now also deletes questions to tutors and their replies. Does this for accounts closed earlier. */
export const change: Step = ({ accounts, users }) =>
  users.records.find({ deleteFlag: -2 }).forEach(user => accounts.close(user))
