import type { Files } from './files'
import type { Printer } from './printer'
import { statSync } from 'node:fs'
import { findBeginning, lookId, settingsOf } from '@domain/mall'
import { templates } from '@domain/resume/templates'
import { asResume, samples } from '@domain/samples'

/** So many crests and campuses there are: schools share the pictures of their templates. */
const dresses = 12

/** Pictures of templates, each filled with a sample. One is drawn when someone first looks at it, and then kept. */
export class TemplatePictures {
  private underway = new Map<string, Promise<Buffer>>()

  constructor(private printer: Printer, private files: Files) {}

  /** The path of a template's picture below the address of all files. */
  path(tmplId: number) {
    const schoolId = Math.floor(tmplId / 1000)
    return `template-${schoolId ? ((schoolId - 1) % dresses + 1) * 1000 + tmplId % 1000 : tmplId}.jpg`
  }

  /** The picture of such a path; nothing where it names no template. */
  async read(path: string) {
    const beginning = findBeginning(/^template-(\d+)\.jpg$/.exec(path)?.[1])
    if (!beginning || path !== this.path(beginning.tmplId))
      return
    // Many schools share a picture: it names none of them.
    const { sample } = findBeginning(beginning.tmplId % 1000)!
    const builtAt = statSync('dist/app/print.html', { throwIfNoEntry: false })?.mtimeMs ?? 0
    if (!this.underway.has(path)) {
      const drawing = this.files.made(path, builtAt, () => this.printer.cover(asResume(sample, { ...settingsOf(beginning), universityMotto: '' })))
      this.underway.set(path, drawing)
      drawing.finally(() => this.underway.delete(path)).catch(() => {})
    }
    return this.underway.get(path)!
  }

  /** Draws what the first visitors of the mall look at, where that hasn't been done. */
  async prepare() {
    const looks = templates.filter(({ badge }) => !badge).flatMap(({ styleId }) => [lookId(styleId), lookId(styleId, 1)])
    for (const tmplId of [...samples.map(sample => sample.tmplId), ...looks])
      await this.read(this.path(tmplId))
  }
}
