/**
 * The kinds of content that readers can like and comment on, with the calls for each.
 * `server/areas/community/reactions.ts` finds the content and checks who may read it.
 */
export const contentKinds = {
  article: {
    /** The field for the content's id in requests that send a like or a comment. */
    idField: 'articleId',
    like: 'app/article/articleinfo/addHelp',
    unlike: 'app/article/articleinfo/cancelHelp',
    comment: 'app/article/articleinfo/saveComment',
    comments: 'app/article/articleinfo/getArticleCommentById',
    guestComments: 'app/article/articleinfo/getArticleCommentByIdNoLogin',
    /** The field for the content's id in requests for the comments. */
    listIdField: 'articleId',
    /** The field with the comments in the response, and the `commentType` of calls about a single comment. */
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
    listIdField: 'answerId',
    commentList: 'questionReplyCommentList',
    commentType: 1,
  },
  /** An answer to an interview question. */
  interviewAnswer: {
    idField: 'replyId',
    like: 'app/project/interviewinfo/addHelpReply',
    unlike: 'app/project/interviewinfo/cancelHelpReply',
    comment: 'app/project/interviewinfo/saveReplyComment',
    comments: 'app/project/interviewinfo/getAndAnswerCommentByAnswerId',
    guestComments: 'app/project/interviewinfo/getAndAnswerCommentByAnswerIdNoLogin',
    listIdField: 'answerId',
    commentList: 'questionReplyCommentList',
    commentType: 2,
  },
} as const

export type ContentKind = keyof typeof contentKinds

/**
 * Content that users can add to their collections, with the `linkType` of the call. Collecting a question means
 * following it.
 */
export const collectable = { article: 0, answer: 1, question: 2 } as const

export type Collectable = keyof typeof collectable

export const longestComment = 500
