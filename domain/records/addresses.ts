import type { Stored } from '.'
import type { Flag } from './account'

/** Where goods are sent to. */
export interface MywelfareAddress extends Stored {
  userId: number
  name: string
  tel: string
  /** The city. */
  address: string
  addressDetail: string
  /** 1 on the user's default address. */
  ifSelect: Flag
}
