/** The lists in which messages stand, and count as unread. */
export const messageTypes = [0, 1, 2, 3, 4] as const
export type MessageType = typeof messageTypes[number]

interface Kind {
  /** Where such messages stand. */
  list: MessageType
  /** The number of what is done in one tap. */
  number?: number
  /** What was done to something that bears this name, as its owner is told. */
  deed: (name: string) => string
}

/** Why users get messages: a row for each kind. */
const kinds = {
  notice: { list: 0, deed: () => '' },
  like: { list: 1, number: 1, deed: name => `赞了您的${name}` },
  collect: { list: 1, number: 2, deed: name => `${name === '问题' ? '关注' : '收藏'}了您的${name}` },
  comment: { list: 2, deed: name => `评论了您的${name}` },
  reply: { list: 2, deed: () => '回复了您的评论' },
  answer: { list: 2, deed: () => '回答了您的提问' },
  invitation: { list: 3, deed: () => '邀请您回答问题' },
  follow: { list: 4, deed: () => '关注了你' },
} satisfies Record<string, Kind>

export type MessageKind = keyof typeof kinds
export const messageKinds: Record<MessageKind, Kind> = kinds

/** Whether a comment has come, and not only a word of what was done. */
export const isTalk = ({ kind }: { kind: MessageKind }) => kind === 'comment' || kind === 'reply'

/**
 * What a message is about: some content, or a comment below it. Whoever wants to hear more of a question collects it.
 */
export const messageLinks = {
  article: { name: '文章', content: 0, comment: 2 },
  answer: { name: '回答', content: 1, comment: 3 },
  interviewAnswer: { name: '回答', content: 4, comment: 5 },
  question: { name: '问题', content: 6, comment: 6 },
} as const
