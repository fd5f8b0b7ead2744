/*
 * Follows students from a school's page through sign-in to handing in a resume, with interruptions
 * on the way: lost responses, reloads, an expired step and a sign-out. `loseResponse` is set just
 * before the tap it affects, and the tap is then repeated to show that the server copes with a
 * request it has already carried out. Codes and first passwords are read from the services, as a
 * student would get them from outside the app.
 */
import type { Services } from '@server/services'
import { Buffer } from 'node:buffer'
import { findSample } from '@domain/resumes/samples'
import { expect, it, vi } from 'vitest'
import { signOutOnDevice } from '@/common/login'
import { http } from '@/common/service'
import { openPage } from '@/platform/pages'
import { captchaPosition, codeTo } from '../../../tests/codes'
import { openApp } from '../../../tests/kit'

const homework = ({ store }: Services) => store.records('shareLink').first({ ifHomework: 1 })!
/**
 * Replaces the PDF printing. It is passed as `given`, so it is in place before the app is used.
 */
const printed = ({ printer }: Services) => vi.spyOn(printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))

const connectionLost = '网络不给力'

it('a student signs in through the school\'s link, and submits a resume once', async () => {
  const tel = '13800000000'
  const app = await openApp('/pages/index/index', { given: printed })
  const { services } = app
  // The phone number has an account with a resume, which the school doesn't know.
  const user = services.users.create({ tel, nickName: '小罗' })
  const resume = services.resumes.create(user, { ...findSample(785)!, resumeName: '我的简历' })
  const linkId = homework(services).id
  void openPage('/pages/school/chooseCv', { linkId })

  await app.at('pages/school/login')
  await app.sees('栖川大学')
  await app.type('请输入学号', '2024040217')
  await app.type('请输入密码', '000000')
  // The first attempt uses a wrong password, so that the consent and the refusal are both covered
  // before the real sign-in.
  await app.tap('登录')
  await app.tap('同意并继续')
  await app.sees('学号或密码不正确')
  await app.type('请输入密码', services.schoolStudents.records.first({ studentId: '2024040217' })!.firstPwd)
  await app.tap('登录')
  await app.type('请输入新密码', 'maple7leaf')
  await app.type('再次输入新密码', 'maple7leaf')
  app.loseResponse('resetInitialPwd')
  await app.tap('下一步')
  await app.sees(connectionLost)
  // The first request had already changed the password, so the repeated one must lead on to the
  // phone number instead of failing.
  await app.tap('下一步')
  await app.type('请输入手机号', tel)
  await app.tap('获取验证码')
  await app.sees('安全验证')
  await app.type('拖动滑块完成拼图', captchaPosition(services))
  await app.tap('确认')
  await app.sees('60s重新发送')
  // The phone closes the app while the student reads the SMS.
  await app.reload()
  await app.sees(tel)
  await app.type('请输入短信验证码', codeTo(tel, services))
  // The old message has to be gone, or the check after the next lost response would be met by it.
  await app.misses(connectionLost)
  app.loseResponse('studentLoginBindPhone')
  await app.tap('完成')
  await app.sees(connectionLost)
  await app.tap('完成')

  await app.at('pages/school/chooseCv')
  await app.sees('2024040217')
  // The membership belongs to the account that already had this phone number, so no second account
  // was used.
  expect(services.users.get(user.id)).toMatchObject({ ifSchool: 2, ifMember: 1 })
  // Finishing was tapped twice, but it counts once.
  expect(services.store.records('schoolMembership').count()).toBe(1)

  await app.tap('交给老师')
  await app.sees('请先选择一份简历')
  await app.tap('请选择简历')
  await app.tap('我的简历')
  // The slash is intended: it is refused further down, after the text has been restored.
  await app.type('目标岗位', '前端/后端')
  await app.type('最想去的一家公司', '七棵树')
  // Signing out halfway must not lose the form. The answers return once the same student has
  // signed in with the new password.
  await signOutOnDevice()
  void openPage('/pages/school/chooseCv', { linkId })
  await app.type('请输入学号', '2024040217')
  await app.type('请输入密码', 'maple7leaf')
  await app.tap('登录')
  await app.tap('同意并继续')
  await app.sees('七棵树')
  // Reloads twice, as restored values must also survive the next reload.
  for (let times = 0; times < 2; times++) {
    await app.reload()
    await app.sees('七棵树')
    await app.sees('2024040217')
  }
  await app.tap('我已阅读')
  await app.tap('交给老师')
  await app.sees('目标岗位不要包含"/,"等字符')
  await app.type('目标岗位', '前端工程师')
  await app.misses(connectionLost)
  app.loseResponse('schsharecv/save')
  await app.tap('交给老师')
  await app.sees(connectionLost)
  // The first request was saved although its response was lost, so the second must report success
  // and not a duplicate.
  await app.tap('交给老师')
  await app.sees('简历已交给老师')
  // The array must match in length too, so this also proves that a single resume was handed in.
  expect(services.resumeLinks.handedIn.find()).toMatchObject([{ userId: user.id, name: '罗嘉穗', className: '软件工程2402班', phone: '' }])
  expect(services.outbox.lastTo('qichuan@school.example')).toMatchObject({ attachments: [{}] })

  void openPage('/pages/school/chooseCv', { linkId })
  await app.sees('作业已经交过了')
  // Goes around the page and sends a different resume for the same link, to show that the server
  // itself allows one per student.
  const another = { ...services.resumeLinks.handedIn.first()!, shareLinkId: linkId, cvId: resume.id + 1, folderId: 0, folderUrl: '', receiverId: 0 }
  await expect(http.post('school/schsharecv/save', another)).rejects.toThrow('你已经交过了')
})

it('after signing in without adding a phone number, the user returns to the previous page', async () => {
  // The time is fixed, because the first password is tested against a limit: ten minutes, of which
  // the later clock change skips fifteen.
  const app = await openApp('/pages/recruitment/positionDetail?jobId=2', { at: '2026-03-02T10:00:00' })
  const { positions, schoolStudents } = app.services
  // Collecting a position needs an account, so the tap leads to the sign-in. The wish must be
  // remembered until the end of the test.
  await app.tap('收藏')
  await app.at('pages/user/login/login')
  void openPage('/pages/school/login', { schoolAbbr: 'qichuan' })
  await app.sees('栖川大学')
  const studentId = '2024040217'
  await app.type('请输入学号', studentId)
  await app.type('请输入密码', schoolStudents.records.first({ studentId })!.firstPwd)
  await app.tap('登录')
  await app.tap('同意并继续')
  await app.type('请输入新密码', 'maple7leaf')
  await app.type('再次输入新密码', 'maple7leaf')
  // The first password is valid for setting a new one for ten minutes.
  app.clock('2026-03-02T10:15:00')
  await app.tap('下一步')
  await app.sees('请先用学校发的初始密码登录')
  // Nothing is typed again, so the student number and the first password must still be in the
  // form.
  await app.tap('登录')
  await app.sees('设置自己的密码')
  // The new password was saved, although the response was lost.
  app.loseResponse('checkSchStudentInfo')
  await app.tap('下一步')
  await app.sees('网络不给力')
  await app.tap('下一步')
  await app.sees('绑定手机号')
  // Going back here skips the phone number; the student is signed in already.
  await app.tap('返回')
  await app.at('pages/recruitment/positionDetail')
  // Polled, because the position may be saved only after the page has appeared.
  await expect.poll(() => positions.collected.count(2)).toBe(1)
})

it('users can also sign in with their normal account on a school\'s page', async () => {
  const tel = '13800000000'
  const app = await openApp('/pages/index/index', {
    given: ({ users }) => users.changeJobInfo(users.create({ tel }), { identityType: 1, preferenceJob: '产品经理' }),
  })
  void openPage('/pages/school/chooseCv', { linkId: homework(app.services).id })
  await app.sees('栖川大学')
  await app.tap('验证码登录')
  await app.type('请输入手机号', tel)
  await app.tap('获取验证码')
  await app.tap('同意并继续')
  await app.sees('安全验证')
  await app.type('拖动滑块完成拼图', captchaPosition(app.services))
  await app.tap('确认')
  await app.at('pages/user/login/loginByMsg')
  await app.sees('60s')
  // The code was requested on the general page, but it must also be accepted on the school's page
  // after going back.
  await app.tap('返回')
  await app.at('pages/school/login')
  await app.tap('获取验证码')
  // No button is tapped afterwards: entering the code is enough to sign in and to reach the page
  // asked for at the start.
  await app.type('验证码', codeTo(tel, app.services))
  await app.at('pages/school/chooseCv')
})
