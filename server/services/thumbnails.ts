/*
 * Turns a requested name such as `company/12.jpg` into an SVG drawing and hands it to the printer.
 * `read` finds the record or image file behind the name, then chooses a coloured name, a captioned
 * portrait or a plain photo. The helpers all draw in a square of 300 units, which `read` wraps in
 * the svg element.
 */
import type { TutorInfo } from '@domain/records'
import type { Provides, Services } from '.'
import { statSync } from 'node:fs'
import { join } from 'node:path'
import { companyShortName, logoColour } from '@domain/jobs/companyLook'
import { escapeHtml } from '@domain/richText'
import { LruCache } from '../utils/cache'
import { fittingSize } from './posters'

declare module '.' {
  interface Services { thumbnails: Thumbnails }
}

export const provides: Provides = { thumbnails: services => new Thumbnails(services) }

/** A name on a coloured background. A long name gets two or three lines. */
function nameTile(name: string) {
  // 14 characters need ceil(14 / 6) = 3 lines of up to ceil(14 / 3) = 5, so they split into 5, 5
  // and 4.
  const lines = name.match(new RegExp(`.{1,${Math.ceil(name.length / Math.ceil(name.length / 6))}}`, 'gu'))!
  const size = fittingSize(lines[0], 80, 240)
  // `y` is a baseline, hence the shift by 0.36. Two lines at size 80 get 128.8 and 228.8, evenly
  // around the middle.
  const texts = lines.map((line, index) =>
    `<text x="150" y="${150 + size * (0.36 + 1.25 * (index - (lines.length - 1) / 2))}" font-size="${size}" font-weight="700" text-anchor="middle" fill="#fff">${escapeHtml(line)}</text>`)
  return `<rect width="300" height="300" fill="${logoColour(name)}"/>${texts.join('')}`
}

const photo = (path: string) =>
  `<foreignObject width="300" height="300"><img src="/file/images/${path}" style="width:300px;height:300px;object-fit:cover"></foreignObject>`

/** A tutor's photo with their name and job below. */
function portrait({ photo: path, tutorNameEn, job }: TutorInfo) {
  const captions = [[tutorNameEn, 34, 252], [job.slice(0, 15), 20, 284]] as const
  const texts = captions.map(([text, size, y]) =>
    `<text x="150" y="${y}" font-size="${fittingSize(text, size, 270)}" text-anchor="middle" fill="#fff">${escapeHtml(text)}</text>`)
  return path ? `${photo(path)}<rect y="212" width="300" height="88" opacity=".6"/>${texts.join('')}` : nameTile(tutorNameEn)
}

/**
 * Draws the pictures of link previews, see `domain/thumbnail.ts`. They are only cached in memory, so that a deleted
 * photo disappears everywhere.
 */
export class Thumbnails {
  private drawn = new LruCache<Buffer>(500)

  constructor(private services: Pick<Services, 'files' | 'positions' | 'printer' | 'tutors'>) {}

  /** Returns undefined if there is no such picture. */
  async read(thumbnail: string) {
    const { files, positions, printer, tutors } = this.services
    // `company/12.jpg` gives the path `company/12`, while `a.png.jpg` gives `a.png` without kind
    // or id.
    const [, path = '', kind, id] = /^((company|tutor)\/(\d+)|[a-z]+\/[\w-]+\.svg|\w+\.(?:jpe?g|png|gif|webp))\.jpg$/.exec(thumbnail) ?? []
    const company = kind === 'company' ? positions.companies.get(id) : undefined
    const tutor = kind === 'tutor' ? tutors.get(id) : undefined
    // An empty path would stat the directory itself, which exists, so `path` is checked as well.
    const version = (company ?? tutor ?? files.find(path))?.gmtModify ?? statSync(join('public/images', path), { throwIfNoEntry: false })?.mtimeMs
    if (!path || !version)
      return
    const drawing = company ? nameTile(companyShortName(company)) : tutor ? portrait(tutor) : photo(path)
    // With the version in the key, a modified record or file is drawn anew.
    return this.drawn.get(`${path} ${version}`, () =>
      printer.thumbnail(`<svg xmlns="http://www.w3.org/2000/svg" width="150" height="150" viewBox="0 0 300 300" style="display:block">${drawing}</svg>`))
  }
}
