import type { User } from '@domain/records'
import type { Area, Call } from '../../api'
import { recommendationStates } from '@domain/records'
import { Refusal, refuseIf } from '../../refusals'
import { shownUser } from '../../services/people/users'
import { richText } from '../../utils/richText'

/** The data and settings of the signed-in user's account. */
export const account: Area = ({ get, post }, services) => {
  const { files, aiTasks, onlineResumes, profiles, resumes, schoolStudents, users, wechat } = services
  function accountOf({ id, ifMember }: User) {
    // Gives students the yearly membership from their school. Not only at sign-in, as phones stay signed in for years.
    if (!ifMember)
      schoolStudents.onSignIn({ id })
    const user = users.get(id)!
    return {
      user: shownUser(user),
      userDesId: user.userDesId,
      userJobInfo: users.jobInfo(user) ?? null,
      userHomepageVo: profiles.of(user),
      ...resumes.counts(user),
      ifTransText: aiTasks.isByModel('translation'),
    }
  }
  for (const name of ['getUserInfo', 'getUserAndJobInfo', 'getUserBasicInfo'] as const)
    get(`app/user/${name}`, ({ user }) => accountOf(user))
  get('app/user/getUserAndAiPointInfo', ({ user }) => ({ ...accountOf(user), generateJobNum: aiTasks.countRuns(user, 'jobDescription') }))

  function change({ user, body }: Call<'app/user/updateUserInfo'>) {
    const { bindingWechat, ifRecommend, personalAdvantage, ...changes } = body
    if (bindingWechat === 0) {
      // With only a mail address, users need a password to sign in.
      if (!user.tel && !(user.email && user.pwd))
        throw new Refusal('请先绑定手机号，否则解绑微信后就登录不了了')
      wechat.unbind(user)
    }
    if (changes.headImg && !files.find(changes.headImg, user))
      throw new Refusal('图片不存在，请重新上传')
    const wantsRecommendation = ifRecommend === recommendationStates.on
    if (wantsRecommendation)
      refuseIf(onlineResumes.describeMissing(user, users.jobInfo(user)))
    users.records.update(user.id, {
      ...changes,
      ...personalAdvantage !== undefined && { personalAdvantage: richText(personalAdvantage) },
      // Once users have decided about recommendations, the state is `on` or `off`, and never `notStarted` again.
      ...ifRecommend !== undefined && {
        ifRecommend: wantsRecommendation ? recommendationStates.on : recommendationStates.off,
      },
    })
  }
  post('app/user/updateUserInfo', change)
  post('app/user/updateUserInfoById', change)
}
