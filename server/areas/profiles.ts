/*
 * Serves the signed-in user's own community profile: whether it is complete, what it holds, and an
 * update that looks up the picture for that user and checks the lengths before it writes.
 */
import type { Area } from '../api'
import { only, Refusal } from '../api'

/** How the signed-in user appears in the community. */
export const profiles: Area = ({ get, post }, { profiles, files }) => {
  get('app/user/userhomepage/judgeIfPerfectHomePage', ({ user }) => ({ ifPerfectHomePage: profiles.isComplete(user) }))

  get('app/user/userhomepage/getUserHomepageInfo', ({ user }) => ({ userHomepage: profiles.of(user) }))

  post('app/user/userhomepage/update', ({ user, body }) => {
    const { name, introduction, headImg } = only(body, 'name', 'introduction', 'headImg')
    if (headImg && !files.find(headImg, user))
      throw new Refusal('图片不存在，请重新上传')
    // Exactly 15 or 25 passes. A field left out passes too, because undefined compares as false.
    if (name?.length > 15 || introduction?.length > 25)
      throw new Refusal('昵称最多15个字，简介最多25个字')
    profiles.records.update(profiles.of(user).id, only(body, 'name', 'introduction', 'headImg'))
  })
}
