// @vitest-environment node
import type { SectionKey } from '@domain/resumes/sections'
import { orderTypes } from '@domain/money/orders'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { takeInterestTest } from '../../../tests/careerPlans'
import { createServer } from '../../app'

/** A job that the resume shows, and one that its owner has hidden. */
const [shownJob, hiddenJob] = ['厨师', '焊工']

/**
 * Looks up in `sections` which fields hold the name, role and text of a section, so that one
 * helper can fill every kind. If a section has no role field, `role` falls back to the name field,
 * which then simply gets the same word again.
 */
function entryOf(key: SectionKey, work: string) {
  const { name, role = name, text } = sections[key]
  const written = { [text]: `<p>${work}，每天做20份</p>`, [name]: work, [role]: work }
  return { ...written, customModuleId: 1, skillorcertInfoEntityList: [{ name: work, describe: work }] as any }
}

// Every way to read the resume leaves its result in `received` under its own name. At the end,
// both jobs are looked for in all results: the hidden one must occur nowhere, the shown one
// everywhere.
it('only the owner of a resume gets its hidden and deleted sections', async () => {
  const received: Record<string, unknown> = {}
  /** A language model that never replies. */
  const writer = (name: string) => (facts: unknown) => {
    received[name] = facts
    // The test needs the facts that a task is given, not its reply, so the promise stays open for
    // good.
    return new Promise<never>(() => {})
  }
  const tasks = ['interviewQuestions', 'personalityReport', 'translation']
  const { fetch, services } = createServer({ writers: Object.fromEntries(tasks.map(name => [name, writer(name)])) })
  const { orders, resumes, sessions, tutors, tutorSales, tutorWork, users } = services
  const [owner, stranger] = ['13800000001', '13800000002'].map((tel) => {
    const user = users.create({ tel, cvPrivacy: 1 })
    services.memberships.giveResume(user, { months: 1 })
    services.aiPoints.add(user, 100, '测试')
    return users.get(user.id)!
  })
  const tutor = tutors.records.first({ tutorNameEn: 'Vivian' })!
  const [own, other, reviser] = [owner.id, stranger.id, tutor.userId!]
    .map(id => callsFrom(sessions.start({ id }), fetch))

  const isShown = (key: SectionKey) => key === 'education' || key === 'practice'
  // Hidden sections have the hidden job as their title too, so a title that slips through is
  // noticed like an entry. In the two shown sections, the hidden job comes first and the shown job
  // second.
  const { id, desId } = resumes.create(owner, {
    basic: { name: '林小满' },
    sort: sectionKeys
      .map(key => ({ id: 1, resumeModule: key, customModuleName: isShown(key) ? '经历' : hiddenJob, delFlag: 1 })),
    info: Object.fromEntries(sectionKeys
      .map(key => [key, [hiddenJob, ...isShown(key) ? [shownJob] : []].map(work => entryOf(key, work))])),
  })
  // Covers two ways of hiding. A shown section loses its first entry, which holds the hidden job.
  // Any other section is switched off as a whole, with -1 for the custom section and 0 for the
  // rest.
  for (const row of resumes.sections.find({ resumeId: id })) {
    const [first] = resumes.entries.find({ resumeId: id, section: row.resumeModule }, { by: 'sort' })
    if (isShown(row.resumeModule))
      resumes.entries.update(first.id, { delFlag: 0 })
    else resumes.sections.update(row.id, { delFlag: row.resumeModule === 'custom' ? -1 : 0 })
  }
  const wholeOf = (resumeId: number) => resumes.whole(resumes.records.get(resumeId)!)

  received.file = resumes.toPrint(id, owner)
  received.letters = services.coverLetters.templates(owner)
  received.link = await other(`app/cv/getSharedCv?cvId=${desId}`)
  received.linkCopy = wholeOf((await other('app/cv/useSharedCv', { cvId: desId })).id)

  const offer = { id, resumeName: '简历模板', expectIndustry: '餐饮', expectJob: '厨师', school: '武汉大学', apply: 1 }
  await own('app/modulecases/tmplresume/applyBigCowCv', offer)
  // The offer waits in a queue of the desk. It has to be approved first, because the published
  // sample is read right afterwards.
  const { decide, waiting } = services.desk.queues.find(({ title }) => title === '大牛简历申请')!
  decide(waiting()[0].id, '通过', '')
  const { tmplId } = services.publishedSamples.all()[0]
  received.template = await other(`app/common/getTmplResumeInfo?tmplId=${tmplId}`)
  received.templateCopy = wholeOf((await other(`app/cv/addResume?tmplId=${tmplId}`)).id)

  const revision = services.tutorMarket.offersOf(tutor).find(({ serviceName }) => serviceName === '中文简历修改')!
  const reached = { userName: '林小满', userPhone: '13800000001', userWechat: 'xiaoman' }
  const wish = {
    tutorId: tutor.id,
    services: [{ ...noChoice, userSubmitCvId: id, serviceId: revision.id }],
    customer: { ...noCustomer, ...reached, workYear: 1, targetIndustry: '餐饮', targetPosition: '厨师' },
    shareUserId: 0,
  }
  const goodsId = tutorSales.save(owner, wish).id
  orders.pay(orders.create(owner, { orderType: orderTypes.tutorService, goodsId }))
  // The work item refers to the saved wish: its `orderId` is the `goodsId`, not the id of the paid
  // order. It's opened before the tutor asks for the submitted resume.
  const item = tutorWork.records.first({ orderId: goodsId })!
  tutorWork.open(item)
  received.tutor = await reviser(`tutorcv/getResumeInfo/${item.submitCvId}`)
  received.tutorsDraft = wholeOf((await reviser('app/serviceorder/tutor/reviseCv', { id: item.id })).cvId)

  const target = { companyName: '木棉餐厅', jobName: '厨师长', workYear: '1-3年', resumeId: id }
  const set = await own('app/project/interviewinfo/generateInterviewRecord', target)
  await own('app/project/interviewinfo/generateInterviewV4', { id: set.id })
  await own('app/project/interviewmockinfo/generateMockInterviewFromJob', { ...target, id: 'practised' })
  received.mockInterview = services.mockInterviews.get('practised', owner).questions

  takeInterestTest(services, owner, 'interests', id)
  // Not awaited, because the writer of the translation never replies. The poll below waits until
  // the facts have reached that writer.
  void own(`app/newTransResumeInfo?id=${id}`)
  await expect.poll(() => received.translation).toBeTruthy()

  const readersOf = (work: string) =>
    Object.keys(received).filter(reader => JSON.stringify(received[reader]).includes(work))
  expect(readersOf(hiddenJob)).toEqual([])
  // The comparison with all keys makes sure that the hidden job isn't absent merely because a
  // result is empty.
  expect(readersOf(shownJob)).toEqual(Object.keys(received))
})
