import type { Step } from '.'
import { unfinished } from '@domain/tutors/itemStates'
import { standardIdOf } from '@domain/tutors/offers'
import { serviceCategories } from '@domain/tutors/services'

/**
 * Letter revisions with a custom name were treated as resume revisions, so tutors couldn't deliver the letter. Corrects
 * the `serviceFixedId` of such offers, and of unfinished services.
 */
export const change: Step = ({ tutorMarket, tutorWork }) => {
  for (const offer of tutorMarket.offers.find({ categoryId: 222, serviceFixedId: 0 })) {
    const serviceFixedId = standardIdOf(serviceCategories[222], offer.serviceName)
    tutorMarket.offers.updateQuietly(offer, { serviceFixedId })
    const condition = { serviceId: offer.id, tutorId: offer.tutorId, serviceStatus: unfinished, tutorSubmitCvId: 0 }
    tutorWork.records.find(condition).forEach(item => tutorWork.records.updateQuietly(item, { serviceFixedId }))
  }
}
