import type { Area } from '../../api'
import { Refusal, textOf } from '../../api'

/** How the signed-in user appears in the community. */
export const profiles: Area = ({ get, post }, { profiles, files }) => {
  get('app/user/userhomepage/judgeIfPerfectHomePage', ({ user }) => ({ ifPerfectHomePage: profiles.isComplete(user) }))

  get('app/user/userhomepage/getUserHomepageInfo', ({ user }) => ({ userHomepage: profiles.of(user) }))

  post('app/user/userhomepage/update', ({ user, body }) => {
    const before = profiles.of(user)
    const { name = before.name, introduction = before.introduction, headImg = before.headImg } = body
    const after = { name: textOf(name), introduction: textOf(introduction), headImg: textOf(headImg) }
    if (after.headImg && !files.find(after.headImg, user))
      throw new Refusal('图片不存在，请重新上传')
    if (after.name.length > 15 || after.introduction.length > 25)
      throw new Refusal('昵称最多15个字，简介最多25个字')
    profiles.records.update(before.id, after)
  })
}
