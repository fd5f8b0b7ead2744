const hex = (text: string) => [...text].map(one => one.charCodeAt(0).toString(16).padStart(4, '0')).join('')
const asStream = (text: string) => `<</Length ${text.length}>>stream\n${text}\nendstream`

/** The character map of a font, in which each character has its own Unicode number as code. */
function codesIn(text: string) {
  const letters = [...new Set(text)].map(hex)
  return `1 begincodespacerange<0000><FFFF>endcodespacerange ${letters.length} beginbfchar${letters.map(code => `<${code}><${code}>`).join('')}endbfchar`
}

const isLink = (row: string) => row.startsWith('link ')
const linked = (row: string) =>
  row.replace(/^link ((?:\S+ ){4})(.+)$/, '<</Subtype/Link/Rect[$1]/A<</S/URI/URI($2)>>>>')

const text = /^(turned )?(\d+) ([\d.]+) (\S+) (\S+) ([\d.]+) (.+)$/

/**
 * Creates a PDF from a `layout` with a row for each element of a page:
 * - `page 595 842` begins a page of this size.
 * - `0 10.5 60 700 84 工作经历` is a text: number of the font, size, x, y and width.
 * - `box 60 690 535 690` is a box or a line between two corners.
 * - `link 60 690 200 702 mailto:li@example.com` is a link within two corners.
 */
export function pdfOf(layout: string): Buffer {
  const pages = layout.split(/^page /m).slice(1).map(page => page.trimEnd().split('\n'))
  const fonts = Math.max(...[...layout.matchAll(/^(?:turned )?(\d+) /gm)].map(([, font]) => Number(font))) + 1
  const drawn = (row: string) => {
    const [, turned, font, size, x, y, width, content] = text.exec(row) ?? []
    if (!content) {
      const [left, bottom, right, top] = row.split(' ').slice(1).map(Number)
      return `${left} ${bottom} ${right - left} ${top - bottom} re f`
    }
    // "公 司" has no space in it: its letters are spread.
    const isSpread = /^\S(?: \S)+$/.test(content)
    const letters = isSpread ? content.replaceAll(' ', '') : content
    const spacing = isSpread ? 0.18 : 0
    const stretched = Number(width) / Number(size) / (letters.length + (letters.length - 1) * spacing) * 100
    return `BT /F${font} ${size} Tf ${spacing * Number(size)} Tc ${stretched} Tz ${turned ? '0 1 -1 0' : '1 0 0 1'} ${x} ${y} Tm <${hex(letters)}> Tj ET`
  }
  const first = 4 + fonts
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    `<</Type/Pages/Count ${pages.length}/Kids[${pages.map((_, index) => `${first + index * 2} 0 R`).join(' ')}]>>`,
    asStream(codesIn(layout)),
    ...Array.from({ length: fonts }, (_, font) => `<</Type/Font/Subtype/Type0/BaseFont/Arial${font}/Encoding/Identity-H/ToUnicode 3 0 R/DescendantFonts[<</Type/Font/Subtype/CIDFontType2/BaseFont/Arial${font}/DW 1000/CIDSystemInfo<</Registry(Adobe)/Ordering(Identity)/Supplement 0>>/FontDescriptor<</Type/FontDescriptor/FontName/Arial${font}/Flags 4>>>>]>>`),
    ...pages.flatMap(([size, ...rows], index) => [
      `<</Type/Page/Parent 2 0 R/MediaBox[0 0 ${size}]/Annots[${rows.filter(isLink).map(linked).join('')}]/Resources<</Font<<${Array.from({ length: fonts }, (_, font) => `/F${font} ${4 + font} 0 R`).join('')}>>>>/Contents ${first + 1 + index * 2} 0 R>>`,
      asStream(rows.filter(row => !isLink(row)).map(drawn).join('\n')),
    ]),
  ]
  const bodies = objects.map((object, index) => `${index + 1} 0 obj\n${object}\nendobj\n`)
  const places = bodies.map((_, index) => 9 + bodies.slice(0, index).join('').length)
  const table = places.map(place => `${String(place).padStart(10, '0')} 00000 n \n`).join('')
  return Buffer.from(`%PDF-1.4\n${bodies.join('')}xref\n0 ${places.length + 1}\n0000000000 65535 f \n${table}trailer\n<</Root 1 0 R/Size ${places.length + 1}>>\nstartxref\n${9 + bodies.join('').length}\n%%EOF`)
}
