import { jobs } from '@domain/tables/jobs'
import { parseTable } from '@domain/tables/rows'
import { expect, it } from 'vitest'
import { jobDataOf } from './jobData'
import { jobAt, jobMeant, jobsMeant } from './jobsMeant'
import { jobTitleFor, roleInSentence } from './jobTitles'
import { searchJobs } from './searchJobs'
import { jobDistance, similarJobs } from './similarJobs'
import typed from './typed.tsv?raw'

const job = (name: string) => jobs.find(({ nameThree }) => nameThree === name)!

it('typed job names are matched to the intended job', () => {
  const astray = parseTable<{ text: string, job?: string, also?: string }>(typed).flatMap(
    ({ text, job = '', also = '' }) => {
      const meant = jobsMeant(text)[0]?.nameThree ?? ''
      return [job, ...also.split('、').filter(Boolean)].includes(meant) ? [] : [`${text}: ${meant}`]
    },
  )
  expect(astray).toEqual([])
  expect(jobsMeant('程序员').length).toBeGreaterThan(2)
  expect(['历史研究员', '厨务总监', '程序员'].map(text => jobMeant(text)?.nameThree)).toEqual([undefined, undefined, 'Java开发工程师'])
  // The search also finds the job by an incomplete name.
  expect(searchJobs('幼师')[0]).toBe(job('幼儿园教师'))
  expect(searchJobs('程序').map(({ nameThree }) => nameThree)).toContain('Java开发工程师')
  expect(searchJobs('木工').map(({ nameThree }) => nameThree)).toEqual(['木工'])
})

it('an activity is replaced by the name of its job, and other titles stay', () => {
  expect(['开货车', '炒菜的', '剪头发'].map(jobTitleFor)).toEqual(['货运司机', '厨师', '美发师'])
  expect(['做服务员', '当老师', '想当医生', '当作家', '当代艺术家'].map(jobTitleFor))
    .toEqual(['服务员', '老师', '医生', '作家', '当代艺术家'])
  // These texts can mean several jobs.
  expect(['做导购', '搞设计的'].map(jobTitleFor)).toEqual(['导购', '设计'])
  for (const title of ['护士', 'Java工程师', '历史研究', '开发', '理财经理', '打字员', '我也不知道'])
    expect([jobTitleFor(title), roleInSentence(title)]).toEqual([title, title])
  expect(['食堂', '卖橙子', '做早餐', '炒菜', '洗头学徒', '干事', '开饭店', '做装修', '打荷'].map(roleInSentence))
    .toEqual(['食堂工作', '卖橙子的工作', '早餐的工作', '厨师', '洗头学徒', '干事', '老板', '装修的工作', '打荷'])
})

it.each([
  ['省考古研究院', '研究员', '考古研究员'],
  ['上海药物研究所', '研究员', undefined],
  ['青石小学', '语文老师', '小学语文教师'],
  ['晋阳聋人学校', '语文老师', '特殊教育教师'],
  ['蓝天酒店有限公司', '前台', '酒店前台'],
  ['某机械厂', '会计', '会计'],
  ['爱宠宠物医院', '全科主治医生', '宠物医生'],
  ['精密技术有限公司', '工程师', undefined],
  ['暖居旗舰店', '运营', '电商运营'],
  ['拾光游戏', '客户端开发', '游戏客户端开发工程师'],
])('at %s a %s is %s', (place, role, name) => expect(jobAt(place, role)?.nameThree).toBe(name))

it('every job has similar jobs and duties, and an internship those of its profession', () => {
  for (const one of jobs) {
    expect(similarJobs(one).flat(), one.nameThree).not.toHaveLength(0)
    expect(jobDataOf(one)?.duties, one.nameThree).not.toHaveLength(0)
  }
  expect(jobDataOf(job('Java开发实习生'))).toBe(jobDataOf(job('Java开发工程师')))
  const steps = (wanted: string, other: string) => jobDistance(job(wanted), job(other))
  expect(steps('人力资源专员', '人力资源实习生')).toBe(0)
  expect(steps('护士', '助产士')).toBeLessThan(steps('护士', '养老护理员'))
  expect(steps('护士', 'Java开发工程师')).toBe(Infinity)
  expect([steps('图书编辑', '编辑实习生'), steps('管培生', '门店管培生')]).toEqual([1, 1])
})
