/*
 * Declares the calls for articles, questions, answers, comments and topics. Each path maps to a
 * `get` or `post` declaration, which holds the readers for the request's parameters and, through
 * `gives`, the type of the reply. The readers run on real requests, while reply types exist only
 * for the type checker, so a reply that differs from its type isn't noticed at runtime. Field sets
 * such as `article`, `question` and `comment` are spread into several calls, so a change to one
 * reaches each of them. The module declaration at the end adds the paths to `Calls`, from which
 * the path, input and reply types are derived.
 */
import type { All, FoundPage, ListPage } from '.'

import type {
  Answer,
  Article,
  ArticleInfo,
  CommentCounts,
  FeedItem,
  MallTemplate,
  Member,
  PostTopic,
  Question,
  QuestionReply,
  ShownComment,
  ShownInterviewReply,
} from '../records'
import { aliases, bool, changesOf, get, id, idempotencyKey, list, longText, number, optional, paging, post, text, textUpTo } from '.'
import { longestComment } from '../community/reactions'
import { longestQuestion, longestQuestionDesc } from '../community/writing'

/**
 * Reply of the four article paths that are declared through `aliases`. They share a single call
 * object, so a field added here appears under all four.
 */
interface ArticleDetails {
  /**
   * `articleCategoryId` is typed as a plain number, so it can't express a missing category. Test
   * `articleCategoryEntity` for null instead.
   */
  articleInfoEntity: Article & { articleCategoryId: number }
  articleTagsList: PostTopic[]
  /** The article's category in the reading corner, if the article is listed there. */
  articleCategoryEntity: { id: number, name: string } | null
  tmplResumeList: MallTemplate[]
}

/**
 * The counts sit beside the list at the top level of the reply. The calls with this reply take
 * `paging`, yet the list is a bare array and not a `ListPage`.
 */
interface Comments extends CommentCounts { articleInfoCommentList: ShownComment[] }
/**
 * Has the same counts as `Comments`, but the list has another name, and the answer itself comes
 * along. Code that shows both kinds of comments has to pick the list by its name.
 */
export interface CommentsOfAnswer extends CommentCounts {
  questionReplyCommentList: ShownComment[]
  /**
   * Either an answer from the community or one to an interview question. Fields that only one of
   * the two types has need a check before they are read.
   */
  questionReply: Answer | ShownInterviewReply
}

/**
 * Used by both topic queries, where `list` is this plain array. Elsewhere in these calls, `list`
 * is often a `ListPage`, whose entries are in `records`.
 */
type Topics = { id: number, name: string }[]

/** `ifDel`: the question was deleted. */
interface AnswerWithQuestion { questionInfo: Question, ifDel: boolean }

/** The answers, each with the text of its question. */
type FurtherAnswers = ListPage<Answer & { question: string }>
/** A comment. `level` and `parentId` are ignored, as they follow from `replyCommentId`. */
export const comment = {
  replyCommentId: optional(id),
  parentId: optional(id),
  level: optional(number),
  commentInfo: textUpTo(longestComment + 1),
}

/** 1 if the page has opened a draft. If another device has published that draft since, it isn't changed or deleted. */
const ifDraft = optional(number)

/** The fields of an article. Fields that a request omits stay as they are. */
const article = {
  id: optional(id),
  begun: idempotencyKey,
  ifDraft,
  /** The published article that this draft changes. */
  linkId: optional(id),
  from: optional(number),
  linkApplyId: optional(id),
  projectType: optional(number),
  status: optional(number),
  title: optional(text),
  content: optional(longText),
  wordsNum: optional(number),
  coverPic: optional(text),
  offerImg: optional(text),
  tagList: optional(list(text)),
  interviewCompany: optional(text),
  interviewPosition: optional(text),
  offerCity: optional(text),
  salaryMoneyLowest: optional(text),
  salaryMoneyLimit: optional(text),
}

/**
 * `textUpTo` cuts a long text instead of refusing it, so the limits are one above the maximum. If
 * the maximum were 50, a text of 60 characters would arrive with 51 and could still be recognized
 * as too long, while a limit of 50 would make it look valid. When a question is asked, missing
 * fields become '', false or an empty list. The update call wraps the fields in `changesOf`, so
 * there a missing field is left out, but a `questionDesc` of '' is kept as ''.
 */
const question = {
  question: textUpTo(longestQuestion + 1),
  questionDesc: textUpTo(longestQuestionDesc + 1),
  ifAnonymous: bool,
  tagList: list(text),
}

/**
 * There is no type annotation, as a general one like `Record<string, AnyCall>` would lose the
 * separate input and reply types of the paths. A name such as `:id` belongs to the path and isn't
 * among the fields: `delete/:id` only declares `ifDraft`, and `CallParams` adds the `id` for the
 * caller. The readers differ on bad input: for 'abc', `id` gives 0 and the call goes on, whereas
 * `number` throws `Malformed`, so a bad `linkType` refuses the whole request.
 */
const communityCalls = {
  ...aliases([
    'app/article/articleinfo/getArticleByIdV2',
    'app/article/articleinfo/getArticleByIdNoLoginV2',
    'app/article/articleinfo/getArticleById',
    'app/article/articleinfo/getArticleByIdNoLogin',
  ] as const, get({ id }).gives<ArticleDetails>()),
  'community/queryCommunityCollect': get(paging).gives<{ list: ListPage<FeedItem> }>(),
  'community/queryCommunityListBySearch': get({ ...paging, keywords: text }).gives<FoundPage<FeedItem>>(),
  'companyandposts/companyinfo/getCompanyListByLikeName': get({ companyName: text }).gives<{ companyInfoList: { id: number, value: string }[] }>(),
  'community/getHotArticleFromApp': get().gives<{ articleInfoList: FeedItem[] }>(),
  ...aliases(['app/article/articleinfo/addLikeByArticleId', 'app/article/articleinfo/cancelLikeByArticleId'] as const, get({ articleId: id })),
  'app/project/questioninfo/addHelpReply': post({ replyId: id }),
  'app/project/questioninfo/cancelHelpReply': post({ replyId: id }),
  'app/communitycollection/addCollect': post({ linkId: id, linkType: number }),
  'app/communitycollection/cancelCollect': post({ linkId: id, linkType: number }),
  'app/project/questioninfo/addHelpReplyComment': post({ commentId: id, commentType: optional(number) }),
  'app/project/questioninfo/cancelHelpReplyComment': post({ commentId: id, commentType: optional(number) }),
  'app/project/questioninfo/deleteReplyComment/:id': get(),
  'app/project/interviewinfo/deleteReplyComment/:id': get(),

  'article/subjectinfo/queryHotSubjectList': get().gives<{ list: Topics }>(),
  'article/subjectinfo/querySubjectListByKeyword': get({ keyword: text }).gives<{ list: Topics }>(),
  'app/article/articleinfo/saveNewSubject': post({ name: text }),
  'app/article/articleinfo/save': post(article).gives<{ articleInfo: ArticleInfo }>(),
  'app/article/articleinfo/update': post(article).gives<{ articleInfo: ArticleInfo }>(),
  'app/article/articleinfo/updateStepOne': post(article).gives<{ articleInfo: ArticleInfo }>(),
  'app/article/articleinfo/getArticleAndDraftById': get({ id }).gives<{
    articleInfoEntity: ArticleInfo
    /**
     * Null if there is no draft beside the article, so pages have to fall back to
     * `articleInfoEntity`.
     */
    articleInfoDraft: ArticleInfo | null
    articleTagsList: PostTopic[]
  }>(),
  'app/article/articleinfo/getDraftNum': get().gives<{ draftNum: number }>(),
  'app/article/articleinfo/delete/:id': get({ ifDraft }),
  'app/article/articleinfo/getCreateNumThisMonth': get().gives<{ createNum: number, ifSameTopics: boolean, userHomepageVoList: Member[] }>(),

  'app/project/questioninfo/checkAskQuestionFromCommunityNum': get().gives<{ ifCanAsk: boolean, reason: string }>(),
  'app/project/questioninfo/askQuestionFromCommunityV3': post({
    ...question,
    begun: idempotencyKey,
    projectType: optional(number),
  }).gives<{ questionId: number }>(),
  'app/project/questioninfo/askQuestionFromCommunityUpdate': post({ id, ...changesOf(question), projectType: optional(number) }),
  'app/project/questioninfo/deleteQuestion/:id': get(),
  'app/project/questioninfo/getQuestionAndAnswerByQuestionIdLogin': get({
    ...paging,
    questionId: id,
    sortType: optional(number),
  }).gives<{ questionInfo: Question }>(),
  'app/project/questioninfo/getQuestionAndAnswerByQuestionIdNoLogin': get({
    ...paging,
    questionId: id,
    sortType: optional(number),
  }).gives<{ questionInfo: Question }>(),
  'app/project/questioninfo/addQuestionViewByQuestionId': get({ questionId: id }),
  'app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswer': get({ replyId: id }).gives<AnswerWithQuestion>(),
  'app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin': get({ replyId: id }).gives<AnswerWithQuestion>(),
  'app/project/questioninfo/addReplyViewByReplyId': get({ replyId: id }),
  'app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswer': get({ ...paging, replyId: id }).gives<{ list: FurtherAnswers }>(),
  'app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin': get({ ...paging, replyId: id }).gives<{ list: FurtherAnswers }>(),
  'app/project/questioninfo/checkIfAnswerUser': get({ questionId: id }).gives<{ questionReply: Answer | null, refusal: string }>(),
  'app/project/questioninfo/getQuestionByQuestionIdAndUserId': get({ questionId: id }).gives<{
    /** The question with the user's published answer, or else with their draft. */
    questionInfo: Question & Pick<QuestionReply, 'replyInfo' | 'wordsNum' | 'reason'>
      & { replyId?: number, ifReply: 0 | 1 }
    /**
     * `questionInfo` prefers the published answer, so if the user has both that and a draft, the
     * draft can only be found here.
     */
    questionReplyDraft: QuestionReply | null
  }>(),
  'app/project/questioninfo/answerQuestionTemp': post({ questionId: id, replyInfo: longText })
    .gives<{ replyId: number, reason?: string }>(),
  'app/project/questioninfo/answerQuestion': post({ questionId: id, id: optional(id), ifDraft, replyInfo: longText })
    .gives<{ replyId: number, ifReply: QuestionReply['ifReply'] }>(),
  'app/project/questioninfo/deleteQuestionreply/:id': get(),

  // These calls are only used by clients outside this app.
  'app/article/articleinfo/createThumbnail': post({ id }).gives<{ coverPicSmall: string }>(),
  'app/article/articleinfo/addHelp': post({ articleId: id }),
  'app/article/articleinfo/cancelHelp': post({ articleId: id }),
  'app/article/articleinfo/getArticleCommentById': get({ ...paging, articleId: id }).gives<Comments>(),
  'app/article/articleinfo/getArticleCommentByIdNoLogin': get({ ...paging, articleId: id }).gives<Comments>(),
  'app/article/articleinfo/saveComment': post({ articleId: id, ...comment }),
  'app/project/questioninfo/getAndAnswerCommentByAnswerId': get({ ...paging, answerId: id }).gives<CommentsOfAnswer>(),
  'app/project/questioninfo/getAndAnswerCommentByAnswerIdNoLogin': get({ ...paging, answerId: id }).gives<CommentsOfAnswer>(),
  'app/project/questioninfo/saveReplyComment': post({ replyId: id, ...comment }),
  'app/project/questioninfo/addAskQuestionFromCommunityNum': post(),
}
/**
 * The default export carries the declarations that exist at runtime. The types below don't replace
 * it, nor does it make the paths known to the type checker, so both are needed.
 */
export default communityCalls

/**
 * Merges into the empty interface `Calls` of the index. Without this, `Path` wouldn't include
 * these paths, and callers using them would fail the type check.
 */
declare module '.' {
  interface Calls extends All<typeof communityCalls> {}
}
