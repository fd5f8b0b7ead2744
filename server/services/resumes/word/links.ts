import { BuilderElement, TextRun } from 'docx'
import { withoutControlCharacters } from './units'

const fieldMark = (value: 'begin' | 'separate' | 'end') =>
  new BuilderElement({ name: 'w:fldChar', attributes: { type: { key: 'w:fldCharType', value } } })

/**
 * A text with a link. Invalid addresses are left out, because some programs can't open files with them. The link is a
 * field, the older form in Word: programs of employers that read resumes skip the text of newer ones.
 */
export function linked(run: TextRun, link = '') {
  const address = withoutControlCharacters(link).replace(/["\\]/g, encodeURIComponent)
  if (!URL.canParse(address))
    return [run]
  const field = new BuilderElement({ name: 'w:instrText' }).addChildElement(`HYPERLINK "${address}"`)
  return [new TextRun({ children: [fieldMark('begin'), field, fieldMark('separate')] }), run, new TextRun({ children: [fieldMark('end')] })]
}
