/*
 * Drives the pages for naming, downloading, sharing and emailing a resume through an app from the
 * test kit, and checks both the screen and the records on the server. A test seeds its data with
 * `given`, taps and types by visible text, and reads or changes `app.services` directly. Many
 * cases depend on a connection that breaks at a certain moment: nothing gets through, a response
 * is lost after the server has done its work, or responses are held back until the test releases
 * them. These cases check that a repeated tap neither repeats the work nor leaves a dialog open.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { Buffer } from 'node:buffer'
import { formatDate } from '@domain/dates'
import { findSample } from '@domain/resumes/samples'
import { expect, it, vi } from 'vitest'
import { withSpinner } from '@/platform/dialogs'
import { closeAndBack, openPage } from '@/platform/pages'
import { openApp, student } from '../../../../tests/kit'
import { withOnlineResume } from '../../../../tests/onlineResume'

/**
 * The sample is spread into a new object, so `create` doesn't get the shared sample itself. No
 * resume name is passed, which the tests on default names rely on. The record is the first one, so
 * the pages refer to it by the id 1.
 */
const given = ({ resumes }: Services, user?: User) => void resumes.create(user!, { ...findSample(780)! })

it('selected chips are combined to the name of a resume, in their order', async () => {
  const app = await openApp('/pages/cv/cvName?resumeId=1&resumeName=未命名的简历&from=down', { as: student, given })
  // The chips are joined with underscores in the order of these taps.
  for (const chip of ['工作年限', '姓名', '学历'])
    await app.tap(chip)
  await app.sees('工作3年_赵启航_本科')
  // The resume names no industry, so the label 意向行业 is inserted.
  await app.tap('意向行业')
  await app.sees('工作3年_赵启航_本科_意向行业')
  // Tapping a selected chip again removes it. Without 意向行业 and 工作年限, 工作3年_赵启航_本科_意向行业 becomes
  // 赵启航_本科.
  await app.tap('意向行业')
  await app.tap('工作年限')
  await app.sees('赵启航_本科')
  await app.tap('保存并下载')
  await app.sees('隐藏联系方式')
  expect(app.services.resumes.records.get(1)?.resumeName).toBe('赵启航_本科')
  // The page is reloaded after the file was opened in another app.
  await app.reload()
  await app.sees('赵启航_本科')
})

it('contact details count as hidden only once the server has hidden them', async () => {
  const app = await openApp('/pages/cv/cvName?resumeId=1&resumeName=简历&from=down', { as: student, given })
  await app.sees('快速命名')
  await app.tap('保存并下载')
  await app.sees('隐藏联系方式')
  // Gives the text 'true' or 'false', or undefined while no switch is on the page, so it must be
  // compared with strings and not with booleans.
  const hidden = () => document.querySelector('[role=switch]')?.getAttribute('aria-checked')
  app.disconnect()
  await app.tap('隐藏联系方式')
  await app.sees('网络不给力，请稍后再试')
  // The request has failed, so the switch must still show what the server knows.
  expect(hidden()).toBe('false')

  app.reconnect()
  await app.tap('隐藏联系方式')
  await app.tap('开启')
  // The tap returns before the server has necessarily answered, so the test polls. Hiding sets a
  // flag on the user and another one on the resume, and the switch follows them.
  await expect.poll(() => app.services.users.get(app.user.id)?.cvPrivacy).toBe(1)
  expect([hidden(), app.services.resumes.records.get(1)?.ifHideInfo]).toEqual(['true', 1])

  // With hiding switched on, the same tap asks first, because links would show the contact details
  // too. 继续隐藏 leaves everything as it was.
  await app.tap('隐藏联系方式')
  await app.sees('链接里也会显示电话和邮箱')
  await app.tap('继续隐藏')
  expect(hidden()).toBe('true')

  // The contact details are visible again, although the response got lost.
  app.loseResponse('updateResumeEntity')
  // The server carries out this change but the page never gets the answer. The switch must still
  // end at 'false', or it would claim that visible details are hidden.
  await app.tap('隐藏联系方式')
  await app.tap('显示')
  await expect.poll(hidden).toBe('false')
})

it('a resume without a name is shared under the name of the user', async () => {
  const share = vi.fn(async () => {})
  // The stub inherits everything from the real navigator and only has `share` as its own property,
  // so other code that reads the navigator keeps working.
  vi.stubGlobal('navigator', Object.assign(Object.create(navigator), { share }))
  const app = await openApp('/pages/cv/downCvV3?resumeId=1', { as: student, given })
  await app.tap('微信')
  // `lastCall` is undefined until the page has called `share`, hence the polling. Only the title
  // is compared, and other shared fields may differ.
  await expect.poll(() => share.mock.lastCall).toMatchObject([{ title: '赵启航的简历' }])
  vi.unstubAllGlobals()
})

it('a download of an online resume with hidden contact details needs a confirmation', async () => {
  const app = await openApp('/pages/cv/downCv?resumeId=1', { as: student, given: (services, user) => {
    // `withOnlineResume()` returns a function for seeding, which is called here with the same
    // arguments. Its resume must exist before the next line can mark record 1 as hidden.
    withOnlineResume()(services, user)
    services.resumes.records.update(1, { ifHideInfo: 1 })
  } })
  await app.tap('下载PDF简历')
  await app.sees('联系方式已隐藏，招聘方联系不到你')
  await app.tap('去修改')
  // 去修改 leads from the plain download path to the one whose route sets `full`.
  await app.at('pages/cv/downCvV3')
})

it('hidden contact details that were ignored for a link are reported again before an application', async () => {
  vi.stubGlobal('navigator', Object.assign(Object.create(navigator), { share: async () => {} }))
  const app = await openApp('/pages/cv/downCvV3?resumeId=1', { as: student, given: ({ resumes }, user) =>
    void resumes.create(user!, { ...findSample(780)! }, { ifHideInfo: 1 }) })
  await app.tap('微信')
  // This confirmation covers the link only. Sending the resume to an employer by email is a
  // separate decision, so the warning must come back below.
  await app.tap('仍要发出')
  await app.tap('邮箱')
  await app.type('邮箱地址', 'hr@example.com')
  await app.tap('发送')
  await app.sees('联系方式已隐藏，招聘方联系不到你')
  vi.unstubAllGlobals()
})

it('two quick taps create one file', async () => {
  const app = await openApp('/pages/cv/downCvV3?resumeId=1', { as: student, given })
  // The printer is replaced, so no real PDF is rendered. The spy's count shows how often the
  // server was asked to create one.
  const print = vi.spyOn(app.services.printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  await app.tap('PDF')
  await app.tap('PDF')
  await app.sees('简历下载成功')
  expect(print).toHaveBeenCalledTimes(1)
})

it('going back during a slow export closes its progress dialog', async () => {
  const app = await openApp('/pages/cv/downCvV3?resumeId=1', { as: student, given })
  vi.spyOn(app.services.printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  // The returned array fills with one function for each response that is held back. Calling such a
  // function lets the response through.
  const answers = app.delayResponses('resumeToPdfApp')
  await app.tap('PDF')
  // Waits until the export is really under way. If the page were left earlier, there might be no
  // response to release below.
  await expect.poll(() => answers.length).toBe(1)
  await closeAndBack()
  await app.misses('简历生成中')
  // When the export ends, it doesn't close the dialog of another page.
  void withSpinner('简历生成中', () => new Promise(() => {}))
  // The second dialog has the same text, and its promise never settles. If the text disappeared
  // now, the finished export would have closed a dialog that it doesn't own.
  answers[0]()
  await app.sees('简历下载成功')
  await app.sees('简历生成中')
})

it('a file whose responses got lost counts once, and is created again after the resume has changed', async () => {
  const app = await openApp('/pages/cv/downCvV3?resumeId=1', { as: student, given, at: '2026-03-01T10:00:00' })
  const { printer, resumes, store } = app.services
  vi.spyOn(printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  async function triesInVain() {
    // The server creates and counts the file, and only its answer is lost. The progress dialog
    // must close nevertheless, or the next tap couldn't reach the page.
    app.loseResponse('resumeToPdfApp')
    await app.tap('PDF')
    await app.sees('网络不给力，请稍后再试')
    await app.misses('简历生成中')
  }
  // The empty filter counts the rows of all users and days, which is enough because this test has
  // a single user.
  const taken = () => store.records('download').count({})
  // The resume dates from 10:00, so a file created at 10:01 is newer than its last change and may
  // be handed out again.
  app.clock('2026-03-01T10:01:00')
  await triesInVain()
  await app.tap('PDF')
  await app.sees('简历下载成功')
  // The failed try and the successful one share a row, because the second tap gets the file that
  // already exists.
  expect(taken()).toBe(1)

  await triesInVain()
  // From now on the resume is newer than the file of the last failed try, so that file is
  // outdated.
  app.clock('2026-03-01T10:02:00')
  resumes.touch(1)
  await app.tap('PDF')
  await app.sees('简历下载成功')
  // One row is from the first failed try and its repetition, one from the failed try after that
  // successful download, and one from the file for the changed resume.
  await expect.poll(taken).toBe(3)
})

it('the last file of the day can be downloaded again if the download failed', async () => {
  const app = await openApp('/pages/cv/previewCvNew?resumeId=1&from=down', { as: student, at: '2026-03-01T10:00:00', given: (services, user) => {
    given(services, user)
    // Four of the five daily files are used up, so the next one is the last. The day must match
    // the date in `at`, or the rows wouldn't count for today.
    for (let count = 0; count < 4; count++)
      services.store.records('download').insert({ userId: user!.id, day: '2026-03-01' })
  } })
  const print = vi.spyOn(app.services.printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  app.clock('2026-03-01T10:01:00')
  await app.sees('隐藏联系方式')
  // The server creates the file, but the download fails.
  app.loseResponse('/file/images/')
  await app.tap('PDF')
  await app.sees('网络不给力，请稍后再试')
  await app.misses('简历生成中')
  await app.tap('PDF')
  await app.sees('简历下载成功')
  // The second tap downloads the existing file. If it needed a new one, it would be the sixth and
  // would be refused.
  expect(print).toHaveBeenCalledTimes(1)
  // The last file has now arrived, so another tap asks for a new one and meets the limit.
  await app.tap('PDF')
  await app.sees('非会员用户每日仅限下载5份简历!')
})

it('an email whose response got lost is sent once, even after a reload', async () => {
  const app = await openApp('/pages/cv/sendEmail?cvId=1', { as: student, given })
  vi.spyOn(app.services.printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  const mail = vi.spyOn(app.services.outbox, 'mail')
  await app.sees('赵启航的简历.pdf')
  await app.type('邮箱地址', 'hr@example.com')
  // The mail has left the server before the answer is lost, so the user sees an error although the
  // message was sent.
  app.loseResponse('sendCvToEmail')
  await app.tap('发送')
  await app.sees('网络不给力，请稍后再试')
  app.disconnect()
  await app.reload()
  await app.sees('点击重新加载')
  app.reconnect()
  // The address isn't typed again, so it has to survive the reload. The request must also be
  // recognized as a repetition of the first one, or the employer would get two mails.
  await app.tap('发送')
  await app.sees('发送成功')
  expect(mail).toHaveBeenCalledTimes(1)
})

it('a Word document arrives even if a status response got lost', async () => {
  // Word files are reserved for life members, so the account needs this flag to get past the
  // refusal.
  const app = await openApp('/pages/cv/downCvV3?resumeId=1', { as: { ...student, ifLifeMember: 1 }, given })
  // Keeps the fetch that is in place once the app is open, so that requests which have nothing to
  // do with Word can be passed on to it.
  const { fetch } = globalThis
  let asked = 0
  globalThis.fetch = async (address, ...options) => {
    const reply = (result: object) => Response.json({ code: 0, response: { result } })
    if (String(address).includes('resume.docx'))
      return new Response('Word')
    if (String(address).includes('resumeToWord'))
      return reply({ token: 'word' })
    if (!String(address).includes('downWordResume'))
      return fetch(address, ...options)
    // The first question about the status fails with a TypeError, as fetch does on a network
    // error. The second one gets the address of the file, which makes `asked` 2.
    if (!asked++)
      throw new TypeError('fetch failed')
    return reply({ status: 'Done', fileurl: '/file/images/resume.docx', name: '简历.docx' })
  }
  await app.tap('Word文档')
  await app.sees('简历下载成功')
  expect(asked).toBe(2)
})

// Each row pairs a way of exporting with the limit that applies to it: membership for Word, the
// number of files per day for PDF.
it.each([
  ['/pages/cv/downCvV3?resumeId=1', 'Word文档', '终身会员可将简历下载为Word文档'],
  ['/pages/cv/previewCvNew?resumeId=1&from=down', 'PDF', '非会员用户每日仅限下载5份简历!'],
])('on %s, the limits for exports (%s) are checked before problems in the resume', async (page, way, refusal) => {
  const app = await openApp(page, {
    as: student,
    given: ({ resumes, store, now }, user) => {
      const sample = findSample(780)!
      // The unfilled placeholder 【多少人】 is the problem in the resume that must not be reported
      // before the limit.
      const practice = [{ ...sample.info.practice![0], jobDescription: '<p>带【多少人】做完</p>' }]
      resumes.create(user!, { ...sample, info: { ...sample.info, practice } }, { resumeName: '后端' })
      // Five rows use up the daily quota. Their day is derived from the app's own clock, so they
      // count as today's whenever the test runs.
      for (let count = 0; count < 5; count++)
        store.records('download').insert({ userId: user!.id, day: formatDate(now()) })
    },
  })
  await app.tap(way)
  await app.sees(refusal)
  await app.tap('再想想')
  // After the refusal is closed, the export must have ended and not go on to the check of the
  // resume.
  await app.misses('还有地方没准备好')
  // A life member is held up by neither limit, so the same tap now gets as far as the problem in
  // the resume.
  app.services.users.records.update(app.user.id, { ifLifeMember: 1 })
  await app.tap(way)
  await app.sees('还有地方没准备好')
})

it('if a template can\'t be exported to Word, no membership is offered for it', async () => {
  const app = await openApp('/pages/cv/downCvV3?resumeId=1', { as: student, given: ({ resumes }, user) =>
    void resumes.create(user!, { ...findSample(780)! }, { styleId: 5 }) })
  // This user isn't a life member and would normally be offered a membership here. It would be of
  // no use for this template, so the template has to be checked first.
  await app.tap('Word文档')
  await app.sees('此模板暂不支持下载Word格式')
})

it('a retry loads everything that failed without a connection', async () => {
  const app = await openApp('/pages/user/set/index', { as: student, given })
  app.disconnect()
  // The app has started on another page with a connection, so what fails here is the loading of
  // the download page.
  void openPage('/pages/cv/downCvV3', { resumeId: 1 })
  await app.sees('预览生成失败')
  app.reconnect()
  await app.tap('重试')
  await app.sees('隐藏联系方式')
  // A single tap on 重试 has to repeat the other failed requests too, and not just the preview.
  await app.misses('点击重新加载')
})

it('the email address is kept while the user fixes the resume', async () => {
  const app = await openApp('/pages/cv/sendEmail?cvId=1', { as: student, given: ({ resumes }, user) => {
    const sample = findSample(780)!
    // The phone number has ten digits instead of eleven, which stops the sending.
    resumes.create(user!, { ...sample, basic: { ...sample.basic, phone: '1390013812' } })
  } })
  await app.type('邮箱地址', 'hr@example.com')
  await app.tap('发送')
  await app.sees('位数不对')
  await app.tap('去修改')
  await app.at('pages/cv/home')
  await closeAndBack()
  // Leaving for the editor and reloading both discard what a page holds in memory, so the address
  // must be stored elsewhere.
  await app.reload()
  await app.sees('hr@example.com')
})
