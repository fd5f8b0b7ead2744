/*
 * Checks what remains of a person's data after they close their account or delete a resume, and
 * what the staff can decide about it. `userWithRecords` first spreads one identity over resumes,
 * orders, mails, files and certificates, mostly through the real services, and returns the handles
 * that the tests need. The tests then close the account or delete a resume, and where removal is
 * delayed they move the shared clock and run the deadlines. The last test uses a bare account to
 * cover closing by the staff.
 */
import type { LinkField } from '@domain/schools/links'
import { Buffer } from 'node:buffer'
import { readdirSync } from 'node:fs'
import { addDays } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { publishedIdOffset, templatePicture } from '@domain/resumes/templatePicture'
import { linkFieldNames } from '@domain/schools/links'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { expect, it, vi } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { codeTo } from '../../../tests/codes'
import { withOnlineResume } from '../../../tests/onlineResume'
import { joinProject } from '../../../tests/participation'
import { createServer } from '../../app'

/**
 * The first test searches all records and files for these values, so they have to be distinctive
 * enough not to occur in the server's other data.
 */
const [userName, tel, email, idCard] = ['欧阳试', '13811112222', 'ouyang@mail.cn', '110101200001011234']

/**
 * Servers made by `userWithRecords` read this clock through a callback, so a test can move a
 * running server forward. It isn't set back between tests, which is why they add days to the
 * current value and don't assume a date.
 */
let time = new Date()

/** A user with records of every kind, and the tutor who revises their resume. */
async function userWithRecords() {
  const { fetch, services } = createServer({ now: () => time })
  const { articles, codes, desk, files, orders, outbox, printer, profiles, resumeLinks, resumes, revisions } = services
  const { schoolStudents, sessions, store, tutorMarket, tutors, tutorSales, tutorWork, users, workspaces } = services
  // The fake PDF carries the name and phone as plain bytes, so that the search through the files
  // can find them.
  vi.spyOn(printer, 'pdf').mockImplementation(async ({ basic }) => Buffer.from(`%PDF ${basic.name} ${basic.phone}`))
  const { id } = users.create({ userName, tel, email })
  // Reads the user again at each call, because the steps below change the record. For example,
  // `onlineCvId` is read after the online resume has been made.
  const user = () => users.get(id)!
  const ask = callsFrom(sessions.start(user()), fetch)
  withOnlineResume()(services, user())
  const { onlineCvId: cvId } = user()
  resumes.basics.update(resumes.basic(cvId).id, { name: userName, email })
  profiles.records.update(profiles.of(user()).id, { name: userName, headImg: 'me.png' })
  articles.publish(articles.submit(user(), { title: '第一次面试以前', content: `<p>${'先把最近的一段经历改成三行。'.repeat(20)}</p>` }))

  const tutor = tutors.records.first({ tutorNameEn: 'Vivian' })!
  const { id: serviceId } = tutorMarket.offersOf(tutor).find(({ serviceFixedId }) => serviceFixedId === 1)!
  const { id: goodsId } = tutorSales.save(user(), {
    tutorId: tutor.id,
    services: [{ ...noChoice, serviceId, userSubmitCvId: cvId }],
    customer: {
      ...noCustomer,
      ...{ userName, userPhone: tel, userWechat: 'ouyang', remark: `请改这段：我是${userName}` },
      ...{ targetIndustry: '设计', targetPosition: '设计师', workYear: 1 },
    },
    shareUserId: 0,
  })
  // Paying is what leads to the tutor's work item, which is then found by the `goodsId` of the
  // saved order.
  orders.pay(orders.create(user(), { orderType: orderTypes.tutorService, goodsId }))
  const item = tutorWork.records.first({ orderId: goodsId })!
  tutorWork.open(item)
  // The draft is made from the item as it is after `open`, so the record is fetched again.
  const draft = revisions.draft(tutorWork.records.get(item.id)!, users.get(tutor.userId)!)

  // Copies a homework link into one with `ifHomework: 0`. The old `id` is left out, so that the
  // copy is a record of its own.
  const { id: _, ...homework } = resumeLinks.records.first({ ifHomework: 1 })!
  const { id: shareLinkId } = resumeLinks.records.insert({ ...homework, ifHomework: 0 })
  const told = Object.fromEntries(linkFieldNames.map(field => [field, userName]))
  await resumeLinks.handIn(user(), { ...told as Record<LinkField, string>, shareLinkId, cvId })

  const { name, url } = files.save(Buffer.from(`%PDF ${userName}`), `${userName}.pdf`, user())
  const application = outbox.mail('hr@jiangwan.cn', `应聘：${userName}`, tel, { attachments: [{ name, url }], from: { id, email } })
  // Sets the delivery state of the mail by hand. It stays at `waiting` here, so the account is
  // closed while the application is still on its way.
  const arrive = (journey: 'waiting' | 'sent') => store.records('message').update(application.id, { journey })
  arrive('waiting')

  const offered = { id: cvId, resumeName: `${userName}的简历`, expectIndustry: '互联网', expectJob: '产品经理', school: '江湾大学' }
  await ask('app/modulecases/tmplresume/applyBigCowCv', offered)
  const samples = desk.queues.find(({ title }) => title === '大牛简历申请')!
  const [{ id: sampleId }] = samples.waiting()
  samples.decide(sampleId, '通过', '')
  // Stores a picture for the published sample whose bytes are just the name, which gives the
  // search a generated file to find.
  await files.generateOnce(templatePicture(publishedIdOffset + sampleId), async () => Buffer.from(userName))

  // The phone has a country prefix here. The search looks for parts of a text, so it still finds
  // the number in it.
  const wish = { projectId: 1, userName, school: '江湾大学', phone: `+86 ${tel}`, wechat: 'ouyang', referrer: '', url: '' }
  // The empty session makes this a guest's call, so the application reaches the server without a
  // signed-in user.
  await callsFrom('', fetch)('app/applyproject/submitApply', wish)

  const place = workspaces.enter(user(), joinProject(services, user()))
  // The ID number is added to the entry just before certifying, so that the certificate has one to
  // protect.
  workspaces.certify({ ...place, entry: { ...place.entry, idCard } }, workspaces.shown(place, user(), 1))
  const { schoolId } = homework
  const student = schoolStudents.enrol({ schoolId, studentId: '20240001', userName, className: '软件工程2402班' })
  schoolStudents.records.update(student.id, { userId: id })
  tutors.add({ userId: id, status: 4, tutorNameEn: '老谭', tutorName: userName, phoneNumber: tel })
  // Closes the account as the client does: a code is sent to the phone, read back from the
  // services and handed in with the request.
  const leave = () => {
    codes.send(tel, 'cancel', tel)
    return ask('app/user/logoutUser', { smsCode: codeTo(tel, services), feedbackContent: '不需要了' })
  }
  return { services, leave, tutor, draft, item, arrive }
}

it('only payments, school lists and certificates keep the name of a closed account', async () => {
  const { services, leave, item, arrive } = await userWithRecords()
  const { certificates, deadlines, files, shownTutorOrders, store, tutorWork } = services
  const { id: _, ...ordered } = item
  const letter = { serviceFixedId: 6, originalLetter: `我是${userName}`, tutorSendEmail: tel, question: tel }
  // Adds a letter service with personal data in its free-text fields, since the ordered item is of
  // another kind. Its result and a message follow, so those kinds are searched too.
  const { id: serviceItemId } = tutorWork.records.insert({ ...ordered, ...letter })
  tutorWork.results.insert({ serviceItemId, resumeId: 0, text: letter.tutorSendEmail, remarks: [] })
  const sent = { relateServiceId: serviceItemId, sendUserId: item.userId, receiveUserId: 0, ifRead: 0 } as const
  store.records('serviceMessage').insert({ ...sent, type: 0, sendContent: `我叫${userName}` })
  const tells = (text = '') => [userName, tel, email, idCard, 'ouyang'].some(secret => text.includes(secret))
  // Lists the places where a secret still occurs, as `kind.field`, or as `a file` for PDF and WebP
  // files. It goes through all kinds in the store, so a kind added later is covered without a
  // change here.
  const traces = () => new Set([
    ...store.kinds().flatMap(kind => store.records(kind).find().flatMap(record =>
      Object.entries(record).filter(([, value]) => tells(JSON.stringify(value))).map(([field]) => `${kind}.${field}`))),
    ...readdirSync(files.path({ url: '' })).filter(url => /\.(?:pdf|webp)$/.test(url) && tells(`${files.read({ url })}`)).map(() => 'a file'),
  ])
  const known = ['a file', 'certificate.idCard', 'cvBasic.phone', 'programmeLead.phone', 'sampleApplication.name', 'tutorInfo.tutorName']
  // Shows that the search does find the data beforehand. Without this, a broken search would make
  // the check after the closing pass almost unnoticed.
  expect([...traces()]).toEqual(expect.arrayContaining(known))
  expect(await leave()).toMatchObject({ code: 0 })
  // The last mail is still delivered to the employer.
  arrive('sent')
  // The rest is removed by the deadlines, not by the closing itself, so the clock has to move
  // before they run.
  time = addDays(time, 1)
  deadlines.runDue()
  // The list is exact: a new field that keeps personal data makes the test fail until it is
  // cleared or added here on purpose.
  expect([...traces()].sort()).toEqual([
    'certificate.userName',
    'schoolStudent.userName',
    'tutorOrder.customer',
  ])
  // The order keeps its customer in the store, but the view of the item must no longer show any of
  // it.
  expect(tells(JSON.stringify(shownTutorOrders.item(tutorWork.records.get(item.id)!)))).toBe(false)
  const { certId } = store.records('certificate').first({ userName })!
  // The ID number is gone from the readable fields, yet a search with the certificate's number and
  // the ID number must still find the certificate.
  expect(certificates.search(certId, idCard, 'an employer')).toMatchObject({ userName })
})

it('a day later the resume is deleted, but the tutor keeps the copy for the revision', async () => {
  const { services: { deadlines, resumes }, draft, item: { submitCvId, userSubmitCvId } } = await userWithRecords()
  // For each of the three resumes, the user's own, the submitted copy and the tutor's draft,
  // counts how many of the three tables still hold parts of it. 3 means complete and 0 means gone.
  const said = () => [userSubmitCvId, submitCvId, draft.id].map(resumeId =>
    [resumes.basics, resumes.sections, resumes.entries].filter(parts => parts.count({ resumeId })).length)
  resumes.delete(userSubmitCvId)
  // Deleting leaves the parts in place at first. They go when the deadlines run a day later, and
  // then only those of the user's own resume.
  expect(said()).toEqual([3, 3, 3])
  time = addDays(time, 1)
  deadlines.runDue()
  expect(said()).toEqual([0, 3, 3])
})

// The number is the share of the tutor's fee that each choice pays out. With a fee of 40, the
// choices add 40, 20 and 0.
it.each([['付给导师', 1], ['退一半', 0.5], ['全部退款', 0]])('a resume that a tutor was revising goes with its owner, and the staff decide what the work was worth: %s', async (choice, share) => {
  const { services: { desk, earnings, resumes, tutorWork }, leave, tutor, draft, item } = await userWithRecords()
  const { id: _, ...ordered } = item
  // A second item in the same order shows that closing the account puts each service into the
  // queue, which is why two are waiting below.
  tutorWork.records.insert({ ...ordered, serviceType: 1, serviceFixedId: 4, serviceName: '面试辅导', serviceStatus: 0 })
  const before = earnings.balance({ id: tutor.userId! })
  await leave()
  // Unlike after a plain deletion, the tutor's draft is gone at once, without a run of the
  // deadlines.
  expect(resumes.records.get(draft.id)).toBeUndefined()
  const queue = desk.queues.find(({ title }) => title === '导师服务的异议')!
  expect(queue.waiting()).toHaveLength(2)
  queue.decide(item.id, choice, '学员不再需要')
  // Compares the change in the balance, so earlier earnings don't matter, and allows for rounding
  // in the fractions.
  expect(earnings.balance({ id: tutor.userId! }) - before).toBeCloseTo(item.tutorDeserveFee * share)
  const { objection, steps } = tutorWork.records.get(item.id)!
  expect([objection, steps.at(-1)!.note]).toEqual(['', '学员不再需要'])
})

it('the staff can close an account whose owner gets no codes, if the balance is 0 or given up', () => {
  const { services: { desk, earnings, users } } = createServer()
  const user = users.create({ tel, email })
  const { waiting, decide } = desk.queues.find(({ title }) => title === '注销账号')!
  expect(waiting()).toEqual([])
  // Without a search the queue is empty. The account appears when the staff look for its mail
  // address, given as the third argument.
  const [{ id }] = waiting({}, undefined, email)
  earnings.add(user, { serviceType: 1, orderDeserveFee: 5 })
  expect(() => decide(id, '注销', '')).toThrow('还有收益')
  expect(waiting({ id })[0].details).toMatch(/账号里有0份简历。\n.*¥5/)
  // The user has earned more since they agreed to lose the balance of ¥5.
  earnings.add(user, { serviceType: 2, orderDeserveFee: 500 })
  // The sum given up has to match the balance at the time of the decision: 5 no longer covers 505.
  // The next call also shows that a leading `¥` is accepted.
  expect(() => decide(id, '注销', '', { 放弃的余额: '5' })).toThrow('还有收益')
  decide(id, '注销', '', { 放弃的余额: '¥505' })
  expect(users.by({ tel })).toBeUndefined()
})
