import type { Step } from '.'
import { correctableFields } from '../services/resumes/corrections'
import { pick } from '../services/resumes/mergeCorrections'

/**
 * Online resumes store the data of the resume that they were copied from, to detect later corrections there. Older ones
 * only have the phone number and mail address. Adds the other personal data, such as photo and city.
 */
export const change: Step = ({ resumes, store }) => {
  const origins = store.records('resumeOrigin')
  for (const { id, sourceId, content } of origins.find()) {
    const contacts = pick({ ...resumes.basic(sourceId), ...content.contacts }, correctableFields)
    origins.update(id, { content: { ...content, contacts } })
  }
}
