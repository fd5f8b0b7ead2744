import type { Taken } from '@domain/calls'
import type { Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { leavingReasons } from '@domain/records'
import { notBegun, unfinished } from '@domain/tutors/itemStates'
import { Refusal } from '../../refusals'
import { reachable } from '../../services/people/names'

declare module '../../store' {
  interface Kinds {
    cancellationRecord: Stored & { userId: number, cancelReason: number, feedbackContent: string, feedbackUrl: string }
    userRecruitmentCompany: Stored & { userId: number, reviewStatus: number }
  }
}

/** Whoever leaves says why, and loses nothing that is still owed to them. */
export const cancellation: Area = ({ get, post }, services) => {
  const { accounts, codes, desk, earnings, files, orders, returns } = services
  const { resumes, revisions, store, tutors, tutorWork, users } = services
  const records = store.records('cancellationRecord')
  const companies = store.records('userRecruitmentCompany')

  const payouts = ({ id: userId }: { id: number }) => earnings.withdrawals.count({ userId, status: 0 })
  /** `givenUp` is the balance that they have read and leave here. More may have come since, and isn't lost with it. */
  const conditions = ({ id, tel, email }: User, givenUp = 0) => ({
    punishFlag: true,
    bindFlag: !!(tel || email),
    // A payout that is under way may come back, and needs the bank details until then.
    balanceFlag: earnings.balance({ id }) <= givenUp && !payouts({ id }),
    enterpriseFlag: !companies.count({ userId: id, reviewStatus: 3 }),
    tutorFlag: !tutors.own({ id }),
  })

  get('app/recruitment/recruitmentcompany/getCompanyInfoByUserId', ({ user }) => ({
    userRecruitmentCompany: companies.first({ userId: user.id }) ?? null,
  }))
  get('app/tutor/tutorinfo/getTutorMainInfo', ({ user }) => ({ tutorInfo: tutors.own(user) ?? null }))
  get('app/user/cancellationrecord/conditions', ({ user }) => ({
    ...conditions(user),
    balance: earnings.balance(user),
    frozen: earnings.info(user).freezeAllFee,
    payouts: payouts(user),
  }))

  /** Whoever has told why doesn't need to say it again. */
  function reasonOf(
    user: User,
    { cancelReason = 0, feedbackContent, feedbackUrl }: Taken<'app/user/cancellationrecord/save'>,
  ) {
    const before = records.first({ userId: user.id })
    if (!feedbackContent && !before)
      throw new Refusal('请输入反馈内容')
    const reason = { cancelReason, feedbackContent, feedbackUrl: files.find(feedbackUrl, user)?.url ?? '' }
    if (!before)
      return records.insert({ ...reason, userId: user.id })
    return feedbackContent ? records.update(before.id, reason) : before
  }
  post('app/user/cancellationrecord/save', ({ user, body }) => void reasonOf(user, body))

  /** What no tutor has begun yet is given back. */
  function leaveTutors({ id: userId }: User) {
    const waiting = tutorWork.records.find({ userId, serviceStatus: unfinished })
      .filter(item => notBegun.includes(item.serviceStatus) || revisions.isUntouched(item))
    for (const { id, serviceName: name } of waiting) {
      const order = tutorWork.orderOf(tutorWork.records.get(id)!)
      // With one of them others may have gone back.
      if (order && tutorWork.records.count({ id, serviceStatus: unfinished }))
        returns.refundPart(order, { share: 1, name, reason: '学员注销了账号' })
    }
    revisions.leave({ id: userId })
  }

  const mayLeave = (user: User, givenUp?: number) => Object.values(conditions(user, givenUp)).every(Boolean)
  function leave(user: User) {
    earnings.giveUp(user)
    leaveTutors(user)
    // What a phone's store has charged for one of them goes back.
    orders.records.find({ userId: user.id, status: 0 }).forEach(order => orders.cancel(order))
    accounts.close(user)
  }

  post('app/user/logoutUser', ({ user, caller, body: { smsCode, givenUp, ...told } }) => {
    if (!mayLeave(user, givenUp))
      throw new Refusal('账号暂不满足注销条件')
    const { cancelReason, feedbackContent, feedbackUrl } = reasonOf(user, told)
    codes.use(users.contact(user), 'cancel', smsCode, caller)
    // The staff read it beside all else that users tell.
    store.records('supportMessage').insert({
      content: `注销账号（${leavingReasons[cancelReason - 1] ?? '其他'}）：${feedbackContent}`,
      contact: '',
      images: feedbackUrl ? [feedbackUrl] : [],
      answered: 0,
    })
    leave(user)
  })

  // Whoever gets no code any more, say with another phone, asks for it by mail.
  desk.queues.push({
    title: '注销账号',
    lookup: '账号的手机号或邮箱',
    choices: ['注销'],
    asks: { 放弃的余额: 'text' },
    remark: '',
    ifFinal: true,
    ifAnytime: true,
    waiting({ id } = {}, _first, sought = '') {
      const user = id ? users.get(id) : users.ownerOf(sought)
      if (!user)
        return []
      const details = '先核实申请人就是账号的主人。简历、会员、职币和点数都会删除，不能恢复。'
      // Many have a second account by another way to sign in, and miss there what is in this one.
      const held = [`${resumes.of(user).length}份简历`, user.ifMember && '简历会员', user.ifCourseMember && '求职会员']
      const left = earnings.balance(user)
      const money = left > 0 ? `\n钱包里还有¥${left}。只有申请人写明不要了，才能在下面填写这个金额。` : ''
      return [{ id: user.id, title: reachable(user), details: `${details}\n账号里有${held.filter(Boolean).join('、')}。${money}` }]
    },
    decide(id, _choice, _remark, { 放弃的余额: givenUp = '' } = {}) {
      const user = users.get(id)!
      // As it stands above the field: ¥5.
      if (!mayLeave(user, Number.parseFloat(givenUp.replace(/^[¥￥\s]+/, '')) || 0))
        throw new Refusal('钱包里还有收益或没到账的提现，或者还是在职导师，结清以后才能注销')
      leave(user)
    },
  })
}
