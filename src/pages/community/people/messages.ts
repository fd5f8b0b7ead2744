import type { ContentKind } from '@domain/community/reactions'
import type { ShownMessage } from '@domain/records'
import { messageLinks } from '@domain/community/messages'
import { shortened } from '@domain/excerpts'
import { plainText } from '@domain/richText'

interface Subject {
  name: string
  text: string
  page: string
  /** Who wrote it. */
  userId: number
  /** What can be answered, and its id. */
  kind?: ContentKind
  id: number
}

const said = (html: string) => shortened(plainText(html).replace(/\s/g, ''), 60) || '[图片]'

/** What a message is about, unless that is gone. */
export function subjectOf(message: ShownMessage): Subject | undefined {
  const { articleInfo, questionReply, interviewReply, questionInfo } = message
  if (articleInfo) {
    const { id, title, from, userId } = articleInfo
    return { kind: 'article', id, userId, name: from === 3 ? '面试经验' : '文章', text: title, page: `/pages/community/articleInfo?id=${id}` }
  }
  if (questionReply) {
    const { id, questionId, replyInfo, userId } = questionReply
    return { kind: 'answer', id, userId, name: '回答', text: said(replyInfo), page: `/pages/community/answerInfo?replyId=${id}&questionId=${questionId}` }
  }
  if (interviewReply) {
    const { id, questionId, replyInfo, userId } = interviewReply
    return { kind: 'interviewAnswer', id, userId, name: '回答', text: said(replyInfo), page: `/pages/interview/interviewInfo?interviewId=${questionId}&from=myAnswer` }
  }
  return questionInfo && { id: questionInfo.id, userId: questionInfo.userId, name: '问题', text: questionInfo.question, page: `/pages/community/questionInfo?questionId=${questionInfo.id}` }
}

/** The comment that somebody has written to the reader. */
export const commentTo = (message: ShownMessage) =>
  message.articleInfoCommentReply
  ?? message.questionReplyCommentReply
  ?? (message.subdivisionType ? undefined : message.interviewReplyComment)

const isAnswer = ({ linkType }: ShownMessage) => linkType === messageLinks.answer.content
/** Whether a comment was written, also where it is gone by now. */
export const isTalk = (message: ShownMessage) =>
  message.linkType !== undefined && !message.subdivisionType && !isAnswer(message)

/** What can be liked or collected, by the number of its kind. */
const names = ['文章', '回答', '评论', '评论', '回答', '评论', '问题']

/** What was done, as the reader is told: "赞了您的文章". */
export function deedOf(message: ShownMessage, reader?: number) {
  const { linkType, subdivisionType, articleInfo } = message
  if (linkType === undefined)
    return '关注了你'
  const subject = subjectOf(message)
  const name = linkType === messageLinks.article.content && articleInfo ? subject!.name : names[linkType]
  if (subdivisionType)
    return `${subdivisionType === 1 ? '赞' : name === '问题' ? '关注' : '收藏'}了您的${name}`
  if (isAnswer(message))
    return '回答了您的提问'
  if (linkType === messageLinks.article.content || subject?.userId === reader)
    return `评论了您的${subject?.name ?? name}`
  return subject ? '回复了您的评论' : '回复了您'
}
