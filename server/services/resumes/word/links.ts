import { BuilderElement, TextRun } from 'docx'
import { clean } from './units'

const mark = (value: 'begin' | 'separate' | 'end') =>
  new BuilderElement({ name: 'w:fldChar', attributes: { type: { key: 'w:fldCharType', value } } })

/**
 * A text with what it leads to. For an address that is none, some programs give up on the whole file. It is a field, as
 * Word has long written them: employers' programs that read a resume leave out what stands in the newer kind.
 */
export function linked(run: TextRun, link = '') {
  const address = clean(link).replace(/["\\]/g, encodeURIComponent)
  if (!URL.canParse(address))
    return [run]
  const field = new BuilderElement({ name: 'w:instrText' }).addChildElement(`HYPERLINK "${address}"`)
  return [new TextRun({ children: [mark('begin'), field, mark('separate')] }), run, new TextRun({ children: [mark('end')] })]
}
