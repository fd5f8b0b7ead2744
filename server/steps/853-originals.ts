import type { Step } from '.'
import { correctableFields } from '../services/resumes/corrections'
import { pick } from '../services/resumes/mergeCorrections'

/** Older online resumes remember only how their owner was reached. A new photo or city reaches them from now on. */
export const change: Step = ({ resumes, store }) => {
  const origins = store.records('resumeOrigin')
  for (const { id, sourceId, content } of origins.find()) {
    const contacts = pick({ ...resumes.basic(sourceId), ...content.contacts }, correctableFields)
    origins.update(id, { content: { ...content, contacts } })
  }
}
