/**
 * The kinds of content that readers like and comment on. What a row names works for its kind on both sides; whose the
 * content is, and whether the caller may read it, says `server/areas/community/reactions.ts`.
 */
export const contentKinds = {
  article: {
    /** The field that names the content in everything that is sent. */
    idField: 'articleId',
    like: 'app/article/articleinfo/addHelp',
    unlike: 'app/article/articleinfo/cancelHelp',
    comment: 'app/article/articleinfo/saveComment',
    comments: 'app/article/articleinfo/getArticleCommentById',
    guestComments: 'app/article/articleinfo/getArticleCommentByIdNoLogin',
    /** The field that names the content when its comments are asked for. */
    askedBy: 'articleId',
    /** The field in which the comments arrive, and the number of their kind. */
    commentList: 'articleInfoCommentList',
    commentType: 0,
  },
  answer: {
    idField: 'replyId',
    like: 'app/project/questioninfo/addHelpReply',
    unlike: 'app/project/questioninfo/cancelHelpReply',
    comment: 'app/project/questioninfo/saveReplyComment',
    comments: 'app/project/questioninfo/getAndAnswerCommentByAnswerId',
    guestComments: 'app/project/questioninfo/getAndAnswerCommentByAnswerIdNoLogin',
    askedBy: 'answerId',
    commentList: 'questionReplyCommentList',
    commentType: 1,
  },
  /** An answer to a question that is asked in interviews. */
  interviewAnswer: {
    idField: 'replyId',
    like: 'app/project/interviewinfo/addHelpReply',
    unlike: 'app/project/interviewinfo/cancelHelpReply',
    comment: 'app/project/interviewinfo/saveReplyComment',
    comments: 'app/project/interviewinfo/getAndAnswerCommentByAnswerId',
    guestComments: 'app/project/interviewinfo/getAndAnswerCommentByAnswerIdNoLogin',
    askedBy: 'answerId',
    commentList: 'questionReplyCommentList',
    commentType: 2,
  },
} as const

export type ContentKind = keyof typeof contentKinds

/**
 * What can be collected, and the number that names it in `communitycollection`. Whoever collects a question follows
 * it.
 */
export const collectable = { article: 0, answer: 1, question: 2 } as const

export type Collectable = keyof typeof collectable

export const longestComment = 500
