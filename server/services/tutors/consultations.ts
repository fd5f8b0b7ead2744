/*
 * Carries a text question from the tutor's decision to the last follow-up message. `accept`,
 * `refuse` and `answer` move the service item through its states, while `send` and `read` work on
 * messages that point to the item by `relateServiceId`. `answer` stores an end date on the item
 * and in `deadlines`, and `send` can postpone both. Unread marks link the last two methods: what
 * `read` marks decides whether `send` notifies again.
 */
import type { ServiceItem, ServiceMessage, Side } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatLongDate } from '@domain/dates'
import { truncateText } from '@domain/excerpts'
import { canChangeState, daysToConfirm } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'
import { Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds { serviceMessage: ServiceMessage }
}

declare module '..' {
  interface Services { consultations: Consultations }
}

export const provides: Provides = {
  consultations: services => new Consultations(services),
}

/** Text questions: the tutor accepts or refuses, then answers. After that both send messages, up to a limit. */
export class Consultations {
  readonly messages: Records<ServiceMessage>

  constructor(private services: Pick<Services, 'deadlines' | 'files' | 'orderRefunds' | 'store' | 'tutorWork'>) {
    const { store } = services
    this.messages = store.records('serviceMessage')
  }

  /** The tutor accepts a question. Repeated calls change nothing. */
  accept(item: ServiceItem) {
    if (item.serviceStatus !== itemStates.accepted)
      this.services.tutorWork.changeState(item, itemStates.accepted, 'tutor')
  }

  refuse(item: ServiceItem, refuseReason: string) {
    if (refuseReason.length < 5)
      throw new Refusal('拒绝理由应多于5个字！')
    const order = this.services.tutorWork.billOf(item)
    // The state changes before the refund, so if this throws, no money is returned.
    this.services.tutorWork.changeState(item, itemStates.refused, 'tutor', { refuseReason })
    this.services.orderRefunds.refund(order, `导师已拒绝回答：${refuseReason}`)
  }

  answer(item: ServiceItem, answerQuestion: string, images: string[]) {
    if (answerQuestion.length < 30)
      throw new Refusal('至少输入 30 字！')
    const ends = addDays(this.services.store.now(), daysToConfirm)
    // The limit applies before the check: of four images whose first isn't found for the tutor's
    // user, two remain. Images that fail are dropped without an error.
    const answerImages = images
      .slice(0, 3)
      .filter(url => this.services.files.find(url, { id: this.services.tutorWork.tutorOf(item).userId! }))
    const answered = this.services.tutorWork.changeState(item, itemStates.underway, 'tutor', {
      answerQuestion,
      answerImages,
      gmtAutoConfirmService: formatLongDate(ends),
    }, { what: 'answered', by: 'tutor' })
    // This must be the same moment as `gmtAutoConfirmService` above, so change them together.
    this.services.deadlines.set('serviceItem', item.id, ends)
    this.services.tutorWork.notify(answered, 'buyer', '导师回答了您的提问', truncateText(answerQuestion, 50))
  }

  of({ id }: ServiceItem) {
    return this.messages.find({ relateServiceId: id })
  }

  /** How many messages the buyer has sent. They have paid for `consultNum`. */
  messagesUsed({ id, userId }: ServiceItem) {
    return this.messages.count({ relateServiceId: id, sendUserId: userId })
  }

  send(item: ServiceItem, by: Side, sendContent: string, type: 0 | 1) {
    // Messages are possible until the consultation has ended.
    if (!canChangeState(item, itemStates.confirmed, 'buyer'))
      throw new Refusal('咨询已结束')
    // With a `consultNum` of 3, the third message still passes, as two are used by then, and the
    // fourth is refused. The tutor has no such limit.
    if (by === 'buyer' && this.messagesUsed(item) >= item.consultNum)
      throw new Refusal('你的咨询追问次数已经用完')
    const to = by === 'buyer' ? 'tutor' : 'buyer'
    const tutorId = this.services.tutorWork.tutorOf(item).userId!
    const [sendUserId, receiveUserId] = by === 'buyer' ? [item.userId, tutorId] : [tutorId, item.userId]
    // For type 1 the content names a file, which must be found for the sender. For type 0 it is
    // text and only has to be non-empty.
    if (type ? !this.services.files.find(sendContent, { id: sendUserId }) : !sendContent)
      throw new Refusal('发送内容不能为空')
    // After a message of the buyer, the tutor has at least two days to reply.
    const until = addDays(this.services.store.now(), 2)
    // The dates are compared as text. The end only moves later: with one day left it becomes two,
    // with five it stays.
    if (by === 'buyer' && item.gmtAutoConfirmService < formatLongDate(until)) {
      this.services.tutorWork.records.update(item.id, { gmtAutoConfirmService: formatLongDate(until) })
      this.services.deadlines.set('serviceItem', item.id, until)
    }
    // This must be counted before the insert, or the new message would itself count as unread.
    const isFirst = !this.messages.count({ relateServiceId: item.id, receiveUserId, ifRead: 0 })
    this.messages.insert({ relateServiceId: item.id, sendUserId, receiveUserId, sendContent, type, ifRead: 0 })
    // Only the first unread message creates a notification.
    if (isFirst) {
      this.services.tutorWork.notify(
        item,
        to,
        to === 'tutor' ? '学员向您追问' : '导师回复了您',
        type ? '[图片]' : truncateText(sendContent, 50),
      )
    }
    this.services.tutorWork.refreshPages(item)
  }

  read({ id }: ServiceItem, user: { id: number }) {
    // Only messages to this user are marked, so the other side's unread ones stay unread.
    const waiting = this.messages.find({ relateServiceId: id, receiveUserId: user.id, ifRead: 0 })
    waiting.forEach(message => this.messages.updateQuietly(message, { ifRead: 1 }))
  }
}
