/** Kinds of posts that the home tab invites users to write: the values of `communityTipType`. */
export const postKinds = { question: 1, article: 2, experience: 3 } as const
export type PostKind = typeof postKinds[keyof typeof postKinds]

/** Values of `ArticleInfo.from`. */
export const articleKinds = { article: 1, reflection: 2, experience: 3 } as const

/**
 * Values of `ArticleInfo.status`. The staff review articles before they are published, and can return them to the
 * author.
 */
export const articleStates = { draft: 0, published: 1, returned: 2, inReview: 3 } as const

/**
 * Values of `QuestionInfo.status`. `deleted`: the author deleted a question that had answers, so its record was kept.
 */
export const questionStates = { open: 1, rejected: 0, deleted: -1 } as const

/** `QuestionInfo.projectType` of questions that don't belong to a project, camp or course. */
export const askedInCommunity = -1

/** Values of `QuestionReply.ifReply`, the state of an answer. */
export const answerStates = {
  published: 1,
  draft: -1,
  /** A draft of changes to a published answer. */
  changes: -2,
  /** Hidden, because the staff took down the question. */
  hidden: -3,
  /** Deleted answers remain as empty records, so that their author can't answer the question again. */
  deleted: 0,
} as const

/**
 * The lists of a member's answers, selected by `ifReply` in requests. Only members themselves see their invitations and
 * drafts.
 */
export const answerLists = { invitations: 0, answered: 1, drafts: 2 } as const
