import type { Flag } from './people'
import type { UserHomepageVo } from './profiles'
import type { Stored, WithIpTerritory } from './stored'
import type { TutorInfo } from './tutors'

/** Reaction counts of a piece of content, and whether the viewer has reacted. */
export interface ReactionSummary {
  /** How many readers like the content. */
  helpNum: number
  /** Whether the viewer likes the content. */
  ifHelp: boolean
  collectNum: number
  ifCollect: boolean
  commentNum: number
}

/** The text of an article with its title, cover and topics. */
export interface ArticleText {
  title: string
  /** Rich text. */
  content: string
  /** Length of the text without markup. */
  wordsNum: number
  /** Path below `FILE_URL`. */
  coverPic: string
  topics: string[]
}

/** The facts of an interview experience. Salaries are in thousands, such as "10". */
export interface InterviewFacts {
  interviewCompany: string
  interviewPosition: string
  offerCity: string
  /** A picture of the offer, as a path below `FILE_URL`. */
  offerImg: string
  salaryMoneyLowest: string
  salaryMoneyLimit: string
}

/**
 * Idempotency key: the id of the page that creates the record. Repeated requests with this key create no second record.
 */
interface Idempotent { begun?: string }

export interface ArticleInfo extends Stored, ArticleText, InterviewFacts, Idempotent, WithIpTerritory {
  userId: number
  /** The published article that this draft changes, otherwise 0. */
  linkId: number
  summary: string
  /** 1 article, 2 reflection on a project in which the author took part, 3 interview experience. See `articleKinds`. */
  from: 1 | 2 | 3
  /** Only for reflections: the `AppliedProject`, the sold programme's project or the camp package they are about. */
  linkApplyId?: number
  /** Only for reflections: what `linkApplyId` identifies, as one of `projectTypes` in `domain/projects/workspace`. */
  projectType?: number
  /** 0 draft, 1 published, 2 returned by the staff, 3 in review. See `articleStates`. */
  status: 0 | 1 | 2 | 3
  /** Why the staff returned the article to its author. */
  reason: string
  /** When the article was first submitted for review. */
  gmtSubmit: string
  /**
   * When the article was first published. Changes don't update this time, so that the article isn't listed as new
   * again.
   */
  gmtPublish: string
  /** 1 if the staff selected the article and paid its author for it. */
  ifChosen?: Flag
  views: number
}

/** An article with its author, as readers get it. */
export interface Article extends ArticleInfo, ReactionSummary {
  /** A copy of `helpNum`, under the name that the pages with career advice read. */
  likes: number
  /** A copy of `ifHelp`, under the name that the pages with career advice read. */
  ifLike: boolean
  coverPicSmall: string
  ipTerritory: string
  userHome?: UserHomepageVo
  tutorInfo?: TutorInfo
}

/** A topic of a post. */
export interface PostTopic { tagName: string }

/** A topic that posts can have, with the number of posts that have it. */
export interface StoredTopic extends Stored { name: string, uses: number }

export interface QuestionInfo extends Stored, Idempotent, WithIpTerritory {
  userId: number
  question: string
  questionDesc: string
  ifAnonymous: boolean
  topics: string[]
  /**
   * Where the question was asked: -1 in the community (`askedInCommunity`), 10 in a course, 0 or 1 in a project, 2 in a
   * camp.
   */
  projectType: number
  /** The class (the participants of one term) in which the question was asked. */
  linkApplyId?: number
  /** The course, project or camp in which the question was asked. */
  linkProjectInfo?: { projectType: number, projectName: string }
  views: number
  /** 1 open, 0 rejected by the staff, -1 deleted by its author although it had answers. See `questionStates`. */
  status: 1 | 0 | -1
  rejectionReason: string
  /** 1 once the staff have reviewed the question. */
  ifReviewed: Flag
}

export interface QuestionReply extends Stored, WithIpTerritory {
  questionId: number
  userId: number
  /** Rich text. */
  replyInfo: string
  wordsNum: number
  /**
   * 1 published, -1 draft, -2 draft of changes to a published answer, -3 hidden together with its question, 0 deleted
   * by its author. See `answerStates`.
   */
  ifReply: 1 | -1 | -2 | -3 | 0
  /** The published answer that this draft changes, otherwise 0. */
  linkId: number
  gmtReply: string
  views: number
  /**
   * Whether the staff have rewarded the answer with points: 1 yes, 0 undecided, -1 no. If its author then changes the
   * answer, -1 becomes 0 again.
   */
  ifReviewed: Flag | -1
  /** Why the staff took the answer down. Cleared when the answer is published again. */
  reason?: string
}

/** An answer as readers get it. */
export interface Answer extends QuestionReply, ReactionSummary {
  ipTerritory: string
  userHomepageVo?: UserHomepageVo
}

/** A question as readers get it. Only the author sees who asked an anonymous question. */
export interface Question extends Omit<QuestionInfo, 'topics' | 'linkApplyId'> {
  ipTerritory: string
  tagList: PostTopic[]
  userHomepageVo?: UserHomepageVo
  ifFollow: boolean
  followNum: number
  replyNum: number
  /** How often the question's answers were read, in total. */
  replyViews: number
  questionReplyList: Answer[]
}

/** A post in a list. `id` is the id of the article or question. For an answer, it is the id of the question. */
export interface FeedItem extends ReactionSummary {
  id: number
  /** 0: an article. 1: an answer if there is a `replyId`, otherwise a question. */
  type: 0 | 1
  replyId?: number
  title: string
  /** The beginning of the text and its first picture, as HTML. */
  content: string
  coverPic: string
  views: number
  gmtModify: string
  userHome?: UserHomepageVo
  tutorInfo?: TutorInfo
  /** Why the staff returned the post to its author. */
  reason?: string
}

/** A comment on content of any kind. */
export interface ContentComment extends Stored, WithIpTerritory {
  userId: number
  commentInfo: string
  /** 0 a comment on the content itself, 1 a reply to such a comment, 2 a reply to a reply. */
  level: 0 | 1 | 2
  /** The comment of level 0 above this reply, otherwise 0. */
  parentId: number
  /** The id of the comment to which this comment replies; 0 if it is no reply. */
  replyCommentId: number
}

/** A comment with the id of the article or answer that it is about. */
export interface LinkedComment extends ContentComment {
  ipTerritory: string
  articleId?: number
  replyId?: number
}

/** A comment as readers get it. */
export interface ShownComment extends LinkedComment {
  userHomepageVo?: UserHomepageVo
  /** The author of the comment to which this comment replies, if that comment is a reply itself. */
  replyUserHomepageVo?: UserHomepageVo
  likeNum: number
  ifLike: boolean
  /** Whether the viewer may delete the comment, as the author of the comment or of the content. */
  ifCanDelete: boolean
  questionReplyCommentSonList: ShownComment[]
}

/** Sent with each page of comments: their total number, and whether there is another page. */
export interface CommentCounts {
  /** The number of comments, including replies. */
  commentNum: number
  ifMore: boolean
}
