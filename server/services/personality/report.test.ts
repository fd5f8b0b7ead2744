// @vitest-environment node
import type { LatestWork, TestFacts } from './chapters'
import { plainLines } from '@domain/richText'
import { expect, it } from 'vitest'
import { writeAnalyses } from './report'

it('the detailed report has more chapters, and similar scores of interests are mentioned', () => {
  const facts: TestFacts = {
    linkId: 1,
    result: 'ISFJ',
    jobName: '护士',
    workYear: '1-3年',
    largeModelId: 1,
  }
  const chapters = (changes: Partial<TestFacts> = {}) =>
    Object.fromEntries(
      writeAnalyses({ ...facts, ...changes }).chapters!.map(({ name, html }) => [name, plainLines(html)]),
    )
  expect(Object.keys(chapters({ largeModelId: 2 })).length).toBeGreaterThan(Object.keys(chapters()).length + 3)

  const interested = { linkId: 2 as const, result: 'SICRAE', scores: { R: 40, I: 78, A: 30, S: 80, E: 20, C: 50 } }
  expect(chapters(interested)['这个顺序说明什么']).toContain('只差2分')
  expect(chapters({ ...interested, scores: { R: 20, I: 20, A: 20, S: 20, E: 20, C: 20 } })['这个顺序说明什么']).toContain('六项都偏低')
})

it('the next steps depend on whether the user has had the wanted job', () => {
  const report = (workYear: string, work?: LatestWork, jobName = '护士') => writeAnalyses({
    ...{ linkId: 1, result: 'ISFJ', jobName, workYear, largeModelId: 1 },
    resume: work && { work },
  })
  const steps = (...user: Parameters<typeof report>) => plainLines(report(...user).careerPlan)
  expect(steps('5-10年', { role: '心内科护士', isOver: false })).toContain('接手日常工作')
  expect(steps('5-10年', { role: '护士长', isOver: false })).toContain('接手日常工作')
  expect(steps('5-10年', { role: '出纳', isOver: false })).toContain('当初怎样入门')
  expect(steps('1-3年', { place: '云栖酒店', role: '前台接待', isOver: false }, '酒店前台')).not.toContain('当初怎样入门')
  expect(steps('1-3年', { place: '蓝点广告公司', role: '设计师', isOver: false }, '平面设计师')).not.toContain('当初怎样入门')
  expect(steps('5-10年', { role: '护士', isOver: true })).toContain('以前的同事')
  expect(steps('5-10年', { role: '店主', isOver: false, earlier: ['护士'] })).toContain('以前的同事')
  expect(steps('', { role: '护士', isOver: false })).toContain('以前的同事')
  expect(steps('在校生')).toContain('还在读高中的')
  // Users know by themselves what their own job is like.
  expect(report('5-10年', { role: '店主', isOver: false, earlier: ['护士'] }).feasibility).toContain('自己最清楚')
  expect(report('5-10年', { role: '出纳', isOver: false }).feasibility).toContain('聊半小时')
  expect(report('5-10年', { role: '厨师', isOver: false }, '厨师长').feasibility).toContain('聊半小时')
  // 教师 means the subject that the user teaches.
  const math = { role: '高中数学老师', isOver: false }
  expect(steps('5-10年', math, '教师')).toContain('接手日常工作')
  expect(report('5-10年', math, '教师').feasibility).toContain('以中学数学教师为例')
  expect(report('在校生', undefined, '教师').feasibility).toContain('可以是好几种岗位')
  const chemist = { majors: ['应用化学'] }
  expect(writeAnalyses({ linkId: 1, result: 'ISFJ', jobName: '研发工程师', workYear: '在校生', largeModelId: 1, resume: chemist }).feasibility)
    .toContain('以化工工程师为例')
  // Jobs that aren't in the table are described by a similar one.
  expect(report('1-3年', undefined, '外卖骑手').feasibility).toContain('和外卖骑手最接近的是快递员')
  expect(report('1-3年', undefined, '网约车司机').feasibility).toContain('和网约车司机最接近的是司机')
})
