import type { ArticleInfo, InterviewFacts } from '../records'
import { characterCount, firstPicture } from '../excerpts'
import { plainLines } from '../richText'
import { articleKinds } from './states'

export const longestTitle = 50
const longestText = 20_000
export const mostTopics = 5
export const longestTopic = 15
export const longestQuestion = 100
export const longestQuestionDesc = 1000

/** The length of a text without markup, plus 1 for the line break that every editor adds at the end. */
export const editorTextLength = (html: string) => {
  const text = plainLines(html)
  return text ? text.length + 1 : 0
}

/** Whether the text has neither words nor pictures. */
export const isBlank = (html: string) => !editorTextLength(html) && !firstPicture(html)

const tooLong = (length: number) => length > longestText + 1
  ? `正文最多${longestText}字，现在有${length - 1}字，请精简后再提交`
  : undefined

/** The company, position, city and salary of an interview experience, as the summary of the post. */
export function experienceFacts({ from, ...facts }: Pick<ArticleInfo, 'from'> & Omit<InterviewFacts, 'offerImg'>) {
  const { interviewCompany, interviewPosition, offerCity, salaryMoneyLowest, salaryMoneyLimit } = facts
  const salary = salaryMoneyLimit && `${salaryMoneyLowest}-${salaryMoneyLimit}K`
  return from === articleKinds.experience
    ? [interviewCompany, interviewPosition, offerCity, salary].filter(Boolean)
    : []
}

/**
 * Returns the reason why a post can't be submitted. An interview experience needs no title: the company's name serves
 * as its title.
 */
export function postFault(post: Pick<ArticleInfo, 'title' | 'content' | 'from'> & Partial<InterviewFacts>) {
  const { title, content, from, interviewCompany, interviewPosition } = post
  if (from !== articleKinds.experience && !title.trim())
    return from === articleKinds.reflection ? '请填写标题!' : '请填写文章标题!'
  if (characterCount(title) > longestTitle)
    return `标题最多${longestTitle}字`
  if (from === articleKinds.experience && !interviewCompany)
    return '请填写面试公司名称！'
  if (from === articleKinds.experience && !interviewPosition)
    return '请填写面试岗位！'
  const length = editorTextLength(content)
  return length <= 15 ? '创作内容太少了，再写一点吧!' : tooLong(length)
}

export function answerFault(replyInfo: string) {
  if (isBlank(replyInfo))
    return '请填写回复内容!'
  const length = editorTextLength(replyInfo)
  return length <= 15 ? '回答内容太少了，再写一点吧!' : tooLong(length)
}

export function communityQuestionFault({ question, questionDesc }: { question: string, questionDesc: string }) {
  if (!question.trim())
    return '请填写问题'
  if (characterCount(question) > longestQuestion)
    return `问题最多${longestQuestion}字，细节可以写在描述里`
  return characterCount(questionDesc) > longestQuestionDesc ? `描述最多${longestQuestionDesc}字` : undefined
}

/**
 * 流量奖励: an article or answer ranks higher until it has this many views. Answers only do so if a tutor wrote them, with
 * more than `minimumLength` characters.
 */
export const boostedViews = { article: 200, answer: 200, firstAnswer: 300, minimumLength: 300 }

/** Topics to suggest while the real ones are loading, or while the community has too few. */
export const firstTopics = ['简历制作', '简历技巧', '简历攻略', '金融行业', '行业科普', '面试技巧']
