import type { Page } from 'playwright-core'

export interface Box { x: number, y: number, width: number, height: number }

/** A text of the head, as the page shows it. */
export interface Label extends Box { size: number, leading: number, colour: string, isBold: boolean }

/** What a resume's page shows beside its sections, in px, for files that set their text themselves. */
export interface Scenery {
  /** The empty paper of the first page, and of all others; none where it is white. */
  papers?: [first: Buffer, next: Buffer]
  /** Photo and badge. */
  pictures: (Box & { bytes: Buffer })[]
  labels: Partial<Record<'name' | 'job' | 'contacts' | 'details' | 'motto', Label>>
  /** Where the personal details stand, and where the sections begin. */
  head: Box
  body: Box
  /** All of it stands on one page. */
  isOnePage: boolean
}

const onePage = '.resume-main { height: 1122px; min-height: 0 }'
const empty = `${onePage}
  .resume-main :is(.modules, .photo, .badge) { visibility: hidden }
  .resume-main header * { border-color: transparent !important; color: transparent !important }
  .look-11 .who::before, .look-11 .who::after { content: none }`
/** Pictures of the head stay on their page. */
const emptier = `${onePage} .resume-main > :not(.ground), :is(.look-10, .look-109) .ground .picture { display: none }`

export async function sceneryOf(page: Page): Promise<Scenery> {
  const { pictures, ...places } = await page.evaluate(() => {
    const context = Object.assign(document.createElement('canvas'), { width: 1, height: 1 }).getContext('2d')!
    const hex = (colour: string) => {
      context.fillStyle = colour
      context.fillRect(0, 0, 1, 1)
      return `#${[...context.getImageData(0, 0, 1, 1).data].slice(0, 3).map(channel => channel.toString(16).padStart(2, '0')).join('')}`
    }
    const boxOf = (element: Element) => {
      const { x, y, width, height } = element.getBoundingClientRect()
      return { x, y, width, height }
    }
    const find = (place: string) => document.querySelector(`.resume-main ${place}`)
    const labels = { name: 'h1', job: '.job', contacts: '.contacts > div', details: '.details > div', motto: '.motto' }
    const head = boxOf(find('.who')!)
    // Word draws no line of time, and needs no room for it.
    const room = document.querySelector('.look-11') ? Number.parseFloat(getComputedStyle(find('.who')!).marginLeft) : 0
    const body = boxOf(find('.modules')!)
    const first = find('section')?.getBoundingClientRect().y ?? body.y
    return {
      labels: Object.fromEntries(Object.entries(labels).flatMap(([name, place]) => {
        const element = find(place)
        if (!element)
          return []
        const { fontSize, lineHeight, color, fontWeight } = getComputedStyle(element)
        return [
          [
            name,
            {
              ...boxOf(element),
              size: Number.parseFloat(fontSize),
              leading: Number.parseFloat(lineHeight),
              colour: hex(color),
              isBold: Number(fontWeight) > 500,
            },
          ],
        ]
      })),
      pictures: ['.photo', '.badge'].flatMap(place => find(place) ?? []).map(boxOf),
      head: { ...head, x: head.x - room, width: head.width + room },
      body: { ...body, y: first, height: body.y + body.height - first },
      isOnePage: document.body.scrollHeight <= 1122,
    }
  })
  const cut = []
  for (const clip of pictures)
    cut.push({ ...clip, bytes: await page.screenshot({ clip }) })
  return {
    ...places,
    pictures: cut,
    papers: [await page.screenshot({ style: empty }), await page.screenshot({ style: emptier })],
  }
}
