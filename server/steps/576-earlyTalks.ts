import type { Step } from '.'
import { addDays, formatLongDate } from '@domain/dates'
import { agreedEnd, daysToConfirm } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'

/**
 * Services are confirmed automatically, and the tutor paid, 14 days after they were marked as done. For talks that were
 * marked before they took place, the 14 days now begin at the end of the talk.
 */
export const change: Step = ({ deadlines, tutorWork: { records } }) => {
  for (const item of records.find({ serviceStatus: itemStates.done })) {
    const until = addDays(new Date(agreedEnd(item)), daysToConfirm)
    const gmtAutoConfirmService = formatLongDate(until)
    // After an objection by the buyer there is no automatic confirmation.
    if (!item.gmtAutoConfirmService || gmtAutoConfirmService <= item.gmtAutoConfirmService)
      continue
    records.updateQuietly(item, { gmtAutoConfirmService })
    deadlines.set('serviceItem', item.id, until)
  }
}
