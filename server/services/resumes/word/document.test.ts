/*
 * Builds a Word file from a sample resume with awkward contact data and repeated pictures, then
 * unzips it and checks the raw XML.
 */
import { resumeTree } from '@domain/resumes/paper/tree'
import { asResume, findSample } from '@domain/resumes/samples'
import JSZip from 'jszip'
import { expect, it } from 'vitest'
import { createWordFile } from './document'
import { fallbackLayout } from './fallbackLayout'

it('leaves out what makes programs refuse a Word file', async () => {
  const { resume, basic } = asResume(findSample(785)!)
  // The backspace must vanish from the mail link, and a website whose port is no number must get
  // no link.
  const pasted = { email: 'song\b@example.com', website: 'example.com:none' }
  const tree = resumeTree(resume, { ...basic, ...pasted }, { mode: 'print' })!
  const picture = { x: 0, y: 0, width: 9, height: 9, bytes: Buffer.from('photo') }
  const layout = { ...fallbackLayout(tree), pictures: [picture, picture] }
  const word = await JSZip.loadAsync(await createWordFile(tree, layout))

  const text = await word.file('word/document.xml')!.async('string')
  // Links are fields, because python-docx skips the text of hyperlinks.
  expect(text.match(/(?<=HYPERLINK &quot;).*?(?=&quot;)/g)).toEqual(['tel:13800000012', 'mailto:song@example.com'])
  expect(await word.file('word/styles.xml')!.async('string')).toContain('w:default="1" w:styleId="Normal"')
  // Both pictures are the same object, so two distinct ids show that ids come from the position.
  const numbers = text.match(/(?<=<wp:docPr id=")\d+/g)!
  expect(new Set(numbers).size).toBe(2)
})
