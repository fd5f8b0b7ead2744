import type { ContentKind } from '@domain/community/reactions'
import type { ShownMessage } from '@domain/records'
import { isComment, messageKinds, messageLinks } from '@domain/community/messages'
import { articleKinds } from '@domain/community/states'
import { truncateText } from '@domain/excerpts'
import { plainText } from '@domain/richText'

interface Subject {
  name: string
  text: string
  page: string
  /** The user id of the author. */
  userId: number
  /** The kind of content, if readers can comment on it. */
  kind?: ContentKind
  id: number
}

const excerpt = (html: string) => truncateText(plainText(html), 60) || '[图片]'

/** The content that a message is about, unless it was deleted. */
export function messageSubject(message: ShownMessage): Subject | undefined {
  const { articleInfo, questionReply, interviewReply, questionInfo } = message
  if (articleInfo) {
    const { id, title, from, userId } = articleInfo
    return { kind: 'article', id, userId, name: from === articleKinds.experience ? '面试经验' : '文章', text: title, page: `/pages/community/articleInfo?id=${id}` }
  }
  if (questionReply) {
    const { id, questionId, replyInfo, userId } = questionReply
    return { kind: 'answer', id, userId, name: '回答', text: excerpt(replyInfo), page: `/pages/community/answerInfo?replyId=${id}&questionId=${questionId}` }
  }
  if (interviewReply) {
    const { id, questionId, replyInfo, replyType, userId } = interviewReply
    const page = `/pages/interview/interviewInfo?interviewId=${questionId}&replyType=${replyType}&replyId=${id}`
    return { kind: 'interviewAnswer', id, userId, name: '回答', text: replyInfo ? excerpt(replyInfo) : '这条回答要解锁后才能看', page }
  }
  return questionInfo && {
    id: questionInfo.id,
    userId: questionInfo.userId,
    name: '问题',
    text: questionInfo.question,
    page: `/pages/community/questionInfo?questionId=${questionInfo.id}`,
  }
}

/** The comment or reply that was written to the reader; `undefined` if the message is about a like or a collection. */
export const commentTo = (message: ShownMessage) =>
  message.articleInfoCommentReply
  ?? message.questionReplyCommentReply
  ?? (isComment(message) ? message.interviewReplyComment : undefined)

/** What the other user did, such as "赞了您的文章". */
export function actionText(message: ShownMessage) {
  const { kind, linkType } = message
  const link = Object.values(messageLinks).find(({ content, comment }) => content === linkType || comment === linkType)
  const isOnComment = kind !== 'comment' && link?.content !== linkType
  return messageKinds[kind].action(isOnComment ? '评论' : messageSubject(message)?.name ?? link?.name ?? '')
}
