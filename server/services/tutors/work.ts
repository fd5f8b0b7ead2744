import type { Draft, Order, OrderLook, ServiceItem, TutorOrder } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { addDays, formatLongDate, parseLongDate } from '@domain/dates'
import { isQuestion, itemPage } from '@domain/tutors/items'

declare module '../../store' {
  interface Kinds { serviceItem: ServiceItem }
}

declare module '..' {
  interface Services { work: Work }
}

export const provides: Provides = { work: ({ store }) => new Work(store) }

const blankItem = {
  serviceStatus: -1,
  submitCvId: 0,
  tutorSubmitCvId: 0,
  tutorSendEmail: '',
  gmtEndService: '',
  ifTimeConfirmed: 0,
  gmtAnswerUntil: '',
  gmtAutoConfirmService: '',
  question: '',
  questionImages: [],
  answerQuestion: '',
  answerImages: [],
  refuseReason: '',
} satisfies Partial<Draft<ServiceItem>>

/** What follows when a tutor is paid: one item for each service. */
export class Work {
  readonly records: Records<ServiceItem>

  constructor(private store: Store) {
    this.records = store.records('serviceItem')
  }

  /** An order is paid. Each service says by now who does it. */
  begin({ id: orderId, userId, customer, images }: TutorOrder, services: (TutorOrder['services'][number] & { tutorId: number })[]) {
    this.records.insertAll(services.map(({ serviceFrom: _, ...service }) => ({
      ...blankItem,
      ...service,
      orderId,
      userId,
      submitCvId: service.userSubmitCvId || customer.submitCvId,
      ...isQuestion(service) && { question: customer.remark, questionImages: images, gmtAnswerUntil: formatLongDate(addDays(this.store.now(), 2)) },
    })))
  }

  /** The money went back. A question that still waits came to nothing; other work is over. */
  end({ id: orderId }: TutorOrder) {
    for (const item of this.records.find({ orderId, serviceStatus: [-1, -11, 0, 1] })) {
      if (isQuestion(item))
        this.records.update(item.id, { serviceStatus: -3 })
      else
        this.records.remove({ id: item.id })
    }
  }

  /** When the money of an order goes back by itself, as things stand. */
  lapse({ id: orderId }: TutorOrder): { at: Date, reason: string } | undefined {
    const waiting = this.records.find({ orderId, serviceStatus: [-1, -11] }).find(isQuestion)
    return waiting && { at: new Date(parseLongDate(waiting.gmtAnswerUntil)), reason: '导师超时未回答' }
  }

  /** How a paid order reads in its buyer's list. */
  look({ id: orderId }: TutorOrder, _order: Order): Pick<OrderLook, 'state' | 'links'> {
    return { links: this.records.find({ orderId }).map(item => ({ name: item.serviceName, url: itemPage('buyer', item) })) }
  }
}
