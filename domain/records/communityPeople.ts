import type { MessageKind, MessageType } from '../community/messages'
import type { Answer, ArticleInfo, FeedItem, LinkedComment, Question, QuestionReply } from './community'
import type { Flag } from './people'
import type { UserHomepageVo } from './profiles'
import type { InterviewReply } from './questions'
import type { Stored } from './stored'

/** A message to a user: a notice from the staff, or what another user did. */
export interface MessageInfo extends Stored {
  userId: number
  kind: MessageKind
  messageType: MessageType
  ifRead: Flag
  /** The user whose action the message reports; 0 for a notice. */
  oppositeUserId: number
  /** The kind of content that the message is about: a key of `messageLinks`. */
  about: string
  /** The id of the content that the message is about. */
  linkId: number
  /** The comment that was liked or written; otherwise 0. */
  commentId: number
  /** Title, text and linked page of a notice from the app or its staff. In other messages, these fields are empty. */
  title: string
  content: string
  page: string
}

/** A message with the content that it is about. Deleted content is missing. */
export interface ShownMessage extends Pick<MessageInfo, 'id' | 'gmtCreate' | 'kind' | 'ifRead' | 'title' | 'content' | 'page'> {
  /** The kind of content: a number from `messageLinks`. */
  linkType?: number
  /** 1 like, 2 collection: the `number` in `messageKinds`. */
  subdivisionType?: number
  /** The user whose action the message reports. */
  oppositeUserId?: number
  userHomepageVo?: UserHomepageVo
  /** Whether the reader follows the user whose action the message reports. */
  ifFollow?: boolean
  articleInfo?: Pick<ArticleInfo, 'id' | 'title' | 'from' | 'userId'>
  /** In an invitation to answer a question: the reader's own answer, even if the reader has deleted it since. */
  questionReply?: QuestionReply
  /** An answer to an interview question. Its text is empty if the reader hasn't unlocked it. */
  interviewReply?: Pick<InterviewReply, 'id' | 'questionId' | 'replyType' | 'userId' | 'replyInfo'>
  /** The question that another user followed, or that the reader is invited to answer. */
  questionInfo?: Question
  /** The reader's comment below an article, if another user liked it. */
  articleInfoComment?: LinkedComment
  /** The reader's comment below an answer, if another user liked it. */
  questionReplyComment?: LinkedComment
  /** The comment that another user wrote to the reader below an article. */
  articleInfoCommentReply?: LinkedComment
  /** The comment that another user wrote to the reader below an answer. */
  questionReplyCommentReply?: LinkedComment
  /** The liked or written comment, if it is below an answer to an interview question. */
  interviewReplyComment?: LinkedComment
  /** Whether the reader likes the comment that another user wrote to them. */
  ifLike?: boolean
}

/** A member in a list of people, with the numbers of their published posts. */
export interface Member extends UserHomepageVo {
  answerNum: number
  articleNum: number
  interviewExpNum: number
  fansNum: number
  /** 1 student, 2 employed. */
  identityType: number | ''
  preferenceIndustry: string
}

/** An article on its author's homepage. Other users only see published articles. */
export interface Work extends FeedItem, Pick<ArticleInfo, 'from' | 'status' | 'linkId'> {}

/** A question with the answer of the member on whose homepage it appears, published or not. */
export interface AnsweredQuestion extends Question {
  questionReply?: Answer
  replyId?: number
  ifReply: QuestionReply['ifReply']
  /** When the user was invited to answer the question. */
  gmtInvited?: string
}
