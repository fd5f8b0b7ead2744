import type { Flag } from './people'
import type { Stored } from './stored'

/** Type and id of what is evaluated, such as "camp-3". */
export type EvaluatedItem = `${'course' | 'camp' | 'project' | 'tutor' | 'lesson'}-${number}`

/** A buyer's evaluation of a purchase. */
export interface Evaluation extends Stored {
  about: EvaluatedItem
  /** What exactly was bought, such as one of a tutor's services. */
  goodsName: string
  /** The order that is evaluated; 0 in a sample evaluation. */
  orderId: number
  /** The buyer who wrote the evaluation; 0 in a sample evaluation. */
  userId: number
  /** The evaluated service of a tutor. An order can have several. */
  serviceItemId?: number
  /** The author's name in a sample evaluation. */
  userName: string
  /** Stars, from 1 to 5. */
  userScore: number
  userEvaluation: string
  ifAnonymous: Flag
  gmtEvaluation: string
  /** The seller's reply. */
  reply: string
}

/** An evaluation as everybody can read it. */
export interface ShownEvaluation extends Omit<Evaluation, 'userId' | 'orderId'> {
  headImg: string
  /** The author's name and picture again, for clients that read them from here. */
  user: { userName: string, headImg: string }
  ifSample: Flag
}
