import type { Step } from '.'
import { addDays } from '@domain/dates'

/** Whoever has awaited invitations since before gets the next one within a week. */
export const change: Step = ({ deadlines, now, store, users }) => {
  store.records('deadline').remove({ kind: 'campusNews' })
  users.jobInfos
    .find()
    .filter(({ ifPushByEmail, ifPushByWechat }) => ifPushByEmail || ifPushByWechat)
    .forEach(({ userId }) => deadlines.set('invitation', userId, addDays(now(), 1 + userId % 7)))
}

/** Each morning there may be campus recruitments to tell of. Those that are open by now are no news. */
export const fill: Step = ({ campus, subscriptions }) => {
  campus.takeNews()
  subscriptions.awaitCampus()
}
