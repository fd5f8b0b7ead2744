/*
 * Copies `photoEntities` from the sample text to the stored company of the same name, and skips
 * entries that have no photos or match no stored company.
 */
import type { Step } from '.'
import { companyIn, parts } from './texts/company'
import text from './texts/jobs.md?raw'

/** Adds photos of the workplace to some sample companies. */
export const change: Step = ({ positions: { companies } }) => {
  for (const company of parts(text, '#').slice(1)) {
    const { companyName, photoEntities } = companyIn(parts(company, '*')[0]).facts
    const existing = photoEntities && companies.first({ companyName })
    if (existing)
      companies.update(existing.id, { photoEntities })
  }
}
