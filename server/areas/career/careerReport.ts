/*
 * Sells, shows and exports the report of a career plan, and serves the answers to its tests. A
 * sale and the two prepaid endpoints both end in `reports.unlock`, and the plan's status then
 * decides what the report endpoint sends. Answers and exported files go through `reports.read`
 * with the user before anything is handed out. Pages name a plan by its key, while orders use its
 * numeric id as `goodsId`.
 */
import type { StoredPlan, StoredSubjectTest, User } from '@domain/records'
import type { Area } from '../../api'
import { planStates } from '@domain/career/steps'
import { couponScopes } from '@domain/money/coupons'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { careerReportProduct } from '@domain/money/stores'
import { Refusal } from '../../refusals'
import { shownUser } from '../../services/people/users'

/** The id of an answer to a test question: the id of the test, then the number of the question. */
const recordId = ({ id }: StoredSubjectTest, index: number) => id * 100 + index + 1

/** Unlocks the report of a career plan, for money or with a prepaid use. */
export const careerReportSale: Area = (
  { get, post },
  { careerPlans, careerReports: reports, aiTasks, sales, schoolRights },
) => {
  sales.open(orderTypes.careerReport, {
    applianceType: couponScopes.careerPlans,
    product(goodsId, user) {
      const plan = careerPlans.plans.get(goodsId)
      // A missing plan ends like another user's plan: `plan?.userId` is then undefined and can't
      // equal the user's id.
      if (plan?.userId !== user.id)
        return undefined
      // The result is dropped, so this check can stop a sale only by throwing.
      reports.checkLocked(plan)
      return careerReportProduct
    },
    grant: (_, { goodsId }) => reports.unlock(careerPlans.plans.get(goodsId)!),
    // Revoking allows for a plan that no longer exists: there is nothing left to lock then.
    revoke: (_, { goodsId }) => {
      const plan = careerPlans.plans.get(goodsId)
      if (plan)
        reports.lock(plan)
    },
    goodsIdOfLink: (linkId, user) => careerPlans.get(linkId, user).id,
    // The order may outlive its plan. Then `linkId` is undefined, and notes and links are empty.
    // The link to the report is only added while the order counts as paid.
    details: ({ goodsId, status }) => {
      const plan = careerPlans.plans.get(goodsId)
      return {
        goodsId: 1,
        linkId: plan?.key,
        notes: plan?.linkJobName ? [`目标：${plan.linkJobName}`] : [],
        links: plan && status === orderStates.paid ? [{ name: '查看报告', url: `/pages/career/report?careerId=${plan.key}` }] : [],
      }
    },
  })
  get('app/user/getUserHomepageAndCareerNumV2', ({ user }) => ({
    user: shownUser(user),
    ...aiTasks.paymentOptions(user, 'careerReport'),
  }))

  /** Creates an endpoint that unlocks a report. A repeated request does nothing, so that it costs nothing again. */
  const unlockBy
    = (pay: (user: User, payLinkId: number) => unknown) =>
      ({ user, body: { linkId, payLinkId } }: { user: User, body: { linkId: string, payLinkId: number } }) => {
        const plan = careerPlans.get(linkId, user)
        // The comparison relies on the order of the state numbers: `unlocked` and whatever is
        // numbered above it count as unlocked already.
        if (plan.status >= planStates.unlocked)
          return
        reports.checkLocked(plan)
        // Paying stands between the check and the unlocking, so a refused check costs nothing and
        // a failed payment unlocks nothing. `pay` has to throw when it fails, and to finish before
        // it returns, because its result is neither looked at nor awaited.
        pay(user, payLinkId)
        reports.unlock(plan)
      }
  post(
    'app/career/unlockCareerReportBySchoolEquity',
    unlockBy(user => schoolRights.use(user, 'careerReport')),
  )
  post(
    'app/career/unlockCareerReportByEquity',
    unlockBy((user, payLinkId) => aiTasks.spendPrepaidUse(user, 'careerReport', payLinkId)),
  )
}

/** Returns the report of a career plan. */
export const careerReport: Area = ({ get }, { careerPlans, careerReports: reports }) => {
  get('app/career/queryCareerReportByCareerId', ({ user, query }) => {
    const plan = reports.withReport(careerPlans.get(query.careerId, user), user)
    const careerUserInfo = careerPlans.shown(plan)
    // Without a written report the reply has no scores or texts, only the plan and the `goodsId`
    // that an order for it needs.
    if (plan.status !== planStates.written)
      return { careerUserInfo, goodsId: plan.id }
    const {
      report: { scores, content, advice },
    } = reports.read(plan.key, user)
    // `cogSc` comes after the spread, so the score from the report replaces one that the shown
    // plan may carry.
    return {
      careerUserInfo: { ...careerUserInfo, cogSc: scores.cogSc },
      goodsId: plan.id,
      careerReport: scores,
      careerReportExtra: content,
      careerReportSug: advice,
    }
  })
  // Goes through `withReport` like the endpoint above, so both judge by the same status.
  get('app/career/getGenerateIfCompleted', ({ user, query }) => ({
    ifCompleted: reports.withReport(careerPlans.get(query.id, user), user).status === planStates.written,
  }))
}

/** The user's answers to test questions. The correct answers are only sent after the report was unlocked. */
export const careerAnswers: Area = ({ get }, { careerPlans, careerReports: reports }) => {
  // The result includes the correct option, so callers must have passed `reports.read` first. The
  // index must belong to an existing question, or the destructuring throws.
  function answerDetails(test: StoredSubjectTest, index: number) {
    const { question, options, right, explanation } = test.questions[index]
    return { id: recordId(test, index), question, options, right, explanation, chosen: test.answers[index] }
  }
  const testOf = (plan: StoredPlan, testId: number) => {
    // Searches just the goals of the plan, some of which may be unset. A test that was taken but
    // not chosen as a goal is therefore refused.
    const test = Object.values(careerPlans.goals(plan)).find(test => test?.id === testId)
    if (!test)
      throw new Refusal('内容不存在或已删除', 404)
    return {
      list: test.questions.map(({ right }, index) => ({
        id: recordId(test, index),
        isRight: test.answers[index] === right,
      })),
      first: answerDetails(test, 0),
    }
  }
  // This endpoint and the next two differ only in the names of their reply fields. `query.id` is
  // the plan, `query.linkId` the test.
  get('career/careerquestion/queryMajorTestQuestionByCareerId', ({ user, query }) => {
    const { list, first } = testOf(reports.read(query.id, user).plan, query.linkId)
    return { majorTestQuestionList: list, majorTestQuestion: first }
  })
  get('career/careerquestion/queryIndustryTestQuestionByCareerId', ({ user, query }) => {
    const { list, first } = testOf(reports.read(query.id, user).plan, query.linkId)
    return { industryTestQuestionList: list, industryTestQuestion: first }
  })
  get('career/careerquestion/queryJobTestQuestionByCareerId', ({ user, query }) => {
    const { list, first } = testOf(reports.read(query.id, user).plan, query.linkId)
    return { jobTestQuestionList: list, jobTestQuestion: first }
  })
  get('career/careerquestion/queryTestQuestionByTestRecordId', ({ user, query: { testRecordId } }) => {
    // Reverses `recordId`: 705 gives test 7 and index 4, the fifth question. The scheme has room
    // for 99 questions in a test, since a hundredth would get the id 800 and be read as part of
    // test 8.
    const test = careerPlans.tests.get(Math.floor(testRecordId / 100))
    const index = (testRecordId % 100) - 1
    // An id such as 700 gives the index -1, which finds no question and is refused here.
    if (test?.userId !== user.id || !test.questions[index])
      throw new Refusal('内容不存在或已删除', 404)
    // Called for its checks alone. It must run before the answer is put together, because that
    // contains the correct option.
    reports.read(test.careerId, user)
    return { testQuestion: answerDetails(test, index) }
  })
}

/** Exports the report. The libraries for that are large, and only loaded when needed. */
export const careerReportFiles: Area = ({ waiting }, { careerPlans, careerReports: reports, files }) => {
  // The report is read before the import, so a refused request doesn't load the library.
  waiting.get('ignore/toWord/resume/:cover/:careerId', async ({ user, params }) => {
    const { plan, report } = reports.read(params.careerId, user)
    const { writeWord } = await import('../../services/career/report/word')
    return fileReply(
      await writeWord(
        careerPlans.shown(plan),
        report,
        Number(params.cover),
        Object.values(careerPlans.goals(plan)).filter(test => !!test),
      ),
      plan,
      'docx',
      user,
    )
  })
  waiting.get('ignore/toWord/toPPT/:cover/:careerId', async ({ user, params }) => {
    const { plan, report } = reports.read(params.careerId, user)
    const { writeSlides } = await import('../../services/career/report/slides')
    return fileReply(await writeSlides(careerPlans.shown(plan), report, Number(params.cover)), plan, 'pptx', user)
  })
  // An empty user name leaves out the prefix and its underscore: "Li" gives `Li_职业生涯规划报告.docx`, no
  // name gives `职业生涯规划报告.docx`.
  function fileReply(bytes: Uint8Array, { userName }: StoredPlan, type: string, user: User) {
    const { url, name } = files.storeTemporary(bytes, `${userName && `${userName}_`}职业生涯规划报告.${type}`, user)
    return { fileurl: url, name }
  }
}
