import type { Step } from '.'

/** Who is followed was kept by the id of their profile, and is now kept by that of their account. */
export const change: Step = ({ store, profiles }) => {
  const follows = store.records('follow')
  follows.find().filter(({ homepageId }) => homepageId).forEach(({ id, userId, homepageId }) => {
    const followUserId = profiles.records.get(homepageId)?.userId
    follows.remove({ id })
    if (followUserId)
      follows.insert({ userId, followUserId })
  })
}
