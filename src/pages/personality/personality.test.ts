/*
 * Drives the personality test pages by the labels a user sees, then compares the screen with the
 * server's records in app.services. `given` prepares those records with the services and the
 * signed-in user. A test runs from answering through submission, which is marked by status 1, to
 * unlocking and the report. Several steps change records behind an open page or lose a response,
 * because the pages must cope with a server that has moved on. Answers reach the server some time
 * after the tap, hence the polling.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { setTimeout } from 'node:timers/promises'
import mbtiQuestions from '@domain/personality/content/mbtiQuestions.json'
import { hashed } from '@server/services/people/passwords'
import { expect, it } from 'vitest'
import { http } from '@/common/service'
import { dialogs } from '@/platform/dialogs'
import { Refused } from '@/platform/errors'
import { closeAndBack, openPage } from '@/platform/pages'
import { captchaPosition, codeTo } from '../../../tests/codes'
import { openApp, student } from '../../../tests/kit'

/**
 * Doubles as the testId in page addresses and requests; records.update needs the id of the record
 * instead.
 */
const key = 'a-test-from-this-device'

/** Creates a test whose first questions are answered, but without the number of the current one. */
function answerTest(linkId: 1 | 2, answered: number) {
  // Returning a function lets the result be called inside `given` with its two arguments. fill(1)
  // gives each answered question the value 1: with answered = 91, indexes 0 to 90 are filled and
  // question 92 is the first open one.
  return ({ personalityTests }: Services, user?: User) => {
    const test = personalityTests.start(user!, key, linkId)
    personalityTests.records.update(test.id, { answers: Array.from({ length: answered }).fill(1) as number[] })
  }
}

it('a test is continued at the same question, and its report must be unlocked', async () => {
  const app = await openApp('/pages/personality/info', {
    as: { ...student, ifLifeMember: 1, personalityNum: 1 },
    at: '2026-03-02T10:00:00',
    given(services, user) {
      answerTest(1, 91)(services, user)
      // A second test under another key, already submitted, makes the page mention the locked
      // report before it offers to continue the unfinished one.
      services.personalityTests.records.update(services.personalityTests.start(user!, 'an-older-one', 1).id, { status: 1 })
    },
  })
  await app.tap('开始测评')
  await app.sees('有报告还没解锁')
  await app.tap('重新测一次')
  await app.tap('接着答')
  await app.sees('第92题，共93题')
  app.disconnect()
  await app.tap(mbtiQuestions[91].options[0].text)
  await app.tap('上一题')
  await app.sees('第93题，共93题')
  await app.sees('答案已存在本机')
  // The user closes the app, and opens it again.
  app.reconnect()
  await app.reload()
  // The answer tapped offline reaches the server after the reload without another tap. Index 91 is
  // question 92, and its first option counts as 1.
  await expect.poll(() => app.services.personalityTests.records.first({ key })!.answers[91]).toBe(1)
  await app.tap(mbtiQuestions[92].options[0].text)
  await app.sees('最后一步，说说你的目标')
  await app.tap('返回检查答案')
  await app.tap('完成')
  await app.sees('最后一步，说说你的目标')
  await app.reload()
  await app.tap('提交，生成报告')
  await app.sees('补充目标职业，目标岗位，工作经验，求职简历结果更精准')
  await app.tap('直接提交')
  await app.at('pages/personality/pay')

  // The locked report can't be read.
  await expect(http.get('app/personality/getMbtiReportInfo', { testId: key })).rejects.toBeInstanceOf(Refused)
  await app.tap('会员免费解锁，还有1次')
  await app.at('pages/personality/mbtiReport')
  const { result } = app.services.personalityTests.records.first({ key })!
  await app.sees(result)
  await app.sees('目标岗位可行性分析')
  // Unlocking as a member used up the one free report: 1 - 1 = 0.
  expect(app.services.users.get(app.user.id)!.personalityNum).toBe(0)

  const stranger = app.services.users.create({ tel: '13900000000' })
  // Even an unlocked report stays with its owner: another user gets the message for content that
  // doesn't exist.
  expect(() => app.services.personalityTests.getUnlocked(key, stranger)).toThrow('内容不存在')
})

it('a report has the price of its version, and is listed among the user\'s reports', async () => {
  const app = await openApp('/pages/personality/index', { as: student, given(services, user) {
    // linkId 2 leads to the hollandReport page and costs ¥20, against ¥18 for linkId 1 in the
    // tests below.
    answerTest(2, 91)(services, user)
    services.personalityTests.submit(services.personalityTests.get(key, user!), user!, {
      largeModelId: 2,
      industryId: 0,
      industryName: '',
      jobId: 0,
      jobName: '产品经理',
      workYear: '在校生',
      cvId: 0,
    })
  } })
  await app.tap('我的报告')
  await app.tap('立即解锁')
  await app.sees('暂无可用')
  await app.sees('¥20')
  await app.tap('解锁报告')
  await app.tap('确认支付')
  await app.at('pages/personality/hollandReport')
  await app.sees('六种兴趣的得分')
  // Once the report is unlocked, another order for it is rejected, so that nobody pays twice.
  await expect(http.post('app/member/createMemberOrder', { outTradeNo: '1', orderType: 3, goodsId: 2, linkId: key })).rejects.toThrow('报告已经解锁')
})

it('the page for unlocking opens if the test was submitted on another device, or refunded', async () => {
  const app = await openApp(`/pages/personality/mbti?testId=${key}&ended=1`, { as: student, given(services, user) {
    answerTest(1, 93)(services, user)
    services.users.changeJobInfo(user!, { preferenceIndustry: '中小学教育,职业教育' })
  } })
  await app.sees('最后一步，说说你的目标')
  await app.sees('教育与科研')
  const { personalityTests } = app.services
  const test = personalityTests.get(key, app.user)
  // Changes the record while the page still shows the last step, as a submission elsewhere would.
  // Tapping submit must then lead to the price instead of failing.
  personalityTests.records.update(test.id, { status: 1, result: 'ESTJ' })
  await app.tap('提交，生成报告')
  await app.tap('直接提交')
  await app.sees('¥18')
  // The open page still offers the report for sale, but the tap has to notice the unlocking and go
  // to the report without a payment.
  personalityTests.unlock(test)
  await app.tap('解锁报告')
  await app.at('pages/personality/mbtiReport')
  personalityTests.lock(test)
  await app.reload()
  await app.sees('解锁你的报告')
})

it('two taps create only one test, and 重新开始 creates another', async () => {
  const app = await openApp('/pages/personality/info', { as: student })
  // A function, since each check needs the records as they are at that moment.
  const tests = () => app.services.personalityTests.records.find({ userId: app.user.id })
  await app.tap('开始测评')
  // Tapped again before the first question is awaited: both taps must end in the same record.
  await app.tap('开始测评')
  await app.sees('第1题，共93题')
  const [first, ...others] = tests()
  expect(others).toEqual([])
  // Not awaited, because leaving waits for the dialog that the next tap answers.
  void closeAndBack()
  await app.tap('退出')
  await app.tap('开始测评')
  app.loseResponse('startNewTest')
  await app.tap('重新开始')
  await app.sees('网络不给力')
  await app.tap('开始测评')
  await app.tap('接着答')
  await app.sees('第1题，共93题')
  // Exactly one record with a different key is left: restarting replaced the unfinished test, and
  // starting again after the lost response continued the new one.
  expect(tests()).toEqual([expect.not.objectContaining({ key: first.key })])
  app.services.personalityTests.records.update(tests()[0].id, { status: 1 })
  void closeAndBack()
  await app.tap('退出')
  await app.tap('开始测评')
  await app.tap('重新测一次')
  await app.sees('第1题，共93题')
})

it('homework is only for students of the school, once each', async () => {
  const app = await openApp('/pages/personality/info?linkId=1', { as: student })
  await app.type('姓名', '罗嘉穗')
  await app.type('学号', '2024040229')
  await app.tap('确认')
  await app.sees('姓名与学号不一致，请核对后重试')
  // The dialog for the student number appears again when the user starts the test.
  await closeAndBack()
  await app.tap('开始测评')
  // Only the number is corrected, so the dialog must still hold the right name for the two to
  // match.
  await app.type('学号', '2024040217')
  await app.tap('确认')
  await app.sees('验证成功，开始测评！')
  await app.sees('报告由学校付费')
  await app.tap('开始测评')
  await app.tap(mbtiQuestions[0].options[0].text)
  await app.sees('第2题，共93题')
  await app.tap(mbtiQuestions[1].options[0].text)
  await app.sees('第3题，共93题')
  // The test continues at the current question, even if that is answered.
  await expect.poll(() => app.services.personalityTests.records.first({ userId: app.user.id })!.answerIndex).toBe(3)
  // answerIndex counts from 1 like the number on the screen: 3 is question 3, at index 2 of the
  // questions. Going back makes question 2 the current one, and the test resumes there.
  await app.tap('上一题')
  void closeAndBack()
  await app.tap('退出')
  await app.tap('开始测评')
  await app.sees('第2题，共93题')
  const [test] = app.services.personalityTests.records.find({ userId: app.user.id })
  app.services.personalityTests.records.update(test.id, { status: 1 })
  void openPage('/pages/personality/info', { linkId: 1 })
  await app.sees('作业已经提交')
  const [{ table }] = app.services.desk.queues.find(({ title }) => title === '学校布置的作业')!.waiting({ id: 1 })
  expect(table!.rows().filter(row => row.includes('已提交'))).toEqual([['2024040217', '罗嘉穗', expect.anything(), '已提交']])
})

it('notes on homework are shown after signing in', async () => {
  const app = await openApp('/pages/personality/info?linkId=1')
  const { schoolStudents } = app.services
  const schoolStudent = schoolStudents.records.first({ studentId: '2024040217' })!
  schoolStudents.records.update(schoolStudent.id, { firstPwd: '', pwd: await hashed('maple7leaf') })
  await app.at('pages/school/login')
  await app.type('请输入学号', schoolStudent.studentId)
  await app.type('请输入密码', 'maple7leaf')
  await app.tap('登录')
  await app.tap('同意并继续')
  await app.sees('绑定手机号')
  // Showing that no dialog appears takes a fixed wait; a check right away would pass before a late
  // one opens.
  await setTimeout(300)
  expect(dialogs.questions).toEqual([])

  await app.type('请输入手机号', '13900000000')
  await app.tap('获取验证码')
  await app.sees('安全验证')
  await app.type('拖动滑块完成拼图', captchaPosition(app.services))
  await app.tap('确认')
  await app.sees('60s重新发送')
  await app.type('请输入短信验证码', codeTo('13900000000', app.services))
  await app.tap('完成')
  await app.at('pages/personality/info')
  await app.sees('学校布置的测评')
})

it('if classmates have used the last prepaid use of the school, the price is shown', async () => {
  const app = await openApp('/pages/index/index', { as: student, given(services, user) {
    answerTest(1, 93)(services, user)
    services.personalityTests.records.update(services.personalityTests.get(key, user!).id, { status: 1, result: 'ENFJ' })
    // Binds the user to a student record of a school that holds the personalityReport right, which
    // is what makes the page offer the school's payment.
    const { schoolId } = services.store.records('schoolRight').first({ work: 'personalityReport' })!
    const { records } = services.schoolStudents
    records.update(records.first({ schoolId })!.id, { userId: user!.id })
  } })
  void openPage('/pages/personality/pay', { testId: key })
  await app.sees('用学校权益解锁')
  const rights = app.services.store.records('schoolRight')
  // The right runs out after the page has offered it. The tap must be refused, and the page must
  // fall back to the normal price.
  rights.update(rights.first({ work: 'personalityReport' })!.id, { perYear: 0 })
  await app.tap('用学校权益解锁')
  await app.sees('本年学校采购数量已达上限，这份报告需要付费解锁')
  await app.sees('¥18')
})
