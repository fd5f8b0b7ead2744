import type { User } from '@domain/records'
import type { Area, Call } from '../../api'
import { only } from '../../reading'
import { check, Refusal } from '../../refusals'
import { shownUser } from '../../services/people/users'
import { richText } from '../../services/resumes/resumes'

/** The account as its owner sees and changes it. */
export const account: Area = ({ get, post }, { files, makings, profiles, resumes, users, wechat }) => {
  const whole = (user: User) => ({
    user: shownUser(user),
    userDesId: user.userDesId,
    userJobInfo: users.jobInfo(user) ?? null,
    userHomepageVo: profiles.of(user),
    ...resumes.counts(user),
  })
  for (const name of ['getUserInfo', 'getUserAndJobInfo', 'getUserBasicInfo'] as const)
    get(`app/user/${name}`, ({ user }) => whole(user))
  get('app/user/getUserAndAiPointInfo', ({ user }) => ({ ...whole(user), generateJobNum: makings.times(user, 'jobDescription') }))

  function change({ user, body }: Call) {
    if (body.bindingWechat === 0) {
      // A mailbox signs in with a password only.
      if (!user.tel && !(user.email && user.pwd))
        throw new Refusal('请先绑定手机号，解绑后才能继续登录')
      wechat.unbind(user)
    }
    if (body.headImg && !files.find(body.headImg, user))
      throw new Refusal('图片不存在，请重新上传')
    if (Number(body.ifRecommend) === 1)
      check(resumes.lacking(user, users.jobInfo(user)))
    users.records.update(user.id, {
      ...only(
        body,
        'userName',
        'userEnglishName',
        'nickName',
        'headImg',
        'gender',
        'birthday',
        'hometown',
        'schoolName',
        'targetIndustry',
        'targetJob',
        'website',
        'graduationYear',
        'educationBackground',
        'jobState',
        'ifReadConvention',
        'followIndustry',
      ),
      ...body.personalAdvantage !== undefined && { personalAdvantage: richText(body.personalAdvantage) },
      ...body.cvPrivacy !== undefined && { cvPrivacy: body.cvPrivacy ? 1 : 0 },
      ...body.ifCampusPush !== undefined && { ifCampusPush: body.ifCampusPush ? 1 : 0 },
      // 0 says that the online resume is too empty to be recommended: the user can't choose that.
      ...body.ifRecommend !== undefined && { ifRecommend: Number(body.ifRecommend) === 1 ? 1 : -1 },
    })
  }
  post('app/user/updateUserInfo', change)
  post('app/user/updateUserInfoById', change)
}
