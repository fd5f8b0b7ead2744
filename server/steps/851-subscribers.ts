import type { Step } from '.'
import { parseLongDate } from '@domain/dates'

const week = 7 * 86_400_000

/**
 * Subscribers are now invited to a position every week. Schedules this for existing ones, at the weekday and time at
 * which they entered their job preferences.
 */
export const change: Step = ({ deadlines, now, store, users }) => {
  store.records('deadline').remove({ kind: 'campusNews' })
  users.jobInfos
    .find()
    .filter(({ ifPushByEmail, ifPushByWechat }) => ifPushByEmail || ifPushByWechat)
    .forEach(({ userId, gmtCreate }) => {
      const elapsed = (now().getTime() - parseLongDate(gmtCreate)) % week
      deadlines.set('invitation', userId, new Date(now().getTime() + week - elapsed))
    })
}

/** Schedules the daily notifications about new campus recruitments. Those that are already open don't count as new. */
export const fill: Step = ({ campus, subscriptions }) => {
  campus.takeNewlyOpened()
  subscriptions.scheduleCampusNews()
}
