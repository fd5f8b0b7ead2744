import type { Step } from '.'

/** Whoever has followed industries since before hears of them, too. */
export const change: Step = ({ store, users, subscriptions }) => {
  store.records('userJobInfo').find().filter(wishes => wishes.ifCampusPush || wishes.ifCampusPushEmail).forEach(({ userId }) => {
    const user = users.records.get(userId)
    if (user)
      subscriptions.awaitCampus(user)
  })
}
