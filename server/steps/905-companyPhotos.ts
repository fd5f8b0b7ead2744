import type { Step } from '.'
import { companyIn, parts } from './texts/company'
import text from './texts/jobs.md?raw'

/** Some of the invented companies show where their people work. */
export const change: Step = ({ jobs: { companies } }) => {
  for (const company of parts(text, '#').slice(1)) {
    const { companyName, photoEntities } = companyIn(parts(company, '*')[0]).facts
    const known = photoEntities && companies.first({ companyName })
    if (known)
      companies.update(known.id, { photoEntities })
  }
}
