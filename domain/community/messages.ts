/** The lists in which messages stand, and count as unread. */
export const messageTypes = [0, 1, 2, 3, 4] as const
export type MessageType = typeof messageTypes[number]

/** Why users get messages, and in which list each stands. */
export const messageKinds = {
  notice: 0,
  like: 1,
  collect: 1,
  comment: 2,
  reply: 2,
  answer: 2,
  invitation: 3,
  follow: 4,
} satisfies Record<string, MessageType>

export type MessageKind = keyof typeof messageKinds

/**
 * What a message is about: some content, or a comment below it. Whoever wants to hear more of a question collects it.
 */
export const messageLinks = {
  article: { content: 0, comment: 2 },
  answer: { content: 1, comment: 3 },
  interviewAnswer: { content: 4, comment: 5 },
  question: { content: 6, comment: 6 },
} as const
