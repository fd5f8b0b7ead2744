// @vitest-environment node
import { findSample } from '@domain/resumes/samples'
import { createServer } from '@server/app'
import { readResume } from '@server/services/resumes/importer/resume'
import { afterAll, expect, it } from 'vitest'

const { services } = createServer()
afterAll(() => services.printer.close())

// One line an entry, a column at the side, and periods that wrap.
it.each([3, 7, 8])('a PDF in template %i is read back as it was written', async (styleId) => {
  const sample = findSample(785)!
  const resume = services.resumes.create({ id: 1 }, { ...sample }, { styleId })
  const bytes = await services.printer.pdf({ resume: services.resumes.whole(resume), basic: services.resumes.basic(resume.id) })
  const { basic, info } = await readResume(bytes, '简历.pdf')
  expect(basic).toMatchObject({ name: sample.basic.name, phone: sample.basic.phone, email: sample.basic.email })
  const known = (items: Record<string, any>[] = []) => items.map(({ companyName, projectName, schoolName, startTime, endTime }) => [companyName ?? projectName ?? schoolName, startTime, endTime])
  for (const section of ['education', 'practice', 'project'] as const)
    expect(known(info[section])).toEqual(known(sample.info[section]))
})
