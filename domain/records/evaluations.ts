import type { Flag } from './people'
import type { Stored } from './stored'

/** What can be evaluated, bought or a part of it; with its id it reads "camp-3". */
export type Evaluated = `${'course' | 'camp' | 'project' | 'tutor' | 'lesson'}-${number}`

/** What a buyer says about what they have bought. */
export interface Evaluation extends Stored {
  about: Evaluated
  /** What was bought of it, where there are several things: a tutor's service. */
  goodsName: string
  /** The order that it belongs to, and its buyer; 0 for both where it is a sample of the house's. */
  orderId: number
  userId: number
  /** The service of a tutor that it is about: an order may hold several. */
  serviceItemId?: number
  /** Whom a sample is by. */
  userName: string
  /** Stars, from 1 to 5. */
  userScore: number
  userEvaluation: string
  ifAnonymous: Flag
  gmtEvaluation: string
  /** What whoever was paid has answered. */
  reply: string
}

/** As everybody may read it. */
export interface ShownEvaluation extends Omit<Evaluation, 'userId' | 'orderId'> {
  headImg: string
  /** Whom it is by, once more: some lists have the buyer as a record of their own. */
  user: { userName: string, headImg: string }
  ifSample: Flag
}
