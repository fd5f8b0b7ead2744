import type { Provides } from '..'
import type { RateLimiter } from '../rateLimiter'
import { guessLimits } from '../../limits'
import { hashingQueue, matches } from './passwords'

declare module '..' {
  interface Services { attempts: Attempts }
}

export const provides: Provides = { attempts: ({ rateLimiter }) => new Attempts(rateLimiter) }

/** An attempt to enter a password or code. */
export interface Guess {
  caller: string
  /** What the password or code is for, such as a phone number. */
  target: string
  /** The caller isn't known to own the account. */
  isStranger: boolean
  /** The caller has requested a code for the account. */
  hasCode?: boolean
}

/**
 * Limits the attempts at passwords and codes, for each caller separately. Callers who aren't known to own the account
 * also share a limit, as one attacker may use many addresses. The limits also apply to accounts that don't exist, so
 * that responses don't reveal which ones do.
 */
export class Attempts {
  constructor(private rateLimiter: RateLimiter) {}

  /**
   * Counts an attempt before its outcome is known, so that parallel requests can't exceed the limit. Returns a function
   * that takes the attempt back. `target` can be any text from a request. Keys that contain it end with it, so that
   * no text can produce the key of another limit.
   */
  begin({ caller, target, isStranger, hasCode }: Guess, refusal: (wait: string) => string) {
    // Separate limits: after too many wrong passwords, users can still sign in by code.
    const kind = target.startsWith('code ') ? 'codes' : 'passwords'
    return this.rateLimiter.count({
      [`guess by ${caller} at ${target}`]: guessLimits.perAccount,
      [`guess of ${kind} by ${caller}`]: guessLimits.total,
      ...isStranger && (hasCode
        ? { [`guess with a code at ${target}`]: guessLimits.byStrangersWithCode }
        : { [`guess at ${target}`]: guessLimits.byStrangers }),
    }, refusal)
  }

  /** Whether `check` accepts the password. Only wrong passwords count towards the limits. */
  async isRight(guess: Guess, check: () => boolean | Promise<boolean>) {
    const takeBack = this.begin(guess, wait => `密码错误次数过多，请${wait}后再试，或改用验证码`)
    const isRight = await check()
    if (isRight)
      takeBack()
    return isRight
  }

  /**
   * Compares a password with the stored hash, or with the initial password from the user's school. The attempt is only
   * counted when its turn in the queue comes, as hundreds of students may sign in at once.
   */
  isRightPassword(guess: Guess, given: string, stored?: string, initial?: string) {
    return hashingQueue.run(guess.caller, () =>
      this.isRight(guess, async () => await matches(given, stored) || (!!initial && given.toUpperCase() === initial)))
  }
}
