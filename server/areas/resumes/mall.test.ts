/*
 * Checks how templates are found and what becomes of a resume that starts from one: its sample
 * text, titles, style and language, and what employers get to see. All tests share one server, so
 * resumes and counts from earlier tests remain. A new user and session before each test keep them
 * apart. Requests go out with the current `token`, which some tests replace to act as a user with
 * other settings. Results are checked in the replies or directly in `services`.
 */
import { withoutBorrowed } from '@domain/resumes/borrowed'
import { findResumeTemplate } from '@domain/resumes/mall'
import { findSample } from '@domain/resumes/samples'
import { createServer } from '@server/app'
import { emptySource } from '@server/services/resumes/resumes'
import { change as markBorrowed } from '@server/steps/190-borrowed'
import { beforeEach, expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'

const { fetch, services } = createServer()
let token = ''
let people = 0
/**
 * The counter gives each user a different number: 13900000000 for the first, 13900000001 for the
 * second. It's one ahead after each call, so the latest user has the number with `people - 1`.
 * Fields in `more` replace the defaults.
 */
const newUser = (more = {}) => services.users.create({ tel: String(13900000000 + people++), userName: '小红', ...more })
beforeEach(() => {
  token = services.sessions.start(newUser())
})

/**
 * Reads `token` anew for each request, so a test changes the user of all later calls by assigning
 * another token.
 */
const call = (path: string, body?: object) => callsFrom(token, fetch)(path, body)

/**
 * The high limit keeps expected templates from falling off the first page. A test can still
 * replace it, because `body` is spread last.
 */
const search = async (body: object) => (await call('app/common/notLoginTmplMallListByPage', { limit: 100, ...body })).tmplResumeList

it('finds templates by job, industry, style and school', async () => {
  const names = async (keyWord: string) => (await search({ keyWord })).map((card: any) => card.name)
  expect(await names('后端开发')).toContain('后端开发工程师')
  expect(await names('通栏色带')).toContain('通栏色带')
  expect(await names('简约风格')).toContain('留白大字')
  expect(await names('电子商务')).not.toContain('通栏色带')
  expect(await names('武汉大学简历模板')).toContain('武汉大学简历模板')
  expect(await names('没有这种岗位')).toEqual([])
  // Neither 程序员 nor 幼师 occurs in the name that it has to find, so a search that merely compares
  // names would fail here.
  expect(await names('程序员')).toContain('前端开发工程师')
  expect(await names('幼师')).toContain('初中语文教师')
  expect(await names('厨师')).toContain('厨师长')
  expect(await names('英语老师')).toContain('初中语文教师')
  expect(await names('实习')).toContain('校招应届生')
  expect(await names('应届毕业生')).toContain('校招应届生')
  expect(await names('专科')).toEqual(['行政助理', '酒店前台'])
  expect((await names('中文简历'))[0]).toBe('后端开发工程师')
  // The exact list fixes the order as well as the hits: the job itself, then a related job, then a
  // school that has the word in its name.
  expect(await names('会计')).toEqual(['会计', '审计助理（事务所校招）', '上海立信会计金融学院简历模板'])

  const { quarterList } = await call('modulecases/tmplmalquarters/getQuarterInfo')
  // The id is looked up by its label, so the test doesn't depend on the numbers in the job table.
  const { jobId } = quarterList.find((one: any) => one.jobName === '技术')
  const technical = await search({ quarterid: jobId, lang: 0 })
  expect(technical.map((card: any) => card.jobName)).toContain('后端开发工程师')
  expect(technical.some((card: any) => card.lang !== 0 || card.jobName === '人事助理')).toBe(false)
})

it('a new resume takes over the style of its template, and the badge of its school', async () => {
  const { records } = (await call('app/tmplmall/queryUniversityTmplListByUniversityId?schoolId=3')).page
  // The samples in university templates never have a junior college diploma (大专, 3).
  const schools = records.map((card: any) => findResumeTemplate(card.tmplId)!.sample.info.education![0])
  expect(schools.some((school: any) => Number(school.educationBackground) === 3)).toBe(false)
  const [{ tmplId, styleId, schoolBadge }] = records
  const { id } = await call(`app/cv/addResume?tmplId=${tmplId}&lang=0`)
  expect(services.resumes.records.get(id)).toMatchObject({
    styleId,
    schoolBadge,
    schoolId: 3,
    tmplCateg: 1,
    lang: 0,
    tmplId,
  })
  // The personal data comes from the account and not from the sample. This user has no email or
  // city, so these fields are empty instead of showing those of the sample.
  expect(services.resumes.basic(id)).toMatchObject({ name: '小红', phone: `${13900000000 + people - 1}`, email: '', nowCityName: '' })
})

it.each([
  [{ identityType: 2, jobType: 1, preferenceJob: '厨师,店长', preferenceCity: '成都,重庆' }, '竹溪小院川菜馆', { expectJob: '厨师', applyStatus: 1, targetCityName: '成都、重庆' }],
  [{ identityType: 1, jobType: 2, preferenceJob: '会计', preferenceCity: '成都' }, '某内资会计师事务所', { expectJob: '会计', applyStatus: 2, targetCityName: '成都' }],
])('a template gets the sample nearest to the wanted job, and the user\'s own data: %j', async (preferences, company, basic) => {
  const user = newUser()
  // The wishes must be in the account before the resume is created, because the sample is chosen
  // at that moment. Of several wanted jobs the first one counts: 厨师,店长 becomes 厨师. Cities are all
  // kept, joined by 、.
  services.users.changeJobInfo(user, preferences as any)
  token = services.sessions.start(user)
  const { id } = await call('app/cv/addResume?tmplId=2&lang=0')
  // The company name shows which sample was taken, as both rows ask for the same template 2.
  expect(services.resumes.whole(services.resumes.records.get(id)!).info[0].practice[0].companyName).toBe(company)
  expect(services.resumes.basic(id)).toMatchObject(basic)
})

it.each([
  [2, '护士', 828],
  [1, '护士', 816],
  [2, '', 828],
  [1, '', 819],
])('people who look for work don\'t get a sample for university applications: %j %j', async (identityType, preferenceJob, tmplId) => {
  // Template 201 is the same in all rows, so differences come from the preferences alone. With 护士
  // as the wanted job, `identityType` 2 leads to sample 828 and 1 to 816. Without a wanted job,
  // the results are 828 and 819.
  const suited = services.catalogue.withBestSample(services.catalogue.get(201), { identityType, preferenceJob } as any)
  expect(suited.sample.tmplId).toBe(tmplId)
})

it('a template has both languages if its job has samples in both, and a sample\'s school isn\'t the user\'s own', async () => {
  const both = async (tmplId: number) => (await call(`app/modulecases/tmplresume/getTmplStyleCvChAndEn/${tmplId}`)).tmplResume
  // An id of 0 means that there is no sample in that language. The pair is the same from either
  // side: 884 is the English one itself and finds 876 as its Chinese partner.
  expect(await both(874)).toEqual({ tmplIdCh: 874, tmplIdEn: 0 })
  expect(await both(884)).toEqual({ tmplIdCh: 876, tmplIdEn: 884 })
  expect(await both(785)).toEqual({ tmplIdCh: 785, tmplIdEn: 816 })
  const { id } = await call('app/cv/addResume?tmplId=785&lang=0')
  const chosen = async () => {
    const { regionList } = await call('common/schoolinfo/getSchoolListByRegionAndProvince')
    const provinces = regionList.flatMap((region: any) => region.schoolInfoProvinceList)
    return provinces
      .flatMap((province: any) => province.schoolInfoList)
      .flatMap(({ schoolName, ifChoose }: any) => ifChoose ? schoolName : [])
  }
  // The resume already has a school from the sample, but it isn't marked as chosen. The mark
  // appears once the owner has entered a school.
  expect(await chosen()).toEqual([])
  const { education: [school] } = services.resumes.whole(services.resumes.records.get(id)!).info[0]
  await call('app/cv/updateCvEducationById', { id: school.id, schoolName: '武汉大学' })
  expect(await chosen()).toEqual(['武汉大学'])
})

it('changing the order of a sample doesn\'t improve the score', async () => {
  const { id } = await call('app/cv/addResume?tmplId=784&lang=0')
  const deducted = async () => (await call(`app/resume/cvaicheckadvicemodule/queryCheckAdviceByModule/${id}`)).fraction
  const before = await deducted()
  // The code is checked too, because a refused change would also leave the score as it was.
  expect((await call(`app/changeCvTmpl/785/${id}`)).code).toBe(0)
  expect(await deducted()).toBe(before)
})

it('another kind of resume replaces titles from a template, but none that the owner has chosen', async () => {
  const { id } = await call('app/cv/addResume?tmplId=785&lang=0')
  const chosen = { schoolyard: '志愿者经历', cert: '荣誉奖项', custom: '培训经历' }
  // Renames three sections as the owner would. The title of `practice` is left alone, so it still
  // belongs to the template and may change.
  for (const { id: row, resumeModule } of services.resumes.sections.find({ resumeId: id })) {
    if (resumeModule in chosen)
      await call('app/cv/updateResumeModule', { id: row, customModuleName: chosen[resumeModule as keyof typeof chosen] })
  }
  // The resume starts with 785 and returns to it after 788. So a title that came from a template
  // is replaced more than once, while the three chosen titles survive every change.
  for (const [tmplId, practice] of [[788, '工作经历'], [785, '实习经历'], [786, '实习工作经历']] as const) {
    await call(`app/changeCvTmpl/${tmplId}/${id}`)
    const titles = services.resumes.sections.find({ resumeId: id })
      .map(({ resumeModule, customModuleName }) => [resumeModule, customModuleName])
    expect(Object.fromEntries(titles)).toMatchObject({ ...chosen, practice })
  }
})

// With `identityType` 2, template 785 begins with 工作经历, although the test above gets 实习经历 from it
// for a user without that setting. The title must come back after a detour through the other
// template. The second row repeats this in English.
it.each([[785, 788], [816, 828]])('work stays first for people with a job, after another kind of resume and back: %j', async (tmplId, other) => {
  const user = newUser()
  services.users.changeJobInfo(user, { identityType: 2 })
  token = services.sessions.start(user)
  const { id } = await call(`app/cv/addResume?tmplId=${tmplId}&lang=0`)
  const first = () => services.resumes.sections.find({ resumeId: id }, { by: 'sort' })[0].customModuleName
  const before = first()
  await call(`app/changeCvTmpl/${other}/${id}`)
  await call(`app/changeCvTmpl/${tmplId}/${id}`)
  expect([before, first()]).toEqual(Array.from({ length: 2 }).fill(tmplId === 785 ? '工作经历' : 'WORK EXPERIENCE'))
})

it('employers never get sample text, whether a copy goes online or the resume itself', async () => {
  const { id } = await call('app/cv/addResume?tmplId=785&lang=0')
  const user = services.users.get(services.resumes.records.get(id)!.userId)!
  const [practice] = services.resumes.whole(services.resumes.records.get(id)!).info[0].practice
  // Only this entry is rewritten. The second job and the other sections keep their sample text,
  // which must be gone from the printed resume.
  await call('app/cv/updatePracticeExperience', { id: practice.id, companyName: '我的公司', jobDescription: '<p>我写的</p>' })
  const { id: copy } = await call(`app/copyCvReturnId/${id}`, {})
  // An unknown resume is refused with 404.
  expect((await call('app/user/perfectRecommentdInfo', { onlineCvId: 99_999 })).code).toBe(404)
  await call('app/user/perfectRecommentdInfo', { onlineCvId: id })
  expect(services.users.get(user.id)!.onlineCvId).toBe(id)
  for (const online of [copy, id]) {
    const { info: [info] } = services.resumes.toPrint(online, user).resume
    // Arrays must match in length here, so this also proves that the second job from the sample is
    // left out.
    expect(info.practice).toMatchObject([{ companyName: '我的公司', jobDescription: '<p>我写的</p>' }])
    expect([
      ...info.project,
      ...info.schoolyard,
      ...info.skillOrCert.flatMap(group => group.skillorcertInfoEntityList),
    ]).toEqual([])
  }
})

it('tells where employers don\'t get sample text, until the owner has written something else there', async () => {
  const { id } = await call('app/cv/addResume?tmplId=785&lang=0')
  const listsOf = (id: number) => services.resumes.whole(services.resumes.records.get(id)!).info[0]
  const [first, second] = listsOf(id).practice
  // Takes the first list item of the sample, to be mixed with a line of the owner's own in the
  // next step.
  const [sampleLine] = first.jobDescription!.match(/<li>.*?<\/li>/)!
  await call('app/cv/updatePracticeExperience', { id: first.id, companyName: '甲', jobDescription: `<ul>${sampleLine}<li>我写的</li></ul>` })
  await call('app/cv/updatePracticeExperience', { id: second.id, companyName: '乙', jobDescription: '<p>都是我写的</p>' })
  const { id: copy } = await call(`app/copyCvReturnId/${id}`, {})
  const withheld = async (id: number) =>
    (await call(`app/cv/getCvInfo?id=${id}`)).withheld.map(({ name }: { name: string }) => name)
  const others = ['外卖评价文本分析', '毕业季二手教材小程序', '学院迎新晚会', '校青年志愿者协会', '技能', '证书', '爱好']
  // 甲 still has one line from the sample, so its description is named. 乙 is written entirely by
  // the owner and isn't in the list.
  expect(await withheld(copy)).toEqual(['甲的描述', ...others])
  await call('app/cv/updatePracticeExperience', { id: listsOf(copy).practice[0].id, jobDescription: '<p>我写的</p><p>又一句</p>' })
  await call('app/cv/addProjectExperience', { resumeId: copy, projectName: '我的项目' })
  // The new description clears 甲, and the owner's first project clears the two sample projects at
  // the head of `others`. The remaining five names stay.
  expect(await withheld(copy)).toEqual(others.slice(2))
  // The call names the original resume, yet nothing is withheld in the copy afterwards either.
  await call('app/cv/removeSamples', { id })
  expect(await withheld(copy)).toEqual([])
})

it('a second resume starts with the data of the first one', async () => {
  const { id } = await call('app/cv/addResume?tmplId=784&lang=0')
  const { education: [school] } = services.resumes.whole(services.resumes.records.get(id)!).info[0]
  await call('app/cv/updateCvEducationById', { id: school.id, schoolName: '武汉大学', specialtyName: '法学', honor: '<p>我的奖学金</p>' })
  await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: id, name: '刘红', email: 'hong@mail.cn' })
  const { id: english } = await call('app/cv/addResume?tmplId=818')
  // The name is converted for the English resume. The test leaves open in which order its parts
  // are written.
  expect(services.resumes.basic(english)).toMatchObject({ name: expect.stringContaining('Hong'), email: 'hong@mail.cn' })
  const { education } = services.resumes.whole(services.resumes.records.get(english)!).info[0]
  expect(education).toMatchObject([{ schoolName: 'Wuhan University', specialtyName: 'Law' }])
  // The honours that the owner wrote in Chinese aren't carried over. The English resume has the
  // sample text there, still marked as borrowed.
  expect(education[0].honor).toBe(education[0].borrowedText)
})

it('a new online resume without a summary keeps the former one', () => {
  const { onlineResumes, resumes, users } = services
  const user = newUser()
  // Puts a new resume online that has nothing but this summary, and returns the summary as
  // printed. The user is read again each time, to include what the round before has changed. If
  // there were several summaries, `join` would put commas between them and the comparison would
  // fail.
  const replaceBy = (description: string) => {
    const resume = resumes.create(user, { ...emptySource(0), info: { personal: [{ description }] } })
    onlineResumes.putOnline(resume, users.get(user.id)!)
    return resumes.toPrint(resume.id, user).resume.info[0].personal.map(({ description }) => description).join()
  }
  const words = `<p>修过三千台手机。${'换屏，'.repeat(60)}</p>`
  // If the first resume becomes the online resume again, its summary isn't repeated.
  expect([words, '', words].map(replaceBy)).toEqual([words, words, words])
  // The summary in the account is kept, too. Lines with a placeholder (【】) stay in their resume, to be completed there.
  users.records.update(user.id, { personalAdvantage: '细心' })
  const all = `<p>细心</p>${words}`
  // The second resume has no summary of its own and gets 细心 and the long text, but not the line
  // with 【】. The third brings the long text itself, which still appears once.
  expect([`${words}<p>带过【多少人】</p>`, '', words].map(replaceBy)).toEqual([`${all}<p>带过【多少人】</p>`, all, all])
})

it('an online resume takes over nothing from another person\'s, which keeps its own summary', () => {
  const { onlineResumes, resumes, users } = services
  const user = users.create({ tel: '13800000999', ifLifeMember: 1 })
  const begin = (name: string, phone: string, more = {}) => {
    const { id } = resumes.create(user, { ...emptySource(0), basic: { name, phone, ...more } })
    onlineResumes.putOnline(resumes.records.get(id)!, users.get(user.id)!)
    return id
  }
  const father = begin('李建国', '13955550000', { headImg: 'a.png', gender: 1, birthday: '1973-05-01' })
  // This summary is in the account while the father's resume is online. When the mother's resume
  // replaces it, the text must leave the account and end up in the father's resume. Otherwise it
  // would describe the wrong person.
  users.records.update(user.id, { personalAdvantage: '开了二十年叉车' })
  const mother = begin('王秀英', '13966660000')
  expect(resumes.basic(mother)).toMatchObject({ headImg: '', gender: '', birthday: '' })
  expect(users.get(user.id)!.personalAdvantage).toBe('')
  expect(resumes.whole(resumes.records.get(father)!).info[0].personal).toMatchObject([{ description: '开了二十年叉车' }])
})

it('marks the sample texts in older resumes', () => {
  const sample = findSample(785)!
  const [first, second] = sample.info.practice!
  // Three cases: a sample entry with the owner's company name, an untouched one, and one that the
  // owner wrote alone. After marking, the first keeps its company but loses its description, the
  // second disappears, and the third stays whole.
  const practice = [{ ...first, companyName: '我的公司' }, second, { companyName: '自己写的', jobDescription: '<p>都是我写的</p>' }]
  const { id } = services.resumes.create(newUser(), { ...sample, info: { ...sample.info, practice } }, { tmplId: 785 })
  markBorrowed(services)
  const { info: [info] } = withoutBorrowed(services.resumes.whole(services.resumes.records.get(id)!))
  expect(info.practice.map(({ companyName, jobDescription }) => [companyName, jobDescription])).toEqual([['我的公司', ''], ['自己写的', '<p>都是我写的</p>']])
  expect(info.education).toEqual([])
})

it('refuses templates for members and a second free resume, whatever the app sends', async () => {
  const add = (tmplId: number) => call(`app/cv/addResume?tmplId=${tmplId}&lang=0`)
  expect((await add(13)).msg).toBe('此模板为会员专属模板,升级会员可使用')
  // The refused call before this one hasn't used up the free Chinese resume. A second Chinese one
  // is refused, but an English one is still possible.
  expect((await add(1)).code).toBe(0)
  expect((await add(784)).msg).toBe('普通用户可免费创建1份中文和1份英文简历,请升级会员')
  expect((await add(818)).code).toBe(0)
  token = services.sessions.start(newUser({ ifMember: 1, gmtEnd: '2099-01-01 00:00:00' }))
  expect((await add(13)).code).toBe(0)
})

it('counts likes, collections and uses once each', async () => {
  const detail = async () => (await call('app/common/getTmplResumeInfo?tmplId=785')).resume
  // Likes and uses are compared with their former values, because other tests on this server also
  // create resumes from template 785.
  const before = await detail()
  await call('app/common/giveLikeToTmpl', { tmplResumeId: 785 })
  await call('app/common/giveLikeToTmpl', { tmplResumeId: 785 })
  await call('app/common/collectToTmpl', { tmplResumeId: 785 })
  await call('app/cv/addResume?tmplId=785&lang=0')
  expect(await detail()).toMatchObject({
    ifLike: true,
    likeNum: before.likeNum + 1,
    ifCollection: true,
    collectNum: 1,
    useNum: before.useNum + 1,
  })
  await call('app/common/cancleLikeToTmpl?id=785')
  expect(await detail()).toMatchObject({ ifLike: false, likeNum: before.likeNum })
})

it('a custom university template needs a school name, and a picture that the user has uploaded', async () => {
  const save = (body: object) => call('app/upload/saveUniversityTmplTemp', body)
  const png = Buffer.from('89504e470d0a1a0a', 'hex')
  const form = new FormData()
  form.set('file', new File([png], 'campus.png'))
  // Calls `fetch` directly, because the body is a form with a file. The token therefore has to be
  // set by hand.
  const uploaded = await fetch(new Request('http://localhost/halvorin/app/upload/uploadUniversityBg', { method: 'POST', headers: { token }, body: form }))
  // The upload and the saving call use different names for the two pictures, so they are renamed
  // here.
  const { universityBg1: universityTmplBg1, universityBg2: universityTmplBg2 } = await uploaded.json()
  const made = { schoolName: '云上学院', universityMotto: '求真', universityTmplBg1, universityTmplBg2 }
  expect((await save({ ...made, schoolName: ' ' })).msg).toBe('请先输入学校名称')
  const { universityTmplTemp: { id } } = await save(made)
  expect((await call(`app/tmplmall/getCustomTmplInfo?id=${id}`)).universityTmplTemp).toEqual({ id, ...made })
  token = services.sessions.start(newUser())
  // The request is the same as the one that worked before, but the pictures belong to another
  // user.
  expect((await save(made)).msg).toBe('请先添加背景图片')
})

it('a deleted resume can\'t become a sample, whether its owner or a new online resume has deleted it', async () => {
  const offered = async () => {
    const { id } = await call('app/cv/addResume?lang=0')
    const offer = { id, resumeName: '简历模板', expectIndustry: '餐饮', expectJob: '厨师', school: '武汉大学' }
    await call('app/modulecases/tmplresume/applyBigCowCv', offer)
    return id
  }
  const waiting = () => services.desk.queues.find(({ title }) => title === '大牛简历申请')!.waiting().length
  await call('app/cv/updateResumeEntity', { id: await offered(), delFlag: 0 })
  expect(waiting()).toBe(0)
  // Going online doesn't withdraw an offer, so one is waiting. After that, another resume is
  // copied; the copy takes the place of the online one, and the offer goes with it.
  await call('app/user/perfectRecommentdInfo', { onlineCvId: await offered() })
  expect(waiting()).toBe(1)
  const { id } = await call('app/cv/addResume?lang=0')
  await call(`app/copyCvReturnId/${id}`, {})
  expect(waiting()).toBe(0)
})
