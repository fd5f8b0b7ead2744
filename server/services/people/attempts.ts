import type { Provides } from '..'
import type { RateLimiter } from '../rateLimiter'
import { guessLimits } from '../../limits'
import { hashingQueue, matches } from './passwords'

declare module '..' {
  interface Services { attempts: Attempts }
}

export const provides: Provides = { attempts: ({ rateLimiter }) => new Attempts(rateLimiter) }

/**
 * An attempt at a password or code. `isStranger`: the caller isn't known to own the account. `hasCode`: the caller has
 * requested a code for it.
 */
export interface Guess { caller: string, at: string, isStranger: boolean, hasCode?: boolean }

/**
 * Limits the attempts at passwords and codes, for each caller separately. Callers who aren't known to own the account
 * also share a limit, as one attacker may use many addresses. The limits also apply to accounts that don't exist, so
 * that responses don't reveal which ones do.
 */
export class Attempts {
  constructor(private rateLimiter: RateLimiter) {}

  /**
   * Counts an attempt before its outcome is known, so that parallel requests can't exceed the limit. Returns a function
   * that takes it back. `at` may be any text from a request: it is at the end of each key, where it can't imitate
   * another key.
   */
  begin({ caller, at, isStranger, hasCode }: Guess, refusal: (wait: string) => string) {
    // Separate limits: after too many wrong passwords, users can still sign in by code.
    const kind = at.startsWith('code ') ? 'codes' : 'passwords'
    return this.rateLimiter.count({
      [`guess by ${caller} at ${at}`]: guessLimits.perAccount,
      [`guess of ${kind} by ${caller}`]: guessLimits.total,
      ...isStranger && (hasCode
        ? { [`guess with a code at ${at}`]: guessLimits.byStrangersWithCode }
        : { [`guess at ${at}`]: guessLimits.byStrangers }),
    }, refusal)
  }

  /** Whether a password is right. Only wrong ones count as attempts. */
  async isRight(guess: Guess, prove: () => boolean | Promise<boolean>) {
    const takeBack = this.begin(guess, wait => `密码错误次数过多，请${wait}后再试，或改用验证码`)
    const isRight = await prove()
    if (isRight)
      takeBack()
    return isRight
  }

  /**
   * The same for a hashed password, or an initial one (`first`) from the user's school. The attempt is counted when its
   * turn in the queue comes, as hundreds of students may sign in at once.
   */
  isPassword(guess: Guess, given: string, stored?: string, first?: string) {
    return hashingQueue.run(guess.caller, () =>
      this.isRight(guess, async () => await matches(given, stored) || (!!first && given.toUpperCase() === first)))
  }
}
