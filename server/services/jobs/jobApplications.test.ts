/*
 * Sends applications through the real services and checks both ends: the mail that reaches the
 * employer's address in the outbox, and the messages, states and interviews that the user sees
 * afterwards. The tests share one server and its records, so each makes its own applicant, and a
 * check of the last mail to an address must directly follow the step that sends it. Interview
 * tests apply first, then look up the application's id, which inviting, declining and viewing
 * need. Accepting and cancelling take the interview's id instead. Cover letter templates are
 * checked here too, as they draw on the same resumes.
 */
import type { JobApplication } from '@domain/records'
import type { AttachmentInput } from './attachments'
import { Buffer } from 'node:buffer'
import { findSample } from '@domain/resumes/samples'
import { plainLines } from '@domain/richText'
import { createServer } from '@server/app'
import { expect, it, vi } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { withOnlineResume } from '../../../tests/onlineResume'

const { fetch, services } = createServer()
const { jobApplications, attachments, files, coverLetters, positions, messages, outbox, resumes, users } = services
// Printing gives a few fixed bytes, so these tests can check the names of attachments but not what
// a printed resume contains.
vi.spyOn(services.printer, 'pdf').mockImplementation(async () => Buffer.from('%PDF'))
/**
 * Gives each applicant a phone number of their own: the first gets 13900000000, the next
 * 13900000001. The users all live in the same store.
 */
let people = 0

/** A user without a mail address in the account, who has an online resume and another resume with an address. */
function applicant() {
  const user = users.create({ tel: String(13900000000 + people++) })
  const other = resumes.create(user, findSample(784)!, { resumeName: '简历' })
  withOnlineResume()(services, user)
  resumes.basics.update(resumes.basic(other.id).id, { name: '宋佳怡', email: 'jia@studio.cn' })
  const { url } = files.save(Buffer.from('%PDF'), '简历.pdf', user)
  // The user is read again because the record from `create` dates from before the online resume,
  // and callers need `onlineCvId`.
  return { user: users.get(user.id)!, other, url }
}

/**
 * What `defaultText` builds for a Chinese resume: the name, then the position because there is
 * one, then the sentence for mails that include a resume.
 */
const greeting = '您好，我是宋佳怡，想应聘产品经理（应届）。附件是我的简历，请查收。'

/**
 * A function, because the ids and URLs to attach exist only once the test has made its applicant.
 * Leaving it out means that the user chose nothing, and the online resume is sent; an empty list
 * means that they chose to send no file.
 */
type Attach = (one: ReturnType<typeof applicant>) => AttachmentInput[]
// An empty letter subject stands for applying without a letter, so the default text is expected.
// Otherwise the letter's text is sent, and its subject is adapted: another position's name gives
// way to the right one, while a subject that names no position, such as 求职信, is kept between
// position and name.
it.each<[string, letter: string, attach: Attach | undefined, object]>([
  ['with nothing chosen', '', undefined, { subject: '应聘产品经理（应届）-宋佳怡', replyTo: 'song@mail.cn', files: ['宋佳怡的简历.pdf'], text: greeting }],
  [
    'with a letter for another position',
    '应聘小学语文教师-宋佳怡',
    undefined,
    {
      subject: '应聘产品经理（应届）-宋佳怡',
      replyTo: 'song@mail.cn',
      files: ['宋佳怡的简历.pdf'],
      text: '您好：\n我是宋佳怡。',
    },
  ],
  [
    'with another resume',
    '',
    ({ other }) => [{ cvId: other.id }],
    { subject: '应聘产品经理（应届）-宋佳怡', replyTo: 'jia@studio.cn', files: ['宋佳怡的简历.pdf'], text: greeting },
  ],
  [
    'with a file that says nothing',
    '求职信',
    ({ url }) => [{ url }],
    {
      subject: '应聘产品经理（应届）-求职信-宋佳怡',
      replyTo: 'song@mail.cn',
      files: ['宋佳怡的简历.pdf'],
      text: '您好：\n我是宋佳怡。',
    },
  ],
  ['without a file', '', () => [], { subject: '应聘产品经理（应届）-宋佳怡', replyTo: 'song@mail.cn', files: [], text: '您好，我是宋佳怡，想应聘产品经理（应届）。期待您的回复。' }],
])('the mail that an employer gets %s', async (_, emailTitle, sent, received) => {
  const one = applicant()
  const letter = emailTitle && coverLetters.create(one.user, { emailTitle, emailBody: '<p>您好：</p><p>我是宋佳怡。</p>', lang: 0 })
  await jobApplications.apply(one.user, [1], letter ? letter.id : 0, sent?.(one))
  const { subject, replyTo, text, attachments } = outbox.lastTo(positions.get(1).resumeEmail)!
  expect({ subject, replyTo, text: plainLines(text), files: attachments.map(({ name }) => name) }).toEqual(received)
})

it('the subject names the city if an employer offers the same job in two', async () => {
  const { user } = applicant()
  // The copy has its own address and job name, so neither mails to position 1 nor its title can
  // interfere. The second copy differs from this one only in its city.
  const { id, resumeEmail, workCity } = positions.records.insert({ ...positions.get(1), resumeEmail: 'hr@two.example', jobName: '审计助理' })
  const { id: other } = positions.records.insert({ ...positions.get(id), workCity: '拉萨' })
  const subject = () => outbox.lastTo(resumeEmail)!.subject
  await jobApplications.apply(user, [id], 0)
  expect(subject()).toBe(`应聘审计助理（${workCity}）-宋佳怡`)
  // The letter's subject names the job without a city. The city has to be inserted behind the job
  // name, and the school at the end has to survive.
  const letter = coverLetters.create(user, { emailTitle: '应聘审计助理-宋佳怡-武汉大学', emailBody: '<p>您好</p>', lang: 0 })
  await jobApplications.apply(user, [other], letter.id)
  expect(subject()).toBe('应聘审计助理（拉萨）-宋佳怡-武汉大学')
})

it('letters contain contacts and availability; English ones use the English resume', () => {
  const { user } = applicant()
  // `facts` looks for 立即 or 随时 in the availability that follows from these preferences. Without a
  // match, the letters would keep their sentence about an open starting date.
  users.changeJobInfo(user, { jobType: 1, jobState: 3 })
  const english = resumes.create(user, findSample(784)!, { resumeName: 'Resume', lang: 1 })
  const { id: row } = resumes.sections.first({ resumeId: english.id, resumeModule: 'practice' })!
  // Entries count only while their section is shown: 1 shows it, and the end of this test sets 0
  // to hide it again.
  resumes.sections.update(row, { delFlag: 1 })
  resumes.entries.insert({
    resumeId: english.id,
    section: 'practice',
    sort: 1,
    delFlag: 1,
    companyName: 'Pearl Kitchen',
    jobName: 'Cook',
    jobDescription: '<p>Cooked well.</p><p>Served 60 dishes an hour at peak time.</p>',
  } as any)
  // This school and major aren't in the tables, so they come from the English resume.
  const { id: school } = resumes.entries.first({ resumeId: user.onlineCvId, section: 'education' })!
  resumes.entries.update(school, { schoolName: '利兹贝克特大学', specialtyName: '全球卫生治理', endTime: '2028-09' })
  // It ends in 2028-09 like the entry in the online resume, which is how the two can be recognised
  // as the same studies and the English names used.
  const translated = resumes.entries.insert({
    resumeId: english.id,
    section: 'education',
    sort: 1,
    delFlag: 1,
    schoolName: 'Leeds Beckett University',
    specialtyName: 'Global Health Policy',
    endTime: '2028-09',
  } as any)
  // Builds the templates anew at each call, so that every check sees the records as they were last
  // changed.
  const textOf = (id: number) => plainLines(coverLetters.templates(user).find(letter => letter.id === id)!.content)
  expect(textOf(5)).toContain('可以立即到岗，我的电话：')
  expect(textOf(5)).toContain('，邮箱：song@mail.cn。')
  expect(textOf(6)).toContain('My subject is Global Health Policy, at Leeds Beckett University')
  // The English resume is about earlier studies.
  resumes.entries.update(school, { endTime: '2031-06' })
  // 2031-06 no longer matches 2028-09. A gap that the user can fill is better here than the name
  // of a different school.
  expect(textOf(6)).toContain('My subject is 【Major】, at 【University】')
  // The studies in both resumes are unfinished, but began at different times.
  resumes.entries.update(school, { startTime: '2028-09', endTime: '', ifNow: 1 })
  resumes.entries.update(translated.id, { startTime: '2024-09', endTime: '', ifNow: 1 })
  expect(textOf(6)).toContain('My subject is 【Major】, at 【University】')
  expect(textOf(9)).toContain('I can start immediately.')
  // Of the two paragraphs in the description, the letter quotes the one with a figure, without its
  // full stop, and adds the employer.
  expect(textOf(9)).toContain('Served 60 dishes an hour at peak time (Pearl Kitchen).')
  // Hidden sections aren't used.
  resumes.sections.update(row, { delFlag: 0 })
  expect(coverLetters.templates(user).map(({ content }) => content).join()).not.toContain('dishes')
})

it('users can apply again if the mail didn\'t arrive, unless the employer has answered', async () => {
  const { user } = applicant()
  await jobApplications.apply(user, [1, 2], 0)
  const sent = () => jobApplications.records.find({ userId: user.id })
  // Both mails come back, so only the employer's answer, set on the second application below,
  // makes a difference between the two.
  sent().forEach(({ messageId }) => services.store.records('message').update(messageId, { journey: 'returned' }))
  jobApplications.records.update(sent()[1].id, { deliveryStatus: 1 })
  // For each application: its position, the notice about the mail, and whether the position counts
  // as applied for.
  const states = () => sent().map(one =>
    [one.companyJobsId, jobApplications.shown(one).undelivered, positions.get(one.companyJobsId, user).ifDelivery])
  expect(states()).toEqual([[1, '邮件没有送达', false], [2, '', true]])
  // Asking for both positions again doesn't fail on the one that can't be repeated. There are
  // still two applications, as the returned one is reused.
  await jobApplications.apply(user, [1, 2], 0)
  // The mail of the first application is sent again, so that application is now the latest.
  expect(states()).toEqual([[2, '', true], [1, '', true]])
})

it('moving an interview updates the invitation and marks the old message as outdated', async () => {
  const { user, other } = applicant()
  await jobApplications.apply(user, [2], 0, [{ cvId: other.id }])
  const { id } = jobApplications.records.first({ userId: user.id })!
  jobApplications.invite(id, '2099-03-02T14:30', '13楼会议室')
  // An empty note means no change, so the room from the first invitation has to remain.
  jobApplications.invite(id, '2099-03-03T10:00', '')
  expect(jobApplications.interviews.first({ deliveryId: id })!.note).toBe('13楼会议室')
  expect(messages.records.find({ userId: user.id }).map(({ title, content }) => [title, content.split('\n')[1]])).toEqual([
    ['收到面试邀请（已改期）', '面试时间：2099.03.02 14:30'],
    ['面试时间已改', '面试时间：2099.03.03 10:00（原定2099.03.02 14:30）'],
  ])
  // The address changes after the application was sent. The acceptance must carry the new one, or
  // the employer's reply would go to the old mailbox.
  resumes.basics.update(resumes.basic(other.id).id, { email: 'jia@studio.com' })
  jobApplications.accept(user, jobApplications.interviews.first({ deliveryId: id })!.id)
  expect(outbox.lastTo(positions.get(2).resumeEmail)).toMatchObject({
    replyTo: 'jia@studio.com',
    after: jobApplications.records.get(id)!.messageId,
    text: `您好：\n我是宋佳怡，应聘${positions.get(2).jobName}。感谢邀请，我会准时参加。\n面试时间：2099.03.03 10:00\n我的电话：${resumes.basic(other.id).phone}`,
  })

  // A note about the floor is added: the acceptance and the earlier note remain.
  jobApplications.invite(id, '', '3楼会议室')
  // 3楼会议室 is also the end of 13楼会议室, so a search for the new note within the old one would wrongly
  // find it there already. The empty time leaves the appointment as it is.
  expect(jobApplications.interviews.first({ deliveryId: id })).toMatchObject({ note: '13楼会议室\n更新：3楼会议室', ifAccept: 1 })
  const [news] = messages.records.find({ userId: user.id }, { latestFirst: true })
  expect([news.title, ...news.content.split('\n').slice(1)]).toEqual(['面试安排有更新', '面试时间：2099.03.03 10:00', '3楼会议室'])
})

it('after a cancellation the next invitation is like a first one', async () => {
  const { user } = applicant()
  await jobApplications.apply(user, [4], 0)
  const { id } = jobApplications.records.first({ userId: user.id })!
  const interview = () => jobApplications.shown(jobApplications.records.get(id)!).deliveryInterviewEntity!
  jobApplications.invite(id, '2099-03-02T14:30', '三楼会议室')
  jobApplications.accept(user, interview().deliveryInterviewId)
  jobApplications.cancel(user, interview().deliveryInterviewId, 0, '那天考试')
  expect(interview()).toMatchObject({ interviewState: 2 })
  // The time is the same as before, yet this must not pass for an unchanged interview: the
  // acceptance, the read mark and the user's reason all belong to the cancelled one. Only the room
  // is carried over.
  jobApplications.invite(id, '2099-03-02T14:30', '')
  expect(interview()).toMatchObject({ interviewState: 0, ifAccept: 0, ifRead: 0, cancelAddedReason: '', note: '三楼会议室' })
  expect(messages.records.first({ userId: user.id }, { latestFirst: true })!.title).toBe('收到面试邀请')
  jobApplications.accept(user, interview().deliveryInterviewId)
  expect(interview().ifAccept).toBe(1)
})

it('withdrawing a refusal reinstates the interview and tells the user', async () => {
  const { user } = applicant()
  await jobApplications.apply(user, [7], 0)
  const { id } = jobApplications.records.first({ userId: user.id })!
  const titles = () => messages.records.find({ userId: user.id }).map(({ title }) => title)
  jobApplications.invite(id, '2099-03-02T14:30', '')
  jobApplications.decline(id, 0, '')
  // Viewing an application that was declined takes the refusal back.
  jobApplications.markViewed(id)
  expect(jobApplications.interviewsOf(user, 0)).toHaveLength(1)
  expect(titles()).toEqual(['收到面试邀请（已取消）', '投递有了新的反馈（已撤回）', '面试照常进行'])
  // There is no refusal left to withdraw, so a repeated call must not send the user another
  // message.
  jobApplications.markViewed(id)
  expect(titles()).toHaveLength(3)

  // This time the interview was cancelled until its time had passed.
  jobApplications.decline(id, 0, '')
  jobApplications.interviews.update(jobApplications.interviews.first({ deliveryId: id })!.id, { interviewDate: '2026-03-02' })
  // The refusal dates from the day before the interview, so the interview was still cancelled when
  // it should have taken place. Withdrawing the refusal then leaves it among the cancelled ones.
  jobApplications.records.update(id, { feedbackInfoEntity: { feedbackType: 0, reason: '', gmtCreate: '2026-03-01 10:00:00' } })
  jobApplications.markViewed(id)
  expect([0, 1, 2].map(state => jobApplications.interviewsOf(user, state).length)).toEqual([0, 0, 1])
  // The reason shows that it wasn't the user who cancelled.
  expect(jobApplications.interviewsOf(user, 2)[0].cancelAddedReason).toBe('招聘方当时认为不合适')
})

it('without an online resume users can\'t apply until they have a new one', async () => {
  const { user } = applicant()
  // Reads the user at each call, since the online resume is deleted and later replaced during the
  // test.
  const now = () => users.get(user.id)!
  attachments.choose(user, [{ cvId: user.onlineCvId }])
  await jobApplications.apply(user, [2], 0)
  const { id } = jobApplications.records.first({ userId: user.id })!
  jobApplications.invite(id, '2099-03-02T14:30', '')
  await callsFrom(services.sessions.start(user), fetch)('app/cv/updateResumeEntity', { id: user.onlineCvId, delFlag: 0 })
  await expect(jobApplications.apply(now(), [1], 0)).rejects.toThrow('请先创建在线简历')
  // The refused attempt leaves no record; the one counted is the application from before the
  // deletion.
  expect(jobApplications.records.count({ userId: user.id })).toBe(1)
  // The answer to an earlier invitation has the name from the application, and is sent once.
  const accept = () => jobApplications.accept(now(), jobApplications.interviews.first({ deliveryId: id })!.id)
  accept()
  const answer = outbox.lastTo(positions.get(2).resumeEmail)!
  expect(answer.text).toContain('我是宋佳怡，应聘')
  accept()
  expect(outbox.lastTo(positions.get(2).resumeEmail)!.id).toBe(answer.id)
  withOnlineResume()(services, now())
  await jobApplications.apply(now(), [1], 0)
  // The user's stored choice still names the deleted resume, and the new online resume is sent in
  // its place.
  expect(outbox.lastTo(positions.get(1).resumeEmail)!.attachments.map(({ name }) => name)).toEqual(['宋佳怡的简历.pdf'])
})

it('applications and interviews remain when their position is removed', async () => {
  const { user } = applicant()
  await jobApplications.apply(user, [5, 6], 0)
  const { id } = jobApplications.records.first({ userId: user.id, companyJobsId: 5 })!
  jobApplications.invite(id, '2099-03-02T14:30', '')
  // The address must be read before the position is removed, as the acceptance is still expected
  // to reach it.
  const [{ resumeEmail }, { jobName }] = [positions.get(5), positions.get(6)]
  // Position 5 stays removed for the tests below, which share these records and don't use it.
  positions.records.remove({ id: 5 })
  const ask = callsFrom(services.sessions.start(user), fetch)
  const { list } = await ask('app/recruitment/jobsdelivery/myJobDelivery')
  expect(list.records.map(({ jobsEntity }: JobApplication) => jobsEntity.jobName).sort()).toEqual([jobName, '已下架的职位'].sort())
  jobApplications.accept(user, jobApplications.interviews.first({ deliveryId: id })!.id)
  expect(outbox.lastTo(resumeEmail)!.subject).toContain('接受面试邀请')
})

it('the total size of attachments is limited', async () => {
  const { user } = applicant()
  // Each file has 8 MB and could be sent alone; together they have 16 MB, which is over the limit
  // of 13 MB.
  const heavy = [1, 2].map(number => ({ url: files.save(Buffer.alloc(8 * 1024 ** 2), `作品${number}.pdf`, user).url }))
  await expect(attachments.pack(user, heavy)).rejects.toThrow('13MB')
})

it('attachments with the same name are numbered', async () => {
  const { user, other } = applicant()
  const packed = await attachments.pack(user, [{ cvId: user.onlineCvId }, { cvId: other.id }])
  expect(packed.map(({ name }) => name)).toEqual(['宋佳怡的简历.pdf', '宋佳怡的简历(2).pdf'])
})

it('the mail with an English resume is in English', async () => {
  const { user } = applicant()
  const english = resumes.create(user, findSample(784)!, { resumeName: 'Resume', lang: 1 })
  const { id: row } = resumes.sections.first({ resumeId: english.id, resumeModule: 'practice' })!
  resumes.sections.update(row, { delFlag: 1 })
  await jobApplications.apply(user, [1], 0, [{ cvId: english.id }])
  expect(outbox.lastTo(positions.get(1).resumeEmail)).toMatchObject({
    subject: 'Application for 产品经理（应届）-Jiayi Song',
    text: '<p>Hello. My name is Jiayi Song, and I would like to apply for the position of 产品经理（应届）. My résumé is attached.</p>',
  })
  // `nameIn` takes a name for English mails from an English resume if it has no Chinese
  // characters, and transcribes only when it finds none. Templates have no attached resume, so
  // there the resume must also pass `isAbout`.
  resumes.basics.update(resumes.basic(english.id).id, { name: 'Joy Song', phone: user.tel })
  await jobApplications.apply(user, [2], 0, [{ cvId: english.id }])
  expect(outbox.lastTo(positions.get(2).resumeEmail)).toMatchObject({
    subject: `Application for ${positions.get(2).jobName}-Joy Song`,
    text: expect.stringContaining('My name is Joy Song'),
    attachments: [{ name: 'Resume of Joy Song.pdf' }],
  })
  expect(coverLetters.templates(user).find(({ id }) => id === 6)!.content).toContain('My name is Joy Song')
  const { id } = jobApplications.records.first({ userId: user.id, companyJobsId: 2 })!
  jobApplications.invite(id, '2099-03-02T14:30', '')
  jobApplications.accept(user, jobApplications.interviews.first({ deliveryId: id })!.id)
  // The subject is Chinese again, but the name remains the one that the employer knows from the
  // application.
  expect(outbox.lastTo(positions.get(2).resumeEmail)!.subject).toBe(`接受面试邀请：Joy Song，${positions.get(2).jobName}`)
})
