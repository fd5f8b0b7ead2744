import type { Area } from '../../api'
import { Refusal } from '../../refusals'

/** What the user looks for: each page sends the fields that it changes. */
export const jobInfo: Area = ({ get, post }, { users, jobs, resumes, subscriptions }) => {
  post('app/user/setIdentityType', ({ user, body: { identityType } }) => {
    if (identityType !== 1 && identityType !== 2)
      throw new Refusal('请选择您的身份')
    users.changeJobInfo(user, { identityType })
    subscriptions.serveMember(user)
  })

  post('app/user/setPostPreference', ({ user, body }) => {
    const before = users.jobInfo(user)
    users.changeJobInfo(user, body)
    if (body.preferenceIndustry !== undefined)
      subscriptions.followGoal(user, before)
    if (body.preferenceJob !== undefined || body.ifPushByWechat || body.ifPushByEmail)
      subscriptions.invite(user)
  })

  /** An invitation to a position, which links in messages lead to. It is the user's own, whatever the link says. */
  get('app/job/getInvitationDeliveryInfo', ({ user, query: { jobId } }) => ({
    companyJobs: jobs.known(jobId, user),
    companyJobsList: jobs.similar(jobId, user),
    months: 0,
    noticeType: 0,
    userName: user.userName || resumes.nameOf(user) || user.nickName,
    onlineCvId: user.onlineCvId,
  }))
  // Whoever ends the invitations gets none any more, nor by mail.
  post('app/user/setPostPreferenceNoToken', ({ user, body: { ifPushByWechat } }) => {
    users.changeJobInfo(user, ifPushByWechat ? { ifPushByWechat } : { ifPushByWechat, ifPushByEmail: false })
    if (ifPushByWechat)
      subscriptions.invite(user)
  })
}
