/*
 * Checks the tutor search, the ranking by wanted jobs, the upkeep of the search index and its
 * speed. Each test creates a server and works on its services directly, and the expected names
 * belong to tutors that the server starts with. Searches go through the index, so the later tests
 * change records through the store and then search again to see whether the index has followed.
 */
import { lowestPrice } from '@domain/tutors/fees'
import { offerFrom } from '@domain/tutors/offers'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'

it('tutors are found by what they do, where they work and what they cost', () => {
  const { tutorMarket } = createServer().services
  // Keeps the order of the search, so comparisons without `sort` check the ranking as well.
  const names = (search: Parameters<typeof tutorMarket.search>[0]) =>
    tutorMarket.search(search).tutors.map(({ tutorNameEn }) => tutorNameEn)
  expect(names({ keyword: '护士' })).toEqual(['Sunny'])
  expect(names({ keyword: '大专 工厂' })).toEqual(['老谭'])
  // There is no blank between the two keywords. If the text isn't found as typed, `search`
  // separates 面试 from the rest and looks for both words.
  expect(names({ keyword: '银行面试' })).toEqual(['Dylan'])
  const synonyms = [
    ['改简历', '简历修改'],
    ['修改简历', '简历修改'],
    ['谈薪资', '薪资谈判'],
    ['模拟面试', '面试'],
    ['面试辅导', '面试'],
    ['改英语简历', '英文简历修改'],
    ['面试技巧', '面试'],
    ['秋招', '校招'],
    ['HR', '人力资源'],
    ['我想转行', '转行'],
    ['怎么谈工资', '谈薪'],
  ]
  for (const [keyword, synonym] of synonyms)
    expect(names({ keyword })).toEqual(names({ keyword: synonym }))
  expect(names({ keyword: '1V1方案' }).sort()).toEqual(names({ categories: [999] }).sort())
  // No tutor uses the word 历史老师, but one tutor has worked in the job that it means.
  expect(names({ keyword: '历史老师' })).toEqual(['叶老师'])
  // `ifNear` is true when the match is only a similar job or the job's name is ambiguous.
  expect(tutorMarket.search({ keyword: '围棋老师' })).toMatchObject({ ifNear: true, tutors: [{ tutorNameEn: '叶老师' }] })
  // The fallbacks keep the other filters, so the price limit also empties the last one, and
  // `ifNear` stays false without tutors.
  expect(tutorMarket.search({ keyword: '面试穿什么', maxPrice: 1 })).toEqual({ ifNear: false, tutors: [] })
  expect(names({ keyword: '网吧' })).toEqual([])
  expect(tutorMarket.search({ keyword: '程序员面试' })).toMatchObject({ ifNear: false, tutors: [{ tutorNameEn: '阿澈' }] })
  // A tutor with several matching offers must appear once, since only their cheapest one is
  // listed.
  expect(names({ categories: [777] })).toHaveLength(new Set(names({ categories: [777] })).size)
  expect(names({ ifBuTieCheck: true }).sort()).toEqual(['小鱼', '江河'])
  // Text questions have no discounts, so asking for both leaves nobody.
  expect(names({ ifBuTieCheck: true, categories: [888] })).toEqual([])
  const questions = tutorMarket.search({ categories: [888] }).tutors
  expect(questions.filter(tutor => tutor.ifDiscount || tutor.ifFirstOrderDiscount)).toEqual([])
  expect(names({ industries: [6] }).sort()).toEqual(['Sunny', '木易'])
  // The search sorts and filters by the indexed price for new customers, while `lowestPrice` gets
  // only the listed tutor. Both must lead to the same order and limit.
  const cheapest = tutorMarket
    .search({ categories: [444], sort: 4, maxPrice: 100 })
    .tutors
    .map(lowestPrice)
  // Sorts a copy, because sorting in place would compare the array with itself.
  expect(cheapest).toEqual([...cheapest].sort((a, b) => a - b))
  expect(Math.max(...cheapest)).toBeLessThanOrEqual(100)
})

it.each([
  [['护士'], '', 'Sunny'],
  [['会计'], '', '程一诺'],
  [['厨师'], '', '田姐'],
  [['幼儿园教师'], '教育与科研', '乔老师'],
  // No tutor knows this job, so the one with the best rank comes first.
  [['电工'], '', '乔老师'],
  [[], '', '乔老师'],
])('the first tutor for the job %s and the industry %s is %s', (jobs, industry, name) => {
  const { tutorMarket } = createServer().services
  // There is a first tutor even if no job matches, because `experiencedFirst` appends everyone
  // else by rank.
  expect(tutorMarket.experiencedFirst({ jobs, industry })[0].tutorNameEn).toBe(name)
})

it('the search index follows each change, but not one that is rolled back', () => {
  const { tutorMarket, store, tutors } = createServer().services
  const names = () => tutorMarket.search({ keyword: '电工' }).tutors.map(({ tutorNameEn }) => tutorNameEn)
  const vivian = tutors.records.first({ tutorNameEn: 'Vivian' })!
  const before = names()
  expect(() => store.transaction(() => {
    tutors.records.update(vivian.id, { job: '做过十年电工' })
    expect(names()).toEqual(['Vivian'])
    // If the expectation above fails, its error replaces this one, and `toThrow('undone')` reports
    // it.
    throw new Error('undone')
  })).toThrow('undone')
  expect(names()).toEqual(before)
  tutors.records.update(vivian.id, { job: '做过十年电工' })
  expect(names()).toEqual(['Vivian'])
  // The job still contains the keyword, but a tutor without offers isn't in the index.
  tutorMarket.offers.remove({ tutorId: vivian.id })
  expect(names()).toEqual(before)
})

// Retries, because the machine may be busy.
it('five thousand tutors are searched quickly, even after a change', { retry: 2 }, () => {
  const { tutorMarket, tutors } = createServer().services
  const [model] = tutors.records.find()
  const firstId = tutors.records.insertAll(
    Array.from({ length: 5000 }, (_, index) => ({
      ...model,
      id: undefined,
      userId: undefined,
      tutorNameEn: `导师${index}`,
    })),
  )
  const offer = offerFrom({ category: '面试辅导', serviceName: '面试辅导', prices: [100], extent: '60分钟', serviceDescribe: '', preparation: '' })
  // Each new tutor gets three offers, relying on consecutive ids. Offers 0, 5000 and 10000 go to
  // the first one, with prices of 20, 220 and 20.
  tutorMarket.offers.insertAll(
    Array.from({ length: 15_000 }, (_, index) => ({
      ...offer,
      tutorId: firstId + (index % 5000),
      tutorServicePrice: 20 + (index % 400),
    })),
  )
  const search = () => {
    const begun = performance.now()
    const found = tutorMarket.search({ categories: [444], industries: [1], keyword: '导师', sort: 4, minPrice: 50 })
    // Makes sure that the time measured is not that of an almost empty result.
    expect(found.tutors.length).toBeGreaterThan(4000)
    return performance.now() - begun
  }
  // The first search builds the index. Comparing with it makes the test independent of the machine's speed.
  const first = search()
  const later = Array.from({ length: 5 }, (_, index) => {
    tutors.records.update(firstId + index, { job: '换了工作' })
    return search()
  })
  // The fastest of five runs counts, so one slow run does no harm. If the first search takes 400
  // ms, it must stay below 100 ms, which requires renewing single entries instead of the whole
  // index.
  expect(Math.min(...later)).toBeLessThan(first / 4)
})
