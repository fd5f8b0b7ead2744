import type { ShownMessage } from '@domain/records'
import { expect, it } from 'vitest'
import { deedOf } from './messages'

const reader = 7
const articleInfo = { id: 1, title: '终面聊了什么', from: 3, userId: reader }

it.each<[object, string]>([
  [{}, '关注了你'],
  [{ linkType: 0, subdivisionType: 2, articleInfo }, '收藏了您的面试经验'],
  [{ linkType: 0, subdivisionType: 1 }, '赞了您的文章'],
  [{ linkType: 3, subdivisionType: 1 }, '赞了您的评论'],
  [{ linkType: 6, subdivisionType: 2 }, '关注了您的问题'],
  [{ linkType: 0, articleInfo }, '评论了您的面试经验'],
  [{ linkType: 1 }, '回答了您的提问'],
  [{ linkType: 3, questionReply: { userId: reader, replyInfo: '' } }, '评论了您的回答'],
  [{ linkType: 3, questionReply: { userId: 8, replyInfo: '' } }, '回复了您的评论'],
])('a message %o says what was done', (message, text) => {
  expect(deedOf(message as ShownMessage, reader)).toBe(text)
})
