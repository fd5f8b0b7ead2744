import type { PositionFacts } from '@domain/jobs/positionSearch'
import type { UserJobInfo } from '@domain/records'
import { expect, it } from 'vitest'
import { gradeByPreferences, suitableFor } from './match'

const position = { jobThree: '品牌专员', workCity: '上海', jobType: 2, industryName: '广告' } as PositionFacts

it('positions are graded by type, related work in the right city, work, city and industry', () => {
  const match = gradeByPreferences({
    preferenceJob: '品牌专员,律师',
    preferenceCity: '上海',
    preferenceIndustry: '广告',
    jobType: 2,
  } as UserJobInfo)
  const points = (changes: Partial<PositionFacts>) => match({ ...position, ...changes })
  const order = [
    points({}),
    points({ jobThree: '公关专员' }),
    points({ workCity: '北京' }),
    points({ jobThree: '公关专员', workCity: '北京' }),
    points({ jobThree: '护士' }),
    points({ jobThree: '护士', workCity: '北京' }),
    points({ jobType: 1 }),
  ]
  expect(order).toEqual([...order].sort((a, b) => b - a))
  expect(new Set(order).size).toBe(7)
})

it.each<[string, object, boolean]>([
  ['HR', { jobThree: '人力资源实习生' }, true],
  ['HR', { jobThree: '行政专员' }, false],
  ['行政专员', { jobThree: '司机' }, false],
  ['程序员', { jobThree: 'Java开发工程师' }, true],
  ['品牌专员', { workCity: '北京' }, false],
  ['品牌专员', { jobType: 1 }, false],
  ['随便', {}, false],
])('somebody who looks for an internship as %s in Shanghai, and %j: %s', (wanted, changes, fits) => {
  expect(suitableFor([wanted], { preferenceCity: '上海', jobType: 2 })({ ...position, ...changes })).toBe(fits)
})
