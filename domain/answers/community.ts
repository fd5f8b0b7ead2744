import type { ListPage } from '.'
import type { Article, ShownComment } from '../records'

export interface CommunityAnswers {
  'app/article/articleinfo/getArticleByIdV2': { articleInfoEntity: Article }
  'app/article/articleinfo/getArticleByIdNoLoginV2': { articleInfoEntity: Article }
  'community/queryCommunityCollect': { list: ListPage<Article> }
  'app/article/articleinfo/addHelp': void
  'app/article/articleinfo/cancelHelp': void
  'app/article/articleinfo/getArticleCommentById': { articleInfoCommentList: ShownComment[] }
  'app/article/articleinfo/saveComment': void
  'app/communitycollection/addCollect': void
  'app/communitycollection/cancelCollect': void
  'app/project/questioninfo/addHelpReplyComment': void
  'app/project/questioninfo/cancelHelpReplyComment': void
  'app/project/questioninfo/deleteReplyComment/:id': void
}
