/*
 * Follows predicted questions from ordering a set to answering its questions, through requests to
 * a server in the same process. The first test covers a single set: its price, its privacy and the
 * answers to it. The second orders sets until no more can be made, and compares the points spent
 * with the questions stored. It runs once with the built-in rules and once with a writer in place
 * of a model.
 */
import type { Writers } from '../../services/aiTasks'
import { answerTypes } from '@domain/questions/bank'
import { markAllBorrowed } from '@domain/resumes/borrowed'
import { expect, it, vi } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'
import { predictQuestions } from '../../services/questions/prediction'
import { emptySource } from '../../services/resumes/resumes'

it('a set is charged once, and others can\'t read questions about a resume', async () => {
  const { fetch, services } = createServer()
  const { aiPoints, interviewReplies, resumes, sessions, users } = services
  const user = users.create({ nickName: '小红' })
  const token = sessions.start(user)
  const call = callsFrom(token, fetch)
  const ask = (path: string, body?: object) => call(`app/project/interviewinfo/${path}`, body)
  // The project's name is unusual enough to recognise the question about this resume further down.
  const resume = resumes.create(user, { ...emptySource(0), info: { project: [{ projectName: '校园二手书', projectDescription: '<p>两周卖掉900本</p>' }] } })
  const wanted = { interviewType: 1, companyName: '木棉出行', jobName: '数据分析师', workYear: '在校生', jobDescription: '熟练使用表格', resumeId: resume.id }

  const { id } = await ask('generateInterviewRecord', wanted)
  // Recording a set is free, but starting it without points is refused. The set then counts as not
  // started.
  expect((await ask('generateInterviewV4', { id })).msg).toContain('AI点数不足')
  expect((await ask(`info/${id}`)).msg).toContain('没有开始生成')
  // The same details lead back to the waiting set instead of adding another.
  expect((await ask('generateInterviewRecord', wanted)).id).toBe(id)
  aiPoints.add(user, 9, '测试')
  await ask('generateInterviewV4', { id })
  await ask('generateInterviewV4', { id })
  // Starting the set twice costs 5 points once: 9 - 5 = 4.
  expect(aiPoints.balance(user)).toBe(4)

  const { interviewGenerateInfo: { ifCompleted, interviewGenerateList: list } } = await ask(`getInterviewGenerateList?generateId=${id}`)
  expect([ifCompleted, list.length, list[11].suggest]).toEqual([1, 12, expect.stringContaining('<li>')])
  const own = list.find(({ question }: any) => question.includes('校园二手书'))

  // A question about the user's resume stays private in the bank, and so does the answer.
  const text = '我先把书按课程的选课人数分成三档，再分别定价。'
  // The user asks to submit the answer to the public bank, yet it must stay private because the
  // question itself is.
  await ask('createInterviewAndAnswerQuestion', { linkGenerateId: id, question: own.question, replyInfo: text, ifSendToInterview: true })
  const { interviewGenerateInfo: { questionId }, interviewReply } = await ask(`getInterviewGenerateInfoById?generateInterviewId=${own.id}`)
  expect(interviewReply).toMatchObject({ replyInfo: text, status: 2 })
  // A question that was removed from the bank can still be answered.
  const common = list.find(({ ifOwn }: any) => !ifOwn)
  // With its bank entry gone, a common question counts as the user's own, and answering it adds a
  // private entry.
  services.bank.records.remove({ id: common.questionId })
  expect((await ask(`getInterviewGenerateInfoById?generateInterviewId=${common.id}`)).interviewGenerateInfo.ifOwn).toBe(1)
  expect((await ask('createInterviewAndAnswerQuestion', { linkGenerateId: id, question: common.question, replyInfo: text })).code).toBe(0)
  const other = sessions.start(users.create({ nickName: '小明' }))
  // Another user's token is sent here with the id of the private question, which must look as if
  // it didn't exist.
  const seen = await fetch(
    new Request(
      `http://here/halvorin/app/project/interviewinfo/getInterviewAndAnswerByInterviewIdLogin?interviewId=${questionId}`,
      { headers: { token: other } },
    ),
  )
  expect((await seen.json() as any).code).toBe(404)
  // Other users can't read the tip for a private question by guessing the tip's id either.
  const tip = interviewReplies.records.first({ questionId, replyType: answerTypes.tip })!
  const below = `app/project/interviewinfo/getAndAnswerCommentByAnswerId?answerId=${tip.id}`
  expect((await callsFrom(other, fetch)(below)).questionReply).toBeUndefined()
  expect((await call(below)).questionReply.replyInfo).toBe(tip.replyInfo)
  expect(await ask('getInterviewGenerateInfoById?generateInterviewId=99999')).toMatchObject({ code: 0, ifExist: false })
  // The tip must stay hidden even after its owner's account is closed.
  services.accounts.close(user)
  expect((await callsFrom(other, fetch)(below)).questionReply).toBeUndefined()
})

// The second writer returns the same questions as the rules but counts as a model, so repetition
// shows up only after a set was started, and its points must be returned.
it.each<[string, Writers]>([
  ['rules write', {}],
  ['a model is out of reach', { interviewQuestions: async facts => predictQuestions(facts) }],
])('if %s, users don\'t pay for questions about sample texts, nor for repeated ones', async (_, writers) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { fetch, services } = createServer({ writers })
  const { aiPoints, resumes, sessions, store, users } = services
  const user = users.create({})
  const call = callsFrom(sessions.start(user), fetch)
  aiPoints.add(user, 100, '测试')
  const resumeId = resumes.create(user, emptySource(0)).id
  const wanted = { interviewType: 2, companyName: '南方大学', workYear: '研究生面试', resumeId }
  const order = () => call('app/project/interviewinfo/generateInterviewRecord', wanted)
  // Marks the education entry as sample text, so the resume has no content of the user's own and
  // the order is refused. Setting borrowed to 0 below turns the same entry into the user's.
  const [sample] = markAllBorrowed({ education: [{ schoolName: '南方大学' }] }).education!
  const { id } = resumes.entries.insert({ ...sample, section: 'education', resumeId, sort: 1, delFlag: 1 } as any)
  expect((await order()).msg).toContain('还没有你自己的内容')
  resumes.entries.update(id, { borrowed: 0 })
  let reply = await order()
  // Each pass generates one set and orders the next. The loop ends with a reply that has no id:
  // either the order is refused, or reading a failed set gives an error.
  while (reply.id) {
    await call('app/project/interviewinfo/generateInterviewV4', { id: reply.id })
    // Lets the pending promises of the writer settle before the set is read.
    await new Promise(done => setTimeout(done))
    reply = await call(`app/project/interviewinfo/info/${reply.id}`)
    if (!reply.code)
      reply = await order()
  }
  expect(reply.msg).toMatch(/前几套押题里基本都有了|已退回/)
  const asked = store.records('generatedInterview').find({ userId: user.id }).map(({ question }) => question)
  // Only sets that were paid for leave questions behind, at 5 points for 12. With 24 stored
  // questions, for example, 90 points must remain.
  expect(aiPoints.balance(user)).toBe(100 - asked.length / 12 * 5)
  expect(new Set(asked).size).toBe(asked.length)
})
