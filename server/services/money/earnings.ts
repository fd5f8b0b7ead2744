import type { Income, TutorWithdrawInfo, UserAccountInfo, Withdrawal } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { addDays, formatLongDate } from '@domain/dates'
import {
  availableEarnings,
  frozenDays,
  incomeTypes,
  missingInAccount,
  referralIncomeTypes,
  roundedYuan,
  withdrawalLimit,
  withdrawalStates,
} from '@domain/money/earnings'
import { Refusal, refuseIf } from '../../refusals'
import { referenceNumber } from './numbers'

declare module '../../store' {
  interface Kinds {
    income: Income
    withdrawal: Withdrawal
    userAccountInfo: UserAccountInfo
  }
}

declare module '..' {
  interface Services { earnings: Earnings }
}

export const provides: Provides = { earnings: ({ store }) => new Earnings(store) }

interface Owner { id: number }

/** Which earnings to revoke: a share of them, only those of tutors or of others, or only those from one service. */
interface RevokedPart { share?: number, isTutors?: boolean, name?: string }

const sum = (amounts: number[]) => roundedYuan(amounts.reduce((total, amount) => total + amount, 0))

/** Earnings of tutors and promoters, and their payouts. */
export class Earnings {
  readonly incomes: Records<Income>
  readonly withdrawals: Records<Withdrawal>
  readonly accounts: Records<UserAccountInfo>
  /**
   * A warning for the staff about a user's payout; '' for none. `areas/money/payoutWarnings.ts` replaces this function.
   */
  payoutWarning = (_: Owner) => ''

  constructor(private store: Store) {
    this.incomes = store.records('income')
    this.withdrawals = store.records('withdrawal')
    this.accounts = store.records('userAccountInfo')
  }

  /** `orderDeserveFee` is in yuan. By default, the income is frozen for `frozenDays`. */
  add({ id: userId }: Owner, income: Pick<Income, 'serviceType' | 'orderDeserveFee'> & Partial<Income>) {
    const gmtRelease = formatLongDate(addDays(this.store.now(), frozenDays))
    return this.incomes.insert({ serviceName: '', outTradeNo: '', gmtRelease, ...income, userId })
  }

  /**
   * Deducts earnings after a refund. `share` is the part of the order that was refunded by now, so repeated calls
   * deduct nothing more. The deduction becomes effective together with the income.
   */
  revoke(outTradeNo: string, { share = 1, isTutors, name }: RevokedPart = {}) {
    this.store.transaction(() => {
      const groups = new Map<string, Income[]>()
      this.incomes.find({ outTradeNo })
        .filter(({ serviceType }) => isTutors === undefined || isTutors === (serviceType === incomeTypes.tutorService))
        .filter(({ serviceName }) => name === undefined || name === serviceName)
        .forEach((income) => {
          const key = [income.userId, income.serviceType, income.serviceName, income.gmtRelease].join()
          groups.set(key, [...groups.get(key) ?? [], income])
        })
      for (const incomes of groups.values()) {
        const fees = incomes.map(({ orderDeserveFee }) => orderDeserveFee)
        const remaining = roundedYuan(sum(fees.filter(fee => fee > 0)) * (1 - share))
        const lost = roundedYuan(sum(fees) - remaining)
        const [{ userId, serviceType, serviceName, gmtRelease }] = incomes
        if (lost > 0)
          this.add({ id: userId }, { serviceType, serviceName, outTradeNo, gmtRelease, orderDeserveFee: -lost })
      }
    })
  }

  summary({ id: userId }: Owner): TutorWithdrawInfo {
    const incomes = this.incomes.find({ userId })
    const withdrawals = this.withdrawals.find({ userId })
    const requested = withdrawals.filter(({ status }) => status === withdrawalStates.requested)
    const now = formatLongDate(this.store.now())
    const frozen = incomes.filter(({ gmtRelease }) => gmtRelease > now)
    // Earnings and their deduction after a refund are released at the same time, so they cancel each other out.
    const releases = new Map<string, number>()
    for (const { gmtRelease, orderDeserveFee } of frozen)
      releases.set(gmtRelease, roundedYuan((releases.get(gmtRelease) ?? 0) + orderDeserveFee))
    return {
      orderDeserveFee: sum(incomes.map(({ orderDeserveFee }) => orderDeserveFee)),
      withdrawMoney: sum(withdrawals.map(({ withdrawMoney }) => withdrawMoney)),
      freezeAllFee: sum(frozen.map(({ orderDeserveFee }) => orderDeserveFee)),
      gmtRelease: [...releases.keys()].filter(time => releases.get(time)).sort().at(-1) ?? '',
      requestedFee: sum(requested.map(({ withdrawMoney }) => withdrawMoney)),
    }
  }

  /** The `status` of a listed entry: 0 frozen, 1 available. A deduction is listed as a refund, never as frozen. */
  statusOf({ gmtRelease, orderDeserveFee }: Pick<Income, 'gmtRelease' | 'orderDeserveFee'>) {
    return orderDeserveFee > 0 && gmtRelease > formatLongDate(this.store.now()) ? 0 : 1
  }

  /** Earnings through people whom the user has invited. */
  rewards({ id: userId }: Owner) {
    return roundedYuan(this.incomes.sum({ userId, serviceType: referralIncomeTypes }, 'orderDeserveFee'))
  }

  /** The sum of all successful payouts. */
  paidOut({ id: userId }: Owner) {
    return roundedYuan(this.withdrawals.sum({ userId, status: withdrawalStates.paid }, 'withdrawMoney'))
  }

  /** All earnings that the user hasn't withdrawn, including frozen ones. */
  balance(user: Owner) {
    const { orderDeserveFee, withdrawMoney } = this.summary(user)
    return roundedYuan(orderDeserveFee - withdrawMoney)
  }

  available(user: Owner) {
    return availableEarnings(this.summary(user))
  }

  account({ id: userId }: Owner) {
    return this.accounts.first({ userId })
  }

  /** Users who close their account can give up the rest of their earnings. */
  giveUp(user: Owner) {
    const balance = this.balance(user)
    if (balance > 0)
      this.add(user, { serviceType: incomeTypes.givenUp, serviceName: '注销账号时放弃', orderDeserveFee: -balance, gmtRelease: '' })
  }

  /**
   * Deducts rewards for fake registrations. Commissions needn't be deducted here: they are revoked when an order is
   * refunded.
   */
  withhold(user: Owner, amount: number) {
    const { fakeRegistrations, registration } = incomeTypes
    const rewarded = this.incomes.sum({ userId: user.id, serviceType: [registration, fakeRegistrations] }, 'orderDeserveFee')
    const maxAmount = Math.max(0, Math.min(rewarded, this.balance(user)))
    if (!(amount >= 0 && amount <= maxAmount))
      throw new Refusal(`不发的注册奖励请填0到${maxAmount}之间的数字`)
    if (!amount)
      return
    this.add(user, { serviceType: fakeRegistrations, orderDeserveFee: -amount, gmtRelease: '' })
    // Releases the other rewards now, as the staff have checked them. The deduction counts at once, and would reduce
    // other earnings as long as the rewards are frozen.
    this.incomes.find({ userId: user.id, serviceType: registration })
      .forEach(({ id }) => this.incomes.update(id, { gmtRelease: '' }))
  }

  /**
   * Requests a payout from the staff. `isLeaving`: the user is closing the account, so the whole rest can be withdrawn,
   * however small. Repeating a request with the same `deviceNo` changes nothing.
   */
  withdraw(
    user: Owner,
    amount: number,
    { limit = withdrawalLimit(), isLeaving, deviceNo }: { limit?: number, isLeaving?: boolean, deviceNo?: string } = {},
  ) {
    return this.store.transaction(() => {
      const earlier = deviceNo && this.withdrawals.first({ userId: user.id, deviceNo })
      refuseIf(earlier && earlier.withdrawMoney !== amount ? `刚才已经申请提现${earlier.withdrawMoney}元` : undefined)
      if (earlier)
        return earlier
      const available = this.available(user)
      if (this.balance(user) < limit && !(isLeaving && amount === available))
        throw new Refusal(`提现金额不低于${limit}`)
      if (!(amount > 0) || amount !== roundedYuan(amount))
        throw new Refusal('请输入正确的提现金额')
      if (amount > available)
        throw new Refusal('已超出可提现金额上限')
      const missing = missingInAccount(this.account(user))
      if (missing)
        throw new Refusal(`请填写${missing.label}`)
      const withdrawal = this.withdrawals.insert({ userId: user.id, withdrawNum: '', deviceNo, withdrawMoney: amount, status: withdrawalStates.requested })
      return this.withdrawals.update(withdrawal.id, { withdrawNum: referenceNumber(withdrawal) })
    })
  }

  /** Records the result of a payout. If it failed, the amount returns to the user's balance. */
  settle(id: number, status: Withdrawal['status']) {
    const { userId, withdrawMoney, withdrawNum } = this.withdrawals.update(id, { status })
    if (status !== withdrawalStates.paid) {
      this.add(
        { id: userId },
        {
          serviceType: incomeTypes.failedPayout,
          orderDeserveFee: withdrawMoney,
          outTradeNo: withdrawNum,
          serviceName: status === withdrawalStates.wrongAccount ? '账号信息有误' : '提现信息有误',
          gmtRelease: '',
        },
      )
    }
    return { userId, withdrawMoney }
  }
}
