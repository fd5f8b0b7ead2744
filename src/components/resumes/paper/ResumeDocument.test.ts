/*
 * Mounts the resume component on sample data and checks the text it produces. The tests adapt the
 * data from `asResume`, then pass it to `draw`, which returns an element outside the page for them
 * to search. At most one app is mounted at a time, as `draw` and the hook after each test unmount
 * the previous one.
 */
import type { CvBasic, Resume, SectionEntry } from '@domain/records'
import { templates } from '@domain/resumes/paper/templates'
import { asResume, samples } from '@domain/resumes/samples'
import { sections } from '@domain/resumes/sections'
import { afterEach, expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import ResumeDocument from './ResumeDocument.vue'

vi.mock('./fonts', () => ({ loadFont: () => {} }))

let app: ReturnType<typeof createApp> | undefined
afterEach(() => app?.unmount())

/**
 * Unmounting empties the element of the earlier call, so finish checking one drawing before making
 * the next.
 */
function draw(given: { resume: Resume, basic: CvBasic | null }, mode?: 'screen' | 'print') {
  app?.unmount()
  const place = document.createElement('div')
  app = createApp(ResumeDocument, { ...given, mode })
  app.mount(place)
  return place
}

/**
 * Splitting gives one piece more than there are matches: `count('abcb', 'b')` gets `a`, `c` and an
 * empty piece, so it returns 2.
 */
const count = (text: string, part: string) => text.split(part).length - 1

it.each(templates.map(({ styleId }) => styleId))('template %i shows every entry of a resume once, in both languages', (styleId) => {
  for (const sample of [samples.find(one => one.lang === 0)!, samples.find(one => one.lang === 1)!]) {
    const given = asResume(sample, { styleId })
    const text = draw(given).textContent!
    for (const { resumeModule, customModuleName, delFlag } of sample.sort) {
      // `delFlag` doubles as the expected number of titles: 1 for a row that is shown, 0 for one
      // that isn't.
      expect(count(text, customModuleName)).toBe(delFlag)
      const { form, name } = sections[resumeModule]
      if (delFlag && form !== 'text')
        sample.info[resumeModule]!.forEach((item: Partial<SectionEntry>) => expect(count(text, item[name]!)).toBe(1))
    }
    expect(count(text, ' 一页 ')).toBe(1)
  }
})

it('sections are in the order of their rows, and each custom one has its own entries', () => {
  const given = asResume(samples[0])
  const row = { ...given.resume.sort[0], resumeModule: 'custom' as const, isShow: true }
  given.resume.sort = [
    { ...row, id: 1, customModuleName: '甲' },
    { ...row, id: 2, customModuleName: '乙' },
    { ...row, id: 3, isShow: false, customModuleName: '丙' },
  ]
  const item = { isShow: true, delFlag: 1, startTime: '2021-03' }
  // The entries are out of order: A1 comes second but has the id of row 1, so it must appear under
  // 甲, before 乙 with B1 and B2.
  given.resume.info[0].custom = [[2, 'B1'], [1, 'A1'], [2, 'B2']].map(([customModuleId, customName]) => ({ ...item, customModuleId, customName })) as any
  expect(draw(given).textContent).toMatch(/甲.*A1[^\n\r\u2028\u2029\u4E59]*\u4E59.*B1.*B2/)
  expect(draw(given).textContent).not.toContain('丙')
})

it('a printed resume contains no placeholders or marks for the owner', () => {
  const given = asResume(samples[0], { styleId: 8 })
  // With these values empty, and no project name or description below, the screen shows
  // placeholders instead.
  Object.assign(given.basic, { name: '', headImg: '' })
  given.resume.sort = given.resume.sort.map(row => ({ ...row, isShow: true }))
  given.resume.info = [
    {
      project: [{ isShow: true, delFlag: 1, ifAddBackground: 'endTime', roleInProject: '队长' }],
      personal: [{ isShow: true, delFlag: 1, description: '' }],
    },
  ] as any
  const hints = ['上传照片', '姓名', '项目名称', '时间', '研究经历', '个人总结', ' 一页 ']
  const screen = draw(given)
  hints.forEach(hint => expect(screen.textContent).toContain(hint))
  expect(screen.querySelector('.addEditClass')).toBeTruthy()
  const paper = draw(given, 'print')
  hints.forEach(hint => expect(paper.textContent).not.toContain(hint))
  expect(paper.querySelector('.addEditClass')).toBeNull()
  // Without this check, a print that came out blank would pass the ones above.
  expect(paper.textContent).toContain('队长')
})

it('a resume can hide the contact details', () => {
  const given = asResume(samples[0], { ifHideInfo: 1 })
  expect(draw(given).textContent).not.toMatch(/138|@/)
})

it('nothing is shown for an unknown template or an empty resume', () => {
  expect(draw(asResume(samples[0], { styleId: 14 })).textContent).toBe('')
  const { resume } = asResume(samples[0])
  expect(draw({ resume: { ...resume, sort: [] }, basic: null }, 'print').textContent).toBe('')
})
