/*
 * Drives the app as an applicant, an ambassador and an invited friend, and checks both the pages
 * and the records behind them. `openApp` prepares the records through `given` and opens a page.
 * The steps then tap and type as a user would, while `app.services` plays the staff's part or
 * reads the stored result. The first test is one long story in which the same application record
 * is accepted, extended, repeated and refused, so its steps depend on their order. The second
 * follows a gift link from the phone number to the claimed membership.
 */
import { addDays, formatDate } from '@domain/dates'
import { findSample } from '@domain/resumes/samples'
import { expect, it } from 'vitest'
import { openPage, restartAt } from '@/platform/pages'
import { codeTo } from '../../../../tests/codes'
import { openApp, student } from '../../../../tests/kit'

it('a student becomes an ambassador despite a lost response, and claims the membership for the term', async () => {
  // The link names the inviter by `userDesId`, here `friend`, and that user has to exist before
  // the page opens.
  const app = await openApp('/pages/school-friend/joinAmbassador?userId=7&share_link_id=friend', {
    as: { ...student, bindingWechat: 1 },
    given({ resumes, users }, user) {
      users.create({ userDesId: 'friend' })
      resumes.create(user!, findSample(785)!, { resumeName: '校招简历' })
    },
  })
  const { ambassadors, desk, earnings, users } = app.services
  await app.tap('立即申请')
  await app.type('姓名', '小红')
  await app.type('学校', '南方大学')
  await app.type('微信号', 'xiaohong')
  await app.tap('岗位培养方向')
  await app.tap('市场营销岗')
  await app.sees('校招简历')
  for (const question of ['最近一次帮同学的忙', '给你一间教室', '我们的应用哪里最不好用', '每周大约能空出几个小时'])
    await app.type(question, '想了想')
  // The first submission reaches the page as a network failure, so the user submits twice.
  // `others.length` being 0 below shows that the two attempts left one application.
  app.loseResponse('applicationambassador/save')
  await app.tap('提交申请')
  await app.sees('网络不给力')
  await app.tap('提交申请')
  await app.sees('请耐心等待管理员审核')
  const [application, ...others] = ambassadors.records.find({ userId: app.user.id })
  // `inviteUserId` holds a record id, not the `friend` from the link, so the inviter is looked up
  // before comparing. The second direction in the list, marketing, is stored as 2.
  expect([application.selectDirection, users.get(application.inviteUserId)!.userDesId, others.length]).toEqual([2, 'friend', 0])

  desk.queues.find(({ title }) => title === '校园大使申请')!.decide(application.id, '通过', '')
  await app.tap('返回')
  await app.tap('立即申请')
  await app.at('pages/school-friend/inviteList')
  await app.tap('领取')
  await app.sees('领取成功')
  expect(users.get(app.user.id)!.ifMember).toBe(1)

  // Near the end of their term of office, ambassadors can order one certificate. Further requests have no effect.
  ambassadors.records.update(application.id, { gmtEnd: formatDate(addDays(new Date(), 20)) })
  await restartAt('/pages/school-friend/inviteList')
  // Both rounds order the certificate and accept the application again. `toMatchObject` also
  // compares the length of arrays, so a second `giftExchange` record would fail the check after
  // the loop.
  for (let time = 0; time < 2; time++) {
    await app.tap('免费寄到你手里')
    await app.sees('共1件，总计¥0')
    ambassadors.accept(application.id)
    await app.tap('返回')
  }
  expect(app.services.store.records('giftExchange').find({ userId: app.user.id }))
    .toMatchObject([{ code: expect.stringContaining('小红') }])

  // Ambassadors can't withdraw less than the minimum.
  earnings.add(app.user, { serviceType: 2, orderDeserveFee: 37.5, gmtRelease: '' })
  // The balance of 37.5 is shown in full, but tapping withdraw only brings up the minimum of 100.
  await restartAt('/pages/user/purse/purseIndex')
  await app.sees('¥37.5')
  await app.tap('提现')
  await app.sees('提现金额不低于100')

  // A repeated application for another term of office is only stored once.
  const again = { ifShow: 1, flag: 1 }
  void openPage('/pages/school-friend/apply', again)
  await app.tap('提交申请')
  await app.sees('请耐心等待管理员审核')
  await app.reload()
  await app.sees('请耐心等待管理员审核')
  // The refusal uses the id of the first application. The reason can show up on the reopened page
  // because the repeated application is kept under that same id.
  ambassadors.refuse(application.id, '请写具体一些。')
  void openPage('/pages/school-friend/apply', again)
  await app.sees('原因：请写具体一些。')
  await app.tap('再次申请')
  await app.type('学校', '北方大学')
  // The changed school is still unsent when the page reloads, and the form must be ready to submit
  // without typing anything again.
  await app.reload()
  await app.tap('提交申请')
  await app.sees('请耐心等待管理员审核')
})

it('a friend of an ambassador confirms a phone number and gets fifteen days, once', async () => {
  // The fixed date makes the end of the membership predictable further down.
  const app = await openApp('/pages/school-friend/shareFriendAmbassador?userId=ambassador', {
    at: '2026-03-01T10:00:00',
    given({ ambassadors, resumes, users }) {
      const user = users.create({ ...student, userDesId: 'ambassador' })
      const resume = resumes.create(user, findSample(785)!)
      const application = {
        name: '小红',
        school: '南方大学',
        wechatId: 'x',
        selectDirection: 1,
        resumeId: resume.id,
        question1: '1',
        question2: '1',
        question3: '1',
        advice: '1',
      }
      // `apply` returns the stored application, and its id is accepted at once, so the inviter
      // already is an ambassador when the friend opens the link.
      ambassadors.accept(ambassadors.apply(user, application).id)
    },
  })
  const { invitations, outbox, users } = app.services
  await app.sees('小红送你15天简历会员')
  // The page also shows the gift if the inviter's name doesn't load.
  app.loseResponse('getUserInfoById')
  await app.reload()
  await app.sees('好友送你15天简历会员')
  await app.tap('点击重新加载')
  await app.sees('小红送你15天简历会员')
  await app.type('请输入您的手机号码', '13900000000')
  await app.tap('马上领取')
  await app.tap('获取验证码')
  await app.sees('重新发送(60s)')
  await app.type('请输入短信验证码', codeTo('13900000000', { outbox }))
  await app.tap('马上领取')
  await app.tap('同意并继续')
  await app.sees('15天简历会员已到账')
  const friend = users.by({ tel: '13900000000' })!
  // Fifteen days from 1 March end on 16 March, at the last second of that day. The inviter was
  // created from `student`, so the phone number of `student` finds the expected referrer.
  expect([friend.gmtEnd, invitations.referrersOf(friend)]).toEqual(['2026-03-16 23:59:59', [users.by({ tel: student.tel! })!.id]])
  await app.tap('返回')
  // Claiming again must only bring up a message. The end date stays at 16 March instead of moving
  // on by another fifteen days.
  await app.tap('马上领取')
  await app.sees('您已领取过当前会员')
  expect(users.get(friend.id)!.gmtEnd).toBe('2026-03-16 23:59:59')
  // Opening the link again shows the claimed gift. An invalid link shows an error at once.
  void openPage('/pages/school-friend/shareFriendAmbassador', { userId: 'ambassador' })
  await app.at('pages/activity/myMember')
  // The ambassador route pairs member id 15 with `xyds`. The same id together with `kol` has to be
  // rejected.
  void openPage('/pages/activity/receiveMember', { userId: 'ambassador', memberId: 15, from: 'kol' })
  await app.sees('无效链接!')
})
