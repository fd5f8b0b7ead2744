import type { Area } from '../../api'
import { listed, Refusal } from '../../api'

/** Members of the community and who follows them. */
export const people: Area = ({ get, post }, { follows, homepages, profiles }) => {
  /** The id of somebody who can be followed. */
  function member(userId: unknown) {
    const profile = profiles.records.first({ userId: Number(userId) || 0 })
    if (!profile || profile.ifLogOff === -2)
      throw new Refusal('该用户已注销', 404)
    return profile.userId
  }

  post('app/user/userhomepage/addFollow', ({ user, body }) => follows.add(user, member(body.followUserId)))
  post('app/user/userhomepage/cancelFollow', ({ user, body }) => follows.remove(user, Number(body.followUserId)))

  get('app/article/articleinfo/getFollowUserList', ({ user }) => {
    const userHomepageVoList = homepages.recommended(user, 8).map(member => ({ ...member, ifFollow: true }))
    return { ifShowFollowDialog: userHomepageVoList.length > 0, userHomepageVoList }
  })

  post('app/user/userhomepage/addFollowFromRecommendList', ({ user, body: { userHomepageVoList } }) => {
    listed(userHomepageVoList).filter(({ ifFollow }) => ifFollow).forEach(({ userId }) => follows.add(user, member(userId)))
  })
}
