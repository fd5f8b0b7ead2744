import type { Answer, ArticleInfo, FeedItem, Flag, Question, QuestionReply, Stored } from '.'
import type { MessageKind, MessageType } from '../community/messages'

/** Who a user is in the community, shown to everyone. It counts as complete with a head image and a nickname. */
export interface UserHomepage extends Stored {
  userId: number
  name: string
  /** Path below `FILE_URL`. */
  headImg: string
  introduction: string
  /** -2 once the account is cancelled. */
  ifLogOff: 0 | -2
  /** The picture above the homepage: a path below `FILE_URL`. */
  backgroundUrlApp?: string
  /** 1 a man, 2 a woman. */
  gender?: 1 | 2 | ''
  nowCityName?: string
  nowCompany?: string
  nowJob?: string
  schoolName?: string
  /** "2" to "9", see `domain/people/communityProfile`. */
  educationBackground?: string
}

/** How a member can be reached, and which of it others may see. */
export interface Contacts {
  tel: string
  email: string
  wechat: string
  ifShowTel: Flag
  ifShowEmail: Flag
  ifShowWechat: Flag
}

export interface UserHomepagePrivacy extends Stored, Contacts { userId: number }

/** The profile as it is shown to somebody: `ifFollow` is that viewer's mark. */
export interface UserHomepageVo extends UserHomepage {
  ifFollow?: boolean
  /** Badges beside the name, where a page shows them. */
  ifTutor?: Flag
  ifMember?: Flag
  ifLifeMember?: Flag
}

/** A profile with contacts. Those that aren't shown to others are empty for everybody but their owner. */
export interface WholeProfile extends UserHomepageVo { userHomepagePrivacy: Contacts }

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

/** What a message speaks of, as its reader sees it. */
export interface MessageSubject {
  /** "文章". */
  name: string
  text: string
  /** Where a tap leads. */
  page: string
}

/** A message as its reader sees it. */
export interface ShownMessage extends Pick<MessageInfo, 'id' | 'gmtCreate' | 'kind' | 'ifRead' | 'about' | 'linkId' | 'title' | 'content' | 'page'> {
  /** What was done: "赞了您的文章". */
  text: string
  /** Who did it. */
  userHomepageVo?: UserHomepageVo
  /** What it is about, unless that is gone. */
  subject?: MessageSubject
  /** The comment that was liked or written. Its text is empty once it is gone. */
  comment?: { id: number, commentInfo: string, ifLike: boolean }
  /** The question that somebody is asked to answer, with whoever asks it, unless it was taken back. */
  questionInfo?: Question
  /** What they have answered, or taken back again. */
  questionReply?: Pick<QuestionReply, 'id' | 'ifReply'>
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
export interface Work extends FeedItem, Pick<ArticleInfo, 'from' | 'status' | 'reason' | 'linkId'> {}

/** A question with the answer of the member whose homepage it stands on, published or not. */
export interface AnsweredQuestion extends Question { questionReply?: Answer }
