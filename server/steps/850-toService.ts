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

/**
 * Entries for monthly prizes (`creation`) and feedback are now messages to customer support. Copies the open ones. This
 * must run before `854-leftBehind.ts`, which deletes the feedback of closed accounts.
 */
export const change: Step = ({ store, users }) => {
  const messages = store.records('supportMessage')
  for (const { userId: askerId, url, gmtCreate } of store.records('creation').find({ prize: '' })) {
    const { tel, email } = users.get(askerId) ?? {}
    const content = `创作有奖，作品链接：${url}`
    messages.insert({ ...{ gmtCreate }, askerId, content, contact: tel || email || '', answered: 0 })
  }
  for (const { userId: askerId, tel: contact, email, ...entry } of store.records('feedback').find({ status: 0 })) {
    const { name } = feedbackTypes.find(({ id }) => id === entry.feedbackType)!
    const content = [`${name}：${entry.feedback}`, email].filter(Boolean).join('\n')
    const images = entry.feedbackImgList.map(({ imgUrl }) => imgUrl)
    messages.insert({ ...{ gmtCreate: entry.gmtCreate }, askerId, content, contact, images, answered: 0 })
  }
}
