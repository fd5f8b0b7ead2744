/** Why users get messages. `type` is the list in which a message stands and counts as unread. */
export const messageKinds = {
  notice: { type: 0, text: '' },
  like: { type: 1, text: '赞了您的' },
  collect: { type: 1, text: '收藏了您的' },
  comment: { type: 2, text: '评论了您的' },
  reply: { type: 2, text: '回复了您的' },
  answer: { type: 2, text: '回答了您的' },
  invitation: { type: 3, text: '的提问等待你的解答' },
  follow: { type: 4, text: '关注了你' },
} as const

export type MessageKind = keyof typeof messageKinds

export const messageTypes = [0, 1, 2, 3, 4] as const
export type MessageType = typeof messageTypes[number]
