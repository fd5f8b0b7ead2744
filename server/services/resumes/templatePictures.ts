import type { Provides, Services } from '..'
import { initialSettings } from '@domain/resumes/mall'
import { asResume } from '@domain/resumes/samples'
import { templatePicture } from '@domain/resumes/templatePicture'
import { LruCache } from '../../utils/cache'

declare module '..' {
  interface Services { templatePictures: TemplatePictures }
}

export const provides: Provides = {
  templatePictures: services => new TemplatePictures(services),
}

/** Previews of templates, each filled with a sample. They are rendered when first requested, and then stored. */
export class TemplatePictures {
  /** University templates exist for every school: their previews are too many to store. */
  private schoolPictures = new LruCache<Buffer>(500)

  constructor(private services: Pick<Services, 'files' | 'printer' | 'publishedSamples'>) {}

  /** Returns the picture for a path such as template-12-small.webp, or undefined if there is no such template. */
  async read(path: string) {
    const [, id, small] = /^template-(\d+)(-small)?\.webp$/.exec(path) ?? []
    const template = this.services.publishedSamples.find(id)
    if (!template || path.replace('-small', '') !== templatePicture(template.tmplId))
      return
    const { files, printer } = this.services
    const draw = () => printer.cover(asResume(template.sample, initialSettings(template)), small ? 0.5 : 0.75)
    return template.school ? this.schoolPictures.get(path, draw) : files.generateOnce(path, draw)
  }
}
