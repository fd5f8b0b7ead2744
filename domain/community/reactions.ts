/** The kinds of content that readers like, collect and comment on. What a row names works for its kind on both sides. */
export const contentKinds = {
  article: {
    /** How collections name the kind. */
    linkType: 0,
    /** The field that names the content in everything that is sent. */
    idField: 'articleId',
    like: 'app/article/articleinfo/addHelp',
    unlike: 'app/article/articleinfo/cancelHelp',
    comment: 'app/article/articleinfo/saveComment',
    comments: 'app/article/articleinfo/getArticleCommentById',
    /** The field in which the comments arrive. */
    commentList: 'articleInfoCommentList',
  },
} as const

export type ContentKind = keyof typeof contentKinds

export const longestComment = 500
