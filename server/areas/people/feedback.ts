/*
 * Takes feedback from signed-in users and queues it for the staff. The two halves are linked by
 * `status`: an entry is stored with 0, the queue looks for 0, and the staff's decision sets 1,
 * which takes the entry off the list.
 */
import type { FeedbackInfo } from '@domain/records'
import type { Area } from '../../api'
import { feedbackTypes } from '@domain/records'
import { isEmail, isMobile } from '@domain/validators'
import { Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    feedback: FeedbackInfo
  }
}

export const feedback: Area = ({ post }, { store, files, desk }) => {
  const feedbacks = store.records('feedback')

  post('app/common/feedbackinfo/save', ({ user, body: { feedbackType = 0, feedback, tel, email, feedbackImgList } }) => {
    if (!feedback)
      throw new Refusal('请填写您的问题或建议反馈')
    if (!tel)
      throw new Refusal('请填写您的手机号(我们我们会严格保密)')
    if (!isMobile(tel))
      throw new Refusal('请输入正确手机号！')
    if (email && !isEmail(email))
      throw new Refusal('请输入正确邮箱！')
    // Looks at the first three pictures only. One that `files.find` doesn't return for this user
    // is left out without a refusal, so the text still arrives.
    const pictures = feedbackImgList.slice(0, 3).map(({ imgUrl }) => files.find(imgUrl, user))
    // An unknown type is stored as 0, because the queue reads the type's name without checking
    // that it was found.
    feedbacks.insert({
      userId: user.id,
      feedbackType: feedbackTypes.some(({ id }) => id === feedbackType) ? feedbackType : 0,
      feedback,
      tel,
      email,
      feedbackImgList: pictures.flatMap(file => file ? { imgUrl: file.url } : []),
      status: 0,
    })
  })

  desk.queues.push({
    title: '意见反馈',
    waiting: (one, first) =>
      feedbacks
        .find({ status: 0, ...one }, first)
        .map(({ id, feedbackType, feedback, tel, email, feedbackImgList }) => ({
          id,
          title: feedbackTypes.find(type => type.id === feedbackType)!.name,
          details: [feedback, `${tel} ${email}`, ...feedbackImgList.map(({ imgUrl }) => `/file/images/${imgUrl}`)].join(
            '\n',
          ),
        })),
    choices: ['已处理'],
    remark: '',
    decide: id => feedbacks.update(id, { status: 1 }),
  })
}
