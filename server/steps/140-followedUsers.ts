import type { Step } from '.'

/** Records of followed users had the id of the profile (`homepageId`), and now have that of the account. */
export const change: Step = ({ store, profiles }) => {
  const follows = store.records('follow')
  follows.find().filter(({ homepageId }) => homepageId).forEach(({ id, userId, homepageId }) => {
    const followUserId = profiles.records.get(homepageId)?.userId
    follows.remove({ id })
    if (followUserId)
      follows.insert({ userId, followUserId })
  })
}
