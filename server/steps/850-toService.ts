import type { Stored } from '@domain/records'
import type { Step } from '.'
import { feedbackTypes } from '@domain/records'

interface Feedback extends Stored {
  userId: number
  feedbackType: number
  feedback: string
  tel: string
  email: string
  feedbackImgList: { imgUrl: string }[]
  status: 0 | 1
}

declare module '../store' {
  interface Kinds {
    creation: Stored & { userId: number, url: string, prize: string }
    feedback: Feedback
  }
}

/** Works for the monthly prizes and opinions come to the service now, and so does what still waits. */
export const change: Step = ({ store, users }) => {
  const messages = store.records('supportMessage')
  for (const { userId: askerId, url, gmtCreate } of store.records('creation').find({ prize: '' })) {
    const { tel, email } = users.get(askerId) ?? {}
    const content = `创作有奖，作品链接：${url}`
    messages.insert({ ...{ gmtCreate }, askerId, content, contact: tel || email || '', answered: 0 })
  }
  for (const { userId: askerId, tel: contact, email, ...told } of store.records('feedback').find({ status: 0 })) {
    const { name } = feedbackTypes.find(({ id }) => id === told.feedbackType)!
    const content = [`${name}：${told.feedback}`, email].filter(Boolean).join('\n')
    const images = told.feedbackImgList.map(({ imgUrl }) => imgUrl)
    messages.insert({ ...{ gmtCreate: told.gmtCreate }, askerId, content, contact, images, answered: 0 })
  }
}
