import type { Provides, Services } from '..'
import { LruCache } from '../../utils/cache'
import { seenByOthers, sharedResume } from './sharedResumes'

declare module '..' {
  interface Services { covers: Covers }
}

export const provides: Provides = { covers: services => new Covers(services) }

/**
 * Small pictures of the first pages of resumes, for lists. They are never stored, so that a deleted resume leaves none.
 */
export class Covers {
  private cache = new LruCache<Buffer>(500)

  constructor(private services: Pick<Services, 'printer' | 'resumes'>) {}

  /** The current cover of the resume that a shared link leads to. */
  async read(desId: string) {
    const { printer, resumes } = this.services
    const { id, userId, gmtModify } = sharedResume(resumes, desId)
    return this.cache.get(`${desId} ${gmtModify}`, async () => printer.cover(seenByOthers(resumes.toPrint(id, { id: userId })), 0.3))
  }
}
