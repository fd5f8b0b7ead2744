/*
 * Checks how a database is filled and migrated, how texts of the operator become records, and how
 * samples are taken out again. The first tests pass small maps of step files. `createServices`
 * gives an empty store, and `createServer` one with samples. Later calls in a test build on the
 * records of earlier ones, so the expected lists depend on the order of the imports.
 */
import type { StepFile } from '.'
import { createServer } from '@server/app'
import { createServices } from '@server/services'
import { expect, it, vi } from 'vitest'
import { runMigrations, runSteps } from '.'
import { notEmpty } from '../store'
import { correct } from './correct'
import { removeSampleData, removeSamplePhoneNumbers } from './noSamples'
import { addPositions } from './texts/positions'
import { addRecruitments } from './texts/recruitments'
import { addStudents } from './texts/students'

/** Migrations that rename the field `nickName` to `schoolAbbr`, and add a school before and after that. */
const migrations: Record<string, StepFile> = {
  './010-schools.ts': { fill: ({ store }) => store.records('partnerSchool').insert({ schoolName: '江湾大学', schoolAbbr: '江大' }) },
  './020-abbreviations.ts': {
    // Only a database from before the renaming has `nickName`, which the type no longer knows,
    // hence the cast. In a new one, 010 writes `schoolAbbr` itself, and this step must not replace
    // it with a missing value.
    change: ({ store }) => store.records('partnerSchool').find().forEach((school) => {
      store.records('partnerSchool').update(school.id, { schoolAbbr: (school as { nickName?: string }).nickName })
    }),
  },
  './030-moreSchools.ts': { fill: ({ store }) => store.records('partnerSchool').insert({ schoolName: '远山学院', schoolAbbr: '远院' }) },
}

/**
 * Runs the steps twice on the same services, so a step that isn't remembered as done would show up
 * as a second school. `begin` prepares the database before the first run.
 */
function schoolsAfter(begin: (services: ReturnType<typeof createServices>) => void) {
  const services = createServices()
  begin(services)
  runSteps(services, migrations)
  runSteps(services, migrations)
  return services.store.records('partnerSchool').find().map(({ schoolName, schoolAbbr }) => `${schoolName} ${schoolAbbr}`)
}

it('renaming a field keeps its content, in new and in existing databases', () => {
  expect(schoolsAfter(() => {})).toEqual(['江湾大学 江大', '远山学院 远院'])
  // The recorded name has no number but still stands for `./010-schools.ts`: 江湾大学 isn't added, 老城
  // moves from `nickName` to `schoolAbbr`, and only 030 inserts a school.
  expect(schoolsAfter(({ store }) => {
    store.records('partnerSchool').insert({ schoolName: '老城大学', nickName: '老城' } as any)
    store.records('seeded').insert({ name: './schools.ts' })
  })).toEqual(['老城大学 老城', '远山学院 远院'])
})

it('a migration that would never run stops the start', () => {
  const take = (files: Record<string, StepFile>) => () => runSteps(createServices(), files)
  const fill = () => {}
  // Steps are remembered without their number, so after 010 has run, 230 would count as done.
  expect(take({ './010-tutors.ts': { fill }, './230-tutors.ts': { fill } })).toThrow('010-tutors.ts and ./230-tutors.ts have the same name')
  expect(take({ './010-tutors.ts': { default: fill } as StepFile })).toThrow('neither')
})

it('if an error occurs while a new database is filled, it stays empty', () => {
  const services = createServices()
  // This step comes last, when 010 and 030 have inserted their schools. A count of 0 therefore
  // needs the whole filling to be undone, not just the failing step.
  const broken = { ...migrations, './040-broken.ts': { fill: () => {
    throw new Error('no space')
  } } }
  expect(() => runSteps(services, broken)).toThrow('no space')
  expect(services.store.records('partnerSchool').count()).toBe(0)
})

it('an error in the operator\'s new file doesn\'t stop an existing server, and the corrected file is imported', () => {
  const { services } = createServer()
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Both calls use the same file name, so the corrected text is only read if the failed attempt
  // wasn't recorded as done.
  const take = (industry: string) => runMigrations(services, { './own/second.ts': { fill: () =>
    addPositions(services, `# 真店 | 真店有限公司 | 餐饮 | 成都 | 0-20人 | | jobs@shop.cn\n# 新店 | 新店有限公司 | ${industry} | 成都 | 0-20人 | | hr@new.cn`) } })
  const count = () => services.positions.companies.count({ companyNickName: ['真店', '新店'] })
  take('饭店')
  // 真店 is valid and stands before the wrong line, so 0 shows that its insertion was undone as
  // well.
  expect([count(), `${log.mock.lastCall}`]).toEqual([0, expect.stringContaining('"饭店"')])
  take('餐饮')
  expect(count()).toBe(2)
  expect(() => runMigrations(createServices(), { './own/first.ts': {} })).toThrow('neither')
})

it('wrong texts are corrected, also in nested fields', () => {
  const services = createServices()
  const { id } = services.store.records('giftPack').insert({ mallDesc: '第一行\n“旧词”', more: [{ text: '旧词' }], stock: 3 } as any)
  // Both keys fit the text in `mallDesc`, and the longer one has to win: applied first, 旧词 would
  // turn it into “别的”.
  correct(services, 'giftPack', { '\n“旧词”': '\n“新词”', '旧词': '别的' })
  expect(services.store.records('giftPack').get(id)).toMatchObject({ mallDesc: '第一行\n“新词”', more: [{ text: '别的' }], stock: 3 })
})

it('applications go to the employer of a real position, and to an invented address for samples', () => {
  const services = createServices()
  const position = '* 店长 | 店长 | 成都 | 全职 | 不限 | 不限 | 8-10K | 双休\n管一家店。'
  addPositions(services, `# 真店 | 真店有限公司 | 餐饮 | 成都 | 0-20人 | | jobs@shop.cn\n${position}\n# 假店 | 假店有限公司 | 餐饮 | 成都 | 0-20人 | | fake\n${position}`)
  addPositions(services, `# 假店 | fake\n${position}\n# 真店 | 店长办公室 <hr@shop.cn>\n${position}`)
  expect(services.positions.records.find().map(({ resumeEmail, ifSample }) => [resumeEmail, ifSample])).toEqual([
    ['jobs@shop.cn', 0],
    ['jobs@fake.example', 1],
    ['jobs@fake.example', 1],
    ['hr@shop.cn', 0],
  ])
})

// Each line spoils one field, such as 成都市 for 成都, or two cities where a position takes one.
it.each([
  '店长 | 成都市 | 全职 | 应届生 | 本科 | 5-7K',
  '店长 | 成都,重庆 | 全职 | 应届生 | 本科 | 5-7K',
  '前厅 | 成都 | 全职 | 应届生 | 本科 | 5-7K',
  '店长 | 成都 | 全职 | 应届 | 本科 | 5-7K',
  '店长 | 成都 | 全职 | 应届生 | 大专以上 | 5-7K',
  '店长 | 成都 | 全职 | 应届生 | 本科 | 5000-7000元/月',
])('a position with an invalid field is refused: %s', (facts) => {
  const line = `店长 | ${facts} | 双休`
  // The error quotes the line without its `* `, because `parts` removes the mark.
  expect(() => addPositions(createServices(), `# 真店 | 真店有限公司 | 餐饮 | 成都 | 0-20人 | | jobs@shop.cn\n\n* ${line}\n管一家店。`)).toThrow(line)
})

it('an employer with an unknown industry or two mail addresses is refused, and Chinese punctuation is accepted', () => {
  const services = createServices()
  const take = (facts: string) => addPositions(services, `#真店｜真店有限公司｜${facts}\n*店长｜店长｜成都｜全职｜不限｜不限｜面议｜双休，包吃\n管一家店。`)
  expect(() => take('饭店｜成都｜0-20人｜｜jobs@shop.cn')).toThrow('"饭店"')
  // The company is inserted before `mailOf` throws, but no position is. The next call finds this
  // company by both names and updates it.
  expect(() => take('餐饮｜成都｜0-20人｜｜jobs@shop.cn,hr@shop.cn')).toThrow('"jobs@shop.cn,hr@shop.cn"')
  take('生活服务与旅游｜成都｜0-20人｜｜jobs@shop.cn')
  expect(services.positions.records.find()).toMatchObject([{ resumeEmail: 'jobs@shop.cn', keywords: '双休,包吃' }])
})

it('an employer keeps its own text and pictures if a sample has the same short name', () => {
  const services = createServices()
  const head = (name: string, words: string) => `# 江湾 | ${name} | 餐饮 | 成都 | 0-20人 | | hr@jiangwan.cn\n${words}\n`
  const position = '* 店长 | 店长 | 成都 | 全职 | 不限 | 不限 | 面议 | 双休\n管一家店。\n'
  addPositions(services, head('江湾娱乐', '示例。') + position)
  // The second part updates the company that the first one added. It has no line with pictures, so
  // `picturesIn` returns no keys and the stored logo and photo stay.
  addPositions(services, head('江湾饭店', '老店。\n！sample/company1.svg，sample/office1.svg') + position + head('江湾饭店', '老店。\n周一休息。') + position)
  // With only the short name, `companyOf` takes the latest match, which is company 2 and not the
  // sample, and leaves its introduction as it is.
  addRecruitments(services, '# 江湾 | 民企\n* 江湾校招 | 店长 | 成都 | 应届生 | - | - | hr@jiangwan.cn')
  expect(services.positions.companies.find().map(company => company.companyIntroduction)).toEqual(['示例。', '老店。\n周一休息。'])
  expect(services.positions.company(2)).toMatchObject({ companyLogo: 'sample/company1.svg', photoEntities: [{ photoUrl: 'sample/office1.svg' }] })
  expect(() => addPositions(services, head('江湾饭店', '! own/logo.png') + position)).toThrow('"own/logo.png"')
  const offers = [...services.positions.records.find(), ...services.campus.records.find()]
  expect(offers.map(({ companyId }) => companyId)).toEqual([1, 2, 2, 2])
  expect(() => addPositions(services, `# 江弯 | hr@jiangwan.cn\n${position}`)).toThrow('江弯')
  // Without hyphens, digits count as a number of days, of which `dateOf` takes three at most.
  expect(() => addRecruitments(services, '# 江湾 | 民企\n* 江湾校招 | 店长 | 成都 | 应届生 | 20270301 | - | hr@jiangwan.cn')).toThrow('"20270301"')
})

it('importing a school\'s next list adds new students, corrects names and classes, and adds no second school', () => {
  const services = createServices()
  const take = (students: string, memberNum = 800, perYear = 300) => services.store.transaction(() =>
    addStudents(services, { schoolName: '江湾大学', schoolAbbr: 'jiangwan', memberNum }, perYear, students))
  take('\uFEFFU1,小红,会计1班\r\n')
  take('U1,小红,会计1班\n2，小明，会计2班')
  // `u1` is compared in upper case and updates U1, and the comma in quotes stays part of the name.
  take('"\tu1","小虹","会计3班"\n3,"AL-HASSAN, OMAR",会计3班', 900, 400)
  expect(() => take('学号,姓名,班级\n3,小刚,会计2班')).toThrow('学号')
  expect(() => take('1,2023003,小刚,会计2班')).toThrow('2023003')
  expect(() => take('2.02312E+11,小刚,会计2班')).toThrow('2.02312E+11')
  // Number 4 is enrolled with 小刚 before the second line throws. The transaction takes it back, so
  // 小刚 is missing from the list below.
  expect(() => take('4,小刚,会计2班\n4,小丽,会计3班')).toThrow('小刚')
  expect(services.schoolStudents.records.find().map(one => [one.schoolId, one.studentId, one.userName, one.className]))
    .toEqual([[1, 'U1', '小虹', '会计3班'], [1, '2', '小明', '会计2班'], [1, '3', 'AL-HASSAN, OMAR', '会计3班']])
  expect(services.store.records('partnerSchool').find().map(({ memberNum }) => memberNum)).toEqual([900])
  expect(services.store.records('schoolRight').find().map(({ perYear }) => perYear)).toEqual([400, 400, 400, 400])
})

it('samples are removed, and the operator\'s own data is kept', () => {
  const { services } = createServer()
  const { campus, giftActivities, positions, schoolGifts, schoolStudents, store } = services
  const schools = store.records('partnerSchool')
  // A sample school has the same `schoolAbbr`.
  const { id: schoolId } = schools.insert({ schoolName: '江湾大学', schoolAbbr: 'yanchi' })
  schoolStudents.enrol({ schoolId, studentId: '1', userName: '小红', className: '会计1班' })
  schoolGifts.offer({ id: 1 }, '江湾大学', { days: 15, places: 50, title: '', text: '' })
  addPositions(services, '# 真店 | 真店有限公司 | 餐饮 | 成都 | 0-20人 | | jobs@shop.cn\n* 店长 | 店长 | 成都 | 全职 | 不限 | 不限 | 面议 | 双休\n管一家店。')
  addRecruitments(services, '# 真店 | 民企\n* 真店管培生 | 店长 | 成都 | 应届生 | 2027-03-01 | - | https://shop.cn/jobs\n从洗碗开始。\n# 新店 | 新店有限公司 | 餐饮 | 成都 | 0-20人 | | hr@new.cn | 外企\n* 新店实习生 | 店长 | 全国 | 应届生 | - | 2027-05-01 | hr@new.cn\n先试三天。')
  const packs = store.records('giftPack')
  // A user has bought this reward.
  packs.update(packs.first({ companyName: notEmpty })!.id, { exchangeNum: 1 })

  expect(services.bank.companiesWithSets().length).toBeGreaterThan(20)
  removeSampleData(services)
  expect(services.bank.companiesWithSets()).toEqual([])
  // Packs of partners go, except the bought one, whose stock drops to its `exchangeNum` of 1.
  expect(packs.find({ companyName: notEmpty }).map(({ stock }) => stock)).toEqual([1])
  expect(positions.records.find({ jobStatus: 1 }).map(({ resumeEmail }) => resumeEmail)).toEqual(['jobs@shop.cn'])
  expect(campus.records.find()).toMatchObject([
    { gmtStart: '2027-03-01', gmtEnd: '', applyType: 2, applyWebsite: 'https://shop.cn/jobs', ifSample: 0 },
    { gmtStart: '', gmtEnd: '2027-05-01', applyType: 1, applyWebsite: 'hr@new.cn', ifSample: 0 },
  ])
  // 新店实习生 is open to 全国, so a search for 重庆 finds it, while 真店管培生 is limited to 成都.
  expect(campus.find({ workCity: '重庆' })).toHaveLength(1)
  expect(services.jobApplications.records.count()).toBe(0)
  expect(schools.find().map(({ schoolName }) => schoolName)).toEqual(['江湾大学'])
  expect(schoolStudents.records.find().map(({ userName }) => userName)).toEqual(['小红'])
  expect(giftActivities.records.find({ by: 'school' }).map(({ title }) => title)).toEqual(['江湾大学的15天简历会员'])
})

it('the real owner of a sample account\'s phone number gets an account of their own, and keeps it', () => {
  const { services } = createServer()
  const { sessions, users } = services
  const numbers = ['13800000035', '13800000036']
  const tokens = numbers.map(tel => sessions.start(users.by({ tel })!))
  removeSamplePhoneNumbers(services)
  // Neither the numbers nor the sessions begun before may lead to a user any more.
  expect(numbers.some(tel => users.by({ tel })) || tokens.some(token => sessions.user(token))).toBe(false)
  const owners = numbers.map(tel => users.create({ tel }).id)
  // A second run meets the numbers in real accounts and must leave those alone.
  removeSamplePhoneNumbers(services)
  expect(numbers.map(tel => users.by({ tel })?.id)).toEqual(owners)
})
