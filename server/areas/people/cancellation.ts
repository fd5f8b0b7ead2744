import type { CallInput } from '@domain/calls'
import type { Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { withdrawalStates } from '@domain/money/earnings'
import { orderStates } from '@domain/money/orderStates'
import { leavingReasons } from '@domain/records'
import { notBegun, unfinished } from '@domain/tutors/itemStates'
import { Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    cancellationRecord: Stored & { userId: number, cancelReason: number, feedbackContent: string, feedbackUrl: string }
    userRecruitmentCompany: Stored & { userId: number, reviewStatus: number }
  }
}

/** The `reviewStatus` of a company account that the staff have approved. */
const approvedCompany = 3

/** Closing an account. Users give a reason, and must first withdraw or give up their balance. */
export const cancellation: Area = ({ get, post }, services) => {
  const { accounts, codes, desk, earnings, files, orders, orderRefunds } = services
  const { resumes, revisions, store, tutors, tutorWork, userLabels, users } = services
  const records = store.records('cancellationRecord')
  const companies = store.records('userRecruitmentCompany')

  const payouts = ({ id: userId }: { id: number }) =>
    earnings.withdrawals.count({ userId, status: withdrawalStates.requested })
  /** `givenUp`: the balance that the user agreed to lose. If they have earned more since, they are asked again. */
  const conditions = ({ id, tel, email }: User, givenUp = 0) => ({
    punishFlag: true,
    bindFlag: !!(tel || email),
    // A pending payout may fail, and needs the bank details until then.
    balanceFlag: earnings.balance({ id }) <= givenUp && !payouts({ id }),
    enterpriseFlag: !companies.count({ userId: id, reviewStatus: approvedCompany }),
    tutorFlag: !tutors.own({ id }),
  })

  get('app/recruitment/recruitmentcompany/getCompanyInfoByUserId', ({ user }) => ({
    userRecruitmentCompany: companies.first({ userId: user.id }) ?? null,
  }))
  get('app/tutor/tutorinfo/getTutorMainInfo', ({ user }) => ({ tutorInfo: tutors.own(user) ?? null }))
  get('app/user/cancellationrecord/conditions', ({ user }) => ({
    ...conditions(user),
    balance: earnings.balance(user),
    frozen: earnings.summary(user).freezeAllFee,
    payouts: payouts(user),
  }))

  /** Stores the reason for leaving. Without a new one, the earlier one is used. */
  function saveReason(
    user: User,
    { cancelReason = 0, feedbackContent, feedbackUrl }: CallInput<'app/user/cancellationrecord/save'>,
  ) {
    const before = records.first({ userId: user.id })
    if (!feedbackContent && !before)
      throw new Refusal('请输入反馈内容')
    const reason = { cancelReason, feedbackContent, feedbackUrl: files.find(feedbackUrl, user)?.url ?? '' }
    if (!before)
      return records.insert({ ...reason, userId: user.id })
    return feedbackContent ? records.update(before.id, reason) : before
  }
  post('app/user/cancellationrecord/save', ({ user, body }) => void saveReason(user, body))

  /** Refunds the tutors' services that haven't begun yet. */
  function refundTutorServices({ id: userId }: User) {
    const waiting = tutorWork.records.find({ userId, serviceStatus: unfinished })
      .filter(item => notBegun.includes(item.serviceStatus) || revisions.isUntouched(item))
    for (const { id, serviceName: name } of waiting) {
      const order = tutorWork.billOf(tutorWork.records.get(id)!)
      // A refund of one service may have included others of the same order.
      if (order && tutorWork.records.count({ id, serviceStatus: unfinished }))
        orderRefunds.refundPart(order, { share: 1, name, reason: '学员注销了账号' })
    }
    revisions.buyerLeft({ id: userId })
  }

  const canClose = (user: User, givenUp?: number) => Object.values(conditions(user, givenUp)).every(Boolean)
  function closeAccount(user: User) {
    earnings.giveUp(user)
    refundTutorServices(user)
    // If an app store has already charged for a cancelled order, the payment is refunded.
    orders.records.find({ userId: user.id, status: orderStates.unpaid }).forEach(order => orders.cancel(order))
    accounts.close(user)
  }

  post('app/user/logoutUser', ({ user, caller, body: { smsCode, givenUp, ...reason } }) => {
    if (!canClose(user, givenUp))
      throw new Refusal('账号暂不满足注销条件')
    const { cancelReason, feedbackContent, feedbackUrl } = saveReason(user, reason)
    codes.use(users.contact(user), 'cancel', smsCode, caller)
    // The staff read the reason together with other feedback.
    store.records('supportMessage').insert({
      content: `注销账号（${leavingReasons[cancelReason - 1] ?? '其他'}）：${feedbackContent}`,
      contact: '',
      images: feedbackUrl ? [feedbackUrl] : [],
      answered: 0,
    })
    closeAccount(user)
  })

  // The staff close accounts for users who ask by mail, because they can't receive a verification code any more.
  desk.queues.push({
    title: '注销账号',
    lookup: '账号的手机号或邮箱',
    choices: ['注销'],
    inputs: { 放弃的余额: 'text' },
    remark: '',
    ifFinal: true,
    ifAnytime: true,
    waiting({ id } = {}, _limit, search = '') {
      const user = id ? users.get(id) : users.ownerOf(search)
      if (!user)
        return []
      const details = '先核实申请人就是账号的主人。简历、会员、职币和点数都会删除，不能恢复。'
      // Users may have forgotten that they have two accounts: this shows what they would lose.
      const contents = [`${resumes.of(user).length}份简历`, user.ifMember && '简历会员', user.ifCourseMember && '求职会员']
      const balance = earnings.balance(user)
      const money = balance > 0 ? `\n钱包里还有¥${balance}。只有申请人写明不要了，才能在下面填写这个金额。` : ''
      return [{ id: user.id, title: userLabels.of(user.id), details: `${details}\n账号里有${contents.filter(Boolean).join('、')}。${money}` }]
    },
    decide(id, _choice, _remark, { 放弃的余额: givenUp = '' } = {}) {
      const user = users.get(id)!
      // The staff may copy the amount with its currency sign: ¥5.
      if (!canClose(user, Number.parseFloat(givenUp.replace(/^[¥￥\s]+/, '')) || 0))
        throw new Refusal('钱包里还有收益或没到账的提现，或者还是在职导师，结清以后才能注销')
      closeAccount(user)
    },
  })
}
