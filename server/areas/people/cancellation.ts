import type { FeedbackInfo, Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { Refusal, textOf } from '../../api'

/** What is the owner's alone goes with the account. */
const personal = ['photo', 'address', 'universityDress', 'tagBusiness', 'download', 'coupon', 'entrances', 'sampleApplication', 'jobsDelivery']

/** Whoever leaves says why, and loses nothing that is still owed to them. */
export const cancellation: Area = ({ get, post }, { codes, files, profiles, resumes, sessions, store, users, wechat }) => {
  const records = store.records<Stored & { userId: number, cancelReason: number, feedbackContent: string, feedbackUrl: string }>('cancellationRecord')
  const companies = store.records<Stored & { userId: number, reviewStatus: number }>('userRecruitmentCompany')
  const tutors = store.records<Stored & { userId: number, status: number, delFlag: number }>('tutorInfo')
  const feedbacks = store.records<FeedbackInfo>('feedback')
  const earnings = store.records<Stored & { userId: number, orderDeserveFee: number, withdrawMoney: number }>('tutorWithdrawInfo')

  const conditions = ({ id, tel, email }: User) => ({
    punishFlag: true,
    bindFlag: !!(tel || email),
    balanceFlag: earnings.find({ userId: id }).every(({ orderDeserveFee, withdrawMoney }) => orderDeserveFee <= withdrawMoney),
    enterpriseFlag: !companies.count({ userId: id, reviewStatus: 3 }),
    tutorFlag: tutors.find({ userId: id }).every(({ status, delFlag }) => status === 4 || delFlag === -1),
  })

  get('app/user/cancellationrecord/conditions', ({ user }) => conditions(user))

  post('user/login/logoutUserVerificationCode', ({ user }) => codes.send(users.contact(user), 'cancel'))

  post('app/user/logoutUser', ({ user, body: { smsCode, cancelReason, feedbackContent, feedbackUrl } }) => {
    if (!Object.values(conditions(user)).every(Boolean))
      throw new Refusal('账号暂不满足注销条件')
    if (!feedbackContent)
      throw new Refusal('请输入反馈内容')
    codes.use(users.contact(user), 'cancel', smsCode)
    const picture = files.find(feedbackUrl, user)?.url ?? ''
    records.insert({ userId: user.id, cancelReason: Number(cancelReason), feedbackContent: textOf(feedbackContent), feedbackUrl: picture })
    wechat.unbind(user)
    profiles.records.update(profiles.of(user).id, { name: '', headImg: '', introduction: '', ifLogOff: -2 })
    resumes.erase(user)
    personal.forEach(kind => store.records<Stored & { userId: number }>(kind).remove({ userId: user.id }))
    users.erase(user)
    sessions.end(user)
    files.erase(user, [picture, ...feedbacks.find({ userId: user.id }).flatMap(({ feedbackImgList }) => feedbackImgList.map(({ imgUrl }) => imgUrl))])
  })
}
