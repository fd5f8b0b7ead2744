import type { Step } from '.'
import { addDays, formatLongDate } from '@domain/dates'
import { agreedEnd, daysToConfirm } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'

/** Who had called a talk done before it took place was to be paid too early. */
export const change: Step = ({ deadlines, tutorWork: { records } }) => {
  for (const item of records.find({ serviceStatus: itemStates.done })) {
    const until = addDays(new Date(agreedEnd(item)), daysToConfirm)
    const gmtAutoConfirmService = formatLongDate(until)
    // Where the buyer has said something against it, nothing happens by itself.
    if (!item.gmtAutoConfirmService || gmtAutoConfirmService <= item.gmtAutoConfirmService)
      continue
    records.updateQuietly(item, { gmtAutoConfirmService })
    deadlines.set('serviceItem', item.id, until)
  }
}
