import type { ServiceOrder } from '@domain/records'
import type { Choice } from '@domain/tutors/orderForm'
import { resumeLanguage, tutorLeft } from '@domain/tutors/orderForm'
import { storage } from '@/platform/storage'

/** Under this name waits what a tutor is told with an order. */
export const toldTo = (tutorId: number | string, what: 'tutorQuestion' | 'tutorOrder') => `${what}-${tutorId}`

/**
 * Puts what was told with an order into the form of a new one: of whoever is asked next, where its tutor has left. What
 * waits there already stays.
 */
export function tellAgain(order: ServiceOrder) {
  const {
    serviceType,
    tutorId,
    userOrderRelateInfoEntity: { id: _, submitCvId: __, submitOriginalCvId, workYear, ...customer },
    userOrderRelateServiceEntityList: services,
    userOrderRelateImgEntityList: pictures,
  } = order
  const isQuestion = serviceType === 2
  const what = isQuestion ? 'tutorQuestion' : 'tutorOrder'
  const key = `draft.${order.obstacle === tutorLeft ? what : toldTo(tutorId, what)}` as const
  if (storage.get(key))
    return
  if (isQuestion)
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
