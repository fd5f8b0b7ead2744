import type { Stored, User, WechatUser } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Accounts } from './accounts'
import type { Belongings } from './belongings'
import type { OfficialAccount } from './officialAccount'
import type { Users } from './users'
import { randomBytes } from 'node:crypto'
import { isWechat } from '@domain/people/browsers'
import { Refusal } from '../../refusals'

/** A WeChat user as the provider names them. */
interface Binding extends Stored, WechatUser { userId: number }

/** The people who can sign in at the page that stands in for the provider. */
export const identities: WechatUser[] = ['小满', '阿哲', '林一', '橙子'].map((nickname, index) =>
  ({ openid: `local-openid-${index + 1}`, unionId: `local-unionid-${index + 1}`, nickname, headImgUrl: '' }))

const validFor = 10 * 60_000

declare module '../../store' {
  interface Kinds {
    wechatBinding: Binding
  }
}

declare module '..' {
  interface Services { wechat: Wechat }
}

export const provides: Provides = {
  wechat: ({ store, users, accounts, belongings, address, officialAccount }) =>
    new Wechat(store, users, accounts, belongings, !!address.named, officialAccount),
}

/** Which WeChat user belongs to which account. Only a code says who someone is, never what the device tells. */
export class Wechat {
  private bindings: Records<Binding>
  private codes = new Map<string, { user: WechatUser, until: number }>()

  /**
   * Without an official account the local page gives out the codes. There anybody can be anyone: only where no others
   * come.
   */
  constructor(
    private store: Store,
    private users: Users,
    private accounts: Accounts,
    private belongings: Belongings,
    private othersCome: boolean,
    private official?: OfficialAccount,
  ) {
    this.bindings = store.records('wechatBinding')
  }

  /** An official account signs people in inside WeChat's own browser alone. */
  offer(userAgent: string) {
    return this.official
      ? { ifShow: isWechat(userAgent), appId: this.official.appId, authorizePage: this.official.authorizePage }
      : { ifShow: !this.othersCome }
  }

  /** What the local page does once someone was chosen there. */
  authorize(openid: string) {
    const user = identities.find(identity => identity.openid === openid)
    if (!user || this.official || this.othersCome)
      throw new Refusal('没有这个微信账号')
    return this.codeFor(user)
  }

  codeFor(user: WechatUser) {
    const now = this.store.now().getTime()
    this.codes.forEach(({ until }, code) => until < now && this.codes.delete(code))
    const code = randomBytes(12).toString('base64url')
    this.codes.set(code, { user, until: now + validFor })
    return code
  }

  /** The user behind a code that this server gave out. Each code is good for one use. */
  known(code: string) {
    const given = this.codes.get(code)
    this.codes.delete(code)
    if (!given || given.until < this.store.now().getTime())
      // Whoever asks with a code tells by this number that they need another one.
      throw new Refusal('微信授权已失效，请重新授权', 2)
    return given.user
  }

  /** Whoever a code stands for that WeChat has given, or this server. */
  async identify(code: string) {
    return this.official && !this.codes.has(code) ? this.official.userOf(code) : this.known(code)
  }

  /** The account that a WeChat user signs in to. Not everybody has an id that all accounts of a house know. */
  account({ openid, unionId }: WechatUser) {
    const binding = (unionId && this.bindings.first({ unionId })) || this.bindings.first({ openid })
    // The house's account may have joined the open platform since. By this its next one finds them, too.
    if (binding && unionId && binding.unionId !== unionId)
      this.bindings.update(binding.id, { unionId })
    return binding && this.users.get(binding.userId)
  }

  bind(user: { id: number, nickName: string }, identity: WechatUser) {
    return this.store.transaction(() => {
      const owner = this.account(identity)
      if (owner && owner.id !== user.id)
        this.giveUp(owner, user)
      this.unbind(user)
      this.bindings.insert({ ...identity, userId: user.id })
      return this.users.records.update(user.id, { bindingWechat: 1, nickName: identity.nickname || user.nickName })
    })
  }

  /** Whoever signs in by WeChat before it is tied to their account gets a second one, and needs it no more. */
  private giveUp(account: User, kept: { id: number }) {
    this.unbind(account)
    if (account.tel || account.email)
      throw new Refusal('该微信已绑定其他账号')
    if (this.belongings.named(account))
      throw new Refusal('该微信已绑定其他账号，那里的内容用微信登录就能看到')
    this.accounts.join(account, kept)
  }

  unbind({ id }: { id: number }) {
    this.bindings.remove({ userId: id })
    return this.users.records.update(id, { bindingWechat: 0 })
  }
}
