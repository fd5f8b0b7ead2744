/*
 * Gives the reply shape of the calls for articles, questions, answers, comments, collections and
 * topics, with the call's path as the key. The helper shapes at the top are reused under several
 * paths, often by a call and its NoLogin twin, so that both promise the same fields. They build on
 * the shared records and add what a reply carries beside them. Everything here is a type: it
 * guides the compiler on both sides of a call, but nothing compares a real reply with it at run
 * time.
 */
import type { ListPage } from '.'
import type { Answer, Article, ArticleInfo, FeedItem, MallTemplate, Member, Question, QuestionReply, ShownComment, Topic } from '../records'

/**
 * Shared by the two getArticleById…V2 paths, so a field added here is owed by both.
 * `articleCategoryEntity` can hold nothing but null, yet it isn't optional: a reply typed by this
 * has to contain the key.
 */
interface WholeArticle { articleInfoEntity: Article, articleTagsList: Topic[], articleCategoryEntity: null, tmplResumeList: MallTemplate[] }
/**
 * The answer comes along with its comments, so one call is enough to show both. A change affects
 * the call with a login and the one without.
 */
interface CommentsOfAnswer { questionReplyCommentList: ShownComment[], questionReply: Answer }
/**
 * Just an id and a name, less than the `Topic` record that comes with whole articles. Code that
 * needs more of a topic can't take it from these lists.
 */
type Topics = { id: number, name: string }[]
/** `ifDel`: the question was taken back. */
interface OneAnswer { questionInfo: Question, ifDel: boolean }
/** Each with the text of its question. */
type MoreAnswers = ListPage<Answer & { question: string }>

/**
 * A key is the path pattern, with the parameter's name left in it: `deleteQuestion/:id` is a key,
 * while a filled path such as `deleteQuestion/7` is not. The wrapper around the data differs
 * between calls. The feeds put a `ListPage` under `list`, the topic calls a plain array under the
 * same name, and the comment calls an array under `articleInfoCommentList`. Check the entry before
 * reusing code from a neighbouring call.
 */
export interface CommunityAnswers {
  'app/article/articleinfo/getArticleByIdV2': WholeArticle
  'app/article/articleinfo/getArticleByIdNoLoginV2': WholeArticle
  'app/article/articleinfo/createThumbnail': { coverPicSmall: string }
  'community/queryCommunityCollect': { list: ListPage<FeedItem> }
  'community/queryCommunityListBySearch': { list: ListPage<FeedItem> }
  'companyandposts/companyinfo/getCompanyListByLikeName': { companyInfoList: { id: number, value: string }[] }
  'community/getHotArticleFromApp': { articleInfoList: FeedItem[] }

  'app/article/articleinfo/addHelp': void
  'app/article/articleinfo/cancelHelp': void
  'app/article/articleinfo/getArticleCommentById': { articleInfoCommentList: ShownComment[] }
  'app/article/articleinfo/getArticleCommentByIdNoLogin': { articleInfoCommentList: ShownComment[] }
  'app/article/articleinfo/saveComment': void
  'app/project/questioninfo/addHelpReply': void
  'app/project/questioninfo/cancelHelpReply': void
  'app/project/questioninfo/getAndAnswerCommentByAnswerId': CommentsOfAnswer
  'app/project/questioninfo/getAndAnswerCommentByAnswerIdNoLogin': CommentsOfAnswer
  'app/project/questioninfo/saveReplyComment': void
  'app/communitycollection/addCollect': void
  'app/communitycollection/cancelCollect': void
  'app/project/questioninfo/addHelpReplyComment': void
  'app/project/questioninfo/cancelHelpReplyComment': void
  'app/project/questioninfo/deleteReplyComment/:id': void
  'app/project/interviewinfo/deleteReplyComment/:id': void

  'article/subjectinfo/queryHotSubjectList': { list: Topics }
  'article/subjectinfo/querySubjectListByKeyword': { list: Topics }
  'app/article/articleinfo/saveNewSubject': void
  'app/article/articleinfo/save': { articleInfo: ArticleInfo }
  'app/article/articleinfo/update': { articleInfo: ArticleInfo }
  'app/article/articleinfo/updateStepOne': { articleInfo: ArticleInfo }
  'app/article/articleinfo/getArticleAndDraftById': { articleInfoEntity: ArticleInfo, articleInfoDraft: ArticleInfo | null, articleTagsList: Topic[] }
  'app/article/articleinfo/getArticleById': { articleInfoEntity: ArticleInfo }
  'app/article/articleinfo/getDraftNum': { draftNum: number }
  'app/article/articleinfo/delete/:id': void
  'app/article/articleinfo/getCreateNumThisMonth': { createNum: number, userHomepageVoList: Member[] }

  'app/project/questioninfo/checkAskQuestionFromCommunityNum': { ifCanAsk: boolean }
  'app/project/questioninfo/askQuestionFromCommunityV3': { questionId: number }
  'app/project/questioninfo/askQuestionFromCommunityUpdate': void
  'app/project/questioninfo/addAskQuestionFromCommunityNum': void
  'app/project/questioninfo/deleteQuestion/:id': void
  'app/project/questioninfo/getQuestionAndAnswerByQuestionIdLogin': { questionInfo: Question }
  'app/project/questioninfo/getQuestionAndAnswerByQuestionIdNoLogin': { questionInfo: Question }
  'app/project/questioninfo/addQuestionViewByQuestionId': void
  'app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswer': OneAnswer
  'app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin': OneAnswer
  'app/project/questioninfo/addReplyViewByReplyId': void
  'app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswer': { list: MoreAnswers }
  'app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin': { list: MoreAnswers }
  'app/project/questioninfo/checkIfAnswerUser': { questionReply: Answer | null }
  'app/project/questioninfo/getQuestionByQuestionIdAndUserId': {
    /** With the user's own answer, or else its draft. */
    questionInfo: Question & { replyId?: number, replyInfo: string, wordsNum: number, ifReply: 0 | 1 }
    /**
     * Null when there is no draft, so test it before reading its fields. It is separate from
     * `questionInfo`, whose text may be that of the answer.
     */
    questionReplyDraft: QuestionReply | null
  }
  'app/project/questioninfo/answerQuestionTemp': { replyId: number }
  'app/project/questioninfo/answerQuestion': { replyId: number }
  'app/project/questioninfo/deleteQuestionreply/:id': void
}
