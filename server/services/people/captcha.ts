import type { Provides, Services } from '..'
import { randomBytes, randomInt } from 'node:crypto'
import { puzzleFirst } from '@domain/people/codeRequests'
import { puzzles } from '../../limits'
import { Refusal } from '../../refusals'
import { painter } from '../painter'
import { puzzle } from './puzzlePicture'
import { wordPuzzle } from './wordPuzzle'

declare module '..' {
  interface Services { captcha: Captcha }
}

export const provides: Provides = { captcha: services => new Captcha(services) }

/** With its solution: where the piece belongs, or which words are meant. */
interface Puzzle { left?: number, wanted?: string[], until: number }

const tolerance = 5
const minutes = 60_000

/**
 * A picture with a piece cut out, or for those who can't see it a question about words: whoever moves the piece back
 * into its place, or finds the words, gets one result, good for one request.
 */
export class Captcha {
  /** The open puzzles with their solution. They last minutes, so a restart may forget them. */
  readonly open = new Map<string, Puzzle>()
  private results = new Map<string, number>()

  constructor(private services: Pick<Services, 'now' | 'rateLimiter'>) {}

  async create(caller: string) {
    this.count(caller)
    const left = randomInt(puzzle.size + 20, puzzle.width - puzzle.size)
    const top = randomInt(8, puzzle.height - puzzle.size - 8)
    const pictures = await painter.run(caller, 'drawPuzzle', left, top)
    return { id: this.keep({ left }), top, ...puzzle, ...pictures }
  }

  createInWords(caller: string) {
    this.count(caller)
    const { wanted, ...shown } = wordPuzzle()
    return { id: this.keep({ wanted }), ...shown }
  }

  private count(caller: string) {
    this.forget()
    this.services.rateLimiter.count({ [`puzzle for ${caller}`]: puzzles.asked })
  }

  private keep(solution: Omit<Puzzle, 'until'>) {
    const id = randomBytes(12).toString('base64url')
    this.open.set(id, { ...solution, until: this.services.now().getTime() + 5 * minutes })
    return id
  }

  /** Each puzzle takes one attempt, and nobody has endlessly many: a blind one in twenty would do. */
  solve(id: string, answer: number | string[], caller: string) {
    this.forget()
    const missed = { [`puzzle missed by ${caller}`]: puzzles.missed }
    this.services.rateLimiter.count(missed, wait => `验证失败次数过多，请${wait}后再试`)
    const asked = this.open.get(id)
    this.open.delete(id)
    const isRight = typeof answer === 'number'
      ? Math.abs((asked?.left ?? Number.NaN) - answer) <= tolerance
      : asked?.wanted?.length === answer.length && asked.wanted.every(word => answer.includes(word))
    if (!isRight)
      throw new Refusal(typeof answer === 'number' ? '没有对准，请再试一次' : '没有选对，请再试一次')
    // A lecture hall may share one address: whoever is right makes up for one who wasn't.
    this.services.rateLimiter.takeBack(missed, 2)
    const captchaVerification = randomBytes(18).toString('base64url')
    this.results.set(captchaVerification, this.services.now().getTime() + 5 * minutes)
    return captchaVerification
  }

  /** Refuses a request that brings no fresh result. */
  use(captchaVerification = '') {
    this.forget()
    if (!this.results.delete(captchaVerification))
      throw new Refusal('请先完成滑块验证', puzzleFirst)
  }

  private forget() {
    const now = this.services.now().getTime()
    this.open.forEach(({ until }, id) => until < now && this.open.delete(id))
    this.results.forEach((until, result) => until < now && this.results.delete(result))
  }
}
