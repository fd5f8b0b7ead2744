import type { Provides } from '..'
import type { Tally } from '../tally'
import { guesses } from '../../limits'

declare module '..' {
  interface Services { attempts: Attempts }
}

export const provides: Provides = { attempts: ({ tally }) => new Attempts(tally) }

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
  constructor(private tally: Tally) {}

  /** Counts a guess before its outcome is known: many at once don't slip through. Answers how to take it back. */
  begin({ caller, at, isStranger, hasCode }: Guess, refusal: (wait: string) => string) {
    return this.tally.count({
      [`guess ${at} by ${caller}`]: guesses.atOne,
      [`guess by ${caller}`]: guesses.atAll,
      ...isStranger && (hasCode
        ? { [`guess ${at} with a code`]: guesses.byStrangersWithCode }
        : { [`guess ${at}`]: guesses.byStrangers }),
    }, refusal)
  }

  /** Whether a password is right. */
  async isRight(guess: Guess, prove: () => boolean | Promise<boolean>) {
    const takeBack = this.begin(guess, wait => `密码错误次数过多，请${wait}后再试，或改用验证码`)
    let isWrong = false
    try {
      isWrong = !await prove()
      return !isWrong
    }
    finally {
      // Whoever was sent away in a crowd has guessed nothing.
      if (!isWrong)
        takeBack()
    }
  }
}
