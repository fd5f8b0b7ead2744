import type { Provides } from '.'
import type { Message } from './outbox'
import { picturesIn } from '@domain/excerpts'
import { plainText } from '@domain/richText'

declare module '.' {
  interface Services { desk: Desk }
}

export const provides: Provides = { desk: () => new Desk() }

/** Something that waits for a person of the staff. Where it changes meanwhile, only who has seen the latest decides. */
export interface DeskItem {
  id: number
  title: string
  details: string
  /** What else helps to decide, and may change without anybody having to look again. */
  beside?: string
  /** There is nothing to decide any more, but to read. */
  isOver?: boolean
  /** The mail that it came with. */
  mail?: Message
  /** A list that is too long to stand here: the staff take it along as a file. */
  table?: { name: string, rows: () => string[][] }
}

export interface Queue {
  /** Its own: decisions name the queue by it. */
  title: string
  /**
   * All that waits, or only `one` of it, or the `first` so many:
   * `(one, first) => notes.find({ state: 0, ...one }, first).map(…)`. Where the staff can look something up, `sought`
   * is what they have typed.
   */
  waiting(one?: { id?: number }, first?: { limit: number }, sought?: string): DeskItem[]
  /** By what the staff find a matter that would be one of thousands. */
  lookup?: string
  /** What can be decided, in the words of the buttons. Whoever is given one of the `refusals` is told why. */
  choices: string[]
  /** What is to be written beside it, if it isn't a word to whom it is about; '' where nobody would read it. */
  remark?: string
  /** Money moves, or something is gone for good: the staff are asked once more. */
  ifFinal?: boolean
  /** Something to do at any time, for which nobody waits. */
  ifAnytime?: boolean
  /** What else a decision may need, by its name: a text, a moment, or one of these words. */
  asks?: Record<string, 'text' | 'moment' | string[]>
  decide(id: number, choice: string, remark: string, answers?: Record<string, string>): void
}

/** Other queues lead here by the number of an order. */
export const refundQueue = { title: '退款', lookup: '订单编号、手机号或邮箱' }

/** A rich text as the desk shows it: its pictures stand below it. */
export const textAndPictures = (content: string) =>
  [plainText(content), ...picturesIn(content).map(name => `/file/images/${name}`)].join('\n')

/** A reason as another sentence may follow it. */
export const asSentence = (reason: string) => reason.trim().replace(/[^。！？.!?…]$/, '$&。')

export const refusals = ['不通过', '退回', '下架', '不奖励', '取消资格']

/** The queues that /desk shows. An area adds its own: `desk.queues.push({ … })`. */
export class Desk {
  queues: Queue[] = []
}
