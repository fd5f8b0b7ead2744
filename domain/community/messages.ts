/** The lists in which messages stand, and count as unread. */
export const messageTypes = [0, 1, 2, 3, 4] as const
export type MessageType = typeof messageTypes[number]

interface Kind { type: MessageType, text: (name: string) => string }

/** Why users get messages, and what these say. `name` is that of what somebody has done something to: "文章". */
export const messageKinds = {
  notice: { type: 0, text: () => '' },
  like: { type: 1, text: name => `赞了您的${name}` },
  // Whoever wants to hear more of a question collects it.
  collect: { type: 1, text: name => `${name === '问题' ? '关注' : '收藏'}了您的${name}` },
  comment: { type: 2, text: name => `评论了您的${name}` },
  reply: { type: 2, text: () => '回复了您的评论' },
  answer: { type: 2, text: () => '回答了您的提问' },
  invitation: { type: 3, text: () => '的提问等待你的解答' },
  follow: { type: 4, text: () => '关注了你' },
} satisfies Record<string, Kind>

export type MessageKind = keyof typeof messageKinds
