/*
 * Tests career plans and the encyclopedia from the pages down to the server's records. `given`
 * prepares data through the services before a page opens. The tests then tap through the app or
 * post requests directly, and read the records again to see what was stored. `exploreSubjects`
 * builds on `startPlan`, so both work with the same resume, interest test and plan. Lost and
 * delayed responses imitate a bad connection: the server may have done its work although the page
 * doesn't know it yet.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { subjectKinds } from '@domain/career/subjects'
import { identityTypes } from '@domain/people/identityTypes'
import { subjectNamed } from '@server/services/career/library'
import { emptySource } from '@server/services/resumes/resumes'
import { change as forgetSamplesMajors } from '@server/steps/621-samplesMajors'
import { change as knowDirections } from '@server/steps/655-directions'
import { expect, it } from 'vitest'
import { http } from '@/common/service'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { takeInterestTest, takeSubjectTest } from '../../../tests/careerPlans'
import { openApp, student } from '../../../tests/kit'
import { withOnlineResume } from '../../../tests/onlineResume'

/**
 * The client picks this id. `startPlan` stores the plan under it, and the tests repeat it in
 * addresses and requests.
 */
const careerId = 'a-plan-from-this-device'

/** Creates a short resume, an interest test, and a plan that doesn't use them yet. */
function startPlan(services: Services, user?: User) {
  // The resume created here is the one with id 1 that the helpers and tests refer to.
  withOnlineResume()(services, user!)
  const { entries, records } = services.resumes
  entries.remove({ resumeId: 1, section: ['practice', 'project', 'schoolyard'] })
  // The score of 70 is written by hand and is too high for the shortened resume. The first test
  // needs this difference to see that the score is calculated again.
  records.update(1, { ranking: 70, ifOnline: 0 })
  takeInterestTest(services, user!, 'interests-of-mine')
  services.careerPlans.start(user!, careerId)
}

/** Completes the steps of the plan before the goals. */
function exploreSubjects(services: Services, user?: User) {
  startPlan(services, user)
  const plan = services.careerPlans.get(careerId, user!)
  // This skips the pages for resume and interests by writing their results straight into the plan.
  // Both ids belong to records that `startPlan` has created.
  services.careerPlans.change(plan, { cvId: 1, cvSc: 70, personalityId: 'interests-of-mine', personalityResult: 'S' })
  // The keys are named like the fields of `updateCareerUserInfo`, so a test can spread the result
  // into that request.
  return {
    linkMajorLinkId: takeSubjectTest(services, careerId, user!, 1, '历史学'),
    linkIndustryLinkId: takeSubjectTest(services, careerId, user!, 2, '图书出版'),
    linkJobLinkId: takeSubjectTest(services, careerId, user!, 3, '图书编辑'),
  }
}

it('the first steps are a resume, interests and a major, and the plan can be continued later', async () => {
  // The other resume has a score of 90. The plan must end up with the score of the resume that is
  // tapped, not with the better one.
  const app = await openApp('/pages/career/index', { as: student, at: '2023-03-02T10:00:00', given: (services, user) => {
    startPlan(services, user)
    services.resumes.create(user!, emptySource(0), { resumeName: '另一份简历', ranking: 90 })
  } })
  // Reads the plan anew on each call, so later checks see what the server has stored by then.
  const plan = () => app.services.careerPlans.get(careerId, app.user)
  await app.tap('开始规划')
  await app.sees('你有1份规划还没做完')
  await app.tap('查看规划')
  await app.tap('继续规划')
  await app.at('pages/career/cv')
  // Neither the button nor the jump to the next step may pass this page before a resume is chosen.
  await app.tap('下一步')
  await app.sees('请先选择一份简历！')
  await app.tap('兴趣')
  await app.sees('请先完成个人简历评估！')
  await app.tap('未命名的简历')
  await app.tap('下一步')
  // Choosing the resume updates its score, which was stored as 70.
  const { ranking } = app.services.resumes.records.get(1)!
  expect(ranking).toBeLessThan(70)
  await app.sees(`这份简历现在${ranking}分`)
  await app.tap('先继续')
  await app.tap('测试于')
  // The first attempt ends with a network message. The second tap sends the same change again, and
  // must lead on as if nothing had happened.
  app.loseResponse('updateCareerUserInfo')
  await app.tap('下一步')
  await app.sees('网络')
  await app.tap('下一步')
  await app.at('pages/career/major')
  expect(plan()).toMatchObject({ cvSc: ranking, personalityId: 'interests-of-mine' })

  // The major is from the resume.
  const [major] = app.services.careerPlans.tests.find({ careerId })
  await app.tap('认知测试')
  await app.sees('第1题，共10题')
  const { questions } = app.services.careerPlans.tests.get(major.id)!
  // `right` counts from 1, so `right - 1` is the index of the right option. These are the four
  // right answers of the final result.
  for (const { options, right, question } of questions.slice(0, 4)) {
    await app.sees(question)
    await app.tap(options[right - 1])
  }
  await app.sees('第5题')
  // Leaves the test in the middle. It must go on at question 5, with the first four answers kept.
  void openPage('/pages/career/myCareer')
  await app.tap('继续规划')
  await app.tap('接着测')
  await app.sees('第5题')
  for (const { options, right, question } of questions.slice(4, 9)) {
    await app.sees(question)
    // Taps the option after the right one, which is always wrong. If `right` is 2, index 2 is the
    // third option; if it is 4, the index wraps round to 0.
    await app.tap(options[right % 4])
  }
  // Going back while the last answer is being sent doesn't submit the test.
  const [last] = questions.slice(-1)
  await app.sees(last.question)
  const late = app.delayResponses('chooseThisAnswer')
  await app.tap(last.options[last.right % 4])
  // The answer is kept on the device under the number of its question. Waiting for it makes sure
  // that the tap has been handled before the test goes back.
  await expect.poll(() => storage.get(`answers.subject.${major.id}`)).toHaveProperty('10')
  await app.tap('上一题')
  app.delayResponses('')
  late.forEach(come => come())
  // The status is 0 already, so polling for it would pass at once. A fixed wait gives a wrong
  // submission the time to show up.
  await new Promise(handedIn => setTimeout(handedIn, 300))
  expect(app.services.careerPlans.tests.get(major.id)!.testStatus).toBe(0)
  await app.tap('下一题')
  app.loseResponse('updateAnswerOver', 1)
  await app.tap('完成')
  // The server has closed the test, but the page has lost the reply.
  await expect.poll(() => app.services.careerPlans.tests.get(major.id)!.testStatus).toBe(1)
  // This right answer comes after the test was closed and must not count. Four right answers, five
  // wrong ones and the wrong tenth still give 4.
  await app.tap(last.options[last.right - 1])
  await app.sees('十题答对4题')
  expect(plan()).toMatchObject({ ifMajorExplore: 1, status: 0 })
})

it('a school and a major from the sample texts of a resume are ignored', async () => {
  // The page doesn't matter here, as the test only sends requests.
  const app = await openApp('/pages/index/index', { as: student, given: startPlan })
  const { careerPlans, resumes } = app.services
  const choose = () => http.post('app/career/updateCareerUserInfoFromCv', { id: careerId, cvId: 1 })
  const [{ id, specialtyName }] = resumes.entries.find({ resumeId: 1, section: 'education' })
  // `borrowed` marks an entry whose text comes from a sample.
  resumes.entries.update(id, { borrowed: 1 })
  const majors = () => careerPlans.tests.count({ careerId })
  await choose()
  expect(majors()).toBe(0)
  // The school can change, and its major can be added later.
  resumes.entries.update(id, { borrowed: 0, specialtyName: '', schoolName: '另一所大学' })
  // The entry is the user's own now, but it has no major yet. When the major is filled in and the
  // resume is chosen again, there must be one record, not two.
  await choose()
  resumes.entries.update(id, { specialtyName, schoolName: '临江大学' })
  await choose()
  // The migration runs on a major of the user's own first, and has to keep it.
  forgetSamplesMajors(app.services)
  expect(majors()).toBe(1)
  expect(careerPlans.tests.first({ careerId })!.linkName).toBe(specialtyName)
  // The migration removes majors that come from sample texts.
  resumes.entries.update(id, { borrowed: 1 })
  forgetSamplesMajors(app.services)
  expect(majors()).toBe(0)
})

it('students of a partner school needn\'t type their school and major', async () => {
  const app = await openApp('/pages/index/index', { as: student, given: (services, user) => {
    startPlan(services, user)
    services.resumes.entries.update(services.resumes.entries.first({ section: 'education' })!.id, { borrowed: 1 })
    // Links the school's list of students to this account. The sample entry above adds no major,
    // so the one expected below can only come from that list.
    const { id } = services.schoolStudents.records.first({ userName: '罗嘉穗' })!
    services.schoolStudents.records.update(id, { userId: user!.id })
  } })
  await http.post('app/career/updateCareerUserInfoFromCv', { id: careerId, cvId: 1 })
  const majors = () => app.services.careerPlans.tests.find({ careerId })
  const { schoolName } = app.services.store.records('partnerSchool').get(1)!
  expect(majors()).toMatchObject([{ schoolName, linkName: '软件工程' }])
  // Choosing the resume once more keeps the user's changes.
  await http.post('career/careerquestiontest/editMajorInfo', { id: majors()[0].id, linkName: '网络工程' })
  // The name was edited to 网络工程. If the choice wrote the school's data again, it would return to
  // 软件工程.
  await http.post('app/career/updateCareerUserInfoFromCv', { id: careerId, cvId: 1 })
  expect(majors()).toMatchObject([{ schoolName, linkName: '网络工程' }])
  // The resume only has an earlier school.
  const { careerPlans, resumes } = app.services
  // Starts again without majors, so the next choice has to add both the one from the resume and
  // the one from the school.
  careerPlans.tests.remove({ careerId })
  const earlier = { schoolName: '另一所大学', specialtyName: '历史学', endTime: '2020-06', borrowed: 0 } as const
  resumes.entries.update(resumes.entries.first({ section: 'education' })!.id, earlier)
  await http.post('app/career/updateCareerUserInfoFromCv', { id: careerId, cvId: 1 })
  expect(majors()).toMatchObject([{ linkName: '历史学' }, { schoolName, linkName: '软件工程' }])
  // Employed users have left the school in their account, so only the major from the resume is added.
  careerPlans.tests.remove({ careerId })
  app.services.users.changeJobInfo(app.user, { identityType: identityTypes.employed })
  await http.post('app/career/updateCareerUserInfoFromCv', { id: careerId, cvId: 1 })
  expect(majors()).toMatchObject([{ linkName: '历史学' }])

  void openPage('/pages/career/major', { careerId })
  await app.tap('再添加一个')
  // The form for another major still shows the school of the account, though choosing the resume
  // didn't add it.
  await app.sees(app.services.users.get(app.user.id)!.schoolName)
})

it('a major with an addition in brackets is found in the table', async () => {
  const app = await openApp(`/pages/career/major?careerId=${careerId}`, { as: student, given: (services, user) => {
    startPlan(services, user)
    const major = { schoolName: '临江师范大学', linkName: '汉语言文学（师范）', identity: 1, educationBackground: 4, graduationDate: '' } as const
    const { id } = services.subjectTests.addMajor(services.careerPlans.get(careerId, user!), major)
    services.careerPlans.tests.update(id, { linkId: 0 })
    knowDirections(services)
  } })
  // The record had `linkId` 0 before the migration ran. The questions must open nevertheless,
  // under the full name with its brackets.
  await app.tap('认知测试')
  await app.sees('汉语言文学（师范）')
  await app.sees('第1题，共10题')
  // Starting the test must use the existing record and not add a second one.
  expect(app.services.careerPlans.tests.count({ careerId })).toBe(1)

  // A retry with changes updates the same major. A different degree creates another major.
  const major = { careerId, schoolName: '临江大学', linkName: '法学', graduationDate: '' }
  // The first request leaves the degree open and the second one fills it in, so both mean one
  // record. With the major from above that makes 2, and the degree 5 instead of 4 makes 3.
  await http.post('career/careerquestiontest/addNewMajor', { ...major, identity: 0, educationBackground: '' })
  await http.post('career/careerquestiontest/addNewMajor', { ...major, identity: 1, educationBackground: 4 })
  expect(app.services.careerPlans.tests.count({ careerId })).toBe(2)
  await http.post('career/careerquestiontest/addNewMajor', { ...major, identity: 1, educationBackground: 5 })
  expect(app.services.careerPlans.tests.count({ careerId })).toBe(3)
})

it('the interest test can be taken in the plan, and continued later', async () => {
  const app = await openApp(`/pages/career/interest?careerId=${careerId}`, {
    as: student,
    given: ({ careerPlans }, user) => void careerPlans.start(user!, careerId),
  })
  const test = () => app.services.personalityTests.records.first({ userId: app.user.id })!
  await app.tap('开始测评')
  await app.sees('第1题，共91题')
  // Puts the test near its end: questions 1 to 89 are answered except the third, whose index is 2.
  // Questions 90 and 91 are still to come.
  app.services.personalityTests.records.update(test().id, {
    answers: (Array.from({ length: 89 }).fill(2) as number[]).with(2, 0),
    answerIndex: 90,
  })
  void openPage('/pages/career/interest', { careerId })
  await app.tap('开始测评')
  await app.tap('接着答')
  await app.sees('第90题，共91题')
  // Skips question 90, so that 3 and 90 are both open when the last question is answered.
  await app.tap('下一题')
  await app.sees('第91题，共91题')
  const late = app.delayResponses('updateAnswerIndex')
  await app.tap('很符合')
  // A question that the user skips twice is asked after the others.
  await app.sees('第3题还没有作答')
  // Skipping question 3 again leads to 90, the other open one. Only after that is answered does
  // question 3 come back.
  await app.tap('下一题')
  await app.sees('第90题，共91题')
  await expect.poll(() => late.length).toBe(1)
  // Set before the last answers, because answering the final open question submits the test
  // without a further tap.
  app.loseResponse('updateAnswerOverFromCareer', 1)
  await app.tap('很符合')
  await app.sees('第3题，共91题')
  await app.tap('很符合')
  // Questions 90 and 3 were answered while the reply for an earlier save was held back. Their
  // answers must be on the device before that reply is let through.
  await expect.poll(() => storage.get(`answers.personality.${test().key}`)).toHaveProperty('3')
  app.delayResponses('')
  late[0]()
  await expect.poll(() => test().status).toBe(1)
  // A retry doesn't need to go through the questions again.
  await app.tap('完成')
  await app.at('pages/career/interestComplete')
  // The plan takes up the finished test by its key, although the first reply to the submission was
  // lost.
  expect(app.services.careerPlans.get(careerId, app.user).personalityId).toBe(test().key)
})

it('goals are chosen from tests, other jobs are suggested, and the last questions complete the plan', async () => {
  const app = await openApp(`/pages/career/goal?careerId=${careerId}`, { as: student, at: '2026-03-02T10:00:00', given: exploreSubjects })
  await app.tap('确定目标')
  await app.sees('也可以看看')
  // While changing the goals, users can visit other pages.
  await app.tap('重新选择')
  await app.tap('职位')
  await app.at('pages/career/job')
  await app.tap('返回')
  await app.tap('确定目标')
  await app.sees('也可以看看')
  const plan = () => app.services.careerPlans.get(careerId, app.user)
  await app.tap('下一步')
  // One of the two answers isn't enough: the first attempt to submit asks for the other.
  await app.type('为什么选这个目标？', '想把老书重新做给人看')
  await app.tap('提交')
  await app.sees('请补充为了实现当前职业目标你所做的简历以外的努力！')
  await app.type('简历以外，你为它做过什么？', '校对了两本校史')
  await app.tap('提交')
  await app.sees('做完了，看看报告')
  expect(plan()).toMatchObject({ status: 1, ifSkipSupp: 1, linkJobName: '图书编辑', linkJobSc: 70 })
  // Skipping the questions later keeps the answers.
  await app.tap('返回')
  // With both questions answered there is nothing to skip. The button comes back as soon as one of
  // the fields is emptied.
  await app.misses('跳过')
  await app.type('为什么选这个目标？', '')
  await app.tap('跳过')
  await expect.poll(plan).toMatchObject({ ifSkipSupp: -1, suppEffort: '校对了两本校史' })
})

it('clients can\'t set scores, take more than three tests of a kind, or use another user\'s plan', async () => {
  // Filled by `given` while the app opens, and needed later for requests with valid goals.
  let goals = {}
  const app = await openApp('/pages/career/index', { as: student, given: (services, user) => goals = exploreSubjects(services, user) })
  const start = (name: string) => {
    const { kind, id } = subjectNamed(subjectKinds.job, name)!
    return http.post('career/careerquestiontest/startAnswer', { id: 0, careerId, linkType: kind, linkId: id })
  }
  await expect(start('图书编辑')).rejects.toThrow('当前职位已完成认知测试')
  // Together with 图书编辑 from `exploreSubjects`, these two reach the limit of three jobs, so 律师
  // would be the fourth.
  takeSubjectTest(app.services, careerId, app.user, 3, '护士')
  takeSubjectTest(app.services, careerId, app.user, 3, '会计')
  await expect(start('律师')).rejects.toThrow('最多测试 3 个不同职位')

  // The goals in this request are valid, so it succeeds. The server ignores the score of 100 and
  // the status, and keeps the 70 of the test.
  await http.post('app/career/updateCareerUserInfo', { id: careerId, ...goals, linkJobSc: 100, status: 3 } as any)
  expect(app.services.careerPlans.get(careerId, app.user)).toMatchObject({ status: 0, linkJobSc: 70 })

  const stranger = app.services.users.create({ tel: '13900000000' })
  app.services.careerPlans.start(stranger, 'a-plan-of-somebody-else')
  const theirs = takeSubjectTest(app.services, 'a-plan-of-somebody-else', stranger, 3, '护士')
  const asked = [
    http.get('app/career/getCareerInfoById', { id: 'a-plan-of-somebody-else' }),
    http.get('career/careerquestiontest/getCareerQuestionById', { id: theirs }),
    http.post('app/career/updateCareerUserInfo', { id: 'a-plan-of-somebody-else', ifSkipSupp: -1 }),
    http.post('career/careerquestiontestrecords/chooseThisAnswer', { linkId: theirs, questionId: 1, userAnswerId: 1 }),
  ]
  // `allSettled` lets each refusal be checked by itself. If a request succeeded, it would have no
  // `reason`, and the check would fail.
  for (const answer of await Promise.allSettled(asked))
    expect(String((answer as PromiseRejectedResult).reason)).toContain('内容不存在')
  // The plan is the user's own here, but the job test belongs to the stranger. The later key
  // replaces the one from `goals`.
  await expect(http.post('app/career/updateCareerUserInfo', { id: careerId, ...goals, linkJobLinkId: theirs })).rejects.toThrow('请选择职位目标')
})

it('a plan as homework is only for students of the school, once each', async () => {
  const app = await openApp('/pages/index/index', { as: student })
  const homework = app.services.store.records('personalityHomework').first({ linkId: 3 })!
  // Without a connection, it isn't known yet whether the user is a student.
  app.disconnect()
  void openPage('/pages/career/index', { linkId: homework.id })
  await app.sees('网络不给力')
  app.reconnect()
  await app.tap('开始规划')
  // The server refuses as well, so calling it directly doesn't get round the form for name and
  // student number.
  await expect(http.post('app/career/startNewTest', { id: careerId, linkShareId: homework.id })).rejects.toThrow('你不在这次作业的范围里')
  await app.type('姓名', '罗嘉穗')
  await app.type('学号', '2024040217')
  await app.tap('确认')
  await app.sees('验证成功，开始测评！')
  await app.tap('开始规划')
  await app.at('pages/career/cv')
  const [plan] = app.services.careerPlans.plans.find({ userId: app.user.id })
  // The user is asked only once whether to continue the plan.
  void openPage('/pages/career/index', { linkId: homework.id })
  await app.tap('接着做')
  await app.at('pages/career/cv')
  // Back on the same page, the button leads straight into the plan without asking again.
  await app.tap('返回')
  await app.tap('开始规划')
  await app.at('pages/career/cv')
  // Another device continues the same plan.
  expect(await http.post('app/career/startNewTest', { id: careerId, linkShareId: homework.id })).toMatchObject({ id: plan.key })
  // Marks the plan as finished directly in the records, which is enough for the server to refuse
  // another start.
  app.services.careerPlans.plans.update(plan.id, { status: 1, ifSkipSupp: -1 })
  await expect(http.post('app/career/startNewTest', { id: careerId, linkShareId: homework.id })).rejects.toThrow('作业已经提交')
  // A plan returns to this status if its resume is deleted. The homework still counts as submitted.
  app.services.careerPlans.plans.update(plan.id, { status: 0 })
  // Reads the list of homework that the staff's desk shows, where the student has to appear with
  // name, class and state.
  const [{ table }] = app.services.desk.queues.find(({ title }) => title === '学校布置的作业')!.waiting({ id: homework.id })
  expect(table!.rows().join()).toContain('罗嘉穗,软件工程2402班,已提交')
})

it('guests can read the encyclopedia, but must sign in to search it', async () => {
  const guest = await openApp('/pages/wiki/jobChoose')
  await guest.tap('医疗健康')
  await guest.tap('护理与康复')
  await guest.tap('护士')
  await guest.sees('三班倒')
  await guest.tap('护理学')
  await guest.at('pages/wiki/majorInfo')
  await guest.sees('主要课程')
  void openPage('/pages/wiki/industryChoose')
  // Reading needs no account, but typing into the search field already leads to the login page.
  await guest.type('搜索行业名称', '云计')
  await guest.at('pages/user/login/login')

  const app = await openApp('/pages/wiki/industryChoose', { as: student })
  await app.type('搜索行业名称', '云计')
  await app.tap('云计算')
  await app.sees('切成小块出租')
  // The searches also find industries and majors by everyday words.
  void openPage('/pages/wiki/industryChoose')
  await app.type('搜索行业名称', '芯片')
  await app.sees('半导体与集成电路')
  void openPage('/pages/wiki/majorChoose')
  await app.type('搜索专业名称', '幼师')
  await app.sees('学前教育')
  // The 搜索 key of the keyboard doesn't choose a result.
  await app.type('搜索专业名称', '学前教育')
  // Splitting gives one part more than there are matches, so 3 means that the name is on the page
  // twice. The results have arrived by then.
  await expect.poll(() => document.body.textContent!.split('学前教育').length).toBe(3)
  document.querySelector('[placeholder=搜索专业名称]')!.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
  // The page is right from the start, so the check needs a pause in which a wrong navigation could
  // happen.
  await new Promise(drawn => setTimeout(drawn, 200))
  await app.at('pages/wiki/majorChoose')
  void openPage('/pages/wiki/jobChoose')
  await app.type('搜索职位名称', '首席营')
  await app.tap('首席营销官')
  // A job without an article still has a page, which says so instead of failing.
  await app.sees('还没有专门的介绍')
})
