import type { Interview, ShownInterviewReply } from '@domain/records'
import { shortened } from '@domain/excerpts'
import { questionPicture as picture, questionText } from '@domain/questions/invitations'
import { plainText } from '@domain/richText'
import { CDN_FILE_URL, WEIXIN_SHARE_HOST } from '@/common/config'

const digest = (html: string) => shortened(plainText(html), 30)

/** What friends see of whatever asks them something. */
export const questionPicture = CDN_FILE_URL + picture

/** What waits for the staff, or was made from one's own resume, can't be opened by others. */
export const isPublic = ({ status, auditStatus }: Interview) => status === 1 && !!auditStatus

/** What others see of a question, or of one answer to it, before they follow the link. */
export function sharedQuestion({ id, question, questionDesc, companyName }: Interview, reply?: ShownInterviewReply) {
  const url = `${WEIXIN_SHARE_HOST}/pages/interview/interviewInfoShare?interviewId=${id}`
  const said = reply
    ? { text: digest(reply.replyInfo), url: `${url}&replyType=${reply.replyType}&replyId=${reply.id}&replyCode=${reply.replyCode}` }
    : { text: digest(questionDesc) || questionText(companyName), url }
  return { title: question, picture: questionPicture, ...said }
}
