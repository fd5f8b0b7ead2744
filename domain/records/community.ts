import type { Stored } from '.'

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
  /** The account of the tutor; a sample has none. */
  userId?: number
  photo: string
  tutorNameEn: string
  job: string
  /** -1 removed. */
  delFlag: 0 | -1
  /** 4 is not shown. */
  status: number
}

/** What readers made of a piece of content, and what the viewer did. */
export interface Reacted {
  helpNum: number
  ifHelp: boolean
  collectNum: number
  ifCollect: boolean
  commentNum: number
}

export interface ArticleInfo extends Stored {
  userId: number
  title: string
  summary: string
  /** Rich text. */
  content: string
  /** Path below `FILE_URL`. */
  coverPic: string
  /** 1 an article, 3 one that tells of an interview. */
  from: 1 | 3
  /** 0 a draft, 1 published, 3 in review. */
  status: 0 | 1 | 3
  views: number
}

/** An article as it is read, with its author. */
export interface Article extends ArticleInfo, Reacted {
  userHome?: UserHomepageVo
  tutorInfo?: TutorInfo
}

/** A comment on content of any kind. */
export interface ContentComment extends Stored {
  userId: number
  commentInfo: string
  /** 0 on the content itself, 1 a reply to such a comment, 2 a reply to a reply. */
  level: 0 | 1 | 2
  /** The comment of level 0 that the reply stands below, otherwise 0. */
  parentId: number
  /** The comment that is answered, otherwise 0. */
  replyCommentId: number
}

/** A comment as it is read. */
export interface ShownComment extends ContentComment {
  userHomepageVo?: UserHomepageVo
  /** Who is answered, where that was a reply itself. */
  replyUserHomepageVo?: UserHomepageVo
  likeNum: number
  ifLike: boolean
  /** The viewer wrote it, or what it stands below. */
  ifCanDelete: boolean
  questionReplyCommentSonList: ShownComment[]
}
