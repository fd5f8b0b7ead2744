import type { Step } from '.'
import { formatLongDate } from '@domain/dates'
import { Since } from '../store'

/** Job-seeking memberships of students now include mails about campus recruitments. Subscribes the current members. */
export const change: Step = ({ now, subscriptions, users }) => {
  const members = users.records.find({ gmtEndCourse: new Since(formatLongDate(now())) })
  members.forEach(user => subscriptions.subscribeMember(user))
}
