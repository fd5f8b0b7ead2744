import type { ResumeStyle } from '../../records'

type Spaces = Pick<ResumeStyle, 'fontSize' | 'lineHeight' | 'moduleMargins' | 'pageMargins'>

const smallest = { spacing: 12, fontSize: 10, pageMargins: 5 }
/** Height of an A4 page in px. */
const pageHeight = 1123

/** Yields the current settings, then smaller text, then smaller margins, and the smallest text only at the end. */
function* smaller({ fontSize, pageMargins }: Spaces) {
  yield { fontSize, pageMargins }
  for (let size = fontSize - 1; size > smallest.fontSize; size--)
    yield { fontSize: size, pageMargins }
  const readable = Math.min(fontSize, smallest.fontSize + 1)
  for (let margins = pageMargins - 5; margins >= smallest.pageMargins; margins -= 5)
    yield { fontSize: readable, pageMargins: margins }
  if (readable > smallest.fontSize)
    yield { fontSize: smallest.fontSize, pageMargins: Math.min(pageMargins, smallest.pageMargins) }
}

/**
 * The largest settings with which a resume fits on one page; undefined if it never does. `heightWith` lays the resume
 * out with the given settings and returns its height. Calling this with its own result returns the same settings.
 */
export async function fitOnePage(
  style: Spaces,
  heightWith: (spaces: Spaces) => Promise<number>,
  { widest = 25 } = {},
): Promise<Spaces | undefined> {
  for (const size of smaller(style)) {
    const fits = async (spacing: number) =>
      (await heightWith({ ...size, lineHeight: spacing, moduleMargins: spacing })) < pageHeight
    if (!(await fits(smallest.spacing)))
      continue
    let [largestFitting, tooWide] = [smallest.spacing, widest + 1]
    while (tooWide - largestFitting > 1) {
      const spacing = Math.floor((largestFitting + tooWide) / 2)
      if (await fits(spacing))
        largestFitting = spacing
      else tooWide = spacing
    }
    return { ...size, lineHeight: largestFitting, moduleMargins: largestFitting }
  }
}
