import type { Provides, Services } from '..'
import { settingsOf } from '@domain/resumes/mall'
import { asResume } from '@domain/resumes/samples'
import { templatePicture } from '@domain/resumes/templatePicture'
import { LruCache } from '../../cache'

declare module '..' {
  interface Services { pictures: TemplatePictures }
}

export const provides: Provides = {
  pictures: services => new TemplatePictures(services),
}

/** Pictures of templates, each filled with a sample. One is drawn when someone first looks at it, and then kept. */
export class TemplatePictures {
  /** Each school has its own, too many for a disk. */
  private ofSchools = new LruCache<Buffer>(500)

  constructor(private services: Pick<Services, 'files' | 'printer' | 'published'>) {}

  /** The picture of such a path; nothing where it names no template. */
  async read(path: string) {
    const [, id, small] = /^template-(\d+)(-small)?\.webp$/.exec(path) ?? []
    const beginning = this.services.published.find(id)
    if (!beginning || path.replace('-small', '') !== templatePicture(beginning.tmplId))
      return
    const { files, printer } = this.services
    const draw = () => printer.cover(asResume(beginning.sample, settingsOf(beginning)), small ? 0.5 : 0.75)
    return beginning.school ? this.ofSchools.get(path, draw) : files.made(path, draw)
  }
}
