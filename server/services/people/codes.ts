import type { Stored } from '@domain/records'
import type { Records, Store } from '../../store'
import type { Outbox } from '../outbox'
import { randomInt } from 'node:crypto'
import { isMobile } from '@domain/validators'
import { Refusal } from '../../api'

/** What a code is good for, as its message tells. A code for one thing opens no other. */
const purposes = {
  login: '登录、注册或绑定手机号',
  bind: '绑定到您的账号',
  password: '重置登录密码',
  cancel: '注销账号',
}
export type Purpose = keyof typeof purposes

interface Code extends Stored { to: string, purpose: Purpose, code: string, tries: number }

const secondsBetween = 60
const secondsValid = 5 * 60
const triesAllowed = 5

/** Proves that a phone or a mailbox is in the user's hands. The codes go to the outbox and nowhere else. */
export class Codes {
  private codes: Records<Code>

  constructor(private store: Store, private outbox: Outbox) {
    this.codes = store.records('code')
  }

  /** One a minute for each number, unless the last one was used. */
  send(to: string, purpose: Purpose) {
    const last = this.codes.first({ to })
    const wait = last ? Math.ceil(secondsBetween - this.age(last)) : 0
    if (wait > 0)
      throw new Refusal(`验证码已发送，请${wait}秒后再试`)
    const code = String(randomInt(1e6)).padStart(6, '0')
    this.codes.remove({ to })
    this.codes.insert({ to, purpose, code, tries: 0 })
    const text = `【Velto简历】验证码 ${code}，用于${purposes[purpose]}，5分钟内有效。如非本人操作，请忽略。`
    to.includes('@') ? this.outbox.mail(to, 'Velto简历验证码', text) : this.outbox.sms(to, text)
  }

  /** Refuses a wrong code. A right one stays good until it is used. */
  check(to: string, purpose: Purpose, given: unknown) {
    const sent = this.codes.first({ to, purpose })
    const wrong = to.includes('@') ? '验证码不正确' : '短信验证码不正确'
    if (!sent)
      throw new Refusal(wrong)
    if (this.age(sent) > secondsValid || sent.tries >= triesAllowed)
      throw new Refusal('验证码已失效，请重新获取')
    if (sent.code !== String(given)) {
      this.store.keep(() => this.codes.update(sent.id, { tries: sent.tries + 1 }))
      throw new Refusal(wrong)
    }
    return sent
  }

  use(to: string, purpose: Purpose, given: unknown) {
    this.codes.remove({ id: this.check(to, purpose, given).id })
  }

  private age({ gmtCreate }: Code) {
    return (this.store.now().getTime() - new Date(gmtCreate).getTime()) / 1000
  }
}

/** The number that was sent, if it is one. */
export function mobile(tel: unknown) {
  if (!isMobile(String(tel)))
    throw new Refusal('请输入正确手机号')
  return String(tel)
}
