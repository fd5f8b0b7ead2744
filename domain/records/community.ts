import type { Stored } from '.'
import type { Flag } from './account'

/** Who a user is in the community, shown to everyone. It counts as complete with a head image and a nickname. */
export interface UserHomepage extends Stored {
  userId: number
  name: string
  /** Path below `FILE_URL`. */
  headImg: string
  introduction: string
  /** -2 once the account is cancelled. */
  ifLogOff: 0 | -2
}

/** The profile as it is shown to somebody: `ifFollow` is that viewer's mark. */
export interface UserHomepageVo extends UserHomepage { ifFollow?: boolean }

export interface TutorInfo extends Stored {
  photo: string
  tutorNameEn: string
  job: string
  /** -1 removed. */
  delFlag: 0 | -1
  /** 4 is not shown. */
  status: number
}

/** A card of the feed: an article (`type` 0) or an answer to a question. */
export interface FeedItem extends Stored {
  type: Flag
  replyId: number
  title: string
  /** Rich text. */
  content: string
  coverPic: string
  userHome?: UserHomepageVo
  tutorInfo?: TutorInfo
  helpNum: number
  commentNum: number
  views: number
}
