/*
 * Both tests and server share one process: requests go through the fetch that createServer
 * returns, while its services prepare the data and inspect the results. Each test builds its own
 * server, so no records carry over between them.
 */
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'

it('an interview at a company has a general opening, the spoken questions of its exam set, and one about the job', async () => {
  // The server reads its time from this variable, so its clock moves only when the test changes
  // it.
  let now = Date.parse('2026-03-01T08:00:00')
  const { fetch, services: { aiPoints, bank, sessions, users } } = createServer({ now: () => new Date(now) })
  const user = users.create({})
  aiPoints.add(user, 10, '测试')
  const call = callsFrom(sessions.start(user), fetch)
  const set = bank.sets.find({ jobName: '产品经理' })[0]
  const { companyId, jobId, jobName } = set
  await call('app/project/interviewmockinfo/generateMockInterviewFromCompanyJob', { id: 'company-1', companyId, jobId, jobName })
  now += 2000
  const { interviewMockInfo } = await call('app/project/interviewmockinfo/getMockInterviewInfo?mockInterviewId=company-1')
  const asked = interviewMockInfo.interviewMockGenerateList.map(({ question }: { question: string }) => question)
  const spoken = bank.questionsOf(set).filter(({ topics }) => topics.includes('面试')).map(({ question }) => question)
  expect(spoken).toHaveLength(3)
  expect(asked).toEqual([expect.stringContaining('自己'), ...spoken, expect.any(String)])
  // With three spoken questions, the list is the opening, those three and one more. The one at
  // index 4 must come from outside the exam set.
  expect(bank.questionsOf(set).map(({ question }) => question)).not.toContain(asked[4])
})

it('companies can be sorted by the number of mock interviews', async () => {
  const { fetch, services: { mockInterviews, sessions, users } } = createServer()
  const call = callsFrom(sessions.start(users.create({})), fetch)
  const listed = async (sortId: number) =>
    (await call(`app/project/interviewmockinfo/queryCompanyExamListFromMockAndApp?limit=50&sortId=${sortId}`)).list.records
  const { companyId } = (await listed(0)).at(-1)
  // The company listed last by default gets the only interview, so finding it first proves the
  // sorting.
  mockInterviews.records.insert({ companyId, ifCompletedInterview: 1 } as any)
  expect((await listed(2))[0]).toMatchObject({ companyId, views: 1 })
  // The default order must still be the same after a sorted request.
  expect((await listed(0)).at(-1)).toMatchObject({ companyId })
})

it('an invited friend gets one free interview, also with a second account', async () => {
  const { fetch, services: { accounts, aiTasks, accountRecords, sessions, users } } = createServer()
  const inviter = users.create({ tel: '13900000000' })
  const freeUses = async () => {
    const friend = users.create({ tel: '13900000001' })
    const call = callsFrom(sessions.start(friend), fetch)
    // The second visit must not add another free interview.
    for (let visits = 0; visits < 2; visits++)
      await call(`app/project/interviewmockinfo/checkIfHelp?inviteUserId=${inviter.userDesId}`)
    const { userEquityNum } = aiTasks.paymentOptions(friend, 'mockInterview')
    // The account must be empty: only then can its WeChat be connected to another account.
    expect(accountRecords.describe(friend)).toBe('')
    accounts.close(friend)
    return userEquityNum
  }
  // The calls run one after the other, so the first account is closed before the second signs up
  // with the same phone number.
  expect([await freeUses(), await freeUses()]).toEqual([1, 0])
})
