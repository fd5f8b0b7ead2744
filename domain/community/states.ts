/** What users are invited to write on the home tab: the values of `communityTipType`. */
export const postKinds = { question: 1, article: 2, experience: 3 } as const
export type PostKind = typeof postKinds[keyof typeof postKinds]

/** What `ArticleInfo.from` says. A reflection is about a project in which the author took part. */
export const articleKinds = { article: 1, reflection: 2, experience: 3 } as const

/** `ArticleInfo.status`. The staff review articles before they are published, and can return them. */
export const articleStates = { draft: 0, published: 1, returned: 2, inReview: 3 } as const

/** `QuestionInfo.status`. A question that had answers is only marked as deleted. */
export const questionStates = { open: 1, rejected: 0, deleted: -1 } as const

/** `QuestionInfo.projectType` of questions that don't belong to a project, camp or course. */
export const askedInCommunity = -1

/** `QuestionReply.ifReply`. */
export const answerStates = {
  published: 1,
  draft: -1,
  /** A draft of changes to a published answer. */
  changes: -2,
  /** Its question was taken down. */
  hidden: -3,
  /** Deleted answers remain as empty records, so that the user can't answer again. */
  deleted: 0,
} as const

/** The lists of a member's answers, as `ifReply` selects them. Only members themselves see invitations and drafts. */
export const answerLists = { invitations: 0, answered: 1, drafts: 2 } as const
