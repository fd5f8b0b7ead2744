/*
 * Shows users their income and withdrawals, takes their account details and withdrawal requests,
 * and gives the staff two queues for payouts. A request waits in the first queue until the staff
 * settle it with one of three outcomes. A paid withdrawal can still be marked as failed through
 * the second queue, which shares the first one's `decide`. The minimum shown to the user and the
 * one enforced on a request both come from `limitOf`, so they follow the same rule.
 */
import type { Income, ShownIncome, User, Withdrawal } from '@domain/records'
import type { Area } from '../../api'
import type { DeskQueue } from '../../services/desk'
import { accountFields, blankAccount, incomeTypes, overdraftNote, withdrawalLimit, withdrawalStateNames, withdrawalStates } from '@domain/money/earnings'

const { failed, paid, requested, wrongAccount } = withdrawalStates

/** Earnings of tutors and promoters, and their payouts. */
export const earningsArea: Area = ({ get, post }, services) => {
  const { ambassadors, desk, earnings, messages, ratings, tutors, userLabels, users } = services

  for (const path of ['app/tutor/tutorwithdrawinfo/getWithdrawInfo', 'app/tutor/tutorwithdrawinfo/getNoWithdrawInfo'] as const)
    get(path, ({ user }) => ({ tutorWithdrawInfoEntity: earnings.summary(user) }))

  // The names of these two paths are the wrong way round: `getExpenditureList` returns the income.
  get('app/tutor/tutorwithdrawinfo/getExpenditureList', ({ user, query: { orderPage: page, orderLimit: limit } }) => {
    // `serviceName` has two uses: for tutor services it lists names separated by 、, which are
    // split into objects, and for failed payouts its beginning selects `orderVersion`.
    const show = ({ serviceName, ...income }: Income): ShownIncome => ({
      ...income,
      // Users mustn't see the order numbers of their friends.
      outTradeNo: income.serviceType > 0 ? '' : income.outTradeNo,
      userOrderRelateServiceEntityList: income.serviceType === incomeTypes.tutorService ? serviceName.split('、').map(serviceName => ({ serviceName })) : [],
      ...income.serviceType === incomeTypes.failedPayout && { orderVersion: serviceName.startsWith('账号') ? 0 : 1 },
      status: earnings.statusOf(income),
    })
    return { userServiceOrderPage: earnings.incomes.page({ userId: user.id }, { page, limit }, { show }) }
  })
  get('app/tutor/tutorwithdrawinfo/getIncomeList', ({ user, query }) => {
    const tutorWithdrawList = earnings.withdrawals.page({ userId: user.id }, query)
    return { tutorWithdrawList }
  })

  // Undefined for users who aren't tutors. `limitOf` passes that on to `withdrawalLimit`, since
  // promoters have a minimum without having a grade.
  function gradeOf(user: User) {
    const tutor = tutors.of(user)
    return tutor && ratings.gradeOf(tutor)
  }
  /**
   * The minimum for a withdrawal. Users who can't earn any more have no minimum, so that they can withdraw the rest.
   * The minimum doesn't apply after a failed payout either.
   */
  function limitOf(user: User) {
    const isEarning = user.ifKol || ambassadors.of(user) || tutors.of(user)
    // Only the latest withdrawal counts, so the exemption after a failure ends as soon as the user
    // makes another request.
    const last = earnings.withdrawals.first({ userId: user.id }, { latestFirst: true })
    const hasFailed = last?.status === wrongAccount || last?.status === failed
    // A tutor with a balance of 30 whose last payout failed gets 0. With a balance of 0 or less,
    // the normal limit is returned in spite of the failure.
    return (isEarning && !hasFailed) || earnings.balance(user) <= 0 ? withdrawalLimit(gradeOf(user)) : 0
  }
  get('app/tutor/useraccountinfo/getUserAccountInfoByUserId', ({ user }) => {
    const grade = gradeOf(user)
    const account = earnings.account(user)
    return {
      userAccountInfoEntity: account ? { ...account, bankProvince: account.bankProvince ?? '' } : null,
      tutorInfo: grade ? { grade } : null,
      limit: limitOf(user),
    }
  })

  post('app/tutor/useraccountinfo/save', ({ user, body }) => void earnings.accounts.put({ userId: user.id }, body, blankAccount))

  // The limit is computed here again and not taken from the request, so a client can't lower it.
  post('app/tutor/tutorwithdrawinfo/save', ({ user, body: { withdrawMoney, withdrawNum: deviceNo, ifLeaving } }) =>
    void earnings.withdraw(user, withdrawMoney, { limit: limitOf(user), isLeaving: !!ifLeaving, deviceNo }))

  // The keys are both the choices offered to the staff and the lookup for `decide`. A choice added
  // to either queue needs an entry here.
  const choices: Record<string, Withdrawal['status']> = {
    已打款: paid,
    打款失败: failed,
    账户信息有误: wrongAccount,
  }
  const payouts: DeskQueue = {
    title: '提现',
    waiting: (byId, limit) => earnings.withdrawals.find({ status: requested, ...byId }, limit).map((withdrawal) => {
      const { id, userId, withdrawMoney, withdrawNum } = withdrawal
      const account = earnings.account({ id: userId })
      return {
        id,
        title: `${withdrawMoney}元`,
        details: [
          userLabels.of(userId),
          `编号：${withdrawNum}`,
          ...accountFields.map(({ field, label }) => `${label}：${account?.[field] ?? ''}`),
        ].join('\n'),
        context: [overdraftNote(earnings.available({ id: userId })), earnings.payoutWarning({ id: userId })].filter(Boolean).join('\n'),
      }
    }),
    choices: Object.keys(choices),
    remark: '说明，代扣了税的请写多少，对方会看到',
    ifFinal: true,
    decide(id, choice, remark) {
      const { userId, withdrawMoney } = earnings.settle(id, choices[choice])
      // Must be read after `settle`, which changes the withdrawal's state. If 100 was requested
      // and 60 is available now, the message names the 60; with 120 it says that the money is
      // back. A negative amount is shown as 0.
      const left = Math.max(0, earnings.available({ id: userId }))
      const back = left < withdrawMoney ? `有买家退款，可提现的还有¥${left}` : '钱已回到账户余额'
      const state = withdrawalStateNames[choices[choice]]
      // A missing remark adds nothing to the text, because `join` writes undefined as an empty
      // string.
      messages.notify(
        userId,
        `提现${state}`,
        [
          `您申请的${withdrawMoney}元提现${state}。`,
          choice === '已打款' ? '' : `${back}，再次提现前请核对账户。`,
          remark,
        ].join(''),
        '/pages/user/purse/balanceList',
      )
    },
  }
  desk.queues.push(payouts, {
    ...payouts,
    // A bank may return money days after the payout.
    title: '退回来的提现',
    lookup: '收款人的手机号或邮箱',
    ifAnytime: true,
    choices: ['打款失败', '账户信息有误'],
    remark: undefined,
    // An entry is found by its id or by its payee. If the search matches no user, the query asks
    // for user id 0 instead of dropping the condition, which would list everybody's payouts.
    waiting: ({ id } = {}, limit, search = '') => earnings.withdrawals
      .find(
        { status: paid, ...id ? { id } : { userId: users.ownerOf(search)?.id ?? 0 } },
        { latestFirst: true, ...limit },
      )
      .map(({ id, userId, withdrawMoney, withdrawNum, gmtModify }) => ({
        id,
        title: `${withdrawMoney}元`,
        details: `${userLabels.of(userId)}\n编号：${withdrawNum}\n${gmtModify.slice(0, 16)}打款`,
      })),
  })
}
