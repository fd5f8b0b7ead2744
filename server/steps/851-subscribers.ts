import type { Step } from '.'
import { parseLongDate } from '@domain/dates'

const week = 7 * 86_400_000

/** Whoever has awaited invitations since before gets them each week, too, at the hour at which they came. */
export const change: Step = ({ deadlines, now, store, users }) => {
  store.records('deadline').remove({ kind: 'campusNews' })
  users.jobInfos
    .find()
    .filter(({ ifPushByEmail, ifPushByWechat }) => ifPushByEmail || ifPushByWechat)
    .forEach(({ userId, gmtCreate }) => {
      const past = (now().getTime() - parseLongDate(gmtCreate)) % week
      deadlines.set('invitation', userId, new Date(now().getTime() + week - past))
    })
}

/** Each morning there may be campus recruitments to tell of. Those that are open by now are no news. */
export const fill: Step = ({ campus, subscriptions }) => {
  campus.takeNews()
  subscriptions.awaitCampus()
}
