import type { CvBasic, Resume, Sample, SectionEntry, SkillEntry } from '../records'
import { expect, it } from 'vitest'
import { checkResume, completeness, deductedPoints, partialScores } from './advice'
import { markAllBorrowed } from './borrowed'
import { emptyBasic } from './personalDetails'
import { findSample, samples } from './samples'
import { sectionKeys } from './sections'

const resumeOf = ({ sort, info, basic }: Pick<Sample, 'sort' | 'info' | 'basic'>, lang = 0) =>
  [
    {
      lang,
      sort: sort.map((row, id) => ({ ...row, id })),
      info: [Object.fromEntries(sectionKeys.map(key => [key, info[key] ?? []]))],
    } as unknown as Resume,
    { ...emptyBasic, ...basic } as CvBasic,
  ] as const

it.each(samples.map(sample => [sample.title, sample] as const))('%s scores well as a finished resume, but not as an unchanged sample', (_, sample) => {
  const [resume, basic] = resumeOf(sample, sample.lang)
  expect(deductedPoints(resume, basic)).toBeLessThan(6)
  expect(completeness(resume, basic)).toBeGreaterThan(80)
  const [begun] = resumeOf({ ...sample, info: markAllBorrowed(sample.info) }, sample.lang)
  expect(deductedPoints(begun, basic)).toBeGreaterThan(40)
  expect(completeness(begun, basic)).toBeLessThanOrEqual(40)
  expect(partialScores(begun, basic)).toMatchObject({ expressionScore: 0, educationScore: 0, workScore: 0 })
  // Deleting the sample's content doesn't improve the score.
  const [empty] = resumeOf({ ...sample, info: {} }, sample.lang)
  expect(deductedPoints(empty, basic)).toBe(deductedPoints(begun, basic))
})

it.each([
  ['补上结束时间', { endTime: '' }],
  ['结束时间早于开始时间', { endTime: '2019-01' }],
  ['写明你的角色或职位', { jobName: '' }],
  ['描述太短', { jobDescription: '<p>陪老人去透析</p>' }],
  ['用数字说明成果', { jobDescription: '<p>负责社群的日常运营和内容发布，协助同事完成活动的策划、执行和复盘工作</p>' }],
  ['写下你做了什么', { jobDescription: '<p><br></p>' }],
  ['删掉“有高血压”', { jobDescription: '<ul><li>运营5个社群共2000人，每周发布3篇推文</li><li>有高血压，周活跃提升30%</li></ul>' }],
  ['病情不必写进简历', { companyName: '因乳腺癌手术', jobName: '在家休养' }],
  ['补充或删掉括号里的内容', { jobDescription: '<ul><li>运营【几个】社群</li></ul>' }],
])('advises: %s', (advice, changes) => {
  const item = {
    companyName: '橙篮生鲜',
    jobName: '运营实习生',
    startTime: '2020-01',
    endTime: '2020-06',
    jobDescription: '<ul><li>运营5个社群共2000人，每周发布3篇推文</li><li>周活跃提升30%</li></ul>',
  }
  const advices = (practice: object) =>
    checkResume(
      ...resumeOf({
        basic: {},
        sort: [{ resumeModule: 'practice', customModuleName: '实习', delFlag: 1 }],
        info: { practice: [practice] },
      }),
    )
      .find(({ module }) => module === 'practice')!
      .checkAdviceList
      .map(one => one.advice)
  expect(advices(item)).toEqual([])
  expect(advices({ ...item, ...changes })).toEqual([expect.stringContaining(advice)])
  for (const companyName of ['全职照顾家庭', '全职带娃'])
    expect(advices({ ...item, ...changes, companyName, jobName: '' })).toEqual([])
})

it('the check of an English resume finds all Chinese texts', () => {
  const advices = ([nowCityName, companyName, cert, name, description]: string[]) => checkResume(...resumeOf({
    basic: { nowCityName },
    sort: (['education', 'practice', 'cert', 'skillOrCert', 'personal'] as const)
      .map(resumeModule => ({ resumeModule, customModuleName: 'X', delFlag: 1 })),
    info: {
      // English resumes don't show the college.
      education: [{ schoolName: 'Sichuan University', collegeName: '华西公共卫生学院' }],
      practice: [{ companyName, jobName: 'Nurse' }],
      cert: [{ cert, gmtGet: '2022-08' }],
      skillOrCert: [{ customName: 'Interests', skillorcertInfoEntityList: [{ name } as SkillEntry] }],
      personal: [{ description }],
    },
  }, 1)).flatMap(row => row.checkAdviceList).filter(({ advice }) => /还[是有]中文/.test(advice))
  expect(advices(['西安', '第一附属医院', '护士执业资格证', '看美剧', '<p>做事细心</p>'])).toHaveLength(5)
  expect(advices(['Xi\'an', 'First Hospital', 'Nursing Licence', 'TV series', '<p>Careful</p>'])).toHaveLength(0)
})

it('a translated resume is incomplete while its experiences are in Chinese', () => {
  const sample = findSample(785)!
  const [before, after] = [0, 1].map(lang => completeness(...resumeOf(sample, lang)))
  expect(after).toBeLessThanOrEqual(before - 30)
})

it('a pupil is not asked for a degree', () => {
  const advices = (schoolName: string) => {
    const school = { schoolName, startTime: '2024-09', endTime: '2027-06', honor: '<p>校运会志愿者</p>' }
    return checkResume(
      ...resumeOf({
        basic: {},
        sort: [{ resumeModule: 'education', customModuleName: '教育经历', delFlag: 1 }],
        info: { education: [school] },
      }),
    ).find(({ module }) => module === 'education')!.checkAdviceList
  }
  expect([advices('杭州第二中学').length, advices('杭州师范大学').length]).toEqual([0, 2])
})

const contacts = { name: '小红', phone: '13800000000', email: 'hong@mail.cn' }
const school = (educationBackground: number) => ({
  schoolName: '四川大学',
  specialtyName: '会计',
  educationBackground,
  startTime: '2024-09',
  endTime: '2027-06',
  honor: '<p>绩点3.8/4.0</p>',
})
const rows = (['education', 'practice'] as const).map(resumeModule => ({ resumeModule, customModuleName: '', delFlag: 1 as const }))
const scored = (info: Sample['info']) => resumeOf({ basic: contacts, sort: rows, info })

it.each([
  ['138 0000 000', true],
  ['+86 138-0000-0000', false],
  ['+852 6123 4567', false],
  ['13800000000 13900000000', false],
  ['0571-88888888', false],
  ['暂无', true],
])('the number %s lacks digits: %s', (phone, isWrong) => {
  const [{ checkAdviceList }] = checkResume(...resumeOf({ basic: { ...contacts, phone }, sort: [], info: {} }))
    .filter(({ module }) => module === 'basic')
  expect(checkAdviceList.some(({ advice }) => advice.includes('手机号'))).toBe(isWrong)
})

it('if the user has changed the employer, only the description is reported as sample content', () => {
  const job = { companyName: '橙篮生鲜', jobDescription: '<p>写周报</p>', borrowedText: '<p>写周报</p>' }
  const adviceWhen = (borrowed: 0 | 1) => checkResume(...scored({ practice: [{ ...job, borrowed }] }))
    .flatMap(row => row.checkAdviceList)
    .find(({ advice }) => advice.includes('示例'))!
    .advice
  expect([adviceWhen(1), adviceWhen(0)]).toEqual([expect.stringMatching(/^“橙篮生鲜”还是/), expect.stringMatching(/^“橙篮生鲜”描述还是/)])
})

it('missing content costs most points and comes first', () => {
  expect(100 - deductedPoints(...scored({}))).toBeLessThan(25)
  const [first] = checkResume(...scored({ education: [school(4)] }))
  expect(first.checkAdviceList[0].advice).toContain('至少写一段')
  const job = { companyName: '橙篮生鲜', jobName: '运营', startTime: '2020-01', ifNow: 1 as const }
  const gaps = { ...job, jobDescription: '<ul><li>运营【几个】社群，每周发布【几篇】推文，周活跃提升【几成】</li></ul>' }
  const written = { ...gaps, jobDescription: '<ul><li>运营5个社群，每周发布3篇推文，周活跃提升三成，用户从200人增加到600人</li></ul>' }
  const pointsFor = (entry: object) => deductedPoints(...scored({ practice: [entry] }))
  expect(pointsFor(gaps)).toBeGreaterThan(pointsFor(written))
  // A single vague sentence isn't enough for a good score.
  const vague = { ...gaps, jobDescription: '<p>负责日常运营工作，协助同事策划活动</p>' }
  expect(100 - deductedPoints(...scored({ education: [school(4)], practice: [vague] }))).toBeLessThan(60)
})

it.each([[[5], true], [[5, 4], false], [[4], false], [[3], false]])('of the degrees %j a bachelor\'s is missing: %s', (levels, isMissing) => {
  const advices = checkResume(...scored({ education: levels.map(school) })).flatMap(row => row.checkAdviceList)
  expect(advices.some(({ advice }) => advice.includes('本科院校'))).toBe(isMissing)
})

it.each<[string, Partial<SectionEntry>, number]>([
  ['其他信息', { description: '<p>英语四级，会用金蝶</p>' }, 0],
  ['其他经历', { customName: '麦田公司', startTime: '2020-01', ifNow: 1 }, 1],
  ['培训经历', { customName: '六西格玛' }, 2],
])('of skills and dates, %s with %j lacks %i', (customModuleName, entry, count) => {
  const sort = [{ id: 0, resumeModule: 'custom' as const, customModuleName, delFlag: 1 as const }]
  const custom = [{ ...entry, customModuleId: 0 }]
  const advices = checkResume(...resumeOf({ basic: contacts, sort, info: { custom } }))
    .flatMap(row => row.checkAdviceList)
    .filter(({ advice }) => /补充技能|补上开始时间|还没有填写/.test(advice))
  expect(advices).toHaveLength(count)
})

it('one long job is enough, and studies alongside it need no grades', () => {
  const evening = { schoolName: '机电学校', specialtyName: '汽修', educationBackground: 2, startTime: '2021-03', endTime: '2024-01' }
  const advices = (startTime: string) => {
    const job = { companyName: '某部炊事班', jobName: '炊事员', startTime, endTime: '2026-09', jobDescription: '<p>给200人做饭</p>' }
    return checkResume(...scored({ education: [evening], practice: [job] }))
      .flatMap(row => row.checkAdviceList)
      .filter(({ advice }) => /只写了一段经历|补充成绩/.test(advice))
      .length
  }
  expect([advices('2018-09'), advices('2023-09')]).toEqual([0, 2])
})

it('a resume with too little content gets suggestions for the latest job, not for much older ones', () => {
  const job = (id: number, endTime: string) =>
    ({ id, companyName: '某医院', jobName: '护士', startTime: '2003-07', endTime, jobDescription: '<p>管32张床位</p>' })
  const adviceFor = (...practice: object[]) => checkResume(...scored({ practice }))
    .flatMap(row => row.checkAdviceList)
    .filter(({ advice }) => /描述太短|内容偏少/.test(advice))
    .map(({ itemId }) => itemId)
  expect(adviceFor(job(1, '2019-05'), job(2, '2008-05'))).toEqual([1, 1])
  expect(adviceFor(job(2, '2008-05'))).toEqual([2, 2])
})

it('thousands of entries are scored quickly', () => {
  const practice = Array.from({ length: 4000 }, (_, id) =>
    ({ id, companyName: `公司${id}`, jobName: '运营', startTime: '2020-01', endTime: '2020-06', jobDescription: '<p>做了5件事</p>' }))
  const began = process.cpuUsage()
  deductedPoints(...scored({ practice }))
  expect(process.cpuUsage(began).user / 1000).toBeLessThan(1500)
})
