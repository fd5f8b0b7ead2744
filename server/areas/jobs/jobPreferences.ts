import type { Area } from '../../api'
import { identityTypes } from '@domain/people/identityTypes'
import { Refusal } from '../../refusals'

/** The user's job preferences. Each page only sends the fields that it changes. */
export const jobPreferencesArea: Area = ({ get, post }, { users, positions, resumes, subscriptions }) => {
  post('app/user/setIdentityType', ({ user, body: { identityType } }) => {
    if (identityType !== identityTypes.student && identityType !== identityTypes.employed)
      throw new Refusal('请选择您的身份')
    users.changeJobInfo(user, { identityType })
    subscriptions.subscribeMember(user)
  })

  post('app/user/setPostPreference', ({ user, body }) => {
    const before = users.jobInfo(user)
    users.changeJobInfo(user, body)
    if (body.preferenceIndustry !== undefined)
      subscriptions.adaptFollowedIndustries(user, before)
    if (body.preferenceJob !== undefined || body.ifPushByWechat || body.ifPushByEmail)
      subscriptions.invite(user)
  })

  /** Data for the page that opens from an invitation to apply. Always describes the signed-in user. */
  get('app/job/getInvitationDeliveryInfo', ({ user, query: { jobId } }) => ({
    companyJobs: positions.getOrPlaceholder(jobId, user),
    companyJobsList: positions.similar(jobId, user),
    months: 0,
    noticeType: 0,
    userName: user.userName || resumes.nameOf(user) || user.nickName,
    onlineCvId: user.onlineCvId,
  }))
  // Unsubscribing ends the invitations by message and by mail.
  post('app/user/setPostPreferenceNoToken', ({ user, body: { ifPushByWechat } }) => {
    users.changeJobInfo(user, ifPushByWechat ? { ifPushByWechat } : { ifPushByWechat, ifPushByEmail: false })
    if (ifPushByWechat)
      subscriptions.invite(user)
  })
}
