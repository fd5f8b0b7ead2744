import type { Flag } from './people'
import type { UserHomepageVo } from './profiles'
import type { Placed, Stored } from './stored'
import type { TutorInfo } from './tutors'

/** What readers made of a piece of content, and what the viewer did. */
export interface Reacted {
  helpNum: number
  ifHelp: boolean
  collectNum: number
  ifCollect: boolean
  commentNum: number
}

/** What somebody writes for all to read, as its editor sends it. */
export interface Written {
  title: string
  /** Rich text. */
  content: string
  /** Length of the bare text. */
  wordsNum: number
  /** Path below `FILE_URL`. */
  coverPic: string
  topics: string[]
}

/** The facts of an interview. Salaries are thousands, as "10". */
export interface InterviewFacts {
  interviewCompany: string
  interviewPosition: string
  offerCity: string
  /** A picture of the offer, as a path below `FILE_URL`. */
  offerImg: string
  salaryMoneyLowest: string
  salaryMoneyLimit: string
}

/** The id of the page that has sent it: however often that does, it is one. */
interface Begun { begun?: string }

export interface ArticleInfo extends Stored, Written, InterviewFacts, Begun, Placed {
  userId: number
  /** A draft that changes a published article names it here, otherwise 0. */
  linkId: number
  summary: string
  /** 1 an article, 2 what somebody thinks of a project in which they took part, 3 one that tells of an interview. */
  from: 1 | 2 | 3
  /** The project that such a reflection is about, as the app names its workspace. */
  linkApplyId?: number
  projectType?: number
  /** 0 a draft, 1 published, 2 returned by the staff, 3 in review. */
  status: 0 | 1 | 2 | 3
  /** Why the staff have returned it. */
  reason: string
  /** When it was first handed in. */
  gmtSubmit: string
  /** When it first stood among the community's posts: a change doesn't make it new again. */
  gmtPublish: string
  /** The staff have chosen it, and its writer was paid for it. */
  ifChosen?: Flag
  views: number
}

/** An article as it is read, with its author. */
export interface Article extends ArticleInfo, Reacted {
  /** `helpNum` and `ifHelp`, as they are called among the advice. */
  likes: number
  ifLike: boolean
  coverPicSmall: string
  ipTerritory: string
  userHome?: UserHomepageVo
  tutorInfo?: TutorInfo
}

/** A topic as it stands on a post. */
export interface Topic { tagName: string }

/** A topic that posts can have, and how many have it. */
export interface Subject extends Stored { name: string, uses: number }

export interface QuestionInfo extends Stored, Begun, Placed {
  userId: number
  question: string
  questionDesc: string
  ifAnonymous: boolean
  topics: string[]
  /** -1 asked in the community, 10 in a course, 0 or 1 in a project, 2 in a camp. */
  projectType: number
  /** The class in which it was asked, and what that is called. */
  linkApplyId?: number
  linkProjectInfo?: { projectType: number, projectName: string }
  views: number
  /** 1 open, 0 refused by the staff, -1 taken back although members had answered. */
  status: 1 | 0 | -1
  rejectionReason: string
  /** The staff have looked at it. */
  ifReviewed: Flag
}

export interface QuestionReply extends Stored, Placed {
  questionId: number
  userId: number
  /** Rich text. */
  replyInfo: string
  wordsNum: number
  /**
   * 1 published, -1 a draft, -2 a draft that changes a published answer, -3 hidden with its question, 0 taken back
   * for good.
   */
  ifReply: 1 | -1 | -2 | -3 | 0
  /** The published answer that such a draft changes, otherwise 0. */
  linkId: number
  gmtReply: string
  views: number
  /** The staff have decided about its reward: -1 against it, until the answer is changed. */
  ifReviewed: Flag | -1
  /** Why the staff have taken it down, until it is published again. */
  reason?: string
}

/** An answer as it is read. */
export interface Answer extends QuestionReply, Reacted {
  ipTerritory: string
  userHomepageVo?: UserHomepageVo
}

/** A question as it is read. Who asked anonymously is told to nobody else. */
export interface Question extends Omit<QuestionInfo, 'topics' | 'linkApplyId'> {
  ipTerritory: string
  tagList: Topic[]
  userHomepageVo?: UserHomepageVo
  ifFollow: boolean
  followNum: number
  replyNum: number
  /** How often its answers were read. */
  replyViews: number
  questionReplyList: Answer[]
}

/** A post in a list. `id` is that of the article, or else of the question. */
export interface FeedItem extends Reacted {
  id: number
  /** 0 an article, 1 an answer where there is a `replyId`, otherwise a question. */
  type: 0 | 1
  replyId?: number
  title: string
  /** The beginning of the text, and its first picture. */
  content: string
  coverPic: string
  views: number
  gmtModify: string
  userHome?: UserHomepageVo
  tutorInfo?: TutorInfo
  /** Why the staff have given it back to its author. */
  reason?: string
}

/** A comment on content of any kind. */
export interface ContentComment extends Stored, Placed {
  userId: number
  commentInfo: string
  /** 0 on the content itself, 1 a reply to such a comment, 2 a reply to a reply. */
  level: 0 | 1 | 2
  /** The comment of level 0 that the reply stands below, otherwise 0. */
  parentId: number
  /** The comment that is answered, otherwise 0. */
  replyCommentId: number
}

/** A comment with the id of what it stands below. */
export interface BareComment extends ContentComment {
  ipTerritory: string
  articleId?: number
  replyId?: number
}

/** A comment as it is read. */
export interface ShownComment extends BareComment {
  userHomepageVo?: UserHomepageVo
  /** Who is answered, where that was a reply itself. */
  replyUserHomepageVo?: UserHomepageVo
  likeNum: number
  ifLike: boolean
  /** The viewer wrote it, or what it stands below. */
  ifCanDelete: boolean
  questionReplyCommentSonList: ShownComment[]
}

/** What comes with one page of comments. */
export interface Talk {
  /** How many there are on all pages, with all replies. */
  commentNum: number
  ifMore: boolean
}
