/*
 * Drives the pages for cover letters, mails and attachments through the app, then checks in the
 * server's services what was really stored or sent. Each test opens its own app and prepares its
 * data with given, so fixed ids such as jobEmailId 1 refer to the first record made there. Many
 * tests lose, delay or cut off responses to check that a repeated save or send neither duplicates
 * nor drops anything. Such a fault has to be set up before the tap that triggers the request.
 */
import { Buffer } from 'node:buffer'
import { maxAttachments, tooManyAttachments } from '@domain/jobs/jobApplications'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it, vi } from 'vitest'
import { http } from '@/common/service'
import { closeAndBack, openPage } from '@/platform/pages'
import { openApp, student } from '../../../../tests/kit'
import { withOnlineResume } from '../../../../tests/onlineResume'

/**
 * Takes the type of given from openApp's options, so it follows the kit. The inner NonNullable
 * removes the optional second parameter, the outer one the optional property.
 */
type Given = NonNullable<NonNullable<Parameters<typeof openApp>[1]>['given']>
/** An online resume, and a printer that returns immediately. */
const ready: Given = (services, user) => {
  // The fake PDF contains the phone number, so a test can read from an attachment's bytes which
  // state of the resume was printed.
  vi.spyOn(services.printer, 'pdf').mockImplementation(async ({ basic }) => Buffer.from(`%PDF ${basic.phone}`))
  withOnlineResume()(services, user)
}

/**
 * Attaches an online resume through the dialog on the current page. It doesn't wait for the
 * attachment to appear, so a test that depends on it checks for the file name afterwards.
 */
async function attach(app: Awaited<ReturnType<typeof openApp>>, resume: string) {
  await app.tap('添加附件')
  await app.tap('在线简历')
  await app.tap(resume)
  await app.tap('确定')
}

it('a letter is created from a sample and attached to applications; copying it requires a membership', async () => {
  const app = await openApp('/pages/recruitment/jobSet?from=emailTmpl', { as: student, given: ready })
  const { coverLetters, outbox } = app.services
  await app.tap('求职意向')
  await app.sees('产品运营')
  await app.tap('求职信')
  await app.tap('新建求职信')
  await app.tap('实习求职')
  await app.tap('中文')
  await app.sees('宋佳怡')
  await app.type('应聘职位-姓名', '申请实习')
  // The server still handles this save; only its answer is lost, so the page reports a network
  // error for a letter that exists.
  app.loseResponse('jobemailinfo/save')
  await app.tap('保存')
  await app.sees('网络')
  // The cover letter is saved by now, and further changes don't create a second one.
  await app.type('应聘职位-姓名', '申请产品实习-宋佳怡')
  await app.tap('保存')
  await app.at('pages/recruitment/jobSet')
  await app.sees('默认邮件')
  // lang 0 is Chinese, matching the 中文 chosen above, and the English letter further down has lang
  // 1. The only letter is also the default one.
  expect(coverLetters.of(app.user).defaultJobEmailInfo).toMatchObject({ emailTitle: '申请产品实习-宋佳怡', lang: 0 })

  await app.tap('申请产品实习-宋佳怡')
  await app.sees('期待您的回复')
  // A text that was emptied by mistake is restored, but the new subject remains.
  await app.type('应聘职位-姓名', '申请产品岗-宋佳怡')
  await app.type('写几句话介绍自己', '')
  await app.tap('返回')
  await app.tap('申请产品实习-宋佳怡')
  await app.sees('期待您的回复')
  await app.sees('申请产品岗-宋佳怡')
  await app.type('应聘职位-姓名', '申请产品实习-宋佳怡')
  // The cover letter can also be sent as a mail. Changes in the mail don't change the letter.
  await app.type('写几句话介绍自己', '您好，更多在附件里')
  await app.type('对方的邮箱地址', 'hr@firma.cn')
  await app.tap('发送')
  // The text mentions 附件 while nothing is attached, so the mail is held back until the user
  // decides.
  await app.sees('信里提到了附件，还没有添加')
  await app.tap('去修改')
  await attach(app, '在线简历')
  await app.sees('宋佳怡的简历(中文).pdf')
  await app.tap('发送')
  await app.at('pages/job/sendRecord')
  expect(outbox.lastTo('hr@firma.cn')).toMatchObject({ subject: '申请产品实习-宋佳怡', attachments: [{ name: '宋佳怡的简历(中文).pdf' }] })
  // The mail went out with the new text, but the stored letter keeps the sample's words. Only
  // tapping 保存 below replaces them with the typed line, stored as a paragraph.
  expect(coverLetters.of(app.user).list).toMatchObject([{ emailBody: expect.stringContaining('期待您的回复') }])
  await app.tap('返回')
  await app.sees('您好，更多在附件里')
  await app.tap('保存')
  await app.at('pages/recruitment/jobSet')
  expect(coverLetters.of(app.user).list).toMatchObject([{ emailBody: '<p>您好，更多在附件里</p>' }])

  // Changing the English letter doesn't turn it into a second Chinese one.
  coverLetters.create(app.user, { emailTitle: 'Application', emailBody: '', lang: 1 })
  void openPage('/pages/recruitment/jobSet?itemId=2')
  await app.tap('Application')
  await app.tap('选用范文')
  // A Chinese sample turns the English letter into a Chinese one. The user already has one of
  // those, so saving has to be refused.
  await app.tap('实习求职')
  await app.sees('期待您的回复')
  await app.tap('保存')
  await app.sees('普通用户可创建1份中文和1份英文邮件')
  await app.tap('再想想')
  // Closes the letter and the jobSet page opened above, so the next taps act on the first jobSet
  // page again.
  await closeAndBack(2)

  await app.tap('申请产品实习-宋佳怡的操作')
  await app.tap('复制')
  // One Chinese and one English letter are all an ordinary user may have, so there is no room for
  // a copy in either language.
  await app.sees('求职邮件数量已达上限')
  await app.tap('再想想')
  await app.tap('申请产品实习-宋佳怡的操作')
  await app.tap('重命名')
  // The new name is put together from the chosen fields: 姓名 and 电话 give the name and the phone
  // number, joined by an underscore.
  await app.tap('姓名')
  await app.tap('电话')
  await app.tap('保存')
  await app.sees(`宋佳怡_${student.tel}`)
  await app.tap('新建求职信')
  await app.tap('应届求职')
  await app.tap('中文')
  await app.sees('普通用户可创建1份中文和1份英文邮件')
})

it('a new letter doesn\'t replace one whose response got lost', async () => {
  const app = await openApp('/pages/recruitment/editJobEmail?tmplId=2', {
    as: student,
    given(services, user) {
      withOnlineResume()(services, user)
      // The membership lifts the limit of one Chinese letter, which the second letter at the end
      // of this test would otherwise reach.
      services.memberships.giveResume(user!, { days: 21 })
    },
  })
  const titles = () => app.services.coverLetters.of(app.user).list.map(({ emailTitle }) => emailTitle)
  for (const title of ['申请实习', '申请产品实习']) {
    await app.type('应聘职位-姓名', title)
    app.loseResponse('jobemailinfo/save')
    await app.tap('保存')
    await app.sees('网络')
    await app.reload()
  }
  // Both rounds saved the same letter: the reloaded page still knew which one it had created, so
  // the second save changed its title instead of adding another.
  expect(titles()).toEqual(['申请产品实习'])
  // Starting from the samples again means a new letter, so the one remembered from the lost
  // response must not be overwritten.
  void openPage('/pages/recruitment/emailTemplate')
  await app.tap('实习求职')
  await app.tap('中文')
  await app.type('应聘职位-姓名', '申请运营实习')
  await app.tap('保存')
  await app.sees('保存成功')
  expect(titles()).toEqual(['申请运营实习', '申请产品实习'])
})

it('whoever attaches a file to a letter and saves it learns that applications go without the file', async () => {
  const app = await openApp('/pages/recruitment/editJobEmail', { as: student })
  await app.type('应聘职位-姓名', '应聘护士')
  await app.tap('添加附件')
  await app.tap('手机文件')
  await app.chooses(new File(['%PDF'], '护士证.pdf'))
  await app.sees('护士证.pdf')
  await app.tap('保存')
  // The saved letter doesn't keep the file, and without this message the user would expect it in
  // later applications.
  await app.sees('求职信已保存，不含附件')
})

it('if a letter was changed on another device, the user decides which version to keep', async () => {
  const app = await openApp('/pages/recruitment/editJobEmail?jobEmailId=1', {
    as: student,
    at: '2026-12-24T10:00:00',
    given: ({ coverLetters }, user) => void coverLetters.create(user!, { emailTitle: '应聘产品', emailBody: '<p>您好</p>' }),
  })
  const { coverLetters } = app.services
  await app.sees('您好')
  await app.type('应聘职位-姓名', '应聘运营')
  // The clock moves before each change, so the loaded version, the other device's change and the
  // user's own are made at 10:00, 10:01 and 10:02.
  app.clock('2026-12-24T10:01:00')
  coverLetters.update(app.user, { id: 1, emailTitle: '应聘销售', emailBody: '<p>别处写的</p>' })
  await app.tap('保存')
  await app.tap('用这里写的')
  app.clock('2026-12-24T10:02:00')
  app.loseResponse('jobemailinfo/update')
  await app.tap('保存')
  await app.sees('网络')
  // If the response to the user's own change got lost, the change isn't mistaken for one from another device.
  await app.type('应聘职位-姓名', '应聘用户运营')
  await app.tap('保存')
  await app.sees('保存成功')
  // The user typed only a subject, so only the subject wins over the other device. The body
  // written there stays.
  expect(coverLetters.records.get(1)).toMatchObject({ emailTitle: '应聘用户运营', emailBody: '<p>别处写的</p>' })
})

it('renaming a letter that hasn\'t loaded keeps its text, and it can\'t be sent without it', async () => {
  const app = await openApp('/pages/recruitment/jobSet?itemId=2', {
    as: student,
    given(services, user) {
      ready(services, user)
      services.coverLetters.create(user!, { emailTitle: '应聘产品', emailBody: '<p>您好</p>' })
    },
  })
  const { coverLetters, outbox } = app.services
  await app.sees('应聘产品')
  // The connection is cut just while the page opens. The letter fails to load, but the save after
  // reconnecting goes through.
  app.disconnect()
  void openPage('/pages/recruitment/editJobEmail', { jobEmailId: 1 })
  await app.sees('网络不给力')
  app.reconnect()
  await app.type('应聘职位-姓名', '应聘运营')
  await app.tap('保存')
  await app.sees('保存成功')
  // Only the subject was typed. If the save also sent the text that never loaded, it would erase
  // the stored one.
  expect(coverLetters.records.get(1)).toMatchObject({ emailTitle: '应聘运营', emailBody: '<p>您好</p>' })

  app.disconnect()
  void openPage('/pages/recruitment/editJobEmail', { jobEmailId: 1 })
  await app.sees('网络不给力')
  app.reconnect()
  await app.type('对方的邮箱地址', 'hr@other.cn')
  await app.type('应聘职位-姓名', '自荐')
  // The user typed a receiver and a subject but no text, so the mail has to take the stored
  // letter's paragraph instead of going out empty.
  await app.tap('发送')
  await app.at('pages/job/sendRecord')
  expect(outbox.lastTo('hr@other.cn')).toMatchObject({ subject: '自荐', text: '<p>您好</p>', attachments: [] })
})

it('a mail can be sent to any employer with the user\'s own files, and sent again', async () => {
  const app = await openApp('/pages/job/writeEmail', {
    as: student,
    given(services, user) {
      ready(services, user)
      services.resumes.create(user!, emptySource(0), { resumeName: '运营（导师修改）' })
      services.resumes.create(user!, { ...emptySource(0), basic: { name: '李建国' } })
    },
  })
  const { outbox, files, users, attachments } = app.services
  await app.tap('发送')
  await app.sees('请填写收件人邮箱')
  await app.type('对方的邮箱地址', 'hr@my-company.careers')
  await app.type('应聘职位-姓名', '自荐')
  await app.tap('添加附件')
  await app.tap('手机文件')
  await app.chooses(new File(['Rar!'], '作品.rar'))
  await app.sees('作品.rar')
  await app.tap('添加附件')
  await app.tap('在线简历')
  // Confirming without a choice must show a message and attach nothing.
  await app.tap('确定')
  await app.sees('请选择一份在线简历')
  await attach(app, '在线简历')
  await app.tap('宋佳怡的简历(中文).pdf')
  await app.tap('重命名')
  // The extension isn't typed: 宋佳怡-应聘运营 becomes 宋佳怡-应聘运营.pdf.
  await app.type('附件名称', '宋佳怡-应聘运营')
  await app.tap('确定')
  await app.sees('宋佳怡-应聘运营.pdf')
  // Only the sender sees from which resume the attachment was made.
  await attach(app, '运营（导师修改）')
  // The note in the resume's name is shown behind the file name and isn't part of it: 运营（导师修改）
  // gives the file 运营(中文).pdf.
  await app.tap('运营(中文).pdf（导师修改）')
  await app.tap('删除')
  await app.sees('删除成功')
  await app.tap('发送')
  await app.at('pages/job/sendRecord')
  // The renamed attachment still points to the online resume by cvId, and the deleted one is gone
  // from the mail.
  expect(outbox.lastTo('hr@my-company.careers')).toMatchObject({
    subject: '自荐',
    attachments: [{ name: '作品.rar' }, { name: '宋佳怡-应聘运营.pdf', cvId: users.get(app.user.id)!.onlineCvId }],
  })
  // A new mail starts empty, although the last one is still open.
  await app.tap('新建邮件')
  await app.at('pages/job/writeEmail')
  await app.misses('作品.rar')
  await app.tap('发送')
  await app.sees('请填写收件人邮箱')
  await app.tap('返回')
  // Opening the record of the sent mail brings back both attachments, the uploaded file and the
  // renamed resume.
  await app.tap('hr@my-company.careers')
  await app.sees('作品.rar')
  await app.sees('宋佳怡-应聘运营.pdf')

  // Files of other users can't be attached by their path.
  const stranger = users.create({ tel: '13900000000' })
  const { url } = files.save(Buffer.from('%PDF'), '成绩单.pdf', stranger)
  // pack returns a promise that rejects, while add throws at once, so the two are checked
  // differently.
  await expect(attachments.pack(app.user, [{ url, name: '我的' }])).rejects.toThrow('附件不存在')
  expect(() => attachments.add(app.user, url, '')).toThrow('文件不存在')
  // Too many attachments are an error, instead of leaving some out.
  const tooMany = Array.from({ length: maxAttachments + 1 }, () => ({ cvId: 1 }))
  await expect(attachments.pack(app.user, tooMany)).rejects.toThrow(tooManyAttachments)
})

it('sending a mail again attaches the current resume, and warns about an outdated phone number', async () => {
  const app = await openApp('/pages/job/writeEmail?emailUrl="hr@firma.cn"', { as: student, given: ready })
  const { files, coverLetters, outbox } = app.services
  await attach(app, '在线简历')
  await app.type('应聘职位-姓名', '自荐')
  await app.type('写几句话介绍自己', `我的电话：${student.tel}`)
  // Leaving and returning while the mail is being sent shows the same mail.
  const late = app.delayResponses('sendemail/send')
  await app.tap('发送')
  // Waits until the response is being held back. Leaving earlier could close the page before the
  // request was made.
  await vi.waitFor(() => expect(late).toHaveLength(1))
  await closeAndBack()
  void openPage('/pages/job/writeEmail?emailUrl="hr@firma.cn"')
  await app.sees('宋佳怡的简历(中文).pdf')
  app.delayResponses('')
  await app.tap('发送')
  // Lets the first response through after the second tap on 发送. Both taps belong to the same mail,
  // which must count once.
  late[0]()
  await app.at('pages/job/sendRecord')
  // Changes the phone number in the resume only, so the text of the mail sent before still has the
  // old one.
  await http.post('app/cv/updateCvBasicInfoByResumeId', { resumeId: 1, phone: '13900000002' })
  await app.tap('hr@firma.cn')
  await app.sees('宋佳怡的简历(中文).pdf')
  await app.tap('发送')
  await app.sees(`信里的电话是${student.tel}，简历里的是13900000002`)
  await app.tap('去修改')
  await app.type('写几句话介绍自己', '我的电话：13900000002')
  app.loseResponse('sendemail/send')
  await app.tap('发送')
  await app.sees('网络')
  // The mail was sent, although its response got lost. Sending it again from a reopened page has no effect.
  await app.reload()
  await app.sees('宋佳怡的简历(中文).pdf')
  await closeAndBack()
  void openPage('/pages/job/writeEmail', { emailId: 1 })
  await app.sees('宋佳怡的简历(中文).pdf')
  await app.tap('发送')
  await app.at('pages/job/sendRecord')
  const { text, attachments: [{ url }] } = outbox.lastTo('hr@firma.cn')!
  // The new number in the PDF shows that the resume was printed again for this mail, not taken
  // over from the first one.
  expect([text, files.read({ url }).toString()]).toEqual(['<p>我的电话：13900000002</p>', '%PDF 13900000002'])
  // Five taps on 发送 made two mails: the first two count as one, the third stopped at the phone
  // warning, the fourth sent the corrected mail and the fifth only repeated it.
  expect(coverLetters.sent.count({ userId: app.user.id })).toBe(2)
  // If the user goes back after the success message and taps the button again, the mail is sent once more.
  await app.tap('返回')
  await app.at('pages/job/writeEmail')
  await app.tap('发送')
  await app.at('pages/job/sendRecord')
  expect(coverLetters.sent.count({ userId: app.user.id })).toBe(3)
})

it('a mail is sent once even if the response arrives after leaving and returning', async () => {
  const app = await openApp('/pages/job/writeEmail?emailUrl="hr@firma.cn"', { as: student, given: ready })
  await attach(app, '在线简历')
  await app.type('应聘职位-姓名', '自荐')
  await app.type('写几句话介绍自己', '您好')
  const late = app.delayResponses('sendemail/send')
  await app.tap('发送')
  await vi.waitFor(() => expect(late).toHaveLength(1))
  await closeAndBack()
  void openPage('/pages/job/writeEmail?emailUrl="hr@firma.cn"')
  await app.sees('宋佳怡的简历(中文).pdf')
  app.delayResponses('')
  // Here the response arrives before the second tap, unlike in the test above. The reopened page
  // must recognize it as the answer to its own mail, so that the next tap doesn't send another.
  late[0]()
  await app.sees('发送成功')
  await app.tap('发送')
  await app.at('pages/job/sendRecord')
  expect(app.services.coverLetters.sent.count({ userId: app.user.id })).toBe(1)
})

it('a mail from a position is addressed to its employer, and the next new mail is empty', async () => {
  const app = await openApp('/pages/job/jobDetail?jobId=1', {
    as: student,
    given: ready,
  })
  const { resumeEmail } = app.services.positions.get(1)
  await app.tap('写邮件')
  await app.at('pages/job/writeEmail')
  await app.sees(resumeEmail)
  // The subject is made from the position's title and the user's name.
  await app.sees('产品经理（应届）-宋佳怡')
  await app.tap('选用范文')
  await app.tap('Graduate application')
  await app.sees('I would like to apply')
  await app.tap('选用范文')
  await app.tap('应届求职')
  // The second sample replaces the text of the first, so it needs a confirmation that the first
  // didn't.
  await app.tap('确定')
  await app.sees('想应聘贵单位的产品经理（应届）职位')
  // A cover letter for all applications names no position, and the user must enter its subject.
  void openPage('/pages/recruitment/editJobEmail', { tmplId: 1 })
  // Without a position, the sample uses this general phrase where the mail above names the title.
  await app.sees('正在招聘的这个职位')
  await app.tap('保存')
  await app.sees('请填写邮件主题')
  // Viewing another position doesn't change the receiver of this mail.
  const other = app.services.positions.records.find().find(one => one.resumeEmail !== resumeEmail)!
  void openPage('/pages/job/jobDetail', { jobId: other.id })
  await app.at('pages/job/jobDetail')
  await app.tap('写邮件')
  await app.sees(other.resumeEmail)
  await app.reload()
  // Closes the other mail, its position and the cover letter, which leads back to the first mail.
  // It must still have its own receiver, even after the reload.
  await closeAndBack(3)
  await app.sees(resumeEmail)
  // The address is passed as JSON, with quotes, just like in the links of the tests above.
  void openPage('/pages/job/writeEmail', { emailUrl: JSON.stringify('hr@other.cn') })
  await app.sees('hr@other.cn')
  void openPage('/pages/job/sendRecord')
  await app.tap('新建邮件')
  await app.at('pages/job/writeEmail')
  await app.tap('发送')
  await app.sees('请填写收件人邮箱')
})

it('if the attached resume was deleted, sending a draft shows that', async () => {
  const app = await openApp('/pages/job/writeEmail', { as: student, given: ready })
  await app.type('对方的邮箱地址', 'hr@other.cn')
  await app.type('应聘职位-姓名', '自荐')
  await attach(app, '在线简历')
  await app.sees('宋佳怡的简历(中文).pdf')
  // The draft has to survive a reload together with its attachment, otherwise the deleted resume
  // would never be noticed.
  await app.reload()
  await app.sees('宋佳怡的简历(中文).pdf')
  // delFlag 0 marks the resume as deleted, although the name suggests the opposite.
  app.services.resumes.records.update(1, { delFlag: 0 })
  await app.tap('发送')
  await app.sees('附件里有简历已经删除')
})

it('a file that was sent remains available to its receiver after its owner deletes it', async () => {
  const app = await openApp('/pages/recruitment/jobSet?itemId=3', { as: student })
  const { files, outbox } = app.services
  for (const name of ['证书.pdf', '成绩单.pdf']) {
    await app.tap('上传附件')
    await app.chooses(new File(['%PDF'], name))
    await app.sees(name)
  }
  // Which of the two files comes first doesn't matter, as only the first is sent and both are
  // deleted afterwards.
  const [sent, kept] = app.services.attachments.of(app.user).list
  outbox.mail('hr@a.cn', '应聘', '', { attachments: [{ name: 'a', url: sent.url }], from: app.user })
  for (const name of ['证书.pdf', '成绩单.pdf']) {
    await app.tap(`${name}的操作`)
    await app.tap('删除')
    await app.tap('确定')
    await app.misses(name)
  }
  // The file that was mailed stays in storage without its attachment entry, while the one nobody
  // received is removed.
  expect([files.find(sent.url), files.find(kept.url)].map(Boolean)).toEqual([true, false])
  // A page on another device may still try to attach the deleted file.
  await expect(app.services.attachments.pack(app.user, [sent])).rejects.toThrow('附件已经删除')
  void openPage('/pages/recruitment/jobSet?itemId=3')
  // With both entries deleted the list is empty, so the page shows its hint on what to upload.
  await app.sees('作品集、成绩单、证书')
})

it('users see which mails didn\'t arrive, and can send them again', async () => {
  const app = await openApp('/pages/job/sendRecord', {
    as: student,
    given({ outbox, store }, user) {
      const { id: messageId } = outbox.mail('hr@firma.cn', '自荐', '您好', { from: user })
      // A returned message counts as not delivered. The send record and the application below
      // refer to it by messageId, so this one state shows up on both pages.
      store.records('message').update(messageId, { journey: 'returned' })
      store
        .records('emailSendInfo')
        .insert({
          userId: user!.id,
          messageId,
          receivedBy: 'hr@firma.cn',
          emailTitle: '自荐',
          emailBody: '您好',
          emailAttachmentEntityList: [],
        })
      store.records('jobsDelivery').insert({ userId: user!.id, messageId, companyJobsId: 1, deliveryStatus: 0, gmtView: '', feedbackInfoEntity: null })
    },
  })
  // Tapping the failed mail opens it for writing with its receiver filled in, ready to be sent
  // again.
  await app.tap('邮件没有送达')
  await app.at('pages/job/writeEmail')
  await app.sees('hr@firma.cn')
  void openPage('/pages/recruitment/myDelivery')
  await app.sees('邮件没有送达')
})
