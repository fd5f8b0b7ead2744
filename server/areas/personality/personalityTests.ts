import type { SchoolHomework, User } from '@domain/records'
import type { Area } from '../../api'
import { couponScopes } from '@domain/money/coupons'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { homeworkKinds, tests as kinds, reportVersion, testKinds, testStates } from '@domain/personality/tests'
import { Refusal, removeOwn } from '../../refusals'
import { shownUser } from '../../services/people/users'

/** Starting a test, which may be school homework. */
export const newPersonalityTests: Area = (
  { get, post, guest },
  { personalityTests: tests, schoolHomework, schoolStudents, store },
) => {
  guest.get('personality/personalitymbtiinfo/getPersonalityTestList', () => ({
    mbtiTestNum: tests.countUsers(testKinds.mbti),
    sdsTestNum: tests.countUsers(testKinds.holland),
  }))
  guest.get('personality/personalitymbtiinfo/getPersonalityMbtiInfoByTestType', ({ query }) => ({
    testNum: tests.countUsers(query.linkId),
  }))

  guest.get('school/schpersonalitylink/getSchoolInfoByLinkShareId', ({ query }) => {
    const { schoolId, linkId } = schoolHomework.get(query.linkShareId)
    const { schoolName, schoolAbbr } = store.records('partnerSchool').get(schoolId)!
    return { schoolInfo: { schoolId, schoolName, schoolAbbr }, linkId }
  })

  const testFor = ({ id: linkShareId }: SchoolHomework, user: User) =>
    tests.records.first({ userId: user.id, linkShareId }, { by: 'status', latestFirst: true })
  get('app/sch/checkWithinTheRangeFromPersonality', ({ user, query }) => {
    const homework = schoolHomework.get(query.linkShareId)
    return schoolHomework.progress(homework, user, testFor(homework, user))
  })

  post('app/sch/bindSchStudentInfo', ({ user, body }) => {
    schoolStudents.bind(user, body)
  })

  get('app/personality/checkIfUnfinishedOrNoPay', ({ user, query }) => {
    const own = { userId: user.id, linkId: query.linkId }
    const unfinished = tests.records
      .first({ ...own, status: testStates.unfinished, linkShareId: 0 }, { latestFirst: true })
    return {
      unfinishedTest: unfinished ? tests.shown(unfinished) : null,
      noPayNum: tests.records.count({ ...own, status: testStates.submitted }),
    }
  })

  post('app/personality/startNewTest', ({ user, body: { id, linkId, linkShareId } }) => {
    const homework = linkShareId ? schoolHomework.get(linkShareId) : undefined
    if (homework)
      schoolHomework.check(homework, user)
    const existing = homework && testFor(homework, user)
    if (existing?.status)
      throw new Refusal('作业已经提交，每人提交一次', 409)
    const kind = homework?.linkId ?? linkId
    if (kind === homeworkKinds.careerPlan)
      throw new Refusal('这次作业是职业规划，请从学校的链接打开')
    return { id: (existing ?? tests.start(user, id, kind, homework)).key }
  })

  post('app/personality/delTestRecord', ({ user, body }) => {
    removeOwn(tests.records.first({ key: body.id }), user, ({ id, status }) => {
      if (status)
        throw new Refusal('已提交的测评不能删除')
      tests.records.remove({ id })
    })
  })
}

/** Taking a test. */
export const personalityTests: Area = ({ get, post }, { personalityTests: tests }) => {
  for (const path of [
    'app/personality/getPersonalityMbtiQuestionInfo',
    'app/personality/getPersonalitySDSQuestionInfo',
  ] as const) {
    get(path, ({ user, query }) => {
      const test = tests.get(query.testId, user)
      tests.checkOpen(test)
      return { personalityTest: tests.shown(test), mbtiQuestionList: tests.questions(test) }
    })
  }
  post('app/personality/chooseThisAnswer', ({ user, body: { linkId, questionId, userAnswerId } }) => ({
    chooseId: tests.choose(tests.get(linkId, user), questionId, userAnswerId),
  }))
  post('app/personality/updateAnswerIndex', ({ user, body }) => tests.saveProgress(tests.get(body.id, user), body))
  post('app/personality/submitAndUpdateAnswerStatus', ({ user, body }) =>
    tests.submit(tests.get(body.id, user), user, body))
  for (const path of ['app/personality/generateMbtiReport', 'app/personality/generateSDSReport'] as const)
    post(path, ({ user, body }) => tests.writeReport(tests.get(body.id, user), user))

  get('app/personality/personalityTestInfo/:id', ({ user, params }) => ({
    personalityTest: tests.shown(tests.get(params.id, user)),
  }))
  get('app/personality/queryTestList', ({ user }) => ({
    personalityTestList: tests.records
      .find({ userId: user.id, status: [testStates.submitted, testStates.unlocked] }, { latestFirst: true })
      .map(tests.shown),
  }))
}

/**
 * Unlocks a report: for money, with a coupon for the full price, with a prepaid use of the user or of their school, or
 * as a lifetime member.
 */
export const personalityUnlocking: Area = (
  { get, post },
  { aiTasks, personalityTests: tests, sales, schoolRights, users },
) => {
  sales.open(orderTypes.personalityReport, {
    applianceType: couponScopes.personalityTests,
    product(goodsId, user) {
      const test = tests.records.get(goodsId)
      if (!test || test.userId !== user.id || !test.status)
        return undefined
      if (test.status === testStates.unlocked)
        throw new Refusal('报告已经解锁，可以直接查看')
      return { goodsName: kinds[test.linkId].goodsName, fee: reportVersion(test.largeModelId).price * 100 }
    },
    grant: (_, { goodsId }) => tests.unlock({ id: goodsId }),
    revoke: (_, { goodsId }) => tests.lock({ id: goodsId }),
    goodsIdOfLink: (linkId, user) => tests.get(linkId, user).id,
    details: ({ goodsId, status }) => {
      const test = tests.records.get(goodsId)
      return {
        goodsId: test?.linkId,
        linkId: test?.key,
        links:
          test && status === orderStates.paid ? [{ name: '查看报告', url: `${kinds[test.linkId].report}?testId=${test.key}` }] : [],
      }
    },
  })

  get('app/user/getUserHomepageAndPersonalityNumV2', ({ user }) => ({
    user: shownUser(user),
    ...aiTasks.paymentOptions(user, 'personalityReport'),
  }))

  const locked = (key: string, user: User) => {
    const test = tests.get(key, user)
    if (test.status !== testStates.submitted)
      throw new Refusal(test.status ? '报告已经解锁，可以直接查看' : '请先完成测评')
    return test
  }
  post('app/personality/unlockReportBySchoolEquity', ({ user, body }) => {
    const test = locked(body.linkId, user)
    schoolRights.use(user, 'personalityReport')
    tests.unlock(test)
  })
  post('app/personality/unlockReportByEquity', ({ user, body }) => {
    const test = locked(body.linkId, user)
    aiTasks.spendPrepaidUse(user, 'personalityReport', body.payLinkId)
    tests.unlock(test)
  })
  post('app/personality/unlockPersonalityForFreeByMember', ({ user, body }) => {
    const test = locked(body.id, user)
    if (!user.ifLifeMember || user.personalityNum < 1)
      throw new Refusal('免费解锁次数已用完')
    users.records.update(user.id, { personalityNum: user.personalityNum - 1 })
    tests.unlock(test)
  })
}
