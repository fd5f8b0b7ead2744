import type { Page } from 'playwright-core'

export interface Box { x: number, y: number, width: number, height: number }

/** Where a text of the personal data is on the rendered page, and how it looks. */
export interface Label extends Box { size: number, leading: number, colour: string, isBold: boolean }

/**
 * The layout of a resume's page in the browser, in px. A Word file shows the background as a picture, and places its
 * own text where the page has it.
 */
export interface PageLayout {
  /** The backgrounds of the first page and of all others, or undefined where they are white. */
  papers?: [first: Buffer, next: Buffer]
  /** Photo and badge. */
  pictures: (Box & { bytes: Buffer })[]
  labels: Partial<Record<'name' | 'job' | 'contacts' | 'details' | 'motto', Label>>
  /** The places of the personal data (`head`) and of the sections (`body`). */
  head: Box
  body: Box
  /** Whether the whole resume fits on one page. */
  isOnePage: boolean
}

const onePage = '.resume-main { height: 1122px; min-height: 0 }'
/** Hides the text, so that only the background of the first page is left. */
const firstBackground = `${onePage}
  .resume-main :is(.modules, .photo, .badge) { visibility: hidden }
  .resume-main header * { border-color: transparent !important; color: transparent !important }
  .look-11 .person::before, .look-11 .person::after { content: none }`
/** Leaves only the background of the other pages, which don't repeat the pictures at the top. */
const nextBackground = `${onePage} .resume-main > :not(.background), :is(.look-10, .look-109) .background .picture { display: none }`

export async function readPageLayout(page: Page): Promise<PageLayout> {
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
    const head = boxOf(find('.person')!)
    // Word files leave out the timeline of the design "look 11", and so the space for it.
    const timelineWidth = document.querySelector('.look-11') ? Number.parseFloat(getComputedStyle(find('.person')!).marginLeft) : 0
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
      head: { ...head, x: head.x - timelineWidth, width: head.width + timelineWidth },
      body: { ...body, y: first, height: body.y + body.height - first },
      isOnePage: document.body.scrollHeight <= 1122,
    }
  })
  const images = []
  for (const clip of pictures)
    images.push({ ...clip, bytes: await page.screenshot({ clip }) })
  return {
    ...places,
    pictures: images,
    papers: [await page.screenshot({ style: firstBackground }), await page.screenshot({ style: nextBackground })],
  }
}
