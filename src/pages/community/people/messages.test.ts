/*
 * Runs `actionText` over a table of partial messages and checks the sentence that each one yields.
 * The noun comes from the attached article or, without one, from the link type.
 */
import type { ShownMessage } from '@domain/records'
import { expect, it } from 'vitest'
import { actionText } from './messages'

/**
 * `from: 3` makes `messageSubject` say 面试经验 instead of 文章.
 */
const articleInfo = { id: 1, title: '终面聊了什么', from: 3, userId: 7 } as const

it.each<[Partial<ShownMessage>, string]>([
  [{ kind: 'follow' }, '关注了你'],
  [{ kind: 'collect', linkType: 0, articleInfo }, '收藏了您的面试经验'],
  [{ kind: 'like', linkType: 0 }, '赞了您的文章'],
  [{ kind: 'like', linkType: 2, articleInfo }, '赞了您的评论'],
  [{ kind: 'like', linkType: 3 }, '赞了您的评论'],
  [{ kind: 'collect', linkType: 6 }, '关注了您的问题'],
  [{ kind: 'comment', linkType: 0, articleInfo }, '评论了您的面试经验'],
  [{ kind: 'answer', linkType: 1 }, '回答了您的提问'],
  [{ kind: 'comment', linkType: 3 }, '评论了您的回答'],
  [{ kind: 'reply', linkType: 3 }, '回复了您的评论'],
])('the message %o is shown as "%s"', (message, text) => {
  expect(actionText(message as ShownMessage)).toBe(text)
})
