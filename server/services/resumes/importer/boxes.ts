import type { Line } from './line'
import JSZip from 'jszip'
import { isSection, topicOf } from './headings'
import { isPageNumber, tellsContact } from './line'
import { looks } from './looks'

/** Stand before and behind what a text box holds: it may be anchored anywhere. */
const [opening, closing] = ['\u2062', '\u2063']

/** The colour that stands for hidden text: nothing else that is read of a document can tell it. */
export const hidden = 'hidden'

const paragraph = (text: string) => `<w:p><w:r><w:t xml:space="preserve">${text}</w:t></w:r></w:p>`

/** How far a drawing stands from the top and from the left, in millimetres. */
const placeOf = (drawing: string) => ['V', 'H']
  .map(way => new RegExp(`<wp:position${way}\\b[^<>]*>\\s*<wp:posOffset>(-?\\d+)`).exec(drawing)?.[1])
  .map(offset => offset && Math.round(Number(offset) / 36000))
  .join()

const withMarks = (xml: string, place = '') => xml
  .replaceAll('<w:txbxContent>', `<w:txbxContent>${paragraph(opening + place)}`)
  .replaceAll('</w:txbxContent>', `${paragraph(closing)}</w:txbxContent>`)

/** All that is read of a drawing is its twin for older programs: it may be missing, or hold a picture or a circle. */
function withTwin(drawing: string) {
  const [own] = drawing.split('<mc:Fallback')
  if (!own.includes('<w:txbxContent'))
    return drawing
  const texts = own.split('<w:txbxContent>').slice(1).map(text => `<w:txbxContent>${text.split('</w:txbxContent>')[0]}</w:txbxContent>`)
  return `${own}<mc:Fallback><w:pict>${texts.join('')}</w:pict></mc:Fallback>`
}

const markDrawings = (xml: string) => xml.split('</mc:AlternateContent>').map((piece) => {
  const start = piece.lastIndexOf('<mc:AlternateContent>')
  const drawing = start < 0 ? '' : piece.slice(start)
  return withMarks(piece.slice(0, start < 0 ? undefined : start)) + withMarks(withTwin(drawing), placeOf(drawing))
}).join('</mc:AlternateContent>')

/** What stands with contacts at the edge of the pages, which isn't read otherwise. */
async function atTheEdge(zip: JSZip) {
  const edges = await Promise.all(zip.file(/^word\/(?:header|footer)\d*\.xml$/).map(file => file.async('string')))
  const written = (xml: string) => [...xml.matchAll(/<w:t(?: [^<>]*)?>([^<]*)<|<w:tab\/>/g)].map(([, words]) => words ?? ' | ').join('')
  const texts = edges
    .map(edge => edge.split('</w:p>').map(written))
    .filter(texts => texts.some(tellsContact))
  return [...new Set(texts.flat())].filter(text => !isPageNumber(text)).map(paragraph).join('')
}

/** A Word document in which it is seen where text boxes begin and end, and what its owner has hidden. */
export async function markBoxes(bytes: Buffer): Promise<Buffer> {
  const zip = await JSZip.loadAsync(bytes)
  const document = zip.file('word/document.xml')
  const xml = await document?.async('string') ?? ''
  const edge = await atTheEdge(zip)
  if (!edge && !/<w:txbxContent>|<w:vanish\/>/.test(xml))
    return bytes
  const above = edge && paragraph(opening) + edge + paragraph(closing)
  const marked = markDrawings(xml).replaceAll('<w:vanish/>', `<w:highlight w:val="${hidden}"/>`)
  zip.file('word/document.xml', marked.replace('<w:body>', () => `<w:body>${above}`))
  return zip.generateAsync({ type: 'nodebuffer' })
}

/** What a text box holds, and where it stands. */
interface Box { lines: Line[], top: number, left: number }

/** A name in a box of its own, with no more than what its owner is below it */
const tellsName = ([first, ...others]: Line[]) => !!first && looks.person(first.text)
  && others.length < 3 && others.every(({ text }) => text.length < 20)

/** Boxes that tell who somebody is or how to reach them, and hold no section, are read above all sections. */
const isOfPerson = ({ lines }: Box) => !lines.some(({ text }) => topicOf(text))
  && (tellsName(lines) || lines.some(({ text }) => tellsContact(text)))

const isTitle = ({ lines }: Box) => lines.length === 1 && isSection(topicOf(lines[0].text))

/** Neighbours are drawn in any order: where two titles follow each other, their places tell what stands below them. */
function inOrder(boxes: Box[]): Box[] {
  const isMixed = boxes.some((box, index) => isTitle(box) && (!boxes[index + 1] || isTitle(boxes[index + 1])))
  if (!isMixed || boxes.some(({ top }) => Number.isNaN(top)))
    return boxes
  // What begins far to the right is a column of its own.
  const columns = boxes.toSorted((a, b) => a.left - b.left).reduce<Box[][]>((all, box) => {
    const last = all.at(-1)
    return last && box.left - last[0].left < 50 ? [...all.slice(0, -1), [...last, box]] : [...all, [box]]
  }, [])
  return columns.flatMap(column => column.sort((a, b) => a.top - b.top))
}

/** The lines of a document with those of its text boxes where they belong. */
export function placeBoxes(lines: Line[]): Line[] {
  const texts: Line[] = []
  const persons: Line[] = []
  const open: Box[] = []
  let neighbours: Box[] = []
  const settle = () => {
    texts.push(...inOrder(neighbours).flatMap(({ lines }) => lines))
    neighbours = []
  }
  for (const line of lines) {
    if (line.text.startsWith(opening)) {
      const [top, left] = line.text.slice(1).split(',').map(text => text ? Number(text) : Number.NaN)
      open.push({ lines: [], top, left })
    }
    else if (line.text === closing) {
      const box = open.pop()
      if (!box?.lines.length)
        continue
      if (isOfPerson(box))
        persons.push(...box.lines)
      else if (open.length)
        open.at(-1)!.lines.push(...box.lines)
      else
        neighbours.push(box)
    }
    else if (open.length) {
      open.at(-1)!.lines.push(line)
    }
    else if (line.text) {
      settle()
      texts.push(line)
    }
  }
  settle()
  const first = texts.findIndex(({ text }) => topicOf(text))
  return first < 0 ? [...texts, ...persons] : texts.toSpliced(first, 0, ...persons)
}
