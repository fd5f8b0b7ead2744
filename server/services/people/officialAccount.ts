import type { WechatUser } from '@domain/records'
import type { Provides } from '..'
import { createHash, randomBytes } from 'node:crypto'
import { wechatIdentityRequired } from '@domain/people/codeRequests'
import { wechatTimeout } from '../../limits'
import { Refusal } from '../../refusals'
import { ExpiringValue } from '../../utils/expiringValue'
import { isEncryptedOrLocal, isValidServerUrl } from '../../utils/externalServers'

declare module '..' {
  interface Services { officialAccount: OfficialAccount | undefined }
}

export const provides: Provides = {
  officialAccount: ({ now }, { wechat }) => (wechat ? new OfficialAccount(wechat, now) : undefined),
}

export const isOfficialAccount = (address: string) => isValidServerUrl(address, url =>
  isEncryptedOrLocal(url) && /^wx\w+$/.test(url.username) && /^\w+$/.test(url.password) && url.pathname + url.search === '/')

/** WeChat's error codes for an authorization code that is wrong, expired or already used. */
const invalidCode = [41008, 40029, 40163, 42003]
/** WeChat's error codes for an expired access token. */
const expiredToken = [40001, 40014, 42001]

class WechatError extends Refusal {
  constructor(readonly reason: unknown) {
    super('微信暂时没有回应，请稍后再试')
  }
}

/** Our official account at WeChat (服务号), which identifies WeChat users. */
export class OfficialAccount {
  readonly appId: string
  /** WeChat's page on which users allow the sign-in. */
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

  /** The user's id for this account, which is also needed for WeChat Pay. */
  openidOf = async (code: string): Promise<string> => (await this.grantFor(code)).openid

  async userOf(code: string): Promise<WechatUser> {
    const { access_token, openid } = await this.grantFor(code)
    const { unionid = '', nickname, headimgurl } = await this.request('sns/userinfo', { access_token, openid, lang: 'zh_CN' })
    return { openid, unionId: unionid, nickname, headImgUrl: headimgurl }
  }

  /** Signs a page's address, so that the page can use functions of WeChat's browser. */
  async signatureFor(url: string) {
    const nonceStr = randomBytes(8).toString('hex')
    const timestamp = Math.floor(this.now().getTime() / 1000)
    const ticket = await this.ticket.get()
    const text = `jsapi_ticket=${ticket}&noncestr=${nonceStr}&timestamp=${timestamp}&url=${url.split('#')[0]}`
    return { appId: this.appId, timestamp, nonceStr, signature: createHash('sha1').update(text).digest('hex') }
  }

  private get credentials() {
    return { appid: this.appId, secret: this.secret }
  }

  private async grantFor(code: string) {
    const grant = await this.request('sns/oauth2/access_token', { ...this.credentials, code, grant_type: 'authorization_code' })
    // WeChat returns a placeholder instead of the real user until the user allows the full service.
    if (grant.is_snapshotuser)
      throw new Refusal('请先点右下角的“使用完整服务”，再试一次')
    return grant
  }

  private token = new ExpiringValue(() => this.now(), async () => {
    const body = { grant_type: 'client_credential', ...this.credentials }
    const { access_token, expires_in } = await this.request('cgi-bin/stable_token', {}, JSON.stringify(body))
    return [access_token, expires_in]
  })

  private ticket = new ExpiringValue(() => this.now(), async () => {
    const ask = async () =>
      this.request('cgi-bin/ticket/getticket', { access_token: await this.token.get(), type: 'jsapi' })
    const { ticket, expires_in } = await ask().catch((fault) => {
      if (!expiredToken.includes(fault.reason))
        throw fault
      this.token.forget()
      return ask()
    })
    return [ticket, expires_in]
  })

  /** Calls WeChat's API. Requests are never logged, as they contain the secret or a user's code. */
  private async request(path: string, query: Record<string, string>, body?: string) {
    const method = body ? 'POST' : 'GET'
    const signal = AbortSignal.timeout(wechatTimeout)
    const answer = await fetch(`${this.server}/${path}?${new URLSearchParams(query)}`, { method, body, signal })
      .then(reply => reply.json())
      .catch(({ name }) => ({ errcode: name }))
    if (invalidCode.includes(answer.errcode))
      throw new Refusal('微信授权已失效，请重新授权', wechatIdentityRequired)
    if (answer.errcode) {
      console.warn(`WeChat's ${path} answered ${answer.errcode} ${answer.errmsg ?? ''}`)
      throw new WechatError(answer.errcode)
    }
    return answer
  }
}
