import type { Step } from '.'
import { unfinished } from '@domain/tutors/itemStates'
import { kindOf } from '@domain/tutors/offers'
import { serviceCategories } from '@domain/tutors/services'

/** Letters that tutors revise under names of their own were taken for resumes, and could not be handed over. */
export const change: Step = ({ tutorMarket, tutorWork }) => {
  for (const offer of tutorMarket.offers.find({ categoryId: 222, serviceFixedId: 0 })) {
    const serviceFixedId = kindOf(serviceCategories[222], offer.serviceName)
    tutorMarket.offers.updateQuietly(offer, { serviceFixedId })
    const begun = { serviceId: offer.id, tutorId: offer.tutorId, serviceStatus: unfinished, tutorSubmitCvId: 0 }
    tutorWork.records.find(begun).forEach(item => tutorWork.records.updateQuietly(item, { serviceFixedId }))
  }
}
