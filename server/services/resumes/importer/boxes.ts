import type { Line } from './line'
import JSZip from 'jszip'
import { topicOf } from './headings'
import { isPageNumber } from './line'
import { looks } from './looks'

/** Stand before and behind what a text box holds: it may be anchored anywhere. */
const [opening, closing] = ['\u2062', '\u2063']

const tellsContact = (text: string) => /@|\d{3}[\s-]?\d{4}/.test(text)
const paragraph = (text: string) => `<w:p><w:r><w:t xml:space="preserve">${text}</w:t></w:r></w:p>`
const marked = (content: string) => paragraph(opening) + content + paragraph(closing)

/** Newer programs leave out the twin for older ones, which is all that is read of a drawing. */
function withTwins(xml: string) {
  return xml.split('</mc:AlternateContent>').map((piece) => {
    const start = piece.lastIndexOf('<mc:AlternateContent>')
    const drawing = piece.slice(start)
    if (start < 0 || drawing.includes('<mc:Fallback') || !drawing.includes('<w:txbxContent'))
      return piece
    const texts = drawing.split('<w:txbxContent>').slice(1).map(text => `<w:txbxContent>${text.split('</w:txbxContent>')[0]}</w:txbxContent>`)
    return `${piece}<mc:Fallback><w:pict>${texts.join('')}</w:pict></mc:Fallback>`
  }).join('</mc:AlternateContent>')
}

/** What stands with contacts at the edge of the pages, which isn't read otherwise. */
async function atTheEdge(zip: JSZip) {
  const edges = await Promise.all(zip.file(/^word\/(?:header|footer)\d*\.xml$/).map(file => file.async('string')))
  const written = (xml: string) => [...xml.matchAll(/<w:t(?: [^<>]*)?>([^<]*)<|<w:tab\/>/g)].map(([, words]) => words ?? ' | ').join('')
  const texts = edges
    .map(edge => edge.split('</w:p>').map(written))
    .filter(texts => texts.some(tellsContact))
  return [...new Set(texts.flat())].filter(text => !isPageNumber(text)).map(paragraph).join('')
}

/** A Word document in which it is seen where text boxes begin and end. */
export async function markBoxes(bytes: Buffer): Promise<Buffer> {
  const zip = await JSZip.loadAsync(bytes)
  const document = zip.file('word/document.xml')
  const xml = await document?.async('string') ?? ''
  const edge = await atTheEdge(zip)
  if (!edge && !xml.includes('<w:txbxContent>'))
    return bytes
  zip.file('word/document.xml', withTwins(xml)
    .replaceAll('<w:txbxContent>', `<w:txbxContent>${paragraph(opening)}`)
    .replaceAll('</w:txbxContent>', `${paragraph(closing)}</w:txbxContent>`)
    .replace('<w:body>', () => `<w:body>${edge && marked(edge)}`))
  return zip.generateAsync({ type: 'nodebuffer' })
}

/** A name in a box of its own, with no more than what its owner is below it */
const tellsName = ([first, ...others]: Line[]) => !!first && looks.person(first.text)
  && others.length < 3 && others.every(({ text }) => text.length < 20)

/** Boxes that tell who somebody is or how to reach them, and hold no section, are read above all sections. */
export function placeBoxes(lines: Line[]): Line[] {
  const [texts, contacts]: Line[][] = [[], []]
  const open: Line[][] = []
  for (const line of lines) {
    if (line.text === opening) {
      open.push([])
    }
    else if (line.text === closing) {
      const box = open.pop() ?? []
      const isContact = !box.some(({ text }) => topicOf(text))
        && (tellsName(box) || box.some(({ text }) => tellsContact(text)))
      ;(isContact ? contacts : open.at(-1) ?? texts).push(...box)
    }
    else {
      (open.at(-1) ?? texts).push(line)
    }
  }
  const first = texts.findIndex(({ text }) => topicOf(text))
  return first < 0 ? [...texts, ...contacts] : texts.toSpliced(first, 0, ...contacts)
}
