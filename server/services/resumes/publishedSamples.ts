import type { OfferedResume } from '@domain/records'
import type { ResumeTemplate } from '@domain/resumes/mall'
import type { Provides, Services } from '..'
import { findResumeTemplate } from '@domain/resumes/mall'
import { publishedSample } from '@domain/resumes/publishedSample'
import { publishedIdOffset, smallPicture, templatePicture } from '@domain/resumes/templatePicture'

declare module '../../store' {
  interface Kinds {
    sampleApplication: OfferedResume
  }
}

declare module '..' {
  interface Services { publishedSamples: PublishedSamples }
}

export const provides: Provides = { publishedSamples: services => new PublishedSamples(services) }

const templateOf = (offer?: OfferedResume): ResumeTemplate | undefined =>
  offer?.sample && {
    tmplId: offer.sample.tmplId,
    lang: offer.sample.lang,
    sample: offer.sample,
    styleId: offer.sample.styleId,
  }

/** Resumes of users that the staff have published as samples. Later changes of a resume don't change its sample. */
export class PublishedSamples {
  readonly offered

  constructor(private services: Pick<Services, 'files' | 'resumes' | 'store'>) {
    const { store } = services
    this.offered = store.records('sampleApplication')
  }

  /** The tags that the owner gave the resume. */
  tags = ({ resumeId }: Pick<OfferedResume, 'resumeId'>) =>
    this.services.store.records('tagBusiness').find({ businessId: resumeId, useType: 4 }).map(({ name }) => name)

  publish(offer: OfferedResume) {
    const { resumes } = this.services
    const resume = resumes.records.get(offer.resumeId)!
    const sample = publishedSample(resumes.whole(resume), resumes.basic(resume.id), offer, this.tags(offer))
    this.offered.update(offer.id, { status: 'published', sample })
    return sample
  }

  /** Withdraws published samples, and deletes their previews, which may show a photo of the owner. */
  withdraw(condition: { id: number } | { userId: number }) {
    for (const { id } of this.offered.find({ ...condition, status: 'published' })) {
      this.offered.update(id, { status: 'refused', sample: undefined })
      const url = templatePicture(publishedIdOffset + id)
      this.services.files.remove({ url })
      this.services.files.remove({ url: smallPicture(url) })
    }
  }

  /** The published samples, latest first. */
  all = () => this.offered.find({ status: 'published' }, { latestFirst: true }).map(templateOf).filter(one => !!one)

  /** Finds any sample or template by its id. */
  find(id: unknown): ResumeTemplate | undefined {
    const number = Number(id) - publishedIdOffset
    return number > 0 ? templateOf(this.offered.first({ id: number, status: 'published' })) : findResumeTemplate(id)
  }
}
