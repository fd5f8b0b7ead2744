import type { Provides, Services } from '..'
import { LruCache } from '../../cache'
import { seenByOthers, sharedResume } from './shared'

declare module '..' {
  interface Services { covers: Covers }
}

export const provides: Provides = { covers: services => new Covers(services) }

/**
 * First pages of resumes, small, for lists. They are only held in memory: what was deleted or changed leaves nothing
 * behind.
 */
export class Covers {
  private drawn = new LruCache<Buffer>(500)

  constructor(private services: Pick<Services, 'printer' | 'resumes'>) {}

  /** The cover of the resume behind a link, as it is now. */
  async read(desId: string) {
    const { printer, resumes } = this.services
    const { id, userId, gmtModify } = sharedResume(resumes, desId)
    return this.drawn.get(`${desId} ${gmtModify}`, async () => printer.cover(seenByOthers(resumes.toPrint(id, { id: userId })), 0.3))
  }
}
