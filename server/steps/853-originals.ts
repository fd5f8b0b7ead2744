import type { Step } from '.'
import { correctableFields } from '../services/resumes/corrections'
import { pick } from '../services/resumes/mergeCorrections'

/**
 * Online resumes store the personal data of the resume from which they were copied, to detect later corrections in that
 * resume. Older online resumes only stored its phone number and mail address. Adds the rest, such as photo and city.
 */
export const change: Step = ({ resumes, store }) => {
  const origins = store.records('resumeOrigin')
  for (const { id, sourceId, content } of origins.find()) {
    const contacts = pick({ ...resumes.basic(sourceId), ...content.contacts }, correctableFields)
    origins.update(id, { content: { ...content, contacts } })
  }
}
