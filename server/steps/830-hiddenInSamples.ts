import type { Resume } from '@domain/records'
import type { Sample } from '@domain/resumes/samples'
import type { Step } from '.'
import { shownResume } from '@domain/resumes/shownResume'

/** Resumes that became samples for others keep to themselves what their owners had hidden in them. */
export const change: Step = ({ published: { offered } }) => {
  for (const offer of offered.find({ status: 'published' })) {
    const { info: [info], ...shown } = shownResume({ ...offer.sample, info: [offer.sample!.info] } as unknown as Resume)
    offered.note(offer, { sample: { ...shown, info } as unknown as Sample })
  }
}
