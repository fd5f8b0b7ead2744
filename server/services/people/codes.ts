import type { CodePurpose } from '@domain/people/codeRequests'
import type { Stored } from '@domain/records'
import type { Provides, Services } from '..'
import type { Rate } from '../../limits'
import type { Records } from '../../store'
import { randomInt } from 'node:crypto'
import { parseLongDate } from '@domain/dates'
import { codePurposes, puzzleRequired } from '@domain/people/codeRequests'
import { isEmail, isMobile } from '@domain/validators'
import { codeLimits } from '../../limits'
import { Refusal } from '../../refusals'

interface Code extends Stored {
  to: string
  purpose: CodePurpose
  code: string
  caller: string
  isSolved?: boolean
  messageId: number
}

declare module '../../store' {
  interface Kinds {
    code: Code
  }
}

declare module '..' {
  interface Services { codes: Codes }
}

export const provides: Provides = {
  codes: services => new Codes(services),
}

/** Verification codes for phone numbers and mail addresses. They are only sent there, never returned to the caller. */
export class Codes {
  private codes: Records<Code>

  constructor(private services: Pick<Services, 'attempts' | 'outbox' | 'store' | 'rateLimiter' | 'users'>) {
    const { store } = services
    this.codes = store.records('code')
  }

  /**
   * Sends a code and returns the id of the message. Codes that others have requested for this number stay valid. If
   * strangers have requested many, a puzzle has to be solved first, so that the owner can still get one.
   */
  send(to: string, purpose: CodePurpose, caller: string, isSolved = false) {
    const last = this.codes.first({ to, caller })
    const wait = last ? Math.ceil((codeLimits.pause - this.age(last)) / 1000) : 0
    // The response to the first request must have been lost, as pages don't allow a second one so soon.
    if (wait > 0 && last!.purpose === purpose)
      return last!.messageId
    if (wait > 0)
      throw new Refusal(`刚发送过验证码，请${wait}秒后再试`)
    this.services.rateLimiter.count(this.limitsWithoutPuzzle(to, caller, isSolved), () => '请先完成滑块验证', { code: puzzleRequired })
    this.services.rateLimiter.count(this.ownLimits(to, caller))
    const code = String(randomInt(1e6)).padStart(6, '0')
    const text = `【Velto简历】验证码 ${code}，用于${codePurposes[purpose]}，5分钟内有效。如非本人操作，请忽略。`
    // A message that is delayed for too long isn't sent: the user may already have a newer code and confuse the two.
    const options = { patience: codeLimits.pause }
    const { outbox } = this.services
    const { id } = to.includes('@') ? outbox.mail(to, 'Velto简历验证码', text, options) : outbox.sms(to, text, options)
    this.codes.remove({ to, caller })
    this.codes.insert({ to, purpose, code, caller, isSolved, messageId: id })
    return id
  }

  /**
   * Returns the code record, or throws if the code is wrong or has expired. A right code stays valid until it is used.
   * Only the caller's own code and the latest one are accepted: the latter because phones change networks, and no
   * others because every additional code would make guessing easier.
   */
  check(to: string, purpose: CodePurpose | CodePurpose[], entered = '', caller: string) {
    const sent = this.codes.find({ to, purpose })
    const ownCode = sent.find(code => code.caller === caller)
    const { attempts, users } = this.services
    const guess = { caller, target: `code ${to}`, isStranger: users.isStranger(to, caller), hasCode: !!ownCode }
    const takeBack = attempts.begin(guess, wait => `验证码错误次数过多，请${wait}后再试`)
    const match = [ownCode, sent.at(-1)].find(known => known?.code === entered)
    if (!match)
      throw new Refusal(to.includes('@') ? '验证码不正确' : '短信验证码不正确')
    takeBack()
    if (this.age(match) > codeLimits.valid)
      throw new Refusal('验证码已失效，请重新获取')
    return match
  }

  /**
   * Checks a code and deletes all codes for this number. The request for the code no longer counts towards the limits.
   */
  use(to: string, purpose: CodePurpose | CodePurpose[], entered = '', caller: string) {
    const used = this.check(to, purpose, entered, caller)
    const counted = { ...this.ownLimits(to, used.caller), ...this.limitsWithoutPuzzle(to, used.caller, used.isSolved) }
    this.services.rateLimiter.undo(counted)
    this.codes.remove({ to })
  }

  private ownLimits = (to: string, caller: string) => ({
    [`code for ${to} by ${caller}`]: codeLimits.perNumber,
    [`code by ${caller}`]: codeLimits.total,
  })

  /** The limits for requests without a solved puzzle. */
  private limitsWithoutPuzzle = (to: string, caller: string, isSolved = false): Record<string, Rate> => isSolved
    ? {}
    : {
        [`code without a puzzle by ${caller}`]: codeLimits.withoutCaptcha,
        ...this.services.users.isStranger(to, caller) && { [`code for ${to}`]: codeLimits.byStrangers },
      }

  /** The age in milliseconds. A code from the future counts as old: the server's clock was corrected since. */
  private age({ gmtCreate }: Code) {
    return Math.abs(this.services.store.now().getTime() - parseLongDate(gmtCreate))
  }
}

/** Returns the phone number if it is valid, otherwise throws. */
export function validMobile(tel = '') {
  if (!isMobile(tel))
    throw new Refusal('请输入正确手机号')
  return tel
}

export function validMailbox(email = '') {
  if (!isEmail(email))
    throw new Refusal('请填写正确的邮箱地址')
  return email.toLowerCase()
}
