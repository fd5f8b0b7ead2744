/*
 * Estimates where the personal data goes from the style alone: labels are stacked from the top
 * margin down, and the sections begin one font size below the last.
 */
import type { ResumeTree } from '@domain/resumes/paper/tree'
import type { Label, PageLayout } from './pageLayout'

/** The layout without a browser to render the page: white paper, and the personal data above the sections. */
export function fallbackLayout({ header, motto, style }: ResumeTree): PageLayout {
  const { pageMargins, fontSize, mainFontColor } = style
  // A4 is 210 mm or 794 px wide, so a margin of 10 becomes about 37.8 px.
  const margin = pageMargins * 794 / 210
  const column = { x: margin, width: 794 - 2 * margin }
  let y = margin
  function label(isThere: unknown, size = fontSize): Label | undefined {
    if (!isThere)
      return
    const height = size * 1.7
    y += height
    return { ...column, y: y - height, height, leading: height, size, colour: mainFontColor, isBold: size > fontSize }
  }
  // Each call moves `y` down, so the order here is the order on the page. Absent texts take no
  // space.
  const labels = {
    name: label(true, fontSize * 2),
    job: label(header.job),
    contacts: label(header.contacts.length),
    details: label(header.details.length),
    motto: label(motto),
  }
  return {
    labels,
    pictures: [],
    head: { ...column, y: margin, height: y - margin },
    body: { ...column, y: y + fontSize, height: 0 },
    isOnePage: false,
  }
}
