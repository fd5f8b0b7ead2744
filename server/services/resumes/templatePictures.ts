import type { Provides, Services } from '..'
import { statSync } from 'node:fs'
import { findBeginning, settingsOf } from '@domain/resumes/mall'
import { asResume } from '@domain/resumes/samples'
import { templatePicture } from '@domain/resumes/templatePicture'

declare module '..' {
  interface Services { pictures: TemplatePictures }
}

export const provides: Provides = {
  pictures: services => new TemplatePictures(services),
}

/** Pictures of templates, each filled with a sample. One is drawn when someone first looks at it, and then kept. */
export class TemplatePictures {
  private underway = new Map<string, Promise<Buffer>>()

  constructor(private services: Pick<Services, 'files' | 'printer' | 'published'>) {}

  /** The picture of such a path; nothing where it names no template. */
  async read(path: string) {
    const [, id, small] = /^template-(\d+)(-small)?\.webp$/.exec(path) ?? []
    const beginning = this.services.published.find(id)
    if (!beginning || path.replace('-small', '') !== templatePicture(beginning.tmplId))
      return
    // Many schools share a picture: it names none of them.
    const { sample } = beginning.school ? findBeginning(beginning.tmplId % 1000)! : beginning
    const builtAt = statSync('dist/app/print.html', { throwIfNoEntry: false })?.mtimeMs ?? 0
    if (!this.underway.has(path)) {
      const drawing = this.services.files.made(path, builtAt, () =>
        this.services.printer.cover(
          asResume(sample, { ...settingsOf(beginning), universityMotto: '', schoolBadge: '' }),
          small ? 0.5 : 0.75,
        ))
      this.underway.set(path, drawing)
      drawing.finally(() => this.underway.delete(path)).catch(() => {})
    }
    return this.underway.get(path)!
  }
}
