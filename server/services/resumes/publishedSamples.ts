import type { OfferedResume } from '@domain/records'
import type { Beginning } from '@domain/resumes/mall'
import type { Provides, Services } from '..'
import { findBeginning } from '@domain/resumes/mall'
import { publishedSample } from '@domain/resumes/publishedSample'
import { publishedFrom, smallPicture, templatePicture } from '@domain/resumes/templatePicture'

declare module '../../store' {
  interface Kinds {
    sampleApplication: OfferedResume
  }
}

declare module '..' {
  interface Services { published: PublishedSamples }
}

export const provides: Provides = { published: services => new PublishedSamples(services) }

const beginningOf = (offer?: OfferedResume): Beginning | undefined =>
  offer?.sample && {
    tmplId: offer.sample.tmplId,
    lang: offer.sample.lang,
    sample: offer.sample,
    styleId: offer.sample.styleId,
  }

/** The resumes of users that became samples for others, as they were when the staff agreed. */
export class PublishedSamples {
  readonly offered

  constructor(private services: Pick<Services, 'files' | 'resumes' | 'store'>) {
    const { store } = services
    this.offered = store.records('sampleApplication')
  }

  /** The labels that its owner put on the resume. */
  tags = ({ resumeId }: Pick<OfferedResume, 'resumeId'>) =>
    this.services.store.records('tagBusiness').find({ businessId: resumeId, useType: 4 }).map(({ name }) => name)

  publish(offer: OfferedResume) {
    const { resumes } = this.services
    const resume = resumes.records.get(offer.resumeId)!
    const sample = publishedSample(resumes.whole(resume), resumes.basic(resume.id), offer, this.tags(offer))
    this.offered.update(offer.id, { status: 'published', sample })
    return sample
  }

  /** Nobody begins with them any more, and their pictures go, which may show a face. */
  withdraw(which: { id: number } | { userId: number }) {
    for (const { id } of this.offered.find({ ...which, status: 'published' })) {
      this.offered.update(id, { status: 'refused', sample: undefined })
      const url = templatePicture(publishedFrom + id)
      this.services.files.remove({ url })
      this.services.files.remove({ url: smallPicture(url) })
    }
  }

  /** The latest first. */
  all = () => this.offered.find({ status: 'published' }, { latestFirst: true }).map(beginningOf).filter(one => !!one)

  /** Whatever a new resume can begin with, by its id. */
  find(id: unknown): Beginning | undefined {
    const number = Number(id) - publishedFrom
    return number > 0 ? beginningOf(this.offered.first({ id: number, status: 'published' })) : findBeginning(id)
  }
}
