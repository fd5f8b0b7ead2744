import type { Step } from '.'
import { addMonths, formatDate } from '@domain/dates'
import { termMonths } from '@domain/promotion/ambassadors'

/** Ambassadors get new fields: the start and the number of their terms, and an uploaded file instead of a resume. */
export const change: Step = ({ ambassadors }) => {
  for (const ambassador of ambassadors.records.find()) {
    const { gmtEnd } = ambassador
    const gmtStart = gmtEnd && formatDate(addMonths(new Date(gmtEnd), -termMonths))
    ambassadors.records.updateQuietly(ambassador, { gmtStart, level: gmtEnd ? 1 : 0, resumeUrl: '' })
  }
}
