import type { CompanyEntity } from '@domain/records'
import type { Provides, Services } from '.'
import { statSync } from 'node:fs'
import { join } from 'node:path'
import { parseLongDate } from '@domain/dates'
import { colourOf, knownAs } from '@domain/jobs/companyLook'
import { escapeHtml } from '@domain/richText'
import { keptThumbnail } from './files'
import { fitting } from './posters'

declare module '.' {
  interface Services { thumbnails: Thumbnails }
}

export const provides: Provides = { thumbnails: services => new Thumbnails(services) }

/** A long name stands in two or three lines. */
function cover(company: CompanyEntity) {
  const name = knownAs(company)
  const lines = name.match(new RegExp(`.{1,${Math.ceil(name.length / Math.ceil(name.length / 6))}}`, 'gu'))!
  const size = fitting(lines[0], 80, 240)
  const texts = lines.map((line, index) =>
    `<text x="150" y="${150 + size * (0.36 + 1.25 * (index - (lines.length - 1) / 2))}" font-size="${size}" font-weight="700" text-anchor="middle" fill="#fff">${escapeHtml(line)}</text>`)
  return `<rect width="300" height="300" fill="${colourOf(name)}"/>${texts.join('')}`
}

/** Small pictures for links, see `domain/thumbnail.ts`. Each is drawn when it is first asked for, and then kept. */
export class Thumbnails {
  constructor(private services: Pick<Services, 'files' | 'jobs' | 'printer'>) {}

  /** Nothing where there is no such picture. */
  async read(thumbnail: string, caller: string) {
    const { files, jobs, printer } = this.services
    const [, path = '', id] = /^(company\/(\d+)|[a-z]+\/[\w-]+\.svg|\w+\.(?:jpe?g|png|gif|webp))\.jpg$/.exec(thumbnail) ?? []
    const company = jobs.companies.get(id)
    const sample = statSync(join('public/images', path), { throwIfNoEntry: false })
    if (!path || !(company || sample || files.find(path)))
      return
    const drawing = company
      ? cover(company)
      : `<foreignObject width="300" height="300"><img src="/file/images/${path}" style="width:300px;height:300px;object-fit:cover"></foreignObject>`
    return files.made(
      keptThumbnail(path),
      company ? parseLongDate(company.gmtModify) : sample?.mtimeMs ?? 0,
      () => printer.thumbnail(`<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300" style="display:block">${drawing}</svg>`, caller),
    )
  }
}
