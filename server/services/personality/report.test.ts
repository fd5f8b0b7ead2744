// @vitest-environment node
import type { Resume } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Facts } from './chapters'
import type { LatestWork } from './signs'
import { plainLines } from '@domain/richText'
import { expect, it } from 'vitest'
import { isSameField } from '../questions/fields'
import { analysed } from './report'
import { signsIn } from './signs'

const nurse = {
  education: [{ schoolName: '江城护理学院', specialtyName: '护理学' }],
  practice: [{ companyName: '江城第三医院', jobName: '护士', startTime: '2021-07', ifNow: 1, jobDescription: '<p>每天护理患者二十人</p>' }],
}
const student = {
  education: [
    { schoolName: '江城大学', specialtyName: '会计学', startTime: '2024-09', ifNow: 1 },
    { schoolName: '江城大学', specialtyName: '历史学', startTime: '2022-09', endTime: '2024-06' },
  ],
  schoolyard: [{ activityName: '“书香”读书会', roleInActivity: '会长', activityDescription: '<p>组织读书活动</p>' }],
}
const cook = {
  practice: ['蓝湾酒楼', '小南国'].map((companyName, index) =>
    ({ companyName, jobName: '厨师', startTime: `202${index}-01`, endTime: `202${index}-08`, jobDescription: '<p>掌勺，把出菜时间缩短了5分钟</p>' })),
}
const signs = (info: Partial<Record<SectionKey, object[]>>) =>
  signsIn({ info: [info] } as unknown as Resume, '2026-03-01').map(({ id, entry }) => `${id} ${entry}`)

it('a resume shows what its entries say, and nothing else', () => {
  expect(signs(nurse)).toEqual(['customers 江城第三医院', 'longStay 江城第三医院'])
  expect(signs(student)).toEqual(['led ‘书香’读书会', 'events ‘书香’读书会', 'newField 江城大学', 'campusOnly ‘书香’读书会', 'noNumbers ‘书香’读书会'])
  expect(signs(cook)).toEqual(['improved 蓝湾酒楼', 'shortStays 蓝湾酒楼'])
  expect(signs({ education: [{ ...student.education[0], startTime: '2022-09' }, student.education[1]] })).toEqual([])
  expect(signs({})).toEqual([])
  expect(signs({ pioneer: [{ pioneerName: '无' }], research: [{ researchName: '无' }] })).toEqual([])
  // Whoever works in their holidays has left nobody early, and Yi is no foreign language.
  const summers = ['2024', '2025'].map(year => ({
    companyName: '丝语造型',
    jobName: '洗头工',
    startTime: `${year}-07`,
    endTime: `${year}-08`,
    jobDescription: '<p>每天洗头20人，帮师傅翻译彝语</p>',
  }))
  expect(signs({ education: [{ schoolName: '凉山职校', startTime: '2023-09', endTime: '2026-06' }], practice: summers }).join())
    .not
    .toMatch(/shortStays|languages/)
  // The accountant of a building firm builds nothing.
  expect(signs({ practice: [{ companyName: '江城建工', jobName: '会计', jobDescription: '<p>核算5个施工项目</p>' }] })).toEqual([])
  // Whoever has danced at a gala hasn't organised it, and whoever has organised a match hasn't won it.
  const dancer = { activityName: '舞蹈社', roleInActivity: '社员', activityDescription: '<p>参加学校组织的迎新晚会3次</p>' }
  expect(signs({ schoolyard: [dancer], practice: nurse.practice })).not.toContain('events 舞蹈社')
  const match = { activityName: '体育部', roleInActivity: '干事', activityDescription: '<p>组织篮球比赛，32名同学参加</p>' }
  expect(signs({ schoolyard: [match], practice: nurse.practice })).not.toContain('contest 体育部')
  // Who has no employer hasn't stayed with one.
  expect(signs({ practice: [{ companyName: '自由职业', jobName: '插画师', startTime: '2021-07', ifNow: 1, jobDescription: '<p>画了3本绘本</p>' }] })).toEqual([])
  // Whoever answers for something that they do alone has led nobody.
  const index = (projectDescription: string) =>
    signs({ project: [{ projectName: '人名索引', roleInProject: '负责人', projectDescription }], practice: nurse.practice }).map(sign => sign.split(' ')[0])
  expect(index('<p>整理三部县志里的2600个人名</p>')).not.toContain('led')
  expect(index('<p>和两位同学整理2600个人名</p>')).toContain('led')
  // Taught is not teaching, and what falls by itself was improved by nobody.
  const trainee = (jobDescription: string) => signs({ practice: [{ companyName: '江城第三医院', jobName: '实习护士', jobDescription }] })
  expect(trainee('在带教老师指导下完成换药30次，夏天来的人降到每天20位')).toEqual([])
  expect(trainee('带教3位新人，换药时间从12分钟降到7分钟')).toEqual(['taught 江城第三医院', 'improved 江城第三医院'])
})

it.each([
  ['历史学', '中国史', true],
  ['临床医学', '内科学', true],
  ['英语', '翻译', true],
  ['会计', '会计学', true],
  ['会计学专业', '护理学专业', false],
  ['护理', '护理学（中外合作）', true],
  ['幼师', '学前教育', true],
  ['生物工程', '软件工程', false],
  ['英语', '汉语言文学', false],
  ['历史学', '会计学', false],
])('from %s to %s: the same field %s', (one, other, same) => {
  expect(isSameField(one, other)).toBe(same)
})

it('a report speaks of the wished job and of the resume, and the detailed one tells more', () => {
  const facts: Facts = {
    linkId: 1,
    result: 'ISFJ',
    jobName: '护士',
    workYear: '1-3年',
    largeModelId: 1,
    resume: { isEnglish: false, signs: [{ id: 'customers', entry: '江城<第三>医院' }] },
  }
  const chapters = (changes: Partial<Facts> = {}) =>
    Object.fromEntries(analysed({ ...facts, ...changes }).chapters!.map(({ name, html }) => [name, plainLines(html)]))
  const standard = chapters()
  expect(standard['从你的简历里看到的']).toContain('“江城<第三>医院”')
  expect(standard['从你的简历里看到的']).toContain('应聘护士')
  const abroad = { jobName: '跨境电商运营', resume: { isEnglish: false, signs: [{ id: 'languages', entry: '实习' }] } }
  expect(chapters(abroad)['从你的简历里看到的']).not.toContain('不一定天天用外语')
  const statistician = { jobName: '生物统计师', resume: { isEnglish: false, signs: [{ id: 'data', entry: '实习' }] } }
  expect(chapters(statistician)['从你的简历里看到的']).not.toContain('额外的本事')
  const led = { isEnglish: false, signs: [{ id: 'led', entry: '实习' }] }
  expect(['护士', '护士长', '客服主管', '项目经理'].map(jobName => chapters({ jobName, resume: led })['从你的简历里看到的'].includes('带人的事一句带过')))
    .toEqual([true, false, false, false])
  expect(Object.keys(chapters({ largeModelId: 2 })).length).toBeGreaterThan(Object.keys(standard).length + 3)
  expect(chapters({ resume: undefined })['从你的简历里看到的']).toContain('没有选简历')
  // An internship that tells nothing of its own is one all the same.
  expect(chapters({ resume: { isEnglish: false, signs: [] } })['从你的简历里看到的']).toContain('和它们好不好没有关系')
  expect(chapters({ resume: { isEnglish: false, isBare: true, signs: [] } })['从你的简历里看到的']).toContain('还没有写经历')

  const interested = { linkId: 2 as const, result: 'SICRAE', scores: { R: 40, I: 78, A: 30, S: 80, E: 20, C: 50 } }
  expect(chapters(interested)['这个顺序说明什么']).toContain('只差2分')
  expect(chapters({ ...interested, scores: { R: 20, I: 20, A: 20, S: 20, E: 20, C: 20 } })['这个顺序说明什么']).toContain('六项都偏低')
})

it('the next steps are for whoever has the wished job, wants it, or is between two', () => {
  const report = (workYear: string, work?: LatestWork, jobName = '护士') => analysed({
    ...{ linkId: 1, result: 'ISFJ', jobName, workYear, largeModelId: 1 },
    resume: work && { isEnglish: false, signs: [], work },
  })
  const steps = (...of: Parameters<typeof report>) => plainLines(report(...of).careerPlan)
  expect(steps('5-10年', { role: '心内科护士', isOver: false })).toContain('接手日常工作')
  expect(steps('5-10年', { role: '护士长', isOver: false })).toContain('接手日常工作')
  expect(steps('5-10年', { role: '出纳', isOver: false })).toContain('当初怎样入门')
  expect(steps('1-3年', { place: '云栖酒店', role: '前台接待', isOver: false }, '酒店前台')).not.toContain('当初怎样入门')
  expect(steps('1-3年', { place: '蓝点广告公司', role: '设计师', isOver: false }, '平面设计师')).not.toContain('当初怎样入门')
  expect(steps('5-10年', { role: '护士', isOver: true })).toContain('以前的同事')
  expect(steps('5-10年', { role: '店主', isOver: false, earlier: ['护士'] })).toContain('以前的同事')
  expect(steps('', { role: '护士', isOver: false })).toContain('以前的同事')
  expect(steps('在校生')).toContain('还在读高中的')
  // Nobody asks others what their own work is like.
  expect(report('5-10年', { role: '店主', isOver: false, earlier: ['护士'] }).feasibility).toContain('自己最清楚')
  expect(report('5-10年', { role: '出纳', isOver: false }).feasibility).toContain('聊半小时')
  expect(report('5-10年', { role: '厨师', isOver: false }, '厨师长').feasibility).toContain('聊半小时')
  // Whoever calls themselves a teacher needn't teach the youngest to read.
  const math = { role: '高中数学老师', isOver: false }
  expect(steps('5-10年', math, '教师')).toContain('接手日常工作')
  expect(report('5-10年', math, '教师').feasibility).toContain('以中学数学教师为例')
  expect(report('在校生', undefined, '教师').feasibility).toContain('可以是好几种岗位')
  const chemist = { isEnglish: false, majors: ['应用化学'], signs: [] }
  expect(analysed({ linkId: 1, result: 'ISFJ', jobName: '研发工程师', workYear: '在校生', largeModelId: 1, resume: chemist }).feasibility)
    .toContain('以化工工程师为例')
  // Who brings meals sorts no parcels.
  expect(report('1-3年', undefined, '外卖骑手').feasibility).toContain('和外卖骑手最接近的是快递员')
  expect(report('1-3年', undefined, '网约车司机').feasibility).toContain('和网约车司机最接近的是司机')
})
