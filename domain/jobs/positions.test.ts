import type { JobInfo, Position } from '../records'
import { expect, it } from 'vitest'
import { educationLevels, positionLine, positionTags, salaryText } from './positions'
import { matchesFilter, searchFactsOf } from './positionSearch'

const internship = {
  jobName: '品牌实习生',
  jobThree: '品牌专员',
  workCity: '上海',
  jobType: 2,
  jobExperience: 2,
  educationBackground: 4,
  compensationUnit: 2,
  salaryMoneyLowest: 100,
  salaryMoneyLimit: 200,
  monthSalary: '',
  keywords: '',
  companyName: '甲乙丙有限公司',
  companyEntity: { companyNickName: '甲', industryName: '广告' },
} as JobInfo

it.each([
  [4, 8, 12, 13, '8-12K·13薪'],
  [4, 8, 12, '', '8-12K'],
  [4, 0, 0, 13, '100K以上'],
  [4, -1, 0, 13, '面议'],
  [1, 50, 0, '', '50元/小时'],
  [3, 500, 800, 13, '500-800元/周'],
  [5, 1, 2, '', '面议'],
])('unit %i, pay from %i to %i, %s months: %s', (compensationUnit, salaryMoneyLowest, salaryMoneyLimit, monthSalary, text) => {
  expect(salaryText({ compensationUnit, salaryMoneyLowest, salaryMoneyLimit, monthSalary } as Position)).toBe(text)
})

it('unknown codes count as no requirement', () => {
  expect(positionTags(internship)).toEqual(['实习', '应届生', '本科'])
  expect(positionTags({ jobType: 9, jobExperience: 0, educationBackground: 7 } as any)).toEqual(['全职', '工作年限不限', '学历不限'])
})

it('a position is summarized on one line', () => {
  expect(positionLine(internship)).toBe('甲|上海|应届生|本科|实习|100-200元/天')
  expect(positionLine(internship, true)).toBe('甲|品牌实习生|上海|应届生|本科|实习|100-200元/天')
  expect(positionLine({} as JobInfo)).toBe('')
})

it('a search for graduates also finds positions without required experience', () => {
  const found = (jobExperience: number) =>
    matchesFilter({ jobExperience: 2 })(searchFactsOf({ ...internship, jobExperience }))
  expect([0, 2, 8, 4].map(found)).toEqual([true, true, true, false])
})

it('the filter 高中 includes 中专, and every filter includes positions without required education', () => {
  const found = (educationBackground: number) => {
    const position = searchFactsOf({ ...internship, educationBackground })
    return educationLevels
      .map(name => name.slice(0, 2))
      .filter((name, level) => name && matchesFilter({ educationBackground: level })(position))
  }
  expect([1, 2, 4, 0].map(found)).toEqual([['高中'], ['高中'], ['本科'], ['高中', '大专', '本科', '硕士', '博士']])
})
