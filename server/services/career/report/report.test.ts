import type { StoredSubjectTest, User } from '@domain/records'
import type { Person } from '../../../../tests/careerPeople'
import type { ReportFacts } from './facts'
import { slidesOf } from '@domain/career/slides'
import { jobs } from '@domain/tables/jobs'
import JSZip from 'jszip'
import { expect, it } from 'vitest'
import { createPlanFor, people } from '../../../../tests/careerPeople'
import { createServer } from '../../../app'
import { change } from '../../../steps/820-reportParts'
import { change as joinLines } from '../../../steps/873-doneLines'
import { yearsAs } from './scores'
import { writeSlides } from './slides'
import { writeWord } from './word'
import { writeReport } from './writer'

/** Creates a plan and its report. `majorChanges` change the test of the major. */
function createReport(person: Person, majorChanges: Partial<StoredSubjectTest> = {}) {
  const { services } = createServer({ now: () => new Date('2026-09-21T09:00:00') })
  const user: User = services.users.create({ tel: '13800000000' })
  const { key } = createPlanFor(services, user, person)
  const { careerPlans, careerReports } = services
  careerPlans.tests.update(careerPlans.goals(careerPlans.get(key, user)).major!.id, majorChanges)
  careerReports.unlock(careerPlans.get(key, user))
  const { plan, report } = services.careerReports.read(key, user)
  const tests = Object.values(services.careerPlans.goals(plan)).filter(test => !!test)
  return { plan: services.careerPlans.shown(plan), report, tests }
}
type Report = ReturnType<typeof createReport>['report']

const textOf = ({ content: { axes, parts, stages }, advice }: Report) => [
  ...parts.flatMap(({ title, text, items }) => [title, text, ...items]),
  ...advice.map(({ text }) => text),
  ...stages.flatMap(({ items }) => items),
  ...axes.map(({ counted }) => counted),
].join('\n')

it.each([
  ['nursingStudent', [85, 73, 88, 82, 70, 45, 55, 68]],
  ['historian', [75, 70, 89, 74, 38, 60, 75, 33]],
  // The adviser gave 50 points for certificates, as this job needs none. The app gives none without a certificate.
  ['clerk', [40, 70, 80, 68, 70, 0, 0, 70]],
] as const)('the scores for the %s are similar to those of a human adviser', (name, given) => {
  const scores = Object.values(createReport(people[name]).report.scores)
  expect(scores.map((score, index) => Math.abs(score - given[index]) > 20 ? score : given[index])).toEqual(given)
})

it('the reason for the goal is quoted, and has no other effect', () => {
  const { report } = createReport({ ...people.nurse, reason: '家里人上夜班，我从小习惯了，不想做“朝九晚五”' })
  expect(textOf(report)).toContain('“家里人上夜班，我从小习惯了，不想做‘朝九晚五’”')
  const without = createReport({ ...people.nurse, reason: '想' }).report
  expect(textOf(report).replace(/“家里人.*”/, '“想”')).toBe(textOf(without))
  const slides = slidesOf('', report.content, report.advice)
  expect(slides.flatMap(({ title, lines }) => [title, ...lines]).join()).not.toMatch(/夜班|担心/)
})

it('if the resume has no degree for a school, the one in the plan counts', () => {
  const none = -1
  const person: Person = { ...people.clerk, education: [['四川大学', '市场营销', none, '2017-09', '2021-06']] }
  const counted = (schoolName: string) => textOf(createReport(person, { schoolName, educationBackground: 4 }).report)
  expect(counted('四川大学')).toContain('学历按本科算')
  expect(counted('成都大学')).toContain('简历里没写学历')
})

it('the stages after an internship don\'t assume that it lasts for three years', () => {
  const { stages } = createReport({ ...people.nursingStudent, goals: [['视觉传达设计', 7], ['广告', 6], ['平面设计实习生', 6]] }).report.content
  expect(stages.map(({ title }) => title)).toEqual(['一般怎么入行', '三年以后', '十年以后'])
})

const equalInterests = { S: 50, C: 50, R: 50, I: 50, E: 50, A: 50 }
it.each<[string, Person, RegExp, RegExp]>([
  ['users who have the job get no introduction to it', people.nurse, /有护士执业资格证，60分/, /平常做什么|怎么入行|起步|做满|做护士要|没用过的/],
  ['users with an unsuitable major learn who is admitted to the exam', {
    basic: { name: '钱英', targetCityName: '武汉' },
    education: [['江城外国语学院', '英语', 4, '2023-09', '2027-06']],
    resumeScore: 68,
    interests: { ...equalInterests, E: 76 },
    goals: [['法学', 6], ['法律服务', 6], ['律师', 6]],
  }, /别的专业先读完法律硕士/, /你已经|不能考/],
  ['pupils get advice on majors, not on their resume', {
    basic: { name: '', targetCityName: '杭州' },
    education: [['杭州某中学', '', 2, '2024-09', '2027-06']],
    resumeScore: 20,
    interests: { ...equalInterests, A: 80 },
    goals: [['动画', 6], ['在线游戏', 5], ['原画师', 4]],
  }, /动画学什么[\s\S]*查三所开动画的学校[\s\S]*先问答错的这一题/, /简历评估扣分|国家开放大学/],
  ['studies beside a job don\'t count as a degree yet, and there is no advice to look for a school', {
    basic: { name: '马丽', nowCityName: '郑州' },
    education: [['郑州第二高级中学', '', 2, '2008-09', '2011-06'], ['中原开放大学', '会计', 3, '2025-09', '2028-01']],
    work: [['好又多超市', '收银员', '2016-03', '', ['每天给300多位顾客结账，长短款三年为零']]],
    resumeScore: 60,
    interests: { ...equalInterests, C: 80 },
    goals: [['会计学', 8], ['会计与审计', 7], ['会计', 7]],
    identity: 2,
  }, /学历按高中阶段算/, /国家开放大学|其中做/],
  ['a kindergarten teaching certificate and work at a kindergarten don\'t count for schools', {
    basic: { name: '林悦', targetCityName: '福州' },
    education: [['榕城师范高等专科学校', '学前教育', 3, '2018-09', '2021-06']],
    work: [['小太阳幼儿园', '幼儿园老师', '2021-08', '', ['带中班28个孩子']]],
    certificates: ['幼儿园教师资格证'],
    resumeScore: 64,
    interests: { ...equalInterests, S: 84 },
    goals: [['小学教育', 7], ['中小学教育', 7], ['小学语文教师', 7]],
    identity: 2,
  }, /平常做什么[\s\S]*做小学语文教师要中小学教师资格证/, /有幼儿园教师资格证/],
  ['a certificate counts under another name, but assisting work isn\'t experience in the job', {
    basic: { name: '江涛', targetCityName: '合肥' },
    education: [['皖江工业大学', '土木工程', 4, '2012-09', '2016-06']],
    work: [['华信监理公司', '监理员', '2016-07', '', ['旁站混凝土浇筑320次']]],
    certificates: ['注册监理工程师'],
    resumeScore: 72,
    interests: { ...equalInterests, C: 78 },
    goals: [['土木工程', 8], ['工程咨询与监理', 8], ['监理工程师', 8]],
    identity: 2,
  }, /平常做什么[\s\S]*有注册监理工程师/, /做监理工程师要/],
  ['work as a lawyer\'s assistant isn\'t experience as a lawyer', {
    basic: { name: '程诺', targetCityName: '西安' },
    education: [['长安政法学院', '法学', 4, '2019-09', '2023-06']],
    work: [['秦汉律师事务所', '律师助理', '2023-07', '', ['整理案卷180份，起草起诉状40份']]],
    resumeScore: 70,
    interests: { ...equalInterests, E: 76 },
    goals: [['法学', 8], ['法律服务', 8], ['律师', 8]],
  }, /律师平常做什么[\s\S]*做律师要法律职业资格/, /做过?律师助理/],
  ['there is no advice to become a dentist by evening classes', {
    basic: { name: '许诺', targetCityName: '福州' },
    education: [['闽江卫校', '口腔修复工艺', 1, '2018-09', '2021-06']],
    work: [['微笑口腔', '牙医助理', '2021-07', '', ['每天配台14位，备器械、吸唾']]],
    resumeScore: 50,
    interests: { ...equalInterests, S: 74 },
    goals: [['口腔医学', 5], ['医院与诊所', 6], ['口腔科医生', 6]],
  }, /要全日制的医学学历/, /国家开放大学/],
  ['users who mention studies beside a job get no advice to look for a school', {
    basic: { name: '郭建军', targetCityName: '徐州' },
    education: [['徐州技师学院', '电气自动化', 1, '2008-09', '2011-06']],
    work: [['徐州重机厂', '维修电工', '2011-07', '', ['负责车间32台数控机床的电气维修']]],
    resumeScore: 62,
    interests: { ...equalInterests, R: 80 },
    goals: [['电气工程及其自动化', 7], ['工程机械', 7], ['电气工程师', 7]],
    identity: 2,
    reason: '想从工人转成工程师',
    effort: '在读函授本科',
  }, /“在读函授本科”/, /国家开放大学/],
  ['a skill doesn\'t count as the certificate for it', {
    basic: { name: '马强', targetCityName: '唐山' },
    education: [['唐山机电职业学校', '焊接技术应用', 1, '2024-09', '2027-06']],
    skills: ['焊接', '识图'],
    resumeScore: 55,
    interests: { ...equalInterests, R: 84 },
    goals: [['焊接技术与工程', 6], ['通用设备', 6], ['焊工', 7]],
    identity: 1,
  }, /做焊工要焊接操作证/, /有焊接/],
  ['a line of skills is split, and certificates in it count as certificates', {
    ...people.clerk,
    skills: ['熟悉Java、Spring Boot（含Cloud、Security）；Redis，英语六级、计算机二级'],
    certificates: ['大学英语六级'],
  }, /列了三样技能，60分[\s\S]*写了两样证书或奖项，40分/, /没写证书/],
  ['certificates have many names, and like skills they can be under 其他; hobbies count as neither', {
    ...people.clerk,
    skills: ['持有初级会计职称，PMP，三级甲等医院经验', '二建、N2、普通话二甲，法考已过，准备教资，帮学员通过护考、A2'],
    hobbies: ['长跑'],
    others: ['语言：雅思6.5', '爱好：考古', '熟练使用金蝶'],
  }, /列了四样技能[\s\S]*写了七样证书/, /没写证书/],
  ['users who have passed the exam aren\'t told to take it', { ...people.nursingStudent, skills: ['护考已过'] }, /^护考已过，60分/m, /做护士要/],
  ['a part of an exam isn\'t a certificate', {
    ...people.clerk,
    certificates: ['法考客观题已过'],
    goals: [['法学', 6], ['法律服务', 6], ['律师', 6]],
  }, /做律师要法律职业资格/, /法考客观题已过，60分/],
  ['a prize isn\'t a certificate', {
    ...people.clerk,
    certificates: ['湖南二建先进个人'],
    goals: [['土木工程', 8], ['工程咨询与监理', 8], ['建造师', 8]],
  }, /做建造师要建造师执业资格/, /先进个人，60分/],
  ['无 counts as an empty field', {
    ...people.clerk,
    skills: ['无'],
    certificates: ['无'],
    activities: [['无', '无', '', '', ['无']]],
  }, /没列技能[\s\S]*没写证书[\s\S]*没有项目/, /一样|一段/],
  ['an activity without a name counts', {
    ...people.clerk,
    activities: [['无', '班长', '2019-09', '2020-06', ['收齐40人的材料']]],
  }, /一段活动经历/, /没有项目/],
  ['an internship in the job counts as experience', people.nursingStudent, /其中做护理见习生两个月，10分/, /没有实习/],
  ['an internship without a title counts for the company\'s usual job', {
    ...people.nursingStudent,
    work: [['临江第一医院', '实习生', '2026-07', '2026-08', ['每天测血压60人次']]],
  }, /其中做实习生两个月，10分/, /没有实习/],
  ['without data on salaries, the report doesn\'t mention them', {
    ...people.clerk,
    goals: [['护理学', 8], ['医院与诊所', 8], ['护士长', 8]],
  }, /护士长平常做什么[\s\S]*找十则护士长的招聘/, /起步|税前/],
  ['that also applies after work in a similar job', {
    ...people.nurse,
    goals: [['护理学', 8], ['医院与诊所', 8], ['护士长', 8]],
  }, /护士长平常做什么/, /起步|税前/],
])('%s', (_, person, said, unsaid) => {
  const text = textOf(createReport(person).report)
  expect(text).toMatch(said)
  expect(text).not.toMatch(unsaid)
})

it('the title decides whether work counts as experience in a job', () => {
  const had = '程序员>Java开发工程师 汽修工>汽车维修技师 行政助理>行政助理 采购助理>采购专员 助理会计师>会计 副主任护师>护士 副教授>大学讲师 监理高工>监理工程师 炊事兵>厨师 Java开发工程师>后端开发工程师 机械工程师>机械设计工程师 执业兽医师>宠物医生 会计>总账会计 成本会计>税务会计 售后客服>售前客服'.split(' ')
  const near = '律师助理>律师 监理员>监理工程师 会计助理>会计 摄影助手>摄影师 美发学徒>美发师 通信兵>通信工程师 出纳>会计 护士>助产士 护士>护士长 司机>货运司机 设备维修技师>设备工程师 生产班组长>生产经理 帮厨>厨师'.split(' ')
  const isBeginner = (titles: string) => {
    const [role, goal] = titles.split('>')
    const experiences = [{ kind: 'work', place: '', role, start: '2020-01', end: '', lines: [] }]
    return yearsAs({ experiences, today: '2026-09-21' } as unknown as ReportFacts, jobs.find(({ nameThree }) => nameThree === goal)!) === undefined
  }
  expect([...had, ...near].filter(isBeginner)).toEqual(near)
})

it('every job has a complete report', () => {
  const poor = jobs.filter(({ nameThree }) => {
    const { content, advice } = writeReport({
      ...{ job: nameThree, industry: '银行', goalMajor: '会计学', today: '2026-09-21', isStudent: false },
      ...{ name: '', city: '上海', reason: '', effort: '', resumeScore: 60, interests: equalInterests },
      ...{ schooling: [], experiences: [], skills: [], certificates: [], tests: [] },
    })
    return content.parts.length < 4 || advice.length < 4 || /undefined|NaN|[{}]/.test(textOf({ content, advice } as Report))
  })
  expect(poor.map(({ nameThree }) => nameThree)).toEqual([])
})

it('document and slides contain the report, with editable charts', async () => {
  const { plan, report, tests } = createReport(people.nursingStudent)
  const word = await JSZip.loadAsync(await writeWord({ ...plan, userName: '林晓\b禾' }, report, 3, tests))
  const body = await word.file('word/document.xml')!.async('string')
  expect(body).toContain('林晓禾的职业规划')
  expect(body).not.toContain('chart:')
  expect(body.match(/<c:chart /g)).toHaveLength(2)
  expect(body.match(/w:val="Heading1"/g)!.length).toBeGreaterThan(4)

  const slides = await JSZip.loadAsync(await writeSlides(plan, report, 4))
  expect(slides.file(/^ppt\/slides\/slide\d+\.xml$/)).toHaveLength(9)
  const sizes = await Promise.all(slides.file(/^ppt\/slides\/slide\d+\.xml$/).map(slide => slide.async('string')))
  // The font is large enough to read from a distance.
  expect(Math.min(...sizes.join('').match(/sz="\d+"/g)!.map(size => Number(size.slice(4, -1))))).toBeGreaterThanOrEqual(1800)
  // References to missing parts would make PowerPoint offer a repair.
  const types = await slides.file('[Content_Types].xml')!.async('string')
  expect(types.match(/(?<=PartName="\/)[^"]+/g)!.filter(part => !slides.file(part))).toEqual([])
})

it('an old report keeps its texts after the migrations, and can be exported', async () => {
  const { services } = createServer()
  const reports = services.store.records('careerReport')
  const { plan, report: { scores, content }, tests } = createReport(people.nursingStudent)
  const earlier = {
    ...content,
    interests: { all: content.interests.all, wanted: [{ name: '社会型', rank: 1 }], text: '你最强的兴趣是社会型。' },
    demands: [{ name: '急救', state: 'named', place: '', line: '心肺复苏', next: '参加一次培训。', by: '一年内' }],
    tests: content.tests.map(test => ({ ...test, question: '急诊先看谁？', text: '你答对了。' })),
    stages: [{ title: '一年内', until: '2027年12月', items: ['进医院实习。'] }],
    check: '到时候数一数。',
    talk: { ...content.talk, done: [], change: { text: '漏服的人从8位减到3位' }, reason: '奶奶住院时，有人照顾她', worry: '', ways: [] },
  } as any
  const advice = [{ name: '', score: 0, text: '先问老师。' }] as any
  const { id } = reports.insert({ userId: 1, careerId: '', written: { scores, content: earlier, advice } })
  change(services)
  joinLines(services)
  const report = reports.get(id)!.written!
  const told = [
    content.parts[0].text,
    '急救（写了名字）心肺复苏；参加一次培训；一年内补',
    '你最强的兴趣是社会型',
    '急诊先看谁？你答对了',
    '到2027年12月',
    '到时候数一数',
    '“奶奶住院时',
    '先问老师',
  ]
  expect(told.filter(text => !textOf(report).includes(text))).toEqual([])
  expect(report.content.interests.wanted).toEqual(['社会型'])
  expect(slidesOf('', report.content, report.advice).find(({ key }) => key === 'done')?.lines).toEqual(['漏服的人从8位减到3位'])
  await writeWord(plan, report, 1, tests)
  await writeSlides(plan, report, 1)
})
