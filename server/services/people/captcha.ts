import type { Provides, Services } from '..'
import { randomBytes, randomInt } from 'node:crypto'
import { puzzleRequired } from '@domain/people/codeRequests'
import { captchaLimits } from '../../limits'
import { Refusal } from '../../refusals'
import { pictureWorkers } from '../pictureWorkers'
import { puzzle } from './puzzlePicture'
import { wordPuzzle } from './wordPuzzle'

declare module '..' {
  interface Services { captcha: Captcha }
}

export const provides: Provides = { captcha: services => new Captcha(services) }

/** The solution of a puzzle: the position of the piece, or the words to choose. */
interface Puzzle { left?: number, wanted?: string[], until: number }

const tolerance = 5
const validity = 5 * 60_000

/**
 * Creates puzzles that protect against automated requests: a picture with a missing piece, or words for users who can't
 * see the picture. Solving a puzzle gives a token for one request.
 */
export class Captcha {
  /** Unsolved puzzles. They are only kept in memory, as they are valid for minutes. */
  readonly unsolved = new Map<string, Puzzle>()
  private tokens = new Map<string, number>()

  constructor(private services: Pick<Services, 'now' | 'rateLimiter'>) {}

  async create(caller: string) {
    this.count(caller)
    const left = randomInt(puzzle.size + 20, puzzle.width - puzzle.size)
    const top = randomInt(8, puzzle.height - puzzle.size - 8)
    const pictures = await pictureWorkers.run(caller, 'drawPuzzle', left, top)
    return { id: this.keep({ left }), top, ...puzzle, ...pictures }
  }

  createInWords(caller: string) {
    this.count(caller)
    const { wanted, ...shown } = wordPuzzle()
    return { id: this.keep({ wanted }), ...shown }
  }

  private count(caller: string) {
    this.removeExpired()
    this.services.rateLimiter.count({ [`puzzle for ${caller}`]: captchaLimits.requests })
  }

  private keep(solution: Omit<Puzzle, 'until'>) {
    const id = randomBytes(12).toString('base64url')
    this.unsolved.set(id, { ...solution, until: this.services.now().getTime() + validity })
    return id
  }

  /** Each puzzle allows one attempt. Failures are limited, as one of twenty random attempts succeeds. */
  solve(id: string, answer: number | string[], caller: string) {
    this.removeExpired()
    const missed = { [`puzzle missed by ${caller}`]: captchaLimits.failures }
    this.services.rateLimiter.count(missed, wait => `验证失败次数过多，请${wait}后再试`)
    const puzzle = this.unsolved.get(id)
    this.unsolved.delete(id)
    const isRight = typeof answer === 'number'
      ? Math.abs((puzzle?.left ?? Number.NaN) - answer) <= tolerance
      : puzzle?.wanted?.length === answer.length && puzzle.wanted.every(word => answer.includes(word))
    if (!isRight)
      throw new Refusal(typeof answer === 'number' ? '没有对准，请再试一次' : '没有选对，请再试一次')
    // Takes back this attempt and an earlier failure: many users may share an IP address.
    this.services.rateLimiter.undo(missed, 2)
    const captchaVerification = randomBytes(18).toString('base64url')
    this.tokens.set(captchaVerification, this.services.now().getTime() + validity)
    return captchaVerification
  }

  /** Throws if the request has no valid token. A token can be used once. */
  use(captchaVerification = '') {
    this.removeExpired()
    if (!this.tokens.delete(captchaVerification))
      throw new Refusal('请先完成滑块验证', puzzleRequired)
  }

  private removeExpired() {
    const now = this.services.now().getTime()
    this.unsolved.forEach(({ until }, id) => until < now && this.unsolved.delete(id))
    this.tokens.forEach((until, token) => until < now && this.tokens.delete(token))
  }
}
