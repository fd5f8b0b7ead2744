import type { Step } from '.'

/** What closed accounts have asked tutors goes, as it does by now when somebody leaves. */
export const change: Step = ({ accounts, users }) =>
  users.records.find({ deleteFlag: -2 }).forEach(user => accounts.close(user))
