import type { CodePurpose } from '@domain/people/codeRequests'
import type { Stored } from '@domain/records'
import type { Provides, Services } from '..'
import type { Rate } from '../../limits'
import type { Records } from '../../store'
import { randomInt } from 'node:crypto'
import { parseLongDate } from '@domain/dates'
import { codePurposes, puzzleFirst } from '@domain/people/codeRequests'
import { isEmail, isMobile } from '@domain/validators'
import { codes } from '../../limits'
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

/** Proves that a phone or a mailbox is in the user's hands. The codes go to the outbox and nowhere else. */
export class Codes {
  private codes: Records<Code>

  constructor(private services: Pick<Services, 'attempts' | 'outbox' | 'store' | 'rateLimiter' | 'users'>) {
    const { store } = services
    this.codes = store.records('code')
  }

  /**
   * A code for one caller leaves those of others as they are: nobody can take the owner's away. Nor can strangers use
   * up the number's codes: once they have asked for many, whoever solves a puzzle first still gets one. Answers the id
   * of the message.
   */
  send(to: string, purpose: CodePurpose, caller: string, isSolved = false) {
    const last = this.codes.first({ to, caller })
    const wait = last ? Math.ceil((codes.pause - this.age(last)) / 1000) : 0
    // Pages count the seconds: whoever asks for the same again never heard that it is on its way.
    if (wait > 0 && last!.purpose === purpose)
      return last!.messageId
    if (wait > 0)
      throw new Refusal(`刚发送过验证码，请${wait}秒后再试`)
    this.services.rateLimiter.count(this.unsolved(to, caller, isSolved), () => '请先完成滑块验证', { code: puzzleFirst })
    this.services.rateLimiter.count(this.own(to, caller))
    const code = String(randomInt(1e6)).padStart(6, '0')
    const text = `【Velto简历】验证码 ${code}，用于${codePurposes[purpose]}，5分钟内有效。如非本人操作，请忽略。`
    // Later another one may be on its way, and this would come after it.
    const worth = { patience: codes.pause }
    const { outbox } = this.services
    const { id } = to.includes('@') ? outbox.mail(to, 'Velto简历验证码', text, worth) : outbox.sms(to, text, worth)
    this.codes.remove({ to, caller })
    this.codes.insert({ to, purpose, code, caller, isSolved, messageId: id })
    return id
  }

  /**
   * Refuses a wrong code. A right one stays good until it is used. Callers have to know their own, or the latest, as
   * phones change networks: were any good that others had asked for, a guess would be right the more often the more
   * were sent.
   */
  check(to: string, purpose: CodePurpose | CodePurpose[], given = '', caller: string) {
    const sent = this.codes.find({ to, purpose })
    const own = sent.find(code => code.caller === caller)
    const { attempts, users } = this.services
    const guess = { caller, at: `code ${to}`, isStranger: users.isStranger(to, caller), hasCode: !!own }
    const takeBack = attempts.begin(guess, wait => `验证码错误次数过多，请${wait}后再试`)
    const right = [own, sent.at(-1)].find(known => known?.code === given)
    if (!right)
      throw new Refusal(to.includes('@') ? '验证码不正确' : '短信验证码不正确')
    takeBack()
    if (this.age(right) > codes.valid)
      throw new Refusal('验证码已失效，请重新获取')
    return right
  }

  /** A used code goes, and with it all others that were sent meanwhile. It was no nuisance: it counts for no limit. */
  use(to: string, purpose: CodePurpose | CodePurpose[], given = '', caller: string) {
    const used = this.check(to, purpose, given, caller)
    const counted = { ...this.own(to, used.caller), ...this.unsolved(to, used.caller, used.isSolved) }
    this.services.rateLimiter.takeBack(counted)
    this.codes.remove({ to })
  }

  private own = (to: string, caller: string) => ({
    [`code for ${to} by ${caller}`]: codes.toOne,
    [`code by ${caller}`]: codes.solved,
  })

  /** What asks for a puzzle first, unless one was solved. */
  private unsolved = (to: string, caller: string, isSolved = false): Record<string, Rate> => isSolved
    ? {}
    : {
        [`code without a puzzle by ${caller}`]: codes.toAll,
        ...this.services.users.isStranger(to, caller) && { [`code for ${to}`]: codes.byStrangers },
      }

  /** What a clock has sent that went ahead and was set right since counts as old. */
  private age({ gmtCreate }: Code) {
    return Math.abs(this.services.store.now().getTime() - parseLongDate(gmtCreate))
  }
}

/** The number that was sent, if it is one. */
export function mobile(tel = '') {
  if (!isMobile(tel))
    throw new Refusal('请输入正确手机号')
  return tel
}

export function mailbox(email = '') {
  if (!isEmail(email))
    throw new Refusal('请填写正确的邮箱地址')
  return email.toLowerCase()
}
