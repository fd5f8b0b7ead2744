/*
 * Checks mock interviews from the invitation to the report. Some tests open the whole app, act
 * through the texts on the screen, and compare the result with the records and balances of the
 * services behind it. Others call the speech, the device request or the rating directly, with
 * stubbed browser features and fake timers. Stubs and fake timers are global, so a test that
 * installs them also has to remove them at its end.
 */
import { helpReward, mockReport } from '@domain/questions/mockInterview'
import { generalQuestions, tipsOf } from '@server/services/questions/content'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { http } from '@/common/service'
import { closeAndBack, openPage, restartAt } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../../tests/kit'
import { useInterviewer } from './interviewer'
import { newMock } from './mock'
import { requestDevice } from './recording'
import { unsentAnswers } from './unsentAnswers'

/**
 * One answer for each of the five questions, in order: `reply(2)` types `answers[1]`. The first
 * test compares the whole list with the server's record, and another one uses the same texts as
 * questions.
 */
const answers = [
  '我在学生会做过三年活动，负责报名和场地，来的人从八十到了三百。',
  '先把目标拆开，每周给自己一个看得见的结果，再请同学来挑错。',
  '我会先问清楚对方最在意什么，再决定先做哪一件，最后写下来确认。',
  '那次展会少了一半展位，我重新排了动线，到场的人数一点没有少。',
  '我想先把基础打牢，半年之后能够独立带一个小项目。',
]

// The steps build on each other: a payment whose response is lost, two more starts, an answer
// given offline, and a return through the user's list of interviews.
it('an interview without a microphone survives a lost connection and a closed app, and rewards the inviter once', async () => {
  // The `userDesId` set here has to match `inviteUserId` in the address. The 10 points pay for
  // exactly one interview, so a second charge could not go unnoticed.
  const app = await openApp('/pages/mockInterview/index?inviteUserId=friend', { as: student, at: '2026-03-02T10:00:00', given({ users, aiPoints }, user) {
    users.records.update(users.create({ tel: '13900000000' }).id, { userDesId: 'friend' })
    aiPoints.add(user!, 10, '')
  } })
  const friend = app.services.users.records.first({ userDesId: 'friend' })!
  // Taken before the interview starts, because the checks at the end compare differences and not
  // absolute balances.
  const before = { friend: app.services.aiPoints.balance(friend), user: app.services.aiPoints.balance(app.user) }

  await app.tap('岗位题库')
  await app.tap('产品')
  await app.tap('产品经理')
  await app.tap('跳过，直接开始')
  // The form for the user's own target is unchanged.
  expect(storage.get('mockInterview')).toMatchObject({ interviewType: 2, jobName: '' })
  const speak = vi.fn()
  // As soon as `speechSynthesis` exists, `enableSpeech` also constructs an utterance, so both
  // globals are needed.
  vi.stubGlobal('speechSynthesis', { speak })
  vi.stubGlobal('SpeechSynthesisUtterance', class {})
  // Has to be set before the tap that sends the request.
  app.loseResponse('generateMockInterviewFromJob')
  await app.tap('开始面试')
  // iPhones only allow speech after it was used once in a tap.
  expect(speak).toHaveBeenCalled()
  // This stub has no `getVoices`, which `useInterviewer` calls during its setup, so it must be
  // gone before the interview page opens.
  vi.unstubAllGlobals()
  await app.sees('网络不给力')
  // The interview has cost the last AI points. Going back and starting it again costs nothing.
  void closeAndBack()
  await app.at('pages/mockInterview/choosePosition')
  await app.reload()
  // Both rounds choose the same job and settings, so `startMock` can reuse the stored interview
  // with its payment instead of preparing a new one. The first round refuses the microphone and
  // leaves, the second goes on.
  for (const next of ['拒绝并退出', '立即授权']) {
    await app.tap('产品经理')
    await app.tap('跳过，直接开始')
    await app.tap('开始面试')
    await app.tap(next)
  }
  const enter = async () => {
    await app.tap('不用麦克风，打字回答')
    await app.tap('跳过朗读')
  }
  // Waits for the heading first, so that the taps can't hit the previous question.
  const reply = async (number: number) => {
    await app.sees(`第${number}题，共5题`)
    await app.tap('跳过朗读')
    await app.tap('想好了，开始回答')
    await app.type('写下你会怎么说', answers[number - 1])
    await app.tap('回答完毕')
  }
  await enter()
  await reply(1)
  // Answer 2 can't reach the server now. The app leaves the interview while the answer is still
  // kept on the device.
  app.disconnect()
  await reply(2)
  await app.sees('回答已存在本机')
  void restartAt('/pages/index/index')
  app.reconnect()

  void restartAt('/pages/interview/myInterview?createType=4')
  await app.sees('继续面试')
  await app.tap('产品经理')
  await app.tap('开始面试')
  await enter()
  // Continues with question 3: answer 1 was sent before the connection was lost, and answer 2 must
  // not be asked for again although it was given offline.
  for (const number of [3, 4, 5])
    await reply(number)
  await app.tap('查看面试评价')
  await app.tap('查看报告')
  await app.sees('分数怎么来')
  const mock = app.services.mockInterviews.records.first({ userId: app.user.id })!
  // Proves that the offline answer has arrived too, and under its own question.
  expect(mock.questions.map(({ answer }) => answer?.text)).toEqual(answers)
  // There is no place in a ranking of one user.
  expect(await http.get('app/project/interviewmockinfo/getMockInterviewRankingPop')).toMatchObject({ interviewMockRanking: null })
  // A copy under another key and user gives the ranking a second member. Its score of 1 leaves the
  // first place to the user of this test.
  app.services.mockInterviews.records.insert({ ...mock, key: 'of-a-friend', userId: friend.id, score: 1 })
  void restartAt(`/pages/mockInterview/report?mockIntId=${mock.key}`)
  await app.sees('第1名')
  await app.sees(answers[0])

  // The interview was started several times but charged once.
  expect(app.services.aiPoints.balance(app.user)).toBe(before.user - 10)
  expect(app.services.aiPoints.balance(friend)).toBe(before.friend + helpReward)
  expect(app.services.mockInterviews.helpStatus(app.user, friend.id)).toBe(2)
  // Knowing the key isn't enough to read somebody else's interview.
  expect(() => app.services.mockInterviews.get(mock.key, friend)).toThrow('内容不存在')
})

it('a new user sees who has invited them, and helps without AI points', async () => {
  // The name contains a phone number on purpose: the page must mask its middle four digits, so
  // 13900000000 appears as 139****0000.
  const app = await openApp('/pages/mockInterview/index?inviteUserId=friend', { as: student, given: ({ users }) =>
    void users.records.update(users.create({ tel: '13900000000', userName: '小林13900000000' }).id, { userDesId: 'friend' }) })
  await app.sees('小林139****0000邀请你一起练')
  await app.tap('岗位题库')
  await app.tap('产品')
  await app.tap('产品经理')
  await app.tap('跳过，直接开始')
  await app.sees('不花AI点数')
  await app.tap('开始面试')
  await app.tap('确定')
  await app.at('pages/mockInterview/permissionSetting')
})

it('users who leave while the payment options are loading pay nothing', async () => {
  // Enough points for an interview. Otherwise an unchanged balance could simply mean that the user
  // couldn't pay.
  const app = await openApp('/pages/mockInterview/index', { as: student, given: ({ aiPoints }, user) => void aiPoints.add(user!, 10, '') })
  const before = app.services.aiPoints.balance(app.user)
  storage.set('nextMock', { ...newMock, id: 'room-0002', jobName: '护士' })
  const late = app.delayResponses('MockInterviewNumV2')
  void openPage('/pages/mockInterview/note')
  await app.tap('开始面试')
  // Both responses must be held back before the user leaves, or the test would miss the moment it
  // is about.
  await expect.poll(() => late.length).toBe(2)
  await app.tap('稍后作答')
  late.forEach(release => release())
  // That nothing happens can't be polled for, so this allows a mistaken payment some time to show
  // up.
  await new Promise(paid => setTimeout(paid, 300))
  expect(app.services.aiPoints.balance(app.user)).toBe(before)
})

it('a running interview can\'t be reloaded, and pauses under other pages', async () => {
  const app = await openApp('/pages/mockInterview/info', { as: student, at: '2026-03-02T10:00:00' })
  const { mockInterviews, sessions } = app.services
  const questions = answers.map((question, index) => ({ id: index + 1, question, suggest: '' }))
  // Inserted directly, which gives the interview a known key and needs no payment.
  const { id, key } = mockInterviews.records.insert({
    userId: app.user.id,
    key: 'room-0001',
    interviewType: 0,
    jobId: 1,
    jobName: '护士',
    companyId: 0,
    companyName: '',
    workYear: '',
    interviewerSex: 0,
    interviewLang: false,
    questions,
    inviterId: 0,
    ifCompletedInterview: 0,
    gmtCompleted: '',
    score: 0,
    report: null,
  })
  const { interviewMockInfo } = await http.get('app/project/interviewmockinfo/getMockInterviewInfo', { mockInterviewId: key })
  // Another device sends a different answer to the same question. The first answer is kept.
  const [{ id: answerInterviewId }] = interviewMockInfo.interviewMockGenerateList
  // Both requests name question 1. Since the first text stays, sending an answer again does no
  // harm.
  for (const text of answers.slice(0, 2))
    await http.post('app/project/interviewmockinfo/uploadvideoToAliOSS', { answerInterviewId, questionNum: 1, text })
  expect(mockInterviews.records.get(id)!.questions[0].answer?.text).toBe(answers[0])

  // With `without=microphone`, `listen` returns before it asks for a device. Question 1 has its
  // answer already, so the interview goes on with question 2.
  void restartAt(`/pages/mockInterview/interview?mockIntId=${key}&without=microphone`)
  await app.tap('跳过朗读')
  await app.sees('第2题，共5题')
  await app.tap('跳过朗读')
  // The countdown rounds up: 00:29 means that more than 28 and at most 29 seconds are left.
  await app.sees('思考 00:29')
  // The session expires, and the sign-in page covers the interview.
  sessions.end(String(storage.get('token')))
  // Going online makes the page send what it has kept, which loads the session first and so
  // discovers that it has ended.
  dispatchEvent(new Event('online'))
  await app.at('pages/user/login/login')
  await new Promise(done => setTimeout(done, 1500))
  void closeAndBack()
  await app.at('pages/mockInterview/interview')
  await app.sees('思考 00:2')
  // The clock may tick once more before the sign-in page covers it, hence 28 as well as 29.
  expect(document.body.textContent).toMatch(/思考 00:2[89]/)
  // The next answers still belong to this user.
  expect(storage.get('pagesOf')).toBe(app.user.userDesId)

  storage.set('token', sessions.start(app.user))
  app.disconnect()
  dispatchEvent(new Event('online'))
  // Waits until a load has really failed. Before that, the missing reload button would prove
  // nothing.
  await expect.poll(() => visiblePage.value!.failedLoads.size).toBeGreaterThan(0)
  await app.misses('点击重新加载')
  app.reconnect()

  mockInterviews.complete(mockInterviews.records.get(id)!)
  // Replaces the computed score, so that the report has a known number to show.
  mockInterviews.records.update(id, { score: 100 })
  void restartAt(`/pages/mockInterview/report?mockIntId=${key}`)
  await app.sees('分数怎么来')
  await app.sees('100')
})

it('the inviter is rewarded even if the friend finishes another interview than the first one', async () => {
  // Pays for two interviews at 10 points each.
  const app = await openApp('/pages/mockInterview/info', { as: student, given: ({ aiPoints }, user) => aiPoints.add(user!, 20, '') })
  const { aiPoints, mockInterviews, sessions, users } = app.services
  const friend = users.create({ userDesId: 'friend' })
  const before = aiPoints.balance(friend)
  // Just the first interview names the inviter, and just the second is completed. The reward must
  // therefore depend on the user, not on the interview that carried the invitation.
  for (const more of [{ id: 'left-behind', inviteUserId: 'friend' }, { id: 'held-to-its-end' }])
    await http.post('app/project/interviewmockinfo/v2/generateMockInterview', { jobName: '护士', payType: 0, payLinkId: 0, ...more })
  mockInterviews.complete(mockInterviews.get('held-to-its-end', app.user))
  expect(aiPoints.balance(friend)).toBe(before + helpReward)
  // Replacing the token signs the friend in for the pages that follow.
  storage.set('token', sessions.start(friend))
  void restartAt('/pages/mockInterview/shareUse')
  await app.sees('Velto用户')
  await app.tap('未完成')
  await app.sees('没有进行中的面试')
})

it('a typed answer is rated by keywords and by its length in Chinese or English', () => {
  const suggest = '<p>找几位用户聊，分清原因，再改入口</p>'
  const reported = (text: string, suggest: string) =>
    mockReport([{ suggest, answer: { text, voiceUrl: '', answerTime: 60, responseTime: 9, pauseTime: 0 } }])
  // Without a second argument the answer is compared with `suggest` above. An empty string takes
  // the keywords out of the rating.
  const score = (text: string, wanted = suggest) => reported(text, wanted).score
  expect(score('我和八位用户聊过，找到了原因，换了入口的位置。')).toBeGreaterThan(40)
  // About as long as the answer before, so the lower score comes from the content.
  expect(score('我喜欢打篮球和唱歌，周末会去图书馆看书。')).toBeLessThan(15)
  expect(score('so '.repeat(100), '')).toBe(60)
  // Without a suggested answer there are no keywords.
  expect(reported('三十天', '').questions![0].notes.join()).not.toContain('参考思路')
})

it('reading out the sample answer earns all points', () => {
  const [question] = generalQuestions()
  // Assumes a pace of four characters per second: a sample of 240 characters takes 60 seconds. The
  // text is empty, as for any recording, so the full score rests on the times.
  const answer = { text: '', voiceUrl: 'a.weba', answerTime: question.lines['>'][0].length / 4, responseTime: 9, pauseTime: 0 }
  expect(mockReport([{ suggest: tipsOf(question), answer }]).score).toBe(100)
})

it('silence is reported instead of a long answer', () => {
  // 178 of 180 seconds are silent, which leaves 2 seconds of speech. The second answer below has
  // neither text nor a recording and counts as not given.
  const silent = { text: '', voiceUrl: 'a.weba', answerTime: 180, responseTime: 30, pauseTime: 178 }
  const { score, parts, questions } = mockReport([{ suggest: '', answer: silent }, { suggest: '', answer: { ...silent, voiceUrl: '' } }])
  expect(score).toBe(0)
  // Fluency is only rated for spoken answers.
  expect(parts.map(({ name }) => name)).toEqual(['充分', '流畅', '要点', '完整'])
  expect(questions![0].notes.join()).toContain('几乎没有录到声音')
  expect(questions![1].notes).toEqual(['这道题没有回答。'])
  expect(parts.at(-1)!.score).toBe(0)
  // The length of the speech alone doesn't decide: 3.8 silent seconds of 4 leave 0.2 seconds and
  // still score, while the 2 seconds out of 180 above don't.
  const short = (pauseTime: number) => mockReport([{ suggest: '', answer: { ...silent, answerTime: 4, pauseTime } }]).score
  expect(short(4)).toBe(0)
  // A single word is an answer.
  expect(short(3.8)).toBeGreaterThan(0)
})

it('after leaving during the greeting, no question is spoken', async () => {
  vi.useFakeTimers()
  const said: string[] = []
  // `speak` needs a voice whose language starts with "zh", or it returns false and nothing is
  // recorded. This stub never calls `onstart` or `onend`, like a voice that doesn't start.
  vi.stubGlobal('speechSynthesis', { getVoices: () => [{ lang: 'zh-CN' }], speak: ({ text }: { text: string }) => said.push(text), cancel() {} })
  vi.stubGlobal('SpeechSynthesisUtterance', class { constructor(readonly text: string) {} })
  // Stands in for a component, so that `onScopeDispose` has a scope to register with.
  const scope = effectScope()
  const { say } = scope.run(useInterviewer)!
  void say('你好', { english: false, sex: 0 }).then(() => say('第一题', { english: false, sex: 0 }))
  // Must clear the pending timer. Otherwise the second character would appear after 180 ms, the
  // greeting would end 2000 ms later, and the question would be spoken.
  scope.stop()
  await vi.runAllTimersAsync()
  expect(said).toEqual(['你好'])
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('the interview continues if the permission request or the storage never responds', async () => {
  vi.useFakeTimers()
  let find = (_: object) => {}
  // Keeps the promise open and hands its `resolve` to `find`, so the test can grant permission
  // later.
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: () => new Promise(found => find = found) } })
  // The returned request never calls `onsuccess` or `onerror`, like a database that doesn't open.
  vi.stubGlobal('indexedDB', { open: () => ({}) })
  const waits = Promise.all([requestDevice({ audio: true }), unsentAnswers()])
  await vi.advanceTimersByTimeAsync(30_000)
  expect((await waits)[0]).toBeUndefined()
  const stop = vi.fn()
  // Permission arrives after the request was given up. The tracks have to be stopped, or the
  // microphone would stay on with nobody using it.
  find({ getTracks: () => [{ stop }] })
  await vi.runAllTimersAsync()
  expect(stop).toHaveBeenCalled()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('denying the microphone after an answer doesn\'t affect the time for the next question', async () => {
  const app = await openApp('/pages/mockInterview/info', { as: student, given: ({ aiPoints }, user) => aiPoints.add(user!, 10, '') })
  await http.post('app/project/interviewmockinfo/v2/generateMockInterview', { jobName: '护士', payType: 0, payLinkId: 0, id: 'typed-meanwhile' })
  let refuse = () => {}
  let allow = (_: object) => {}
  // Each request replaces `allow` and `refuse`, so they act on the latest one.
  const getUserMedia = vi.fn(() => new Promise((given, fail) => {
    allow = given
    refuse = () => fail(new Error('refused'))
  }))
  // The first request fails at once, which lets the user type answer 1. Later requests stay open
  // until the test decides.
  getUserMedia.mockRejectedValueOnce(new Error('refused'))
  Object.defineProperty(navigator, 'mediaDevices', { configurable: true, value: { getUserMedia } })
  // Without the camera, `listen` makes a single request for sound. A request for the camera would
  // use up the prepared refusal.
  const room = '/pages/mockInterview/interview?mockIntId=typed-meanwhile&without=camera'
  void restartAt(room)
  await app.tap('跳过朗读')
  await app.sees('第1题，共5题')
  await app.tap('跳过朗读')
  await app.tap('想好了，开始回答')
  await app.type('写下你会怎么说', answers[0])
  await app.tap('回答完毕')
  await app.sees('第2题，共5题')
  await app.tap('跳过朗读')
  await app.sees('思考 00:')
  refuse()
  await new Promise(done => setTimeout(done, 300))
  await app.sees('思考 00:')
  await app.tap('想好了，开始回答')
  // `end` empties the field, and `begin` restores a draft only if it was stored for the same
  // question number.
  expect(document.querySelector('textarea')!.value).toBe('')

  // If the user allows the microphone after leaving, it is released.
  const before = getUserMedia.mock.calls.length
  void restartAt(room)
  await vi.waitFor(() => expect(getUserMedia.mock.calls.length).toBeGreaterThan(before))
  // Awaited, so that the page is gone before permission is given.
  await restartAt('/pages/my/my')
  const stop = vi.fn()
  allow({ getTracks: () => [{ stop }] })
  await vi.waitFor(() => expect(stop).toHaveBeenCalled())
  Reflect.deleteProperty(navigator, 'mediaDevices')
})

it('the job filter also shows similar jobs, and an unknown job can be used as the user\'s own target', async () => {
  const app = await openApp('/pages/mockInterview/index?interviewType=0', { as: student })
  await app.sees('技术')
  // There is no id, so the filter has just the name to go by. It still finds 护士 for 护士长.
  storage.set('mockInterviewScreenJob', { jobId: '', jobName: '护士长' })
  void restartAt('/pages/mockInterview/index?interviewType=0')
  await app.sees('护士')
  await app.misses('技术')
  await app.tap('护士长')
  await app.tap('移除护士长')
  void closeAndBack()
  await app.sees('技术')
  storage.set('mockInterviewScreenJob', { jobId: '', jobName: '水獭安慰师' })
  void restartAt('/pages/mockInterview/index?interviewType=0')
  await app.tap('按自己的岗位练')
  await app.sees('水獭安慰师')
  await app.tap('开始模拟面试')
  await app.sees('请先填写岗位描述')
  // A different job with its own description. The new name typed below must replace both, because
  // the old description doesn't fit the new job.
  storage.set('mockInterview', { ...newMock, jobName: '糕点师', interviewJobDescription: '会做可颂' })
  void restartAt('/pages/mockInterview/search')
  await app.type('搜索岗位、公司', '水獭安慰员')
  await app.tap('自己写一个岗位')
  await app.at('pages/mockInterview/index')
  await app.sees('水獭安慰员')
  await app.misses('会做可颂')
})
