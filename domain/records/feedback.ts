import type { Stored } from '.'

/** What users think goes wrong or is missing. */
export interface FeedbackInfo extends Stored {
  userId: number
  feedbackType: number
  feedback: string
  tel: string
  email: string
  feedbackImgList: { imgUrl: string }[]
  /** 1 once somebody has dealt with it. */
  status: 0 | 1
}

/** What a feedback can be about, in the order offered. */
export const feedbackTypes = [
  { id: 0, name: '问题缺陷' },
  { id: 1, name: '简历功能' },
  { id: 2, name: '会员功能' },
  { id: 3, name: '导师辅导' },
  { id: 4, name: '建议意见' },
  { id: 9, name: '其他功能' },
  { id: 5, name: '投诉举报' },
]
