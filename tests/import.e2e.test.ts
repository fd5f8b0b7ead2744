/*
 * Prints two sample resumes in every template, as PDF and as Word, reads the bytes back through
 * the importer and compares the result with the sample that went in. The expected values come from
 * the sample itself, so they follow when it changes. One server supplies the printer for all
 * cases, and it is closed after the last test. A separate test reads a PDF made from an HTML
 * table, where the section titles fill the left column.
 */
import { readFileSync } from 'node:fs'
import { templates } from '@domain/resumes/paper/templates'
// @vitest-environment node
import { resumeTree } from '@domain/resumes/paper/tree'
import { asResume, findSample } from '@domain/resumes/samples'
import { createServer } from '@server/app'
import { startBrowser } from '@server/services/browser'
import { readResume } from '@server/services/resumes/importer/resume'
import { createWordFile } from '@server/services/resumes/word/document'
import { afterAll, expect, it } from 'vitest'

const { services: { printer } } = createServer()
afterAll(() => printer.close())

it.each(templates.map(({ styleId }) => styleId))('importing the PDF and the Word file of template %i restores the whole resume', async (styleId) => {
  for (const id of [785, 816]) {
    const sample = findSample(id)!
    const printed = asResume(sample, { styleId, universityMotto: '自强不息', ifShowUniversityMotto: 1 })
    const files = {
      '简历.pdf': await printer.pdf(printed),
      '简历.docx': await createWordFile(resumeTree(printed.resume, printed.basic, { mode: 'print' })!, await printer.pageLayout(printed)),
    }
    for (const [name, bytes] of Object.entries(files)) {
      const { basic, info } = await readResume(bytes, name)
      expect(basic, name).toMatchObject(sample.basic)
      for (const section of ['education', 'practice', 'project', 'schoolyard'] as const) {
        // These fields can't be imported: English resumes don't show the college, and no resume shows the two codes.
        const hidden = ['collegeName', 'educationBackground', 'country']
        // Empty values and zeros are dropped before the comparison, because they leave nothing to
        // require of the importer. An item with a name and an empty end date is compared by its
        // name alone.
        const printedFacts = sample.info[section]!.map(item =>
          Object.fromEntries(Object.entries(item).filter(([field, value]) => value && !hidden.includes(field))),
        )
        // Additional fields in an imported item are accepted, but the arrays must have the same
        // length and order, so a lost, doubled or swapped item fails.
        expect(info[section], `${section} in ${name}`).toMatchObject(printedFacts)
      }
    }
  }
})

it('imports a PDF with a table, in which titles stand beside their sections', async () => {
  const browser = await startBrowser()
  const font = readFileSync('node_modules/@fontsource/noto-sans-sc/files/noto-sans-sc-chinese-simplified-400-normal.woff2', 'base64')
  const page = await browser.newPage()
  const row = (...cells: string[]) => `<tr>${cells.map(cell => `<td>${cell}`).join('')}`
  await page.setContent(
    `<style>@font-face { font-family: Noto; src: url(data:font/woff2;base64,${font}) } td { border: 1px solid; font-family: Noto } table { width: 100% }</style><table>${[
      row('姓名', '罗晓燕'),
      row(
        '工<br>作<br>经<br>历',
        '2018年8月至2021年7月 衡阳市第八中学 语文老师<br>担任班主任<br>2021年8月至今 长沙市明德学校 语文老师<br>负责校刊',
      ),
      row('获奖情况', '2020年 市教学比赛二等奖<br>2022年6月 校优秀班主任<br>2023年 省级公开课'),
    ].join('')}</table>`,
  )
  // Without this wait the PDF could be printed before the embedded font is ready.
  await page.evaluate('document.fonts.ready')
  // An untagged PDF has no structure tree, so nothing in it marks the rows and cells as a table.
  const { basic, info } = await readResume(await page.pdf({ tagged: false }), '简历.pdf')
  await browser.close()
  expect(basic.name).toBe('罗晓燕')
  // Each line with a period starts a new job, and the line below it becomes that job's
  // description.
  expect(info.practice).toMatchObject([{ companyName: '衡阳市第八中学', jobDescription: '<p>担任班主任</p>' }, { companyName: '长沙市明德学校', jobDescription: '<p>负责校刊</p>' }])
  expect(info.cert).toMatchObject([{ cert: '市教学比赛二等奖' }, { cert: '校优秀班主任', gmtGet: '2022-06' }, { cert: '省级公开课' }])
})
