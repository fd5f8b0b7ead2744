import type { ServiceOrder } from '@domain/records'
import type { ServiceChoice } from '@domain/tutors/orderForm'
import { orderStates } from '@domain/money/orderStates'
import { isQuestion } from '@domain/tutors/items'
import { resumeLanguage, tutorLeft } from '@domain/tutors/orderForm'
import { storage } from '@/platform/storage'
import { forgetDraft } from '../draft'

type FormKind = 'tutorQuestion' | 'tutorOrder'

/** The name under which the draft of an order form is stored. */
export const orderDraftName = (tutorId: number | string, kind: FormKind) => `${kind}-${tutorId}`

const formKindOf = (order: Pick<ServiceOrder, 'serviceType'>): FormKind =>
  isQuestion(order) ? 'tutorQuestion' : 'tutorOrder'

export const draftNameOf = (order: Pick<ServiceOrder, 'serviceType' | 'tutorId'>) =>
  orderDraftName(order.tutorId, formKindOf(order))

/** Deletes the draft of a paid order, unless it has been used for another order since. */
export function forgetOrderDraft(name: string, paid: string) {
  const { outTradeNo } = (storage.get(`draft.${name}`) || {}) as { outTradeNo?: string }
  if (outTradeNo === paid)
    forgetDraft(name)
}

/**
 * Fills an order form with the details of an earlier order, unless the user has typed something there. By default this
 * is the form for the same tutor. If the order was cancelled or the tutor has left, the buyer's next tutor gets it.
 */
export function copyToOrderForm(order: ServiceOrder) {
  const {
    tutorId,
    userOrderRelateInfoEntity: { id: _, submitCvId: __, submitOriginalCvId, workYear, ...customer },
    userOrderRelateServiceEntityList: services,
    userOrderRelateImgEntityList: pictures,
  } = order
  const kind = formKindOf(order)
  const name = order.orderStatus === orderStates.cancelled || order.obstacle === tutorLeft ? kind : draftNameOf(order)
  if (storage.get(`draft.origin.${name}`))
    return
  const key = `draft.${name}` as const
  if (kind === 'tutorQuestion')
    return storage.set(key, { question: customer.remark, images: pictures.map(({ imgUrl }) => imgUrl) })
  const choices = services.map((service) => {
    const { serviceId, ifExpedited, gmtReservation, reservationStart, originalLetter } = service
    const hasOwnResume = resumeLanguage(service) !== undefined
    const userSubmitCvId = (hasOwnResume && service.userOrderRelateInfoEntity.submitOriginalCvId) || 0
    const choice: ServiceChoice = { ifExpedited, gmtReservation, reservationStart, originalLetter, userSubmitCvId }
    return [`${tutorId}-${serviceId}`, choice]
  })
  storage.set(key, {
    customer: { ...customer, workYear: workYear || 0, submitCvId: submitOriginalCvId || 0 },
    choices: Object.fromEntries(choices),
  })
}
