import type { ServiceOrder } from '@domain/records'
import type { Choice } from '@domain/tutors/orderForm'
import { resumeLanguage, tutorLeft } from '@domain/tutors/orderForm'
import { storage } from '@/platform/storage'
import { forgetDraft } from '../draft'

type Told = 'tutorQuestion' | 'tutorOrder'

/** Under this name waits what a tutor is told with an order. */
export const toldTo = (tutorId: number | string, what: Told) => `${what}-${tutorId}`

const toldIn = ({ serviceType }: Pick<ServiceOrder, 'serviceType'>): Told =>
  serviceType === 2 ? 'tutorQuestion' : 'tutorOrder'

export const toldWith = (order: Pick<ServiceOrder, 'serviceType' | 'tutorId'>) => toldTo(order.tutorId, toldIn(order))

/** An order is paid: what was told with it waits no more. What was written there since does. */
export function forgetTold(name: string, paid: string) {
  const { outTradeNo } = (storage.get(`draft.${name}`) || {}) as { outTradeNo?: string }
  if (outTradeNo === paid)
    forgetDraft(name)
}

/**
 * Puts what was told with an order into the form of a new one: of whoever is asked next, where it came to nothing or
 * its tutor has left. What somebody has typed there stays.
 */
export function tellAgain(order: ServiceOrder) {
  const {
    tutorId,
    userOrderRelateInfoEntity: { id: _, submitCvId: __, submitOriginalCvId, workYear, ...customer },
    userOrderRelateServiceEntityList: services,
    userOrderRelateImgEntityList: pictures,
  } = order
  const what = toldIn(order)
  const name = order.orderStatus === -1 || order.obstacle === tutorLeft ? what : toldWith(order)
  if (storage.get(`draft.origin.${name}`))
    return
  const key = `draft.${name}` as const
  if (what === 'tutorQuestion')
    return storage.set(key, { question: customer.remark, images: pictures.map(({ imgUrl }) => imgUrl) })
  const choices = services.map((service) => {
    const { serviceId, ifExpedited, gmtReservation, reservationStart, originalLetter } = service
    const hasOwnResume = resumeLanguage(service) !== undefined
    const userSubmitCvId = (hasOwnResume && service.userOrderRelateInfoEntity.submitOriginalCvId) || 0
    const choice: Choice = { ifExpedited, gmtReservation, reservationStart, originalLetter, userSubmitCvId }
    return [`${tutorId}-${serviceId}`, choice]
  })
  storage.set(key, {
    customer: { ...customer, workYear: workYear || 0, submitCvId: submitOriginalCvId || 0 },
    choices: Object.fromEntries(choices),
  })
}
