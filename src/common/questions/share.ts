import type { Interview, ShownInterviewReply } from '@domain/records'
import { shortened } from '@domain/excerpts'
import { plainText } from '@domain/richText'
import { WEIXIN_SHARE_HOST } from '@/common/config'

const digest = (html: string) => shortened(plainText(html), 30)

/** What others see of a question, or of one answer to it, before they follow the link. */
export function sharedQuestion({ id, question, questionDesc }: Pick<Interview, 'id' | 'question' | 'questionDesc'>, reply?: ShownInterviewReply) {
  const url = `${WEIXIN_SHARE_HOST}/pages/interview/interviewInfoShare?interviewId=${id}`
  return reply
    ? { title: question, text: digest(reply.replyInfo), url: `${url}&replyType=${reply.replyType}&replyId=${reply.id}&replyCode=${reply.replyCode}` }
    : { title: question, text: digest(questionDesc), url }
}
