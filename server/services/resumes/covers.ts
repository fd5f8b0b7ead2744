import type { Provides, Services } from '..'
import { seenByOthers, sharedResume } from './shared'

declare module '..' {
  interface Services { covers: Covers }
}

export const provides: Provides = { covers: services => new Covers(services) }

const kept = 500

/**
 * First pages of resumes, small, for lists. They are only held in memory: what was deleted or changed leaves nothing
 * behind.
 */
export class Covers {
  private drawn = new Map<string, Promise<Buffer>>()

  constructor(private services: Pick<Services, 'printer' | 'resumes'>) {}

  /** The cover of the resume behind a link, as it is now. */
  async read(desId: string) {
    const { id, userId, gmtModify } = sharedResume(this.services.resumes, desId)
    const key = `${desId} ${gmtModify}`
    const known = this.drawn.get(key)
    if (known)
      return known
    const drawing = this.services.printer.cover(seenByOthers(this.services.resumes.toPrint(id, { id: userId })), 0.3)
    this.drawn.set(key, drawing)
    drawing.catch(() => this.drawn.delete(key))
    for (const oldest of [...this.drawn.keys()].slice(0, -kept))
      this.drawn.delete(oldest)
    return drawing
  }
}
