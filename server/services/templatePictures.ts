import type { Lang } from '@domain/records'
import type { Files } from './files'
import type { Printer } from './printer'
import { statSync } from 'node:fs'
import { templateOf } from '@domain/resume/templates'
import { asResume, findSample, samples } from '@domain/samples'

/** Pictures of templates, each filled with a sample. One is drawn when someone first looks at it, and then kept. */
export class TemplatePictures {
  private underway = new Map<string, Promise<Buffer>>()

  constructor(private printer: Printer, private files: Files) {}

  /** The path of a picture below the address of all files. */
  templatePicture(styleId: number, lang: Lang = 0, tmplId = samples.find(sample => sample.lang === lang)!.tmplId) {
    return `template-${styleId}-${tmplId}.jpg`
  }

  /** The picture of such a path; nothing where it names no template or no sample. */
  async read(path: string) {
    const [, styleId, tmplId] = /^template-(\d+)-(\d+)\.jpg$/.exec(path) ?? []
    const template = templateOf(Number(styleId))
    const sample = findSample(tmplId)
    if (!template || !sample)
      return
    const builtAt = statSync('dist/app/print.html', { throwIfNoEntry: false })?.mtimeMs ?? 0
    const university = template.badge && { schoolBadge: 'university/badge1.svg', universityTmplBg1: 'university/campus1.svg', universityTmplBg2: 'university/campus2.svg' }
    if (!this.underway.has(path)) {
      const drawing = this.files.made(path, builtAt, () => this.printer.cover(asResume(sample, { styleId: template.styleId, themeColor: template.colour, ...university })))
      this.underway.set(path, drawing)
      drawing.finally(() => this.underway.delete(path)).catch(() => {})
    }
    return this.underway.get(path)
  }
}
