/*
 * Checks through a running server how tutors are shown, removed, kept anonymous and graded. Three
 * of the tests share a fixture that makes one account visible in several roles at once, then
 * request pages as that user or as a guest and search the JSON for telltale names. They change
 * state directly through the services and mostly read the effect through requests. The grade test
 * needs no requests and moves a clock of its own instead.
 */
import { itemStates } from '@domain/tutors/itemStates'
import { createServer } from '@server/app'
import { blankArticle } from '@server/services/community/articles'
import { expect, it } from 'vitest'

/**
 * Builds an active tutor whose account also has an article, an anonymous question, an offer and a
 * mention in a camp, so that each page has something to show. The names, photo and phone number
 * are distinctive because the tests search whole answers for them.
 */
function setUp() {
  const { fetch, services } = createServer()
  const { articles, camps, desk, tutorMarket, tutorWork, profiles, questions, sessions, tutors, users } = services
  // Some lists only show the first few tutors.
  tutors.records.remove({ status: 1 })
  const account = users.create({ tel: '13800000001' })
  const tutor = tutors.add({ userId: account.id, status: 1, tutorNameEn: '老谭', tutorName: '谭志平', phoneNumber: '13900000009', photo: 'tan.png' })
  tutorMarket.offers.update(tutorMarket.offers.first()!.id, { tutorId: tutor.id })
  camps.records.update(1, { tutorNames: ['老谭', '老林'] })
  // The profile name differs from the tutor's name, so a page that contains 老谭 can't have got it
  // from the profile.
  profiles.records.update(profiles.of(account).id, { name: '不说是谁', headImg: 'me.png' })
  const article = articles.records.insert({ ...blankArticle, userId: account.id, title: '质量经理看简历', status: 1 })
  articles.show(article)
  const question = questions.ask(account, { question: '工厂的岗位怎么写？', questionDesc: '', ifAnonymous: true, topics: [], projectType: -1 })
  const token = sessions.start(account)
  // Without a second argument the request carries the token of the tutor's account; passing {}
  // replaces the default headers and makes it a guest's request.
  const ask = async (path: string, headers: Record<string, string> = { token }) =>
    (await fetch(new Request(`http://here/halvorin/${path}`, { headers }))).json() as any
  const guests = {
    article: `app/article/articleinfo/getArticleByIdNoLoginV2?id=${article.id}`,
    latest: 'community/queryLastListFromApp?limit=50',
    homepage: `article/articleinfo/queryPageByUserId?userId=${account.id}`,
  }
  return { account, ask, desk, guests, question, tutor, tutors, tutorWork, users }
}

it('tutors appear on all pages only while they are active', async () => {
  const { account, ask, guests, tutor, tutors, users } = setUp()
  async function shown() {
    const answers = [
      await ask(guests.article, {}),
      await ask(guests.latest, {}),
      await ask(guests.homepage, {}),
      await ask('app/tutor/tutorinfo/getTutorRateInfo'),
      await ask('tutor/tutorinfo/v2/getPersonalityTutorList', {}),
      await ask('project/jobtrainingcamp/queryJobTrainingCampHome', {}),
      await ask('project/jobtrainingcamp/getJobTrainingCampInfo/1', {}),
    ]
    const { tutorServiceItemEntityList: prices } = await ask(`app/tutor/tutorserviceitem/getTutorServiceListByTutorId?tutorId=${tutor.id}`, {})
    const grade = (await ask('app/tutor/useraccountinfo/getUserAccountInfoByUserId')).tutorInfo?.grade
    // Seven page searches plus prices, grade and the account's flag make ten values, the length
    // that both expectations below rely on. A new check here must raise both.
    return [...answers.map(answer => JSON.stringify(answer).includes('老谭')), prices.length > 0, grade === 4, !!users.get(account.id)!.ifTutor]
  }
  expect(await shown()).toEqual(Array.from({ length: 10 }, () => true))
  for (const status of [0, 4] as const) {
    tutors.records.update(tutor.id, { status })
    expect(await shown()).toEqual(Array.from({ length: 10 }, () => false))
    // While the application is open, the account can't be closed.
    expect((await ask('app/user/cancellationrecord/conditions')).tutorFlag).toBe(status === 4)
  }
})

it('the staff can remove a tutor only if no services are open', async () => {
  const { account, ask, desk, tutor, tutors, tutorWork } = setUp()
  // Stays a function because toThrow has to call it itself; the last call must succeed.
  const leave = () => desk.queues.find(({ title }) => title === '在职导师')!.decide(tutor.id, '注销导师账号', '')
  for (const serviceStatus of [itemStates.underway, itemStates.done]) {
    const { id } = tutorWork.records.insert({ tutorId: tutor.id, serviceStatus } as any)
    expect(leave).toThrow('还有没完成或待确认的服务')
    // Without this removal the item would still block the next round and the final leave().
    tutorWork.records.remove({ id })
  }
  leave()
  expect((await ask('app/user/cancellationrecord/conditions')).tutorFlag).toBe(true)
  // A returning tutor can use the same name, and sees both old and new services.
  tutors.checkName(tutor.tutorNameEn, { userId: account.id })
  const again = tutors.add({ userId: account.id, status: 1, tutorNameEn: tutor.tutorNameEn })
  // Index 0 goes to the old tutor record and index 1 to the new one, so the list must join both
  // records of the same account.
  const ids = tutorWork.records.find({}, { limit: 2 }).map(({ id }, index) =>
    tutorWork.records.update(id, { tutorId: [tutor, again][index].id }).id)
  const { list } = await ask('app/tutor/userserviceorder/tutorServiceList')
  expect(list.records.map(({ id }: { id: number }) => id).sort()).toEqual(ids.sort())
})

it('anonymous questions don\'t reveal the tutor, and private data is never public', async () => {
  const { ask, guests, question } = setUp()
  const { records } = (await ask(guests.latest, {})).list
  const page = `app/project/questioninfo/getQuestionAndAnswerByQuestionIdNoLogin?questionId=${question.id}`
  const { questionInfo } = await ask(page, {})
  expect(questionInfo.question).toBe('工厂的岗位怎么写？')
  expect(JSON.stringify(questionInfo)).not.toMatch(/老谭|tan\.png|不说是谁/)
  expect(JSON.stringify([records, await ask('tutor/tutorinfo/v2/getPersonalityTutorList', {})])).not.toMatch(/谭志平|13900000009/)
})

it('a tutor\'s grade follows from what they did last month', () => {
  let now = new Date('2026-01-05T10:00:00')
  const { articles, ratings, tutors } = createServer({ now: () => now }).services
  const vivian = tutors.all().find(({ tutorNameEn }) => tutorNameEn === 'Vivian')!
  // The rounds build on each other, as articles stay stored while the clock advances. Dates
  // compare as strings: '2026-04-01' sorts after '2026-04', so only the two March rounds insert an
  // article.
  const grades = ['2026-03-02', '2026-03-20', '2026-04-01', '2026-05-01'].map((day) => {
    now = new Date(`${day}T10:00:00`)
    // The second article was published, and a change of it is in review.
    if (day < '2026-04')
      articles.records.insert({ ...blankArticle, userId: vivian.userId!, status: day < '2026-03-10' ? 1 : 3, gmtPublish: day })
    return ratings.gradeOf(vivian)
  })
  // The March articles leave the grade at 3 during March, change it to 2 on April 1, and no longer
  // count on May 1, since April had none.
  expect(grades).toEqual([3, 3, 2, 3])
})
