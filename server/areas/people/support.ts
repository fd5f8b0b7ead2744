import type { Stored } from '@domain/records'
import type { Area } from '../../api'
import { feedbackTypes } from '@domain/records'
import { isEmail, isMobile, normalizeContact } from '@domain/validators'
import { Refusal, refuseIf } from '../../refusals'

interface SupportMessage extends Stored {
  askerId?: number
  content: string
  contact: string
  images?: string[]
  answered: 0 | 1
}

declare module '../../store' {
  interface Kinds {
    supportMessage: SupportMessage
  }
}

/** Messages to the staff, who answer by SMS or mail. */
export const support: Area = ({ guest, post }, services) => {
  const { store, desk, files, messages: notices, orders, outbox, shownOrders, userLabels, users } = services
  const messages = store.records('supportMessage')

  guest.post('common/supportMessage', ({ user, body: { content, ...sent } }) => {
    const contact = user?.tel || user?.email || normalizeContact(sent.contact)
    if (!content)
      throw new Refusal('请描述你遇到的问题')
    if (!isMobile(contact) && !isEmail(contact))
      throw new Refusal('请留下手机号或邮箱，方便我们回复')
    messages.insert({ askerId: user?.id, content, contact, answered: 0 })
  })

  post('app/common/feedbackinfo/save', ({ user, body: { feedbackType = 0, feedback, tel, email, feedbackImgList } }) => {
    refuseIf(!feedback ? '请填写您的问题或建议反馈' : !tel ? '请填写您的手机号(我们我们会严格保密)' : undefined)
    refuseIf(!isMobile(tel) ? '请输入正确手机号！' : email && !isEmail(email) ? '请输入正确邮箱！' : undefined)
    const { name } = feedbackTypes.find(({ id }) => id === feedbackType) ?? feedbackTypes[0]
    const images = feedbackImgList.slice(0, 3).flatMap(({ imgUrl }) => files.find(imgUrl, user)?.url ?? [])
    const content = [`${name}：${feedback}`, email].filter(Boolean).join('\n')
    messages.insert({ askerId: user.id, content, contact: tel, images, answered: 0 })
  })

  /** The account of the message's sender. Users who signed in by WeChat may enter a contact without an account. */
  const askerOf = ({ askerId, contact }: SupportMessage) => users.get(askerId) ?? users.ownerOf(contact)

  /** The user's latest orders: messages about an order rarely mention its number. */
  function latestOf(message: SupportMessage) {
    const user = askerOf(message)
    return user ? orders.records.find({ userId: user.id }, { latestFirst: true, limit: 3 }) : []
  }

  desk.queues.push({
    title: '客服留言',
    waiting: (byId, limit) =>
      messages
        .find({ answered: 0, ...byId }, limit)
        .map((message) => {
          const { id, contact, content, images = [], gmtCreate } = message
          const mentioned = orders.mentionedIn(content)
          const otherOrders = latestOf(message).filter(({ id }) => !mentioned.some(order => order.id === id))
          const relatedOrders = [...mentioned, ...otherOrders].map(shownOrders.summary)
          const context = relatedOrders.length ? ['', '点编号可以退款：', ...relatedOrders].join('\n') : ''
          const details = [content, ...images.map(url => `/file/images/${url}`)].join('\n')
          // Guests can enter anybody's number, so only signed-in users are named.
          const asker = users.get(message.askerId)
          const sender = [asker && userLabels.nameOf(asker), contact].filter(Boolean).join(' ')
          return { id, title: [sender, gmtCreate.slice(5, 16)].filter(Boolean).join(' · '), details, context }
        }),
    choices: ['已处理'],
    remark: '回复，会以短信或邮件发给对方',
    decide(id, _choice, remark) {
      const message = messages.update(id, { answered: 1 })
      if (!remark)
        return
      const { contact, content } = message
      const answer = `您的留言：${content}\n\n${remark}`
      // The answer is also sent as a notice in the app, because an SMS or mail may not arrive.
      const user = askerOf(message)
      if (user)
        notices.notify(user.id, '客服回复', answer)
      if (isMobile(contact))
        outbox.sms(contact, `【Velto简历】客服回复：${remark}`)
      else if (contact)
        outbox.mail(contact, '客服回复', answer)
    },
  })
}
