/*
 * Follows job applications from the position page to the employer's answer, and checks what the
 * user sees as well as the server's records and mails. Each test prepares its data in `given`,
 * taps through the dialog, and often changes the server's data in between, so that the page holds
 * something outdated. `ready` provides a user who can apply, and several tests then spoil one part
 * of that data to reach a certain question. The steps of a test build on each other: ids such as 1
 * or 2 count on the order in which records were created.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { Buffer } from 'node:buffer'
import { addDays, formatDate } from '@domain/dates'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it, vi } from 'vitest'
import { afterLogin } from '@/common/people/afterLogin'
import { closeAndBack, openPage, restartAt } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'
import { withOnlineResume } from '../../../tests/onlineResume'

/**
 * The type of `given` is derived from `openApp`, so it follows changes to the kit. `NonNullable`
 * is needed twice, once for the options and once for `given` itself.
 */
type Given = NonNullable<NonNullable<Parameters<typeof openApp>[1]>['given']>
const ready: Given = (services, user) => {
  // Printing is replaced by a few fixed bytes, so no real PDF is made. The tests look at the names
  // of attachments, not at their contents.
  vi.spyOn(services.printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  withOnlineResume()(services, user)
  services.users.records.update(user!.id, { ifRecommend: 1 })
}

/**
 * Makes a `given` for the tests that care about the preferred job. Some of them change it again
 * after the list has loaded.
 */
const readyFor = (preferenceJob: string): Given => (services, user) => {
  ready(services, user)
  services.users.changeJobInfo(user!, { preferenceJob })
}

/** The basic data of the user's only resume. */
const basicOf = ({ resumes }: Services, user?: User) => resumes.basic(resumes.records.first({ userId: user!.id })!.id)

/**
 * Days are counted from today, so that texts such as 3天后面试 hold whenever the tests run.
 */
const inDays = (days: number) => formatDate(addDays(new Date(), days))

it('an application is sent with letter and attachments, declined with a reason, and later leads to an interview', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=1', {
    as: student,
    // The letter contains `<b>` so that the mail can be checked for its formatting, and the
    // attachment exists before the dialog opens, unlike the one uploaded later.
    given(services, user) {
      ready(services, user)
      const owner = services.users.get(user!.id)!
      services.coverLetters.create(owner, { emailTitle: '应聘产品经理-小红', emailBody: '<p>我做过社团的<b>小程序</b></p>', lang: 0 })
      services.attachments.add(user!, services.files.save(Buffer.from('%PDF'), '作品集.pdf', user!).url, '')
    },
  })
  const { positions, outbox, desk, jobApplications } = app.services
  // If loading the cover letters fails, the dialog has a button to try again.
  app.loseResponse('getMyJobEmailList')
  await app.tap('投递简历')
  await app.tap('加载失败，点击重试')
  await app.sees('应聘产品经理-小红')
  await app.sees('在线简历.pdf')
  // A letter is only selected after confirming.
  for (const [letter, leave] of [['不附求职信', '确定'], ['应聘产品经理-小红', '确定'], ['不附求职信', '返回']]) {
    // The first two rounds confirm their choice. The third picks 不附求职信 but leaves with 返回, so the
    // letter from the second round has to remain, which the subject of the mail proves later.
    await app.tap('求职信')
    await app.tap(letter)
    await app.tap(leave)
  }
  await app.tap('附件')
  await app.tap('作品集.pdf')
  await app.tap('确定')
  // The uploaded file is listed among the attachments of the application, too.
  await vi.waitFor(() => expect(document.body.textContent!.split('作品集.pdf')).toHaveLength(3))
  // Uploaded files are attached without confirming.
  await app.tap('附件')
  await app.tap('上传文件')
  await app.chooses(new File(['%PDF'], '证书.pdf'))
  // Splitting at the name gives one piece more than it has occurrences, so a length of 3 means
  // that the name is on the page twice.
  await vi.waitFor(() => expect(document.body.textContent!.split('证书.pdf')).toHaveLength(3))
  // Leaves the list of attachments without 确定. The uploaded file must be in the mail all the same.
  await closeAndBack()
  await app.tap('立即投递')
  await app.sees('投递成功！')
  await app.sees('已投递')
  await app.sees('已完成【投递简历】任务')
  const mail = outbox.lastTo(positions.get(1).resumeEmail)!
  // The resume comes first, and just the ending of its name is checked. The chosen file and the
  // uploaded one follow in the order in which they were added.
  expect(mail).toMatchObject({
    subject: '应聘产品经理-小红',
    userId: app.user.id,
    attachments: [{ name: expect.stringMatching(/\.pdf$/) }, { name: '作品集.pdf' }, { name: '证书.pdf' }],
  })
  expect(mail.text).toContain('<b>小程序</b>')

  const queue = desk.queues.find(({ title }) => title === '职位投递')!
  const [{ id, mail: shown }] = queue.waiting()
  expect(shown).toEqual(mail)
  expect(queue.waiting({}, undefined, '13900000000')).toEqual([])
  // A time in the past is refused before the application is decided. That is why the next call can
  // still decide the same id.
  expect(() => queue.decide(id, '邀请面试', '', { 面试时间: `${inDays(-1)}T14:00` })).toThrow('未来')
  queue.decide(id, '邀请面试', '带上作品集', { 面试时间: `${inDays(3)}T14:30` })
  void openPage('/pages/recruitment/myInterview')
  await app.sees('3天后面试')
  await app.tap('产品经理（应届）')
  await app.sees('带上作品集')
  await app.tap('接受邀请')
  await app.sees('你已接受邀请')
  expect(queue.waiting({ id })).toEqual([])
  // An accepted invitation is found in the queue of invited people and no longer among the new
  // applications.
  expect(desk.queues.find(({ title }) => title === '已邀请面试的人')!.waiting()[0].details).toContain('对方已接受')
  await app.tap('取消面试')
  await app.tap('时间有冲突')
  await app.type('补充说明', '那天考试')
  await app.tap('确认取消')
  await app.sees('时间有冲突：那天考试')
  // Cancelling brings the application back to the first queue together with the applicant's
  // reason, so the employer can decide about it a second time below.
  expect(queue.waiting({ id })[0].details).toContain('那天考试')
  expect(outbox.lastTo(positions.get(1).resumeEmail)).toMatchObject({ subject: expect.stringContaining('取消面试'), text: expect.stringContaining('时间有冲突：那天考试') })

  queue.decide(id, '不合适', '我们更需要会画原型的人', { 不合适的原因: '技能不合适' })
  expect(queue.waiting({ id })).toEqual([])
  void openPage('/pages/recruitment/myDelivery?itemId=2')
  await app.sees('查看原因')
  void openPage('/pages/recruitment/reasonDetail', { deliveryId: id })
  await app.sees('我们更需要会画原型的人')
  expect(app.services.messages.unread(app.user).messageType0).toBe(2)

  // The employer withdraws the refusal.
  jobApplications.markViewed(id)
  // The page that has just shown the reason for the refusal now has to say that the application is
  // still valid.
  void openPage('/pages/recruitment/reasonDetail', { deliveryId: id })
  await app.sees('您的投递继续有效')
  await app.sees('投递反馈')

  // An interview is over at its time. For applicants, it remains in the list of upcoming interviews for another hour.
  jobApplications.interviews.update(1, { gmtCancel: '' })
  // The interview starts at 14:30, so 14:50 is 20 minutes later and still within that hour. By the
  // next morning it counts as over, and the page offers to write about it.
  app.clock(`${inDays(3)}T14:50:00`)
  expect(jobApplications.interviewsOf(app.services.users.get(app.user.id)!, 0)).toHaveLength(1)
  app.clock(`${inDays(4)}T10:00:00`)
  expect(jobApplications.shownInterview(jobApplications.interviews.get(1)!).interviewState).toBe(1)
  void openPage('/pages/recruitment/interviewDetail', { deliveryId: id })
  await app.tap('写下这次面试')
  await app.at('pages/community/publishInterview')
  await app.sees('岗位所在城市上海')
  await app.tap('下一步')
  await app.at('pages/community/publishInterview2')
  // Inviting the same application again rewrites interview 1, which therefore has the note of this
  // invitation and not 带上作品集.
  jobApplications.invite(id, `${inDays(9)}T09:00`, '')
  expect(jobApplications.interviews.get(1)).toMatchObject({ note: '' })
})

it('a letter with blanks has to be completed before sending', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=1', {
    as: student,
    given(services, user) {
      ready(services, user)
      services.coverLetters.create(user!, { emailTitle: '应聘', emailBody: '<p>我每周能来【几天】</p>', lang: 0 })
    },
  })
  // If loading takes long, the user can close the dialog and try again.
  const late = app.delayResponses('getMyJobEmailList')
  await app.tap('投递简历')
  // Waits until the request is really held. Closing the dialog earlier might not leave a load
  // unfinished.
  await vi.waitFor(() => expect(late).toHaveLength(1))
  await closeAndBack()
  app.delayResponses('')
  await app.tap('投递简历')
  await app.sees('在线简历.pdf')
  await app.tap('立即投递')
  await app.sees('信里的【几天】还没有填写')
  await app.tap('去修改')
  await app.at('pages/recruitment/editJobEmail')
  await app.sees('我每周能来')
  await app.type('应聘职位-姓名', '四天都在')
  // This text causes two questions, one after the other: it asks for an internship, and its phone
  // number differs from the one in the resume. The second appears after the first has been
  // dismissed with 仍要发出.
  await app.type('写几句话介绍自己', '想申请贵单位的实习职位，电话13900000000')
  await app.tap('保存')
  await app.at('pages/recruitment/positionDetail')
  await app.sees('四天都在')
  // The letter is for an internship, but the position isn't.
  await app.tap('立即投递')
  await app.sees('求职信里申请的是实习')
  await app.tap('仍要发出')
  await app.sees(`信里的电话是13900000000，简历里的是${student.tel}`)
  await app.tap('去修改')
  await app.at('pages/recruitment/editJobEmail')
  // The letter changes on the server while its form is open. The new title appears in the dialog
  // after going back, so the dialog loads the letters again.
  app.services.coverLetters.update(app.user, { id: 1, emailTitle: '有新电话' })
  await closeAndBack()
  await app.sees('有新电话')

  // A letter that is written for this application is selected, even if saving it takes long.
  await app.tap('求职信')
  await app.tap('新建求职信')
  // Creates the letter directly, as if it had been saved in the open form. The list is then held,
  // so the dialog doesn't know the new letter yet when 立即投递 is tapped.
  app.services.coverLetters.create(app.user, { emailTitle: 'For you', emailBody: '<p>Hello</p>', lang: 1 })
  app.delayResponses('getMyJobEmailList')
  await closeAndBack()
  await vi.waitFor(() => expect(late).toHaveLength(2))
  await app.tap('立即投递')
  // Index 0 is the load of the dialog that was closed at the start, and index 1 the one held since
  // the form was left. Sending has to wait for it, or the mail would go out without the new
  // letter.
  late[1]()
  await app.sees('投递成功！')
  expect(app.services.outbox.lastTo(app.services.positions.get(1).resumeEmail)).toMatchObject({ subject: expect.stringContaining('For you') })
})

it.each([
  ['closes their application', closeAndBack],
  ['looks for another letter', () => void openPage('/pages/recruitment/emailTemplate')],
])('nothing is sent if the user %s while the resume is being checked', async (_, goOn) => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=1', { as: student, given: ready })
  await app.tap('投递简历')
  await app.sees('在线简历.pdf')
  // Responses are held from here on, after the dialog has loaded, so that the check made on
  // sending is the one that waits.
  const late = app.delayResponses('getCvInfo')
  await app.tap('立即投递')
  await vi.waitFor(() => expect(late).toHaveLength(1))
  await goOn()
  late[0]()
  // There is no event to wait for when nothing is sent. Half a second gives a wrongly continued
  // application time to reach the records before they are counted.
  await new Promise(sent => setTimeout(sent, 500))
  expect(app.services.jobApplications.records.count({ userId: app.user.id })).toBe(0)
})

it('declining an application cancels its interview and shows the reason', async () => {
  const app = await openApp('/pages/recruitment/myInterview', {
    as: student,
    given(services, user) {
      ready(services, user)
      services.users.records.update(user!.id, { email: '' })
    },
  })
  const { jobApplications, positions, messages, outbox, users } = app.services
  await jobApplications.apply(users.records.get(app.user.id)!, [1, 2, 3], 0)
  expect(outbox.lastTo(positions.get(1).resumeEmail)).toMatchObject({ replyTo: 'song@mail.cn' })
  const [first, second, third] = jobApplications.records.find({ userId: app.user.id }).map(({ id }) => id)
  // The interviews get the ids 1, 2 and 3 in the order of the invitations, hence `index + 1`. They
  // are 5, 2 and 9 days away, so sorting by time has to give second, first, third.
  for (const [index, [id, days]] of [[first, 5], [second, 2], [third, 9]].entries()) {
    jobApplications.invite(id, `${inDays(days)}T14:30`, '')
    jobApplications.accept(app.user, index + 1)
  }
  expect(jobApplications.interviewsOf(app.user, 0).map(({ deliveryId }) => deliveryId)).toEqual([second, first, third])
  jobApplications.decline(second, 7, '岗位昨天已经有人入职')
  expect(messages.records.find({ userId: app.user.id }).at(-1)?.content).toContain('原定的面试已取消')
  // Interview 2 belongs to the second application, which has just been declined, so it can't be
  // accepted any more.
  expect(() => jobApplications.accept(app.user, 2)).toThrow('已经结束或取消')

  void openPage('/pages/recruitment/myInterview')
  await app.sees('5天后面试')
  // The declined interview would have been the next one. With it gone, the one in 5 days leads the
  // list, and the other is found under 已取消.
  await app.misses('2天后面试')
  await app.tap('已取消')
  await app.tap(positions.get(2).jobName)
  await app.sees('对方认为暂不合适')
  await app.misses('你已接受邀请')
  await app.sees('岗位昨天已经有人入职')
  void openPage('/pages/recruitment/myDelivery?itemId=2')
  await app.tap('查看原因')
  await app.at('pages/recruitment/reasonDetail')
})

it('users can\'t accept a time that the employer has changed meanwhile', async () => {
  const app = await openApp('/pages/recruitment/myInterview', { as: student, given: ready })
  const { jobApplications, users } = app.services
  await jobApplications.apply(users.records.get(app.user.id)!, [1], 0)
  const { id } = jobApplications.records.first({ userId: app.user.id })!
  // A fixed date far ahead stays in the future and has a known weekday: 2 March 2099 is a Monday.
  // The later invitations fall on Tuesday and Wednesday.
  jobApplications.invite(id, '2099-03-02T14:30', '三楼')
  void openPage('/pages/recruitment/interviewDetail', { deliveryId: id })
  await app.sees('星期一 14:30')
  // The open page still shows Monday. The first tap must therefore not accept anything but show
  // the new time, and the second tap accepts what the user has now seen.
  jobApplications.invite(id, '2099-03-03T10:00', '')
  await app.tap('接受邀请')
  await app.sees('面试时间已改为2099.03.03 10:00')
  await app.sees('星期二 10:00')
  expect(jobApplications.interviews.first({ deliveryId: id })).toMatchObject({ ifAccept: 0 })
  await app.tap('接受邀请')
  await app.sees('你已接受邀请')
  // The same rule holds for cancelling: the time changed while the page was open, so the interview
  // stays and the page shows Wednesday.
  jobApplications.invite(id, '2099-03-04T16:00', '')
  await app.tap('取消面试')
  await app.tap('时间有冲突')
  await app.tap('确认取消')
  await app.sees('星期三 16:00')
  expect(jobApplications.interviews.first({ deliveryId: id })).toMatchObject({ gmtCancel: '' })
  // Now the application itself is over, so confirming once more shows the refusal instead of
  // cancelling.
  jobApplications.decline(id, 7, '')
  await app.tap('确认取消')
  await app.sees('对方认为暂不合适')
})

it('twenty applications at once are sent once each, even after a lost response and a second tap', async () => {
  const app = await openApp('/pages/recruitment/recommendPositionRecommend', { as: student, given: readyFor('') })
  await app.tap('全选')
  await app.sees('20/20')
  // The preferred job changes after the list has loaded. The 20 selected positions stay selected,
  // as the button in the next step shows.
  app.services.users.changeJobInfo(app.user, { preferenceJob: '产品运营' })
  await app.tap('投递（20）')
  await app.sees('在线简历.pdf')
  const answer = globalThis.fetch
  // The server sends the applications, but its response gets lost.
  globalThis.fetch = async (...asked) => {
    // The real request is awaited before the error is thrown, so the server has finished its work
    // by then. `fetch` rejects with a `TypeError` on network failures, too.
    const heard = await answer(...asked)
    if (String(asked[0]).includes('sendAndDelivery'))
      throw new TypeError('fetch failed')
    return heard
  }
  await app.tap('立即投递')
  await app.sees('网络不给力')
  globalThis.fetch = answer
  const { records } = app.services.jobApplications
  // All 20 applications exist although the page has reported an error, so the second tap repeats a
  // request that was already carried out.
  expect(records.count({ userId: app.user.id })).toBe(20)
  await app.tap('立即投递')
  await app.sees('投递成功！')
  expect(records.count({ userId: app.user.id })).toBe(20)
  // The number of records wouldn't reveal mails that were sent twice, so the mails are counted as
  // well.
  expect(app.services.outbox.latest().filter(({ subject }) => subject.startsWith('应聘'))).toHaveLength(20)
  await app.sees('20/20')
})

// Runs the same steps on the page of a single position and on the list, which opens with one
// position already selected, hence （1）.
it.each([
  ['positionDetail?jobId=1', '投递简历'],
  ['recommendPositionRecommend', '投递（1）'],
])('applying on %s to a position that was closed meanwhile shows a message', async (page, apply) => {
  const app = await openApp(`/pages/recruitment/${page}`, { as: student, given: readyFor('产品经理') })
  const { jobApplications, positions } = app.services
  await app.tap(apply)
  await app.sees('在线简历.pdf')
  // Closes the positions after the dialog has opened, so the page still offers something that the
  // server has to refuse.
  positions.records.find().forEach(({ id }) => positions.records.update(id, { jobStatus: 0 }))
  await app.tap('立即投递')
  await app.sees('职位已关闭')
  await app.misses(apply)
  await app.misses('投递成功！')
  expect(jobApplications.records.count({ userId: app.user.id })).toBe(0)
})

it('after applying to several positions, users learn how many were closed meanwhile', async () => {
  const app = await openApp('/pages/recruitment/recommendPositionRecommend', { as: student, given: readyFor('') })
  await app.tap('全选')
  await app.sees('20/20')
  const { jobApplications, positions, users } = app.services
  const [{ id }, { id: appliedFor }] = positions.recommended([], app.user)
  users.changeJobInfo(app.user, { preferenceJob: '产品运营' })
  await app.tap('投递（20）')
  await app.sees('在线简历.pdf')
  // One of the 20 positions is applied for separately and then closed, another is just closed. The
  // first already has its application, so the message counts 1 closed position, and 18 new records
  // plus this one make 19.
  await jobApplications.apply(users.get(app.user.id)!, [appliedFor], 0)
  positions.records.update(id, { jobStatus: 0 })
  positions.records.update(appliedFor, { jobStatus: 0 })
  await app.tap('立即投递')
  await app.sees('投递成功！1个职位刚刚关闭，没有投递')
  expect(jobApplications.records.count({ userId: app.user.id })).toBe(19)
})

it('users with an incomplete resume are told what is missing, and can then apply', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=2', {
    as: student,
    given(services, user) {
      ready(services, user)
      services.resumes.basics.update(basicOf(services, user).id, { headImg: '' })
    },
  })
  const { jobApplications, resumes } = app.services
  await app.tap('投递简历')
  await app.sees('系统检测到您尚未完善在线简历,立即前往完善?')
  // Declining leaves the user on the page, and the next tap on 投递简历 asks again.
  await app.tap('暂不完善')
  await app.tap('投递简历')
  await app.tap('立即完善')
  await app.at('pages/onlinecv/onlineCv')
  await app.tap('头像')
  await app.at('pages/onlinecv/basic/basicInfo')
  await app.sees('添加新照片')
  await app.tap('取消')
  // The photo is entered on the server instead of being uploaded. Back on the position page, the
  // same button now opens the dialog.
  resumes.basics.update(basicOf(app.services, app.user).id, { headImg: 'a.png' })
  await app.tap('返回')
  await app.at('pages/onlinecv/onlineCv')
  await app.tap('返回')
  await app.at('pages/recruitment/positionDetail')
  await app.tap('投递简历')
  await app.sees('在线简历.pdf')
  // If the attachments were changed on another device, the user has to see them first.
  const { attachments, files } = app.services
  const { id } = attachments.add(app.user, files.save(Buffer.from('%PDF'), '成绩单.pdf', app.user).url, '')
  // The choice changes while the dialog is open. 立即投递 therefore shows the new attachment first,
  // and no application is recorded.
  attachments.choose(app.user, [{ id }])
  await app.tap('立即投递')
  await app.sees('成绩单.pdf')
  expect(jobApplications.records.count({ companyJobsId: 2 })).toBe(0)
})

it('users can decide to improve their resume first, and then continue with the application', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=2', {
    as: student,
    given(services, user) {
      ready(services, user)
      // Removes the sections that could hold experience, so that the resume is complete enough to
      // open the dialog but causes a question on sending.
      services.resumes.entries.remove({ section: ['practice', 'project', 'research', 'pioneer', 'schoolyard', 'custom'] })
    },
  })
  await app.tap('投递简历')
  await app.sees('在线简历.pdf')
  await app.tap('立即投递')
  await app.sees('还没有写工作、实习或项目经历')
  await app.tap('去修改')
  await app.at('pages/onlinecv/onlineCv')
  await app.tap('添加、排序模块')
  await app.at('pages/onlinecv/moduleList')
  await app.tap('返回')
  await app.at('pages/onlinecv/onlineCv')
  await app.tap('返回')
  await app.at('pages/recruitment/positionDetail')
  // The dialog is still open after the detour through the resume, without another tap on 投递简历.
  await app.sees('立即投递')
})

it('correcting a resume starts at the first problem and returns to the application', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=2', {
    as: student,
    given(services, user) {
      ready(services, user)
      const { entries } = services.resumes
      // Text in 【】 counts as a blank that the user has yet to fill in, in resumes as in letters.
      entries.update(entries.first({ section: 'practice' })!.id, { jobDescription: '<p>服务【多少人】</p>' })
    },
  })
  await app.tap('投递简历')
  await app.sees('在线简历.pdf')
  await app.tap('立即投递')
  await app.sees('的【多少人】”还没有补充')
  await app.tap('去修改')
  await app.at('pages/packageA/practice/editDescribe')
  await app.tap('返回')
  // The correction opened the description directly, yet going back passes through the resume
  // before it reaches the application.
  await app.at('pages/onlinecv/onlineCv')
  await app.tap('返回')
  await app.sees('立即投递')
})

it('users who have left school are asked to correct 至今 before applying', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=2', {
    as: student,
    given(services, user) {
      ready(services, user)
      const { entries } = services.resumes
      // The education is marked as still going on, while the user's graduation year has passed.
      // This contradiction causes the question.
      entries.update(entries.first({ section: 'education' })!.id, { startTime: '2020-09', endTime: '', ifNow: 1 })
      services.users.records.update(user!.id, { graduationYear: '2024' })
    },
  })
  await app.tap('投递简历')
  await app.sees('在线简历.pdf')
  await app.tap('立即投递')
  await app.sees('“华中师范大学”写成现在的事，和教育经历、毕业年份')
  await app.tap('去修改')
  await app.at('pages/packageA/education/editDetail')
  await app.tap('毕业时间')
  await app.tap('确认')
  await app.tap('保存')
  await app.at('pages/onlinecv/onlineCv')
  await app.tap('返回')
  await app.tap('立即投递')
  await app.sees('投递成功')
  // Saving the end of the education also updates the user's graduation year, from 2024 to 2024-06.
  // Otherwise the two could contradict each other again.
  expect(app.services.users.get(app.user.id)).toMatchObject({ graduationYear: '2024-06' })
})

it('users with only an English resume can send it by mail', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=1', {
    as: student,
    // `void` drops the created resume, so that `given` returns nothing.
    given: ({ resumes }, user) => void resumes.create(user!, emptySource(1), { lang: 1, resumeName: 'Jiayi Song' }),
  })
  await app.tap('写邮件')
  await app.at('pages/job/writeEmail')
  await app.sees(app.services.positions.get(1).resumeEmail)
  await app.tap('添加附件')
  await app.tap('在线简历')
  await app.tap('Jiayi Song')
  await app.tap('确定')
  await app.sees('Jiayi Song(英文).pdf')
})

it('new users create an online resume first, and then continue with the application', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=3', {
    as: student,
    given(services, user) {
      ready(services, user)
      const { users, resumes } = services
      const { id, projectDescription } = resumes.entries.first({ section: 'project' })!
      // A description that equals its `borrowedText` counts as an example. The warning about
      // examples further down depends on this.
      resumes.entries.update(id, { borrowedText: projectDescription })
      // Only an ordinary resume exists.
      resumes.records.update(resumes.records.first({ userId: user!.id })!.id, { ifOnline: 0 })
      users.records.update(user!.id, { onlineCvId: 0, ifRecommend: 0 })
    },
  })
  await app.tap('投递简历')
  await app.tap('完整度')
  await app.tap('下一步')
  await app.at('pages/onlinecv/basic/basicInfo')
  await app.sees('宋佳怡')
  // Each tap on 下一步 leads to the next form, and this order is part of what is tested.
  for (const step of ['jobGoals0318', 'basicPersonal', 'basicEdu']) {
    await app.tap('下一步')
    await app.at(`pages/onlinecv/basic/${step}`)
  }
  await app.sees('华中师范大学')
  await app.tap('下一步')
  await app.at('pages/onlinecv/onlineCv')
  await app.tap('返回')
  await app.at('pages/recruitment/positionDetail')
  await app.tap('投递简历')
  await app.sees('在线简历.pdf')
  await app.tap('立即投递')
  await app.sees('的描述”还有示例，示例不会发给招聘方')
  // The online resume was made from another resume, in which the user corrects the problems.
  await app.tap('去修改')
  await app.at('pages/packageA/project/editDetail')
  await app.tap('返回')
  await app.at('pages/cv/home')
  await app.tap('返回')
  await app.tap('立即投递')
  await app.tap('仍要发出')
  await app.sees('投递成功！')
  const { jobApplications, resumes } = app.services
  expect(jobApplications.records.first({ companyJobsId: 3 })).toMatchObject({ userId: app.user.id })

  // These corrections are only copied to the online resume if the user agrees.
  const rename = (resumeId: number, companyName: string) =>
    resumes.entries.update(resumes.entries.first({ resumeId, section: 'practice' })!.id, { companyName })
  // Checks what would be printed from resume 2, the online one. Resume 1 is the one it was made
  // from, and `rename` can change either.
  const leaves = (companyName: string) =>
    expect(resumes.toPrint(2, app.user).resume.info[0].practice[0]).toMatchObject({ companyName })
  // Both resumes now differ in the same entry, so copying the correction would overwrite 另改的公司.
  // That is why the user is asked.
  rename(1, '改好的公司')
  rename(2, '另改的公司')
  await restartAt('/pages/recruitment/positionDetail', { jobId: 2 })
  await app.tap('投递简历')
  await app.sees('在线简历.pdf')
  app.loseResponse('takeCorrections')
  await app.tap('立即投递')
  await app.sees('原来的“另改的公司”')
  await app.tap('用新的内容发出')
  await app.sees('网络不给力')
  expect(jobApplications.records.count({ companyJobsId: 2 })).toBe(0)
  // The first attempt failed while copying, and nothing was sent. Renaming once more shows that
  // the next attempt asks again and takes the latest name.
  rename(1, '又改好的公司')
  await app.tap('立即投递')
  await app.tap('用新的内容发出')
  await app.sees('投递成功！')
  leaves('又改好的公司')

  // The form for mails asks the same question before attaching the online resume.
  rename(1, '没写完的公司')
  void openPage('/pages/job/writeEmail', { emailUrl: JSON.stringify('hr@other.cn'), emailTitle: '自荐' })
  await app.at('pages/job/writeEmail')
  await app.tap('添加附件')
  await app.tap('在线简历')
  await app.tap('在线简历')
  await app.tap('确定')
  await app.sees('的简历(中文).pdf')
  await app.tap('发送')
  await app.sees('在线简历里还是旧内容')
  await app.tap('仍用旧的')
  await app.at('pages/job/sendRecord')
  // After 仍用旧的 the online resume keeps its name, although resume 1 has a newer one.
  leaves('又改好的公司')

  // This time the entry in resume 1 changes by its `delFlag` and not by its name, and the question
  // has to appear as well.
  resumes.entries.update(resumes.entries.first({ resumeId: 1, section: 'practice' })!.id, { delFlag: 0 })
  await restartAt('/pages/recruitment/positionDetail', { jobId: 4 })
  await app.tap('投递简历')
  await app.sees('在线简历.pdf')
  await app.tap('立即投递')
  await app.sees('原来的“又改好的公司”')
})

it('guests sign in and continue with the application', async () => {
  // Without `as`, the app starts for a guest. The account and its resume already exist on the
  // server, so signing in is all that is missing.
  const app = await openApp('/pages/recruitment/positionDetail?jobId=3', {
    given(services) {
      const user = services.users.create({ ...student, pwd: '' })
      ready(services, user)
      services.users.changeJobInfo(user, { identityType: 1 })
    },
  })
  await app.tap('投递简历')
  await app.at('pages/user/login/login')
  const { users, sessions } = app.services
  storage.set('token', sessions.start(users.by({ tel: student.tel! })!))
  await afterLogin()
  await app.at('pages/recruitment/positionDetail')
  // The dialog opens by itself after signing in: the guest's tap on 投递简历 is continued and not
  // repeated.
  await app.sees('在线简历.pdf')
  await app.tap('立即投递')
  await app.sees('投递成功！')
})

it('employers that were added to a resume after loading the list are left out', async () => {
  const app = await openApp('/pages/recruitment/recommendPositionRecommend', { as: student, given: readyFor('') })
  const { jobApplications, positions, resumes, users } = app.services
  const [{ companyName }] = positions.recommended([], app.user)
  await app.tap('全选')
  await app.sees('20/20')
  const practice = [{ companyName, jobName: '运营', ifNow: 1 as const }]
  // The resume names the company of the first recommended position as the current employer, but
  // the list on the page was loaded before that.
  resumes.create(app.user, { ...emptySource(0), info: { practice } })
  users.changeJobInfo(app.user, { identityType: 2, preferenceJob: '产品运营' })
  await app.tap('投递（20）')
  await app.sees('在线简历.pdf')
  await app.tap('立即投递')
  await app.sees('有你现在的公司')
  // None of the 20 applications is sent, not even those to other companies. The button with the
  // old number disappears, so the user can look at the changed selection first.
  expect(jobApplications.records.count({ userId: app.user.id })).toBe(0)
  await app.misses('投递（20）')
})
