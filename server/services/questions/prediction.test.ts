import type { InterviewFacts } from './prediction'
import { resumeDigest } from '@domain/resumes/resumeDigest'
import { asResume, samples } from '@domain/resumes/samples'
import { describe, expect, it } from 'vitest'
import { predictQuestions } from './prediction'

const description = '岗位职责：\n1、负责日常数据整理\n任职要求：\n1、本科及以上学历\n2、熟练使用Excel，了解数据库\n3、具备良好的沟通能力，能够跨部门推进'
const job = { jobName: '数据分析师', companyName: '木棉出行', schoolName: '', description, workYear: '1年以内', inEnglish: false }
const school = { jobName: '', companyName: '南方大学', schoolName: '南方大学', description: '', workYear: '研究生面试', inEnglish: false }

const resumes = [
  ...samples.map(sample => asResume(sample, {} as any).resume as any),
  // Hardly anything is told of these two.
  ...[['甲大学', '历史学'], ['乙大学', '生物科学']].map(([schoolName, specialtyName]) => ({ info: [{ education: [{ schoolName, specialtyName }] }] })),
]
const ask = (resume: any, target: Partial<InterviewFacts>) =>
  predictQuestions({ resume, resumeInfo: resumeDigest(resume.info[0]), asked: [], today: '2026-03-01', ...target } as InterviewFacts)

describe.each([['a job', job], ['a school', school], ['a job, in English', { ...job, inEnglish: true }]])('for %s', (_, target) => {
  const sets = resumes.map(resume => ask(resume, target))

  it('a set is whole, and no sentence has a hole', () => {
    for (const set of sets) {
      expect(new Set(set.map(({ question }) => question)).size).toBe(12)
      for (const { question, suggest } of set)
        expect(`${question}${suggest}`).not.toMatch(/[{}]|undefined|NaN|Infinity|“”|""/)
    }
  })

  it('two resumes share fewer than a third of their questions', () => {
    const shared = sets.flatMap((one, index) => sets.slice(index + 1).map(other =>
      one.filter(({ question }) => other.some(asked => asked.question === question)).length))
    expect(Math.max(...shared)).toBeLessThan(4)
  })

  it('another set for the same resume asks other questions', () => {
    const asked = sets[0].map(({ question }) => question)
    expect(ask(resumes[0], { ...target, asked }).filter(({ question }) => asked.includes(question)).length).toBeLessThan(4)
  })
})
