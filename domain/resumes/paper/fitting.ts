import type { ResumeStyle } from '../../records'

type Spaces = Pick<ResumeStyle, 'fontSize' | 'lineHeight' | 'moduleMargins' | 'pageMargins'>

const smallest = { spacing: 12, fontSize: 10, pageMargins: 5 }
/** A resume fits on one page while it is lower than this. */
const page = 1123

/** From the settings as they are to ever smaller ones: the margins give way before the letters get small. */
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
 * The roomiest settings with which a resume fills one page, or nothing where none brings it there. `heightWith` lays
 * the resume out with the given settings. Fitting what was fitted changes nothing.
 */
export async function fitOnePage(
  style: Spaces,
  heightWith: (spaces: Spaces) => Promise<number>,
  { widest = 25 } = {},
): Promise<Spaces | undefined> {
  for (const size of smaller(style)) {
    const fits = async (spacing: number) =>
      (await heightWith({ ...size, lineHeight: spacing, moduleMargins: spacing })) < page
    if (!(await fits(smallest.spacing)))
      continue
    let [good, tooWide] = [smallest.spacing, widest + 1]
    while (tooWide - good > 1) {
      const middle = Math.floor((good + tooWide) / 2)
      if (await fits(middle))
        good = middle
      else tooWide = middle
    }
    return { ...size, lineHeight: good, moduleMargins: good }
  }
}
