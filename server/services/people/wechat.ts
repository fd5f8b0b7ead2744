import type { Stored, User, WechatUser } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { AccountRecords } from './accountRecords'
import type { Accounts } from './accounts'
import type { OfficialAccount } from './officialAccount'
import type { Users } from './users'
import { randomBytes } from 'node:crypto'
import { isWechat } from '@domain/people/browsers'
import { wechatIdentityRequired } from '@domain/people/codeRequests'
import { Refusal } from '../../refusals'

/** A WeChat user who is connected to an account. */
interface Binding extends Stored, WechatUser { userId: number }

/** The users of the simulated WeChat sign-in. */
export const wechatUsers: WechatUser[] = ['小满', '阿哲', '林一', '橙子'].map((nickname, index) =>
  ({ openid: `local-openid-${index + 1}`, unionId: `local-unionid-${index + 1}`, nickname, headImgUrl: '' }))

const codeValidity = 10 * 60_000

declare module '../../store' {
  interface Kinds {
    wechatBinding: Binding
  }
}

declare module '..' {
  interface Services { wechat: Wechat }
}

export const provides: Provides = {
  wechat: ({ store, users, accounts, accountRecords, address, officialAccount }) =>
    new Wechat(store, users, accounts, accountRecords, !!address.configured, officialAccount),
}

/** Connects WeChat users to accounts. A WeChat user is identified by a code, never by what a device claims. */
export class Wechat {
  private bindings: Records<Binding>
  private codes = new Map<string, { user: WechatUser, until: number }>()

  /**
   * Without an official account, a page of our own simulates the sign-in. Everybody can choose any user there, so it is
   * disabled on public servers.
   */
  constructor(
    private store: Store,
    private users: Users,
    private accounts: Accounts,
    private accountRecords: AccountRecords,
    private isPublic: boolean,
    private official?: OfficialAccount,
  ) {
    this.bindings = store.records('wechatBinding')
  }

  /** Whether pages offer the sign-in. With an official account it only works in WeChat's own browser. */
  signInOptions(userAgent: string) {
    return this.official
      ? { ifShow: isWechat(userAgent), appId: this.official.appId, authorizePage: this.official.authorizePage }
      : { ifShow: !this.isPublic }
  }

  /** Returns a code for the user who was chosen on the simulated page. */
  authorize(openid: string) {
    const user = wechatUsers.find(identity => identity.openid === openid)
    if (!user || this.official || this.isPublic)
      throw new Refusal('没有这个微信账号')
    return this.codeFor(user)
  }

  codeFor(user: WechatUser) {
    const now = this.store.now().getTime()
    this.codes.forEach(({ until }, code) => until < now && this.codes.delete(code))
    const code = randomBytes(12).toString('base64url')
    this.codes.set(code, { user, until: now + codeValidity })
    return code
  }

  /** The user for a code that this server has issued. Each code can be used once. */
  redeem(code: string) {
    const issued = this.codes.get(code)
    this.codes.delete(code)
    if (!issued || issued.until < this.store.now().getTime())
      throw new Refusal('微信授权已失效，请重新授权', wechatIdentityRequired)
    return issued.user
  }

  /** The user for a code from WeChat or from this server. */
  async identify(code: string) {
    return this.official && !this.codes.has(code) ? this.official.userOf(code) : this.redeem(code)
  }

  /** The account of a WeChat user. Not every user has a `unionId`, which is the same for all apps of an operator. */
  account({ openid, unionId }: WechatUser) {
    const binding = (unionId && this.bindings.first({ unionId })) || this.bindings.first({ openid })
    // Adds a `unionId` that was missing before, so that the user is also recognized by other official accounts.
    if (binding && unionId && binding.unionId !== unionId)
      this.bindings.update(binding.id, { unionId })
    return binding && this.users.get(binding.userId)
  }

  bind(user: { id: number, nickName: string }, identity: WechatUser) {
    return this.store.transaction(() => {
      const owner = this.account(identity)
      if (owner && owner.id !== user.id)
        this.closeSecondAccount(owner, user)
      this.unbind(user)
      this.bindings.insert({ ...identity, userId: user.id })
      return this.users.records.update(user.id, { bindingWechat: 1, nickName: identity.nickname || user.nickName })
    })
  }

  /** Closes the second account of a user who signed in by WeChat before connecting it. Throws if it isn't empty. */
  private closeSecondAccount(account: User, kept: { id: number }) {
    this.unbind(account)
    if (account.tel || account.email)
      throw new Refusal('该微信已绑定其他账号')
    if (this.accountRecords.describe(account))
      throw new Refusal('该微信已绑定其他账号，那里的内容用微信登录就能看到')
    this.accounts.merge(account, kept)
  }

  unbind({ id }: { id: number }) {
    this.bindings.remove({ userId: id })
    return this.users.records.update(id, { bindingWechat: 0 })
  }
}
