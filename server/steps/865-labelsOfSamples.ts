import type { Step } from '.'
import { publishedSample } from '@domain/resumes/publishedSample'

/** Removes names that the owner hides, such as an employer's, from the tags of published samples. */
export const change: Step = ({ publishedSamples: { offered }, resumes }) => {
  for (const offer of offered.find({ status: 'published' })) {
    const sample = offer.sample!
    const resume = resumes.records.get(offer.resumeId)
    const tags = resume
      ? publishedSample(resumes.whole(resume), resumes.basic(resume.id), offer, sample.tags).tags
      : sample.tags
    offered.updateQuietly(offer, { sample: { ...sample, tags } })
  }
}
