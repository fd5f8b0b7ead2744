import type { Step } from '.'
import { formatLongDate } from '@domain/dates'
import { Since } from '../store'

/** Members who are still at school are promised mails of campus recruitments. */
export const change: Step = ({ now, subscriptions, users }) => {
  const members = users.records.find({ gmtEndCourse: new Since(formatLongDate(now())) })
  members.forEach(user => subscriptions.serveMember(user))
}
