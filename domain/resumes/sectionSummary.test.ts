/*
 * Checks how entries of different sections are shortened for lists and cards, as their owner sees
 * them. Each result is flattened into one string, which also serves as the title of its case.
 */
import type { SectionEntry } from '../records'
import type { SectionKey } from './sections'
import { expect, it } from 'vitest'
import { summaryOf } from './sectionSummary'

const line = (section: SectionKey, item: object, lang: 0 | 1 = 0) => {
  const { name, period, missingEnd, details, excerpt } = summaryOf(section, item as SectionEntry, lang)
  // Empty parts stay visible as gaps between the slashes. A placeholder for a missing end follows
  // the period after a hyphen.
  return [name, period + (missingEnd && `-${missingEnd}`), details.join('|'), excerpt].join(' / ')
}

/**
 * Has no end, so each case decides how the job ends.
 */
const work = { companyName: '箱行科技', bumenName: '平台组', jobName: '后端工程师', city: '杭州', startTime: '2023-07' }

// `ifNow` wins over a stored end date. English puts the role before the department, Chinese the
// other way round. A school with only one date shows no period, and so no placeholder for its end.
it.each<[string, SectionKey, object, 0 | 1]>([
  ['箱行科技 / 2023.07-2024.01 / 平台组|后端工程师|杭州 / ', 'practice', { ...work, endTime: '2024-01-31' }, 0],
  ['箱行科技 / 2023.07-至今 / 平台组|后端工程师|杭州 / ', 'practice', { ...work, endTime: '2024-01', ifNow: 1 }, 0],
  ['箱行科技 / 2023.07-Present / 后端工程师|平台组|杭州 / ', 'practice', { ...work, endTime: '2024-01', ifNow: 1 }, 1],
  ['箱行科技 / 2023.07 / 后端工程师|平台组|杭州 / ', 'practice', work, 1],
  ['箱行科技 / 2023.07-结束日期 / 平台组|后端工程师|杭州 / ', 'practice', { ...work, ifAddBackground: 'endTime' }, 0],
  ['公司名称 /  /  / a < b', 'practice', { jobDescription: '<p>a &lt; b</p>\n<p><br></p>' }, 0],
  ['北京大学 /  / 本科|北京 / ', 'education', { schoolName: '北京大学', educationBackground: 4, city: '北京', startTime: '2020-09', ifAddBackground: 'endTime' }, 0],
  [
    'Peking University / 2020.09-2024.06 / Physics|BSc / ',
    'education',
    {
      schoolName: 'Peking University',
      specialtyName: 'Physics',
      educationBackgroundEn: 'BSc',
      educationBackground: 4,
      startTime: '2020-09',
      endTime: '2024-06',
    },
    1,
  ],
  ['英语六级（580分） / 获取时间 /  / ', 'cert', { cert: '英语六级', certDes: '580分' }, 0],
  ['CET-6 / 2022.12 /  / ', 'cert', { cert: 'CET-6', gmtGet: '2022-12' }, 1],
  ['技能 /  /  / 绘图、摄影', 'skillOrCert', { customName: '技能', skillorcertInfoEntityList: [{ name: '绘图' }, { name: '摄影' }] }, 0],
])('%s', (shown, section, item, lang) => expect(line(section, item, lang)).toBe(shown))

// The limit is for Chinese and counts the text without tags: 36 characters stay whole, while 37
// are cut to 36 plus dots.
it('a long text ends after 36 characters', () => {
  expect(summaryOf('practice', { jobDescription: `<p>${'好'.repeat(36)}</p>` } as any, 0).excerpt).toBe('好'.repeat(36))
  expect(summaryOf('practice', { jobDescription: `<p>${'好'.repeat(37)}</p>` } as any, 0).excerpt).toBe(`${'好'.repeat(36)}...`)
})
