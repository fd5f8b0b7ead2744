/*
 * Rebuilds the stored sample of each published offer. Its sections come from the sample itself,
 * passed through `shownResume`, so later edits of the resume don't get in. Only the title is
 * computed from the resume, if that still exists.
 */
import type { Resume, Sample } from '@domain/records'
import type { Step } from '.'
import { publishedSample } from '@domain/resumes/publishedSample'
import { shownResume } from '@domain/resumes/shownResume'

/** Removes hidden sections from published samples of users' resumes, and personal data from their titles. */
export const change: Step = ({ publishedSamples: { offered }, resumes }) => {
  for (const offer of offered.find({ status: 'published' })) {
    // A sample has a single `info` object where a resume has a list, so it is wrapped for the call
    // and unwrapped from the result.
    const { info: [info], ...shown } = shownResume({ ...offer.sample, info: [offer.sample!.info] } as unknown as Resume)
    const resume = resumes.records.get(offer.resumeId)
    const { title } = resume ? publishedSample(resumes.whole(resume), resumes.basic(resume.id), offer) : offer.sample!
    offered.updateQuietly(offer, { sample: { ...shown, title, info } as unknown as Sample })
  }
}
