import type { Step } from '.'
import { publishedSample } from '@domain/resumes/publishedSample'

/** Samples that were published earlier don't name their owner in their title, either. */
export const change: Step = ({ published: { offered }, resumes }) => {
  for (const offer of offered.find({ status: 'published' })) {
    const resume = resumes.records.get(offer.resumeId)
    if (resume && offer.sample) {
      const { title } = publishedSample(resumes.whole(resume), resumes.basic(resume.id), offer)
      offered.note(offer, { sample: { ...offer.sample, title } })
    }
  }
}
