import type { Provides } from '.'
import type { Message } from './outbox'
import { picturesIn } from '@domain/excerpts'
import { plainText } from '@domain/richText'

declare module '.' {
  interface Services { desk: Desk }
}

export const provides: Provides = { desk: () => new Desk() }

/**
 * An item that waits for the staff. If its title or details change before their decision arrives, they have to look at
 * it again.
 */
export interface DeskItem {
  id: number
  title: string
  details: string
  /** More information. Unlike the details, it may change before the decision arrives. */
  context?: string
  /** The item is only for information, and has no buttons. */
  isReadOnly?: boolean
  /** The related mail. */
  mail?: Message
  /** A long list, which is offered as a CSV file. */
  table?: { name: string, rows: () => string[][] }
}

export interface DeskQueue {
  /** Must be unique, as it identifies the queue in URLs. */
  title: string
  /**
   * Returns the waiting items: all of them, only the one with the id in `byId`, or only the first ones up to `limit`:
   * `(byId, limit) => notes.find({ state: 0, ...byId }, limit).map(…)`
   * `search` is the text in the search field.
   */
  waiting(byId?: { id?: number }, limit?: { limit: number }, search?: string): DeskItem[]
  /** The label of the search field. Only queues with thousands of items need a search field. */
  lookup?: string
  /** The decisions, as labels of buttons. Those of `refusalChoices` require a reason, which the user sees. */
  choices: string[]
  /** The label of the remark field. By default, the remark is shown to the user. '' hides the field. */
  remark?: string
  /** The decision can't be undone and must be confirmed. */
  ifFinal?: boolean
  /** The items can be handled at any time, as no user waits for them. */
  ifAnytime?: boolean
  /** More input fields, by their labels: a text, a date with time, or a choice of these words. */
  inputs?: Record<string, 'text' | 'moment' | string[]>
  decide(id: number, choice: string, remark: string, answers?: Record<string, string>): void
}

/** The queue of refunds. Order numbers in other queues link to it. */
export const refundQueue = { title: '退款', lookup: '订单编号、手机号或邮箱' }

/** A rich text as the desk shows it: plain text, and below it the paths of its pictures. */
export const textAndPictures = (content: string) =>
  [plainText(content), ...picturesIn(content).map(name => `/file/images/${name}`)].join('\n')

/** Ends a reason with a full stop, so that another sentence can follow. */
export const asSentence = (reason: string) => reason.trim().replace(/[^。！？.!?…]$/, '$&。')

export const refusalChoices = ['不通过', '退回', '下架', '不奖励', '取消资格']

/** The queues at /desk. Areas add theirs by `desk.queues.push({ … })`. */
export class Desk {
  queues: DeskQueue[] = []
}
