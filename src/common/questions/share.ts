import type { Interview, ShownInterviewReply } from '@domain/records'
import { truncateText } from '@domain/excerpts'
import { defaultQuestionText, questionPicturePath } from '@domain/questions/invitations'
import { plainText } from '@domain/richText'
import { CDN_FILE_URL, WEIXIN_SHARE_HOST } from '@/common/config'

const excerpt = (html: string) => truncateText(plainText(html), 30)

/** The picture of shared links to questions and tests. */
export const questionPicture = CDN_FILE_URL + questionPicturePath

/** A link to a question, or to one answer, with the text of its preview. */
export function sharedQuestion({ id, question, questionDesc, companyName }: Interview, reply?: ShownInterviewReply) {
  const url = `${WEIXIN_SHARE_HOST}/pages/interview/interviewInfoShare?interviewId=${id}`
  const link = reply
    ? { text: excerpt(reply.replyInfo), url: `${url}&replyType=${reply.replyType}&replyId=${reply.id}&replyCode=${reply.replyCode}` }
    : { text: excerpt(questionDesc) || defaultQuestionText(companyName), url }
  return { title: question, picture: questionPicture, ...link }
}
