import type { Stored } from '.'

export type Flag = 0 | 1

export interface User extends Stored {
  /** The public id for links: never show `id` to others. */
  userDesId: string
  tel: string
  email: string
  userName: string
  nickName: string
  headImg: string
  ifMember: Flag
}
