/** The lists of the message centre. Each has its own number of unread messages. */
export const messageTypes = [0, 1, 2, 3, 4] as const
export type MessageType = typeof messageTypes[number]

interface Kind {
  /** The list in which messages of this kind appear. */
  list: MessageType
  /** The value of `subdivisionType` in messages about likes and collections. */
  number?: number
  /** Says what another user did, such as liking a post. `name` is the kind of content. */
  action: (name: string) => string
}

const kinds = {
  notice: { list: 0, action: () => '' },
  like: { list: 1, number: 1, action: name => `赞了您的${name}` },
  collect: { list: 1, number: 2, action: name => `${name === '问题' ? '关注' : '收藏'}了您的${name}` },
  comment: { list: 2, action: name => `评论了您的${name}` },
  reply: { list: 2, action: () => '回复了您的评论' },
  answer: { list: 2, action: () => '回答了您的提问' },
  invitation: { list: 3, action: () => '邀请您回答问题' },
  follow: { list: 4, action: () => '关注了你' },
} satisfies Record<string, Kind>

export type MessageKind = keyof typeof kinds
export const messageKinds: Record<MessageKind, Kind> = kinds

/** Whether the message is about a comment that was written to the reader, who can reply to it. */
export const isComment = ({ kind }: { kind: MessageKind }) => kind === 'comment' || kind === 'reply'

/**
 * The content that a message can be about, with its `linkType`: one for the content itself, one for a comment below it.
 */
export const messageLinks = {
  article: { name: '文章', content: 0, comment: 2 },
  answer: { name: '回答', content: 1, comment: 3 },
  interviewAnswer: { name: '回答', content: 4, comment: 5 },
  question: { name: '问题', content: 6, comment: 6 },
} as const
