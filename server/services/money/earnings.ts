import type { Income, TutorWithdrawInfo, UserAccountInfo, Withdrawal } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { addDays, formatLongDate } from '@domain/dates'
import { frozenDays, missingInAccount, rewards, withdrawalLimit } from '@domain/money/earnings'
import { check, Refusal } from '../../refusals'
import { numberOf } from './numbers'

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

/** A share of what an order has brought: to tutors or to others, or for one service. */
interface Earned { share?: number, isTutors?: boolean, name?: string }

/** Yuan without the dust of fractions. */
const exact = (yuan: number) => Math.round(yuan * 100) / 100
const sum = (amounts: number[]) => exact(amounts.reduce((all, amount) => all + amount, 0))

/** What tutors and promoters earn, and how it gets to them. */
export class Earnings {
  readonly incomes: Records<Income>
  readonly withdrawals: Records<Withdrawal>
  readonly accounts: Records<UserAccountInfo>
  /** What the staff must know before they pay somebody out. */
  caution = (_: Owner) => ''

  constructor(private store: Store) {
    this.incomes = store.records('income')
    this.withdrawals = store.records('withdrawal')
    this.accounts = store.records('userAccountInfo')
  }

  /**
   * `orderDeserveFee` is in yuan, and `serviceType` a key of `incomeKinds`. It waits for refunds before it can be
   * taken out.
   */
  add({ id: userId }: Owner, income: Pick<Income, 'serviceType' | 'orderDeserveFee'> & Partial<Income>) {
    const gmtRelease = formatLongDate(addDays(this.store.now(), frozenDays))
    return this.incomes.insert({ serviceName: '', outTradeNo: '', gmtRelease, ...income, userId })
  }

  /**
   * A buyer got the money back: what was earned by this order goes, once, and waits no longer than it would have. Or
   * only the `share` of it that has gone back by now: of commissions, or of what the tutor of one service has earned.
   */
  revoke(outTradeNo: string, { share = 1, isTutors, name }: Earned = {}) {
    this.store.transaction(() => {
      const earners = new Map<string, Income[]>()
      this.incomes.find({ outTradeNo })
        .filter(({ serviceType }) => isTutors === undefined || isTutors === (serviceType === 0))
        .filter(({ serviceName }) => name === undefined || name === serviceName)
        .forEach((income) => {
          const key = [income.userId, income.serviceType, income.serviceName, income.gmtRelease].join()
          earners.set(key, [...earners.get(key) ?? [], income])
        })
      for (const incomes of earners.values()) {
        const fees = incomes.map(({ orderDeserveFee }) => orderDeserveFee)
        const kept = exact(sum(fees.filter(fee => fee > 0)) * (1 - share))
        const lost = exact(sum(fees) - kept)
        const [{ userId, serviceType, serviceName, gmtRelease }] = incomes
        if (lost > 0)
          this.add({ id: userId }, { serviceType, serviceName, outTradeNo, gmtRelease, orderDeserveFee: -lost })
      }
    })
  }

  info({ id: userId }: Owner): TutorWithdrawInfo {
    const incomes = this.incomes.find({ userId })
    const now = formatLongDate(this.store.now())
    return {
      orderDeserveFee: sum(incomes.map(({ orderDeserveFee }) => orderDeserveFee)),
      withdrawMoney: sum(this.withdrawals.find({ userId }).map(({ withdrawMoney }) => withdrawMoney)),
      freezeAllFee: sum(
        incomes.filter(({ gmtRelease }) => gmtRelease > now).map(({ orderDeserveFee }) => orderDeserveFee),
      ),
    }
  }

  /** What friends have brought, who came by the user's links. */
  rewards({ id: userId }: Owner) {
    return exact(this.incomes.sum({ userId, serviceType: rewards }, 'orderDeserveFee'))
  }

  /** What has reached the user. What the bank has sent back is here again. */
  paidOut({ id: userId }: Owner) {
    return exact(this.withdrawals.sum({ userId, status: 1 }, 'withdrawMoney'))
  }

  /** All that the user still has here, frozen or not. */
  balance(user: Owner) {
    const { orderDeserveFee, withdrawMoney } = this.info(user)
    return exact(orderDeserveFee - withdrawMoney)
  }

  /** What can be taken out by now: less than nothing where a buyer got back what was taken out already. */
  free(user: Owner) {
    return exact(this.balance(user) - this.info(user).freezeAllFee)
  }

  account({ id: userId }: Owner) {
    return this.accounts.first({ userId })
  }

  /** Whoever closes their account may leave here what they don't want paid out. */
  giveUp(user: Owner) {
    const left = this.balance(user)
    if (left > 0)
      this.add(user, { serviceType: -2, serviceName: '注销账号时放弃', orderDeserveFee: -left, gmtRelease: '' })
  }

  /** Rewards for invented registrations aren't paid. A commission goes when its order is refunded. */
  withhold(user: Owner, amount: number) {
    const rewarded = this.incomes.sum({ userId: user.id, serviceType: [1, -4] }, 'orderDeserveFee')
    const most = Math.max(0, Math.min(rewarded, this.balance(user)))
    if (!(amount >= 0 && amount <= most))
      throw new Refusal(`不发的注册奖励请填0到${most}之间的数字`)
    if (!amount)
      return
    this.add(user, { serviceType: -4, orderDeserveFee: -amount, gmtRelease: '' })
    // The staff have looked at all of them. As long as they waited, as much of what was earned otherwise would, too.
    this.incomes.find({ userId: user.id, serviceType: 1 }).forEach(({ id }) => this.incomes.update(id, { gmtRelease: '' }))
  }

  /**
   * Asks the staff to pay it out. `isLeaving`: before an account is closed, the rest is paid out, however little. The
   * same `deviceNo` again is the same withdrawal.
   */
  withdraw(
    user: Owner,
    amount: number,
    { limit = withdrawalLimit(), isLeaving, deviceNo }: { limit?: number, isLeaving?: boolean, deviceNo?: string } = {},
  ) {
    return this.store.transaction(() => {
      const known = deviceNo && this.withdrawals.first({ userId: user.id, deviceNo })
      check(known && known.withdrawMoney !== amount ? `刚才已经申请提现${known.withdrawMoney}元` : undefined)
      if (known)
        return known
      const free = this.free(user)
      if (this.balance(user) < limit && !(isLeaving && amount === free))
        throw new Refusal(`提现金额不低于${limit}`)
      if (!(amount > 0) || amount !== exact(amount))
        throw new Refusal('请输入正确的提现金额')
      if (amount > free)
        throw new Refusal('已超出可提现金额上限')
      const missing = missingInAccount(this.account(user))
      if (missing)
        throw new Refusal(`请填写${missing.label}`)
      const asked = this.withdrawals.insert({ userId: user.id, withdrawNum: '', deviceNo, withdrawMoney: amount, status: 0 })
      return this.withdrawals.update(asked.id, { withdrawNum: numberOf(asked) })
    })
  }

  /** The staff have paid, or the bank has sent it back: then the money is here again. */
  settle(id: number, status: Withdrawal['status']) {
    const { userId, withdrawMoney, withdrawNum } = this.withdrawals.update(id, { status })
    if (status !== 1) {
      this.add(
        { id: userId },
        {
          serviceType: -1,
          orderDeserveFee: withdrawMoney,
          outTradeNo: withdrawNum,
          serviceName: status === -1 ? '账号信息有误' : '提现信息有误',
          gmtRelease: '',
        },
      )
    }
    return { userId, withdrawMoney }
  }
}
