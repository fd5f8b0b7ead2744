/*
 * Covers the cooperation with schools from both sides: a teacher applies, signs and collects
 * resumes, and students hand in resumes or claim memberships as a gift. Most tests act through the
 * app and use the services for what staff or other people do. The last one skips the interface and
 * sends its requests straight to the server, so that they can overlap. The long first test is one
 * chain, in which each step needs the state left by the one before.
 */
import type { Services } from '@server/services'
import { Buffer } from 'node:buffer'
import { findSample } from '@domain/resumes/samples'
import { createServer } from '@server/app'
import { expect, it, vi } from 'vitest'
import { http } from '@/common/service'
import { closeAndBack, openPage, restartAt } from '@/platform/pages'
import { openApp, student } from '../../../../tests/kit'

/**
 * Holds the fields common to the records and requests below; each request adds its own
 * `certificate`. The name contains markup on purpose, to check that it is escaped in the printed
 * agreement.
 */
const application = {
  name: '林<b>老师',
  school: '栖川大学',
  city: '长沙',
  department: '就业指导中心',
  departmentNature: 0,
  departmentNatureDesc: '直属单位',
  post: '科长',
  workNumber: '0117',
  phone: '13800000000',
  email: 'lin@qichuan.example',
  useNum: '800',
}

// A picture that the user has uploaded
const picture = (files: Services['files'], user: { id: number }) => files.save(Buffer.from('89504e470d0a1a0a', 'hex'), 'picture.png', user).url

it('a school employee applies, signs, is accepted, and collects resumes', async () => {
  const app = await openApp('/pages/school-tutor/apply', { as: student })
  const { desk, files, printer, schoolPartners: partners, resumeLinks, store } = app.services
  // Replaces the printing with a fixed result and records the arguments, from which the
  // agreement's text is read below.
  const print = vi.spyOn(printer, 'document').mockResolvedValue(Buffer.from('%PDF'))
  // Applications without a signature aren't in the staff's queue.
  partners.records.insertAll(Array.from({ length: 40 }, () => ({ ...application, userId: 1, signUrl: '', status: 0 }) as any))
  // Nothing has been filled in yet, so the form must stop at the name.
  await app.tap('下一步，签协议')
  await app.sees('请输入姓名')
  // The certificate has to be an uploaded file, and no file was saved under this name.
  await expect(http.post('app/shareUserInfo/submitApplyToSign', { ...application, certificate: 'x.png' })).rejects.toThrow('工作证明不存在')
  const { id: applyId } = await http.post('app/shareUserInfo/submitApplyToSign', { ...application, certificate: picture(files, app.user) })

  void openPage('/pages/project/agreement2', { applyId })
  await app.sees('甲方为乙方开通简历收集链接')
  await app.tap('签署并提交')
  await app.sees('请先签名')
  // This picture exists, but it was saved for user 1. A signature has to be the applicant's own
  // upload.
  await expect(http.post('share/shareuserinfo/submitApplyToAuditFromSign', { id: applyId, signUrl: picture(files, { id: 1 }) })).rejects.toThrow('签名不存在')
  await http.post('share/shareuserinfo/submitApplyToAuditFromSign', { id: applyId, signUrl: picture(files, app.user) })
  // The second argument of the first call is the document's text, where `<b>` must have become
  // `&lt;b&gt;`.
  expect(print.mock.calls[0][1]).toContain('林&lt;b&gt;老师')

  const queue = desk.queues.find(({ title }) => title === '学校合作申请')!
  // Decides the first waiting application, read anew on each call because the same one is decided
  // twice. If the 40 unsigned ones were in the queue, they could take its place or fill the limit
  // of 30.
  const decide = (choice: string, reason = '') =>
    store.transaction(() => queue.decide(queue.waiting({}, { limit: 30 })[0].id, choice, reason))
  void openPage('/pages/school-tutor/apply')
  await app.sees('申请已提交')
  // The decision is made while another page is open, so the application page has to show the new
  // state on return, not the one it had when it was left.
  void openPage('/pages/user/feedBack')
  await app.at('pages/user/feedBack')
  decide('不通过', '工作证明看不清')
  void closeAndBack()
  await app.sees('上次没有通过：工作证明看不清')
  // After a rejection the form still holds the earlier answers, so the teacher needn't start
  // again.
  await app.sees(application.department)
  // The same application is signed again under its old id and returns to the queue.
  await http.post('share/shareuserinfo/submitApplyToAuditFromSign', { id: applyId, signUrl: picture(files, app.user) })
  decide('通过')
  void openPage('/pages/common/schoolWechat')
  await app.tap('推荐老师申请合作')
  await app.tap('简历收集链接')
  await app.sees('暂未获得简历')
  // The link is read after the acceptance, from the teacher's partner record.
  const { shareLinkId } = partners.of(app.user)!
  const answers = { name: '佟晚', className: '会计2301班', phone: '13900000001' }
  // Inserted directly in place of a student's submission. The cast is needed because only some of
  // the fields are given.
  const { id } = resumeLinks.handedIn.insert({ ...answers, shareLinkId, userId: 1, cvId: 1, url: 'gone.pdf' } as any)
  void openPage('/pages/school-tutor/myShareLink', { linkId: shareLinkId })
  await app.sees('累计获得1份简历')
  // Keeps the browser from opening a window and records the address instead.
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  await app.tap('查看')
  // Decoded first, as the file name in the query contains Chinese characters.
  expect(decodeURIComponent(String(open.mock.calls[0][0]))).toContain('gone.pdf?name=佟晚的简历.pdf')
  await app.tap('退回')
  await app.sees('会计2301班，13900000001')
  // The first tap showed whose resume it is and asked for confirmation; this one confirms.
  await app.tap('退回')
  await app.sees('已退回，学生会收到消息')
  // The resume is gone after it was sent back, so the same request can't succeed twice.
  await expect(http.post('app/share/sharecv/sendBack', { id })).rejects.toThrow('内容不存在')

  const { id: partnerId, memberId } = partners.of(app.user)!
  // The same request is sent twice: it is answered during the cooperation and refused as soon as
  // staff end it.
  const students = { userId: app.user.userDesId, memberId }
  expect(await http.post('wx/common/authSchoolMemberNoCode/:userId/:memberId', students)).toBeDefined()
  store.transaction(() => desk.queues.find(({ title }) => title === '合作老师')!.decide(partnerId, '结束合作', ''))
  await expect(http.post('wx/common/authSchoolMemberNoCode/:userId/:memberId', students)).rejects.toThrow('无效链接')
  await app.reload()
  await app.sees('链接不存在或已停用')
  void openPage('/pages/school-tutor/apply')
  await app.sees('填好以后签一份合作协议')
})

it('selecting another resume updates name and phone number, also after a reload', async () => {
  const app = await openApp('/pages/index/index', { as: student, given({ resumeLinks, resumes, store }, user) {
    // Turns the homework link into an ordinary one that asks for a phone number.
    resumeLinks.records.update(resumeLinks.records.first({ ifHomework: 1 })!.id, { ifHomework: 0, phone: 1 })
    // Both resumes are copies of one sample, so they get different names and numbers; otherwise
    // the page would look the same whichever is chosen.
    for (const [resumeName, name, phone] of [['中文简历', '小红', '13900000001'], ['给学长的', '阿宽', '13900000002']]) {
      const { id: resumeId } = resumes.create(user!, { ...findSample(785)!, resumeName })
      store.records('cvBasic').update(store.records('cvBasic').first({ resumeId })!.id, { name, phone })
    }
  } })
  // A student opens the address of the teacher's own page.
  void openPage('/pages/school-tutor/myShareLink', { linkId: app.services.resumeLinks.records.first({ ifHomework: 0 })!.id })
  await app.tap('请选择简历')
  await app.tap('中文简历')
  await app.sees('13900000001')
  await app.reload()
  // Finding the first resume's name here shows that the choice was kept over the reload.
  await app.tap('中文简历')
  await app.tap('给学长的')
  await app.sees('阿宽')
  await app.sees('13900000002')
})

it('a school\'s link gives a membership once, and an incomplete link shows an error', async () => {
  const teacher = { userDesId: 'teacher' }
  const given = ({ schoolGifts, users }: Services) =>
    void schoolGifts.offer(users.create(teacher), '栖川大学', { days: 15, places: 1, title: '送你15天', text: '' })
  const app = await openApp('/pages/user/member/member', { as: student, given })
  // The newest record is the gift offered in `given`.
  const { id: linkId, activityId: memberId } = app.services.schoolGifts.records.first({}, { latestFirst: true })!
  const follow = (more = {}) => void openPage('/pages/school-tutor/receiveMember', { userId: 'teacher', memberId, ...more })
  // The link lacks its `linkId`, has an empty `memberId`, or has an undefined one. `more` is
  // spread last, so it overrides the default.
  for (const missing of [{}, { linkId, memberId: '' }, { linkId, memberId: undefined }]) {
    // Starts over for each case, so that the page left by the previous one plays no part.
    await restartAt('/pages/user/member/member')
    follow(missing)
    await app.sees('无效链接！')
  }
  // A student opens the address of the teacher's own page.
  const openTeachersPage = () => void openPage('/pages/school-tutor/myShareMemberLink', { userId: 'teacher', memberId })
  openTeachersPage()
  await app.at('pages/school-tutor/receiveMember')
  await app.sees(student.tel!)
  await app.tap('马上领取')
  await app.sees('15天简历会员已到账')
  const result = () => void openPage('/pages/school-tutor/myMember', { linkId, tel: student.tel, ifReceive: 1 })
  // The gift had one place, which this student has taken. On all three ways the message must be
  // about the student's own claim, not that nothing is left.
  for (const again of [openTeachersPage, () => follow({ linkId }), result]) {
    await restartAt('/pages/user/member/member')
    again()
    await app.sees('您已领取过当前会员')
    await app.at('pages/school-tutor/myMember')
  }
})

it('a gift with ten places is given ten times, even if a hundred students claim it at once', async () => {
  const { fetch, services } = createServer()
  const { memberships, schoolGifts, sessions, users } = services
  const teacher = users.create({ userName: '邱文舒' })
  const { id: linkId, activityId } = schoolGifts.offer(teacher, '栖川大学', { days: 15, places: 10, title: '送你15天', text: '' })
  // The index is padded to two digits, 00 to 99, which gives a hundred different numbers of equal
  // length. The pattern at the end relies on this.
  const students = Array.from({ length: 100 }, (_, index) => users.create({ tel: `139000001${String(index).padStart(2, '0')}` }))
  // No replacement is set, so memberships are really given while the calls are counted.
  const give = vi.spyOn(memberships, 'giveResume')
  // All requests are started before the first answer is awaited, so claims can overlap between
  // checking for a free place and taking it.
  const answers = await Promise.all(students.map(async (user) => {
    const path = `wx/common/authMemberByTelFromSchool/${user.tel}/${activityId}/${teacher.userDesId}/${linkId}`
    return (await fetch(new Request(`http://localhost/halvorin/${path}`, { method: 'POST', headers: { token: sessions.start(user) } }))).json()
  }))
  // Ten answers report success, and the next two checks make sure that the memberships given match
  // them.
  expect(answers.filter(({ code }) => code === '0')).toHaveLength(10)
  expect(answers.find(({ code }) => code === '1')).toMatchObject({ msg: '这份礼物已经领完了' })
  expect(give).toHaveBeenCalledTimes(10)
  // Users are read again, because the objects in `students` date from before the claims.
  expect(students.filter(({ id }) => users.get(id)!.ifMember)).toHaveLength(10)

  const teachersView = await fetch(
    new Request(
      `http://localhost/halvorin/app/share/shareservicememberreceiveinfo/getShareMemberInfoById/${teacher.userDesId}/${activityId}`,
      { headers: { token: sessions.start(teacher) } },
    ),
  )
  // The pattern fits each number created above, so the teacher's view may not contain a single one
  // in full.
  expect(await teachersView.text()).not.toMatch(/139000001\d\d/)
})
