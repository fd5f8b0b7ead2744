import type { Line } from './line'
import JSZip from 'jszip'
import { hasContact } from '../words/contacts'
import { isSection, topicOf } from '../words/headings'
import { looksLike } from '../words/looksLike'
import { isPageNumber } from './line'

/**
 * Text boxes may stand anywhere in the file of a Word document. `markBoxes` marks their beginning and end before the
 * document is converted to HTML, and `placeBoxes` then moves their lines to where a reader sees them.
 */
const [opening, closing] = ['\u2062', '\u2063']

/** Hidden text gets this highlight colour, because mammoth reads colours, but not whether a text is hidden. */
export const hiddenTextColour = 'hidden'

const paragraph = (text: string) => `<w:p><w:r><w:t xml:space="preserve">${text}</w:t></w:r></w:p>`

/** The distance of a drawing from the top and from the left, in millimetres. */
const placeOf = (drawing: string) => ['V', 'H']
  .map(way => new RegExp(`<wp:position${way}\\b[^<>]*>\\s*<wp:posOffset>(-?\\d+)`).exec(drawing)?.[1])
  .map(offset => offset && Math.round(Number(offset) / 36000))
  .join()

const withMarks = (xml: string, place = '') => xml
  .replaceAll('<w:txbxContent>', `<w:txbxContent>${paragraph(opening + place)}`)
  .replaceAll('</w:txbxContent>', `${paragraph(closing)}</w:txbxContent>`)

/**
 * Word stores a second version of each drawing for older programs. Mammoth only reads that version, which may be
 * missing or have no text. This function creates it from the main version.
 */
function withFallback(drawing: string) {
  const [choice] = drawing.split('<mc:Fallback')
  if (!choice.includes('<w:txbxContent'))
    return drawing
  const texts = choice.split('<w:txbxContent>').slice(1).map(text => `<w:txbxContent>${text.split('</w:txbxContent>')[0]}</w:txbxContent>`)
  return `${choice}<mc:Fallback><w:pict>${texts.join('')}</w:pict></mc:Fallback>`
}

const markDrawings = (xml: string) => xml.split('</mc:AlternateContent>').map((piece) => {
  const start = piece.lastIndexOf('<mc:AlternateContent>')
  const drawing = start < 0 ? '' : piece.slice(start)
  return withMarks(piece.slice(0, start < 0 ? undefined : start)) + withMarks(withFallback(drawing), placeOf(drawing))
}).join('</mc:AlternateContent>')

/** The headers and footers that have contacts. Mammoth doesn't read them. */
async function headersAndFooters(zip: JSZip) {
  const edges = await Promise.all(zip.file(/^word\/(?:header|footer)\d*\.xml$/).map(file => file.async('string')))
  const textOf = (xml: string) => [...xml.matchAll(/<w:t(?: [^<>]*)?>([^<]*)<|<w:tab\/>/g)].map(([, words]) => words ?? ' | ').join('')
  const texts = edges
    .map(edge => edge.split('</w:p>').map(textOf))
    .filter(texts => texts.some(hasContact))
  return [...new Set(texts.flat())].filter(text => !isPageNumber(text)).map(paragraph).join('')
}

/** Marks text boxes and hidden text in a Word document. */
export async function markBoxes(bytes: Buffer): Promise<Buffer> {
  const zip = await JSZip.loadAsync(bytes)
  const document = zip.file('word/document.xml')
  const xml = await document?.async('string') ?? ''
  const outside = await headersAndFooters(zip)
  if (!outside && !/<w:txbxContent>|<w:vanish\/>/.test(xml))
    return bytes
  const outsideBox = outside && paragraph(opening) + outside + paragraph(closing)
  const marked = markDrawings(xml).replaceAll('<w:vanish/>', `<w:highlight w:val="${hiddenTextColour}"/>`)
  zip.file('word/document.xml', marked.replace('<w:body>', () => `<w:body>${outsideBox}`))
  return zip.generateAsync({ type: 'nodebuffer' })
}

/** The lines of a text box, and its position. */
interface Box { lines: Line[], top: number, left: number }

/** Whether a box has only a person's name, and at most two short lines below it. */
const isNameBox = ([first, ...others]: Line[]) => !!first && looksLike.person(first.text)
  && others.length < 3 && others.every(({ text }) => text.length < 20)

/** Whether a box has the name or the contacts of the person, and no section. Such boxes go above all sections. */
const isOfPerson = ({ lines }: Box) => !lines.some(({ text }) => topicOf(text))
  && (isNameBox(lines) || lines.some(({ text }) => hasContact(text)))

const isTitle = ({ lines }: Box) => lines.length === 1 && isSection(topicOf(lines[0].text))

/**
 * Sorts text boxes by their positions if their order in the file is wrong. The order is wrong if a title has no text
 * after it: the next box is another title, or the title is the last box.
 */
function sortBoxes(boxes: Box[]): Box[] {
  const isMixed = boxes.some((box, index) => isTitle(box) && (!boxes[index + 1] || isTitle(boxes[index + 1])))
  if (!isMixed || boxes.some(({ top }) => Number.isNaN(top)))
    return boxes
  // Boxes that begin much further right are in another column.
  const columns = boxes.toSorted((a, b) => a.left - b.left).reduce<Box[][]>((all, box) => {
    const last = all.at(-1)
    return last && box.left - last[0].left < 50 ? [...all.slice(0, -1), [...last, box]] : [...all, [box]]
  }, [])
  return columns.flatMap(column => column.sort((a, b) => a.top - b.top))
}

/** Moves the lines of text boxes to where they belong. */
export function placeBoxes(lines: Line[]): Line[] {
  const texts: Line[] = []
  const persons: Line[] = []
  const openBoxes: Box[] = []
  let neighbours: Box[] = []
  const addNeighbours = () => {
    texts.push(...sortBoxes(neighbours).flatMap(({ lines }) => lines))
    neighbours = []
  }
  for (const line of lines) {
    if (line.text.startsWith(opening)) {
      const [top, left] = line.text.slice(1).split(',').map(text => text ? Number(text) : Number.NaN)
      openBoxes.push({ lines: [], top, left })
    }
    else if (line.text === closing) {
      const box = openBoxes.pop()
      if (!box?.lines.length)
        continue
      if (isOfPerson(box))
        persons.push(...box.lines)
      else if (openBoxes.length)
        openBoxes.at(-1)!.lines.push(...box.lines)
      else
        neighbours.push(box)
    }
    else if (openBoxes.length) {
      openBoxes.at(-1)!.lines.push(line)
    }
    else if (line.text) {
      addNeighbours()
      texts.push(line)
    }
  }
  addNeighbours()
  const first = texts.findIndex(({ text }) => topicOf(text))
  return first < 0 ? [...texts, ...persons] : texts.toSpliced(first, 0, ...persons)
}
