import type { Provides } from '..'
import type { RateLimiter } from '../rateLimiter'
import { guesses } from '../../limits'
import { hashingLine, matches } from './passwords'

declare module '..' {
  interface Services { attempts: Attempts }
}

export const provides: Provides = { attempts: ({ rateLimiter }) => new Attempts(rateLimiter) }

/**
 * Who guesses at what: `isStranger` is whoever has never shown that the account or the number is theirs, `hasCode`
 * whoever has had a code sent to it.
 */
export interface Guess { caller: string, at: string, isStranger: boolean, hasCode?: boolean }

/**
 * Guesses of passwords and codes. Each caller has their own, so that nobody uses up another's: only strangers, who may
 * be one person at many places, are counted together as well. The account needn't exist: the answers don't tell.
 */
export class Attempts {
  constructor(private rateLimiter: RateLimiter) {}

  /**
   * Counts a guess before its outcome is known: many at once don't slip through. Answers how to take it back. Names end
   * with `at`, which strangers type: otherwise one could look like a guess of somebody else's.
   */
  begin({ caller, at, isStranger, hasCode }: Guess, refusal: (wait: string) => string) {
    // Whoever has tried too many passwords is told to take a code.
    const kind = at.startsWith('code ') ? 'codes' : 'passwords'
    return this.rateLimiter.count({
      [`guess by ${caller} at ${at}`]: guesses.atOne,
      [`guess of ${kind} by ${caller}`]: guesses.atAll,
      ...isStranger && (hasCode
        ? { [`guess with a code at ${at}`]: guesses.byStrangersWithCode }
        : { [`guess at ${at}`]: guesses.byStrangers }),
    }, refusal)
  }

  /** Whether a password is right. */
  async isRight(guess: Guess, prove: () => boolean | Promise<boolean>) {
    const takeBack = this.begin(guess, wait => `密码错误次数过多，请${wait}后再试，或改用验证码`)
    const isRight = await prove()
    if (isRight)
      takeBack()
    return isRight
  }

  /**
   * The same where only its hash is `stored`, beside a `first` one that the school has handed out. It counts once its
   * turn has come: of a lecture hall hundreds may wait.
   */
  isPassword(guess: Guess, given: string, stored?: string, first?: string) {
    return hashingLine.run(guess.caller, () =>
      this.isRight(guess, async () => await matches(given, stored) || (!!first && given.toUpperCase() === first)))
  }
}
