/*
 * Tests the search and the recommendations of the `positions` service on a server of its own for
 * each case, so added positions and users don't leak between them. The cases cover speed, the
 * order of the list after changes, which positions suit a user's job, city, education and work so
 * far, and how keywords are understood. Several expectations rest on the positions that a new
 * server starts with, so changing those can break tests here.
 */
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { minimumDuration } from '../../../tests/minimumDuration'

// The test is repeated, as the machine may be busy.
it('20,000 positions are searched quickly, and changes show at once', { retry: 2 }, () => {
  const { services: { positions, store, users } } = createServer()
  // The copies below are inserted without this id, which stays free to ask for positions similar
  // to the original.
  const { id, ...one } = positions.records.get(1)!
  // Every ninth copy is in 成都, the user's city: 556 of the first 5000.
  const offer = (length: number) => store.transaction(() =>
    positions.records.insertAll(Array.from({ length }, (_, place) => ({ ...one, ifSample: 0, workCity: place % 9 ? '上海' : '成都' }))))
  const user = users.create({ tel: '13800000000' })
  users.changeJobInfo(user, { preferenceJob: one.jobThree, preferenceCity: '成都' })
  const look = () => ({
    found: positions.search(one.jobThree, {}, user).ids,
    near: positions.similar(id, user),
    chosen: positions.recommended([one.jobThree], user),
  })
  offer(5000)
  const aQuarter = minimumDuration(look)
  offer(15_000)
  // Compares the service with itself, so the speed of the machine hardly matters. With 20,000
  // instead of 5000 added positions, work that grows in proportion takes about 4 times as long and
  // passes, while quadratic work takes about 16 times and fails.
  expect(minimumDuration(look)).toBeLessThan(12 * aQuarter)
  const { found: [first, second], near, chosen } = look()
  expect(positions.get(first).workCity).toBe('成都')
  expect([near.length, chosen.length]).toEqual([10, 20])

  // The order of the list changes when a position is closed, but not after a view or a rolled back transaction.
  positions.countView(second)
  // Within the transaction the list must already follow the change. The error then rolls it back,
  // and the closed position has to return to the top.
  expect(() => store.transaction(() => {
    positions.records.update(first, { jobStatus: 0 })
    expect(positions.find({}, user)[0]).toBe(second)
    throw new Error('refused')
  })).toThrow('refused')
  expect(positions.find({}, user)[0]).toBe(first)
  positions.records.update(first, { jobStatus: 0 })
  expect(positions.find({}, user)[0]).toBe(second)
})

// `hasElsewhere` is only expected when the user's own city has nothing: the third case finds the
// job in 重庆 and doesn't report other cities. Without a preferred job, the city alone decides.
it.each([
  ['特殊教育教师', '乌鲁木齐', { hasWanted: false, hasElsewhere: false }],
  ['运输调度员', '乌鲁木齐', { hasWanted: false, hasElsewhere: true }],
  ['运输调度员', '重庆', { hasWanted: true, hasElsewhere: false }],
  ['', '重庆', { hasWanted: true, hasElsewhere: false }],
])('are there positions for %s in %s? %o', (preferenceJob, preferenceCity, found) => {
  const { services: { positions, users } } = createServer()
  const user = users.create({ tel: '13800000000' })
  users.changeJobInfo(user, { preferenceJob, preferenceCity, jobType: 1 })
  expect(positions.hasWanted(user)).toEqual(found)
})

it('positions for graduates come after other matches for employed users', () => {
  const { services: { positions, users } } = createServer()
  const user = users.create({ tel: '13800000000' })
  users.changeJobInfo(user, { identityType: 2, preferenceCity: '南京', jobType: 1 })
  expect(positions.get(positions.find({}, user)[0])).toMatchObject({ jobType: 1, workCity: '南京' })
})

// The columns are the title, the wanted job type, the graduation, the expected names and the start
// of the job in the resume. Without a start it is 2026-07, two months before the fixed clock, so
// that such work doesn't count as years of experience.
it.each([
  ['has worked for years', 1, '2018-06', []],
  ['left school last year', 1, '2025-06', ['应届护士']],
  ['hasn\'t said when they left school', 1, '', ['应届护士']],
  ['asks for such', 4, '2018-06', ['应届护士']],
  ['names no school, but work of years', 1, '', [], '2012-01'],
  ['had one two summers ago', 1, '', ['应届护士'], '2024-07'],
  ['left school last year, after years of work', 1, '2025-06', [], '2012-01'],
])('employed users only match positions for graduates if they %s', (_, jobType, graduationYear, names, startTime = '2026-07') => {
  // The clock is fixed because the cases depend on the time since graduation and since the start
  // of work.
  const { services: { positions, onlineResumes, resumes, users } } = createServer({ now: () => new Date('2026-09-21T09:00:00') })
  const user = users.create({ tel: '13800000000', graduationYear })
  users.changeJobInfo(user, { identityType: 2, jobType })
  const practice = [{ companyName: '江城第三医院', jobName: '护士', startTime, ifNow: 1 as const }]
  onlineResumes.putOnline(resumes.create(user, { basic: {}, sort: [], info: { practice } }), user)
  // Reads the user again, so that the match sees what `putOnline` may have changed in the record.
  expect(positions.matchingIds(['护士'], users.get(user.id)!).map(id => positions.get(id).jobName).filter(name => name.includes('应届'))).toEqual(names)
})

// Only an end in the past frees the employer. A job without an end counts as current, and so does
// one that ends in 2099.
it.each([
  ['works', false, { ifNow: 1 as const }],
  ['has told no end of their job', false, {}],
  ['is there for another year', false, { endTime: '2099-06' }],
  ['was there once', true, { endTime: '2020-06' }],
])('applying to several positions leaves out the current employer of a user who %s', (_, isOffered, end) => {
  const { services: { positions, resumes, users } } = createServer()
  const user = users.create({ tel: '13800000000' })
  const offered = () => positions.recommended(['护士'], user).map(({ companyEntity }) => companyEntity!.companyNickName)
  // Taken before the resume exists, so this employer is certainly among the recommendations at
  // first and can only vanish because of the resume.
  const [employer] = offered()
  // The resume has a longer company name around the short one, so the two must be matched without
  // being equal.
  const companyName = `成都${employer}有限公司`
  resumes.create(user, { basic: {}, sort: [], info: { practice: [{ companyName, jobName: '护士', ...end }] } })
  expect(offered().includes(employer)).toBe(isOffered)
})

it('双休 doesn\'t match work on weekends', () => {
  const { services: { positions } } = createServer()
  const found = (keyWord: string) => positions.search(keyWord).ids.map(id => positions.get(id).jobName)
  expect(found('周末').filter(name => !name.startsWith('周末'))).toEqual([])
  // 周末双休 means weekends off. It must find the same as 双休 alone, without adding jobs that are named
  // for weekend work.
  expect(found('周末双休')).toEqual(found('双休'))
})

// The city may stand in the keyword or in the filter. Either way `ifNear` has to tell that the
// results come from elsewhere.
it.each([['成都学校', ''], ['学校', '成都']])('if a city has no positions at schools, the search %s %s finds those in other cities', (keyWord, city) => {
  const { services: { positions } } = createServer()
  const { ids, ifNear } = positions.search(keyWord, { city })
  expect([ifNear, positions.get(ids[0]).companyEntity!.industryName]).toEqual([true, '中小学教育'])
})

it('a changed position is found by its new text', () => {
  const { services: { positions } } = createServer()
  const found = (keyWord: string) => positions.search(keyWord).ids
  const [id] = found('护士')
  // The tag splits the searched words, so they are only found if the markup is taken out of the
  // text. The second update checks that the old text is forgotten.
  positions.records.update(id, { jobDescription: '<p>每月<b>发</b>三张电影票</p>' })
  expect(found('发三张电影票')).toContain(id)
  positions.records.update(id, { jobDescription: '<p>每月发两张戏票</p>' })
  expect(found('发三张电影票')).not.toContain(id)
})

it('positions are found by the required education', () => {
  const { services: { positions } } = createServer()
  const found = positions.search('高中学历').ids.map(id => positions.get(id).educationBackground)
  // The set keeps the different codes only, so one position that asks for another education fails
  // the test.
  expect([found.length > 0, new Set(found)]).toEqual([true, new Set([2])])
})
