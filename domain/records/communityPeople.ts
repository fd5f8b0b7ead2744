import type { MessageKind, MessageType } from '../community/messages'
import type { Answer, ArticleInfo, BareComment, FeedItem, Question, QuestionReply } from './community'
import type { Flag } from './people'
import type { UserHomepageVo } from './profiles'
import type { InterviewReply } from './questions'
import type { Stored } from './stored'

/** What somebody is told. */
export interface MessageInfo extends Stored {
  userId: number
  kind: MessageKind
  messageType: MessageType
  ifRead: Flag
  /** Who acted; 0 where the house speaks. */
  oppositeUserId: number
  /** What it is about: the name under which that kind of content is known, and its id. */
  about: string
  linkId: number
  /** The comment that was liked, or that somebody wrote; otherwise 0. */
  commentId: number
  /** A notice brings its own text, and may lead to a page. */
  title: string
  content: string
  page: string
}

/** A message as its reader sees it, with what it is about. What is gone by now is missing. */
export interface ShownMessage extends Pick<MessageInfo, 'id' | 'gmtCreate' | 'kind' | 'ifRead' | 'title' | 'content' | 'page'> {
  /** See `messageLinks`. */
  linkType?: number
  /** 1 a like, 2 a collection: the `number` of its kind. */
  subdivisionType?: number
  /** Who did it, and whether the reader follows them. */
  oppositeUserId?: number
  userHomepageVo?: UserHomepageVo
  ifFollow?: boolean
  articleInfo?: Pick<ArticleInfo, 'id' | 'title' | 'from' | 'userId'>
  /** Also what the reader has answered themselves, or taken back again, where they are asked to. */
  questionReply?: QuestionReply
  /** Without its text where the reader would have to unlock it. */
  interviewReply?: Pick<InterviewReply, 'id' | 'questionId' | 'replyType' | 'userId' | 'replyInfo'>
  /** The question that somebody follows, or is asked to answer. */
  questionInfo?: Question
  /** The comment that was liked. */
  articleInfoComment?: BareComment
  questionReplyComment?: BareComment
  /** The one that was written to the reader, and whether they like it. */
  articleInfoCommentReply?: BareComment
  questionReplyCommentReply?: BareComment
  /** Either, below an answer to a question of interviews. */
  interviewReplyComment?: BareComment
  ifLike?: boolean
}

/** A member in a list of people. */
export interface Member extends UserHomepageVo {
  answerNum: number
  articleNum: number
  interviewExpNum: number
  fansNum: number
  /** 1 student, 2 working. */
  identityType: number | ''
  preferenceIndustry: string
}

/** One of the articles on somebody's homepage. Only its author sees those that aren't published. */
export interface Work extends FeedItem, Pick<ArticleInfo, 'from' | 'status' | 'linkId'> {}

/** A question with the answer of the member whose homepage it stands on, published or not. */
export interface AnsweredQuestion extends Question {
  questionReply?: Answer
  replyId?: number
  ifReply: QuestionReply['ifReply']
  /** When the user was asked to answer it. */
  gmtInvited?: string
}
