import { Refusal } from '../../api'

const allowed = 5
const minute = 60_000
const waits = 10 * minute

/** How often somebody was wrong about a password. That lasts minutes, so a restart may forget it. */
export class Attempts {
  private wrong = new Map<string, { times: number, until: number }>()

  constructor(private now: () => Date) {}

  /**
   * Whether the proof holds. After a few wrong ones there is a pause for this name, which needn't have an account:
   * the answers don't tell.
   */
  async isRight(name: string, prove: () => boolean | Promise<boolean>) {
    const now = this.now().getTime()
    this.wrong.forEach(({ until }, key) => until <= now && this.wrong.delete(key))
    const { times, until } = this.wrong.get(name) ?? { times: 0, until: now + waits }
    if (times === allowed)
      throw new Refusal(`密码错误次数过多，请${Math.ceil((until - now) / minute)}分钟后再试，或改用验证码`, 429)
    // Counted before the outcome is known: many at once don't slip through.
    this.wrong.set(name, { times: times + 1, until })
    const isRight = await prove()
    if (isRight)
      this.wrong.delete(name)
    return isRight
  }
}
