import { subjectKinds } from '@domain/career/subjects'
import { expect, it } from 'vitest'
import { leadsFor } from './leads'
import { subjectNamed, subjectsOf } from './library'
import { subjectPage } from './pages'

it('there are other jobs for every goal, each with its own reason', () => {
  const poor = subjectsOf(3).filter(({ name }) => {
    const leads = leadsFor({ major: '哲学', industry: '云计算', job: name, interest: 'A' })
    const reasons = leads.map(({ name, reason }) => reason.replaceAll(name, ''))
    return !leads.length || new Set(reasons).size < leads.length || leads.some(lead => lead.name === name || /[{}]/.test(lead.reason))
  })
  expect(poor.map(({ name }) => name)).toEqual([])
})

it('suggested jobs suit the major and the goal, aren\'t more senior, and are new to the user', () => {
  const leads = (major: string, job: string, interest: string, ...formerJobs: string[]) =>
    leadsFor({ major, industry: '医院与诊所', job, interest, formerJobs }).map(({ name }) => name)
  expect(leads('历史学', '健康管理师', 'S').join()).not.toMatch(/护士|医生/)
  expect(leads('护理学', '健康管理师', 'S').join()).toMatch('护士')
  expect(leads('护理学', '健康管理师', 'S', '护士')).not.toContain('护士')
  expect(leads('市场营销', '市场专员', 'E').join()).not.toMatch(/总监|经理/)
  // A major in Japanese doesn't turn cooks into merchants.
  expect(leads('日语', '厨师', 'R').join()).not.toMatch(/日语|外贸|采购/)
  // Restaurant managers can't lead a kitchen, unless they have been cooks.
  expect(leads('旅游管理', '餐厅经理', 'E')).not.toContain('厨师长')
  expect(leads('旅游管理', '餐厅经理', 'E', '厨师')).toContain('厨师长')
})

it('graduates see trainee programmes, not internships', () => {
  const { sections } = subjectPage(subjectKinds.major, subjectNamed(subjectKinds.major, '工商管理')!.id)
  const names = sections.find(({ title }) => title === '毕业后常做')!.links!.map(({ name }) => name)
  expect(names.filter(name => /管培生|实习生/.test(name))).toEqual(['管培生', '门店管培生'])
})
