/*
 * Sends two sample resumes through printing and importing in each template, once as PDF and once
 * as Word, and expects the sample's own data back. Both files are made from the same printed
 * resume, with one shared printer that is closed at the end.
 */
import { templates } from '@domain/resumes/paper/templates'
// @vitest-environment node
import { resumeTree } from '@domain/resumes/paper/tree'
import { asResume, findSample } from '@domain/resumes/samples'
import { createServer } from '@server/app'
import { readResume } from '@server/services/resumes/importer/resume'
import { wordOf } from '@server/services/resumes/word/document'
import { afterAll, expect, it } from 'vitest'

const { services: { printer } } = createServer()
afterAll(() => printer.close())

it.each(templates.map(({ styleId }) => styleId))('a resume in template %i comes back whole, from its PDF and from Word', async (styleId) => {
  for (const id of [785, 816]) {
    const sample = findSample(id)!
    const printed = asResume(sample, { styleId, universityMotto: '自强不息', ifShowUniversityMotto: 1 })
    const files = {
      '简历.pdf': await printer.pdf(printed),
      '简历.docx': await wordOf(resumeTree(printed.resume, printed.basic, { mode: 'print' })!, await printer.scenery(printed)),
    }
    for (const [name, bytes] of Object.entries(files)) {
      // The file name goes along with the bytes, and it also labels the assertions, so a failure
      // tells which of the two formats lost something.
      const { basic, info } = await readResume(bytes, name)
      expect(basic, name).toMatchObject(sample.basic)
      for (const section of ['education', 'practice', 'project', 'schoolyard'] as const) {
        // English headings name no college, and nothing tells a code that isn't shown.
        const unseen = ['collegeName', 'educationBackground', 'country']
        const printedFacts = sample.info[section]!.map(item => Object.fromEntries(Object.entries(item).filter(([field, value]) => value && !unseen.includes(field))))
        // Arrays must agree in length and order, while fields that only the import has are
        // ignored.
        expect(info[section], `${section} in ${name}`).toMatchObject(printedFacts)
      }
    }
  }
})
