import type { User } from '@domain/records'
import type { Area } from '../../api'
import { companyName, salaryText } from '@domain/jobs/positions'
import { Refusal } from '../../refusals'

/** What the user looks for: each page sends the fields that it changes. */
export const jobInfo: Area = ({ get, post }, { users, jobs, messages }) => {
  /** Whoever wants to hear of fitting positions is invited to one when their wishes have changed, and to none twice. */
  function invite(user: User) {
    const wishes = users.jobInfo(user)
    if (!wishes?.ifPushByWechat || !wishes.preferenceJob)
      return
    const pageOf = (id: number) => `/pages/job/invitationDelivery?jobId=${id}`
    const known = new Set(messages.records.find({ userId: user.id }).map(({ page }) => page))
    const invited = jobs.fitting(wishes.preferenceJob.split(','), user).find(id => !known.has(pageOf(id)))
    if (!invited)
      return
    const position = jobs.get(invited)
    messages.notify(user.id, '有职位邀请你投递', `${companyName(position)} · ${position.jobName}\n${position.workCity} · ${salaryText(position)}`, pageOf(invited))
  }

  post('app/user/setIdentityType', ({ user, body: { identityType } }) => {
    if (identityType !== 1 && identityType !== 2)
      throw new Refusal('请选择您的身份')
    users.changeJobInfo(user, { identityType })
  })

  post('app/user/setPostPreference', ({ user, body }) => {
    users.changeJobInfo(user, body)
    if (body.preferenceJob !== undefined || body.ifPushByWechat)
      invite(user)
  })

  /** An invitation to a position, which links in messages lead to. It is the user's own, whatever the link says. */
  get('app/job/getInvitationDeliveryInfo', ({ user, query: { jobId } }) => ({
    companyJobs: jobs.get(jobId, user),
    companyJobsList: jobs.similar(jobId, user),
    months: 0,
    noticeType: 0,
    userName: user.userName || user.nickName,
    onlineCvId: user.onlineCvId,
  }))
  post('app/user/setPostPreferenceNoToken', ({ user, body }) => {
    users.changeJobInfo(user, body)
    invite(user)
  })
}
