import type { WechatUser } from '@domain/records'
import type { Provides } from '..'
import { createHash, randomBytes } from 'node:crypto'
import { ExpiringValue } from '../../expiringValue'
import { wechatPatience } from '../../limits'
import { Refusal } from '../../refusals'
import { isPrivate, isServer } from '../../serverAddress'

declare module '..' {
  interface Services { officialAccount: OfficialAccount | undefined }
}

export const provides: Provides = {
  officialAccount: ({ now }, { wechat }) => (wechat ? new OfficialAccount(wechat, now) : undefined),
}

export const isOfficialAccount = (address: string) => isServer(address, url =>
  isPrivate(url) && /^wx\w+$/.test(url.username) && /^\w+$/.test(url.password) && url.pathname + url.search === '/')

/** What WeChat answers to a code that was mistyped, has run out, or was used. */
const spent = [41008, 40029, 40163, 42003]
/** What it answers to a token that it has ended. */
const ended = [40001, 40014, 42001]

class Denied extends Refusal {
  constructor(readonly reason: unknown) {
    super('微信暂时没有回应，请稍后再试')
  }
}

/** The house's own account at WeChat (服务号), by which WeChat tells who somebody is there. */
export class OfficialAccount {
  readonly appId: string
  /** WeChat's page on which people say who they are. */
  readonly authorizePage: string
  private secret: string
  private server: string

  constructor(address: string, private now: () => Date) {
    const { origin, hostname, username, password } = new URL(address)
    this.appId = username
    this.secret = password
    this.server = origin
    const site = hostname.endsWith('.weixin.qq.com') ? 'https://open.weixin.qq.com' : origin
    this.authorizePage = `${site}/connect/oauth2/authorize`
  }

  /** What the account calls whoever has brought a code, and WeChat Pay, too. */
  openidOf = async (code: string): Promise<string> => (await this.grantFor(code)).openid

  async userOf(code: string): Promise<WechatUser> {
    const { access_token, openid } = await this.grantFor(code)
    const { unionid = '', nickname, headimgurl } = await this.ask('sns/userinfo', { access_token, openid, lang: 'zh_CN' })
    return { openid, unionId: unionid, nickname, headImgUrl: headimgurl }
  }

  /** With it the page at this address may use what WeChat's own browser can do. */
  async signatureFor(url: string) {
    const nonceStr = randomBytes(8).toString('hex')
    const timestamp = Math.floor(this.now().getTime() / 1000)
    const ticket = await this.ticket.get()
    const text = `jsapi_ticket=${ticket}&noncestr=${nonceStr}&timestamp=${timestamp}&url=${url.split('#')[0]}`
    return { appId: this.appId, timestamp, nonceStr, signature: createHash('sha1').update(text).digest('hex') }
  }

  private get owner() {
    return { appid: this.appId, secret: this.secret }
  }

  private async grantFor(code: string) {
    const grant = await this.ask('sns/oauth2/access_token', { ...this.owner, code, grant_type: 'authorization_code' })
    // Nobody: WeChat shows a page so until its reader has agreed to more.
    if (grant.is_snapshotuser)
      throw new Refusal('请先点右下角的“使用完整服务”，再试一次')
    return grant
  }

  private token = new ExpiringValue(() => this.now(), async () => {
    const wanted = { grant_type: 'client_credential', ...this.owner }
    const { access_token, expires_in } = await this.ask('cgi-bin/stable_token', {}, JSON.stringify(wanted))
    return [access_token, expires_in]
  })

  private ticket = new ExpiringValue(() => this.now(), async () => {
    const ask = async () =>
      this.ask('cgi-bin/ticket/getticket', { access_token: await this.token.get(), type: 'jsapi' })
    const { ticket, expires_in } = await ask().catch((fault) => {
      if (!ended.includes(fault.reason))
        throw fault
      this.token.forget()
      return ask()
    })
    return [ticket, expires_in]
  })

  /** Nothing that was sent is written down: it holds the secret, or somebody's code. */
  private async ask(path: string, query: Record<string, string>, body?: string) {
    const method = body ? 'POST' : 'GET'
    const signal = AbortSignal.timeout(wechatPatience)
    const answer = await fetch(`${this.server}/${path}?${new URLSearchParams(query)}`, { method, body, signal })
      .then(reply => reply.json())
      .catch(({ name }) => ({ errcode: name }))
    if (spent.includes(answer.errcode))
      throw new Refusal('微信授权已失效，请重新授权', 2)
    if (answer.errcode) {
      console.warn(`WeChat's ${path} answered ${answer.errcode} ${answer.errmsg ?? ''}`)
      throw new Denied(answer.errcode)
    }
    return answer
  }
}
