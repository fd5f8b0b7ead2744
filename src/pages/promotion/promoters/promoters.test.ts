/*
 * Follows promoters from the application to the last withdrawal, and checks that a shared link
 * credits the right person. Pages are used for what the user does, while the queues in `desk` make
 * the decisions of the staff and the other services add orders or earnings. In the first test the
 * balance carries over from step to step, so inserting an earning or moving the refund changes the
 * later amounts. The other tests begin as a guest, where the sharer has to be remembered across
 * signing in.
 */
import type { User } from '@domain/records'
import { orderTypes } from '@domain/money/orders'
import { expect, it, vi } from 'vitest'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { captchaPosition, codeTo } from '../../../../tests/codes'
import { openApp, student } from '../../../../tests/kit'

it('a promoter applies, is refused and then accepted, chooses a model and sees commissions', async () => {
  const app = await openApp('/pages/kol/join', { as: student, at: '2026-03-01T10:00:00' })
  const { desk, earnings, invitations, messages, orders, promoters, orderRefunds, users } = app.services
  // Decides on the first waiting application. It also checks the account name each time, so the
  // second application must still contain what was typed for the first.
  const decide = (choice: string) => {
    const queue = desk.queues.find(({ title }) => title === '推广大使申请')!
    const [{ id, details }] = queue.waiting()
    expect(details).toContain('知乎：小红不红')
    queue.decide(id, choice, '请写清楚你在做什么。')
  }
  await app.tap('立即申请')
  await app.sees('13800000000')
  await app.type('姓名', '小红')
  await app.tap('下一步')
  // Without a WeChat ID the form stays on the first step, and the next tap only works once it is
  // filled in.
  await app.sees('请输入微信号')
  await app.type('微信号', 'xiaohong')
  await app.tap('下一步')
  await app.tap('常用平台')
  await app.tap('知乎')
  await app.tap('确定')
  await app.tap('提交申请')
  await app.sees('请输入知乎账号')
  // Only the account is typed after the reload, so the name, the WeChat ID and the chosen platform
  // have to survive it.
  await app.reload()
  await app.type('知乎账号', '小红不红')
  app.loseResponse('kolapply/apply', 1)
  await app.tap('提交申请')
  await app.tap('提交申请')
  await app.sees('提交成功')
  // The first submission was stored although its response got lost, and the second must not add
  // another record.
  expect(promoters.records.count({ userId: app.user.id })).toBe(1)

  decide('不通过')
  await app.reload()
  await app.tap('返回')
  await app.at('pages/kol/join')
  // Nothing is typed this time. The form has to come back filled in after a refusal, or the two
  // steps couldn't be passed.
  await app.tap('立即申请')
  await app.sees('13800000000')
  await app.tap('下一步')
  await app.tap('提交申请')
  await app.at('pages/kol/applyResult')
  decide('通过')
  expect(users.get(app.user.id)!.ifKol).toBe(1)
  void openPage('/pages/kol/center')
  await app.tap('40%会员费')
  await app.tap('确认选择')
  // The centre also opens without the balance.
  app.loseResponse('getWithdrawInfo')
  await app.tap('确定')
  await app.at('pages/kol/center')

  const friend = users.create({ tel: '13900000001', userName: '欧阳小满' })
  invitations.credit(app.user.id, friend)
  const order = orders.pay(orders.create(friend, { orderType: orderTypes.resumeMember, goodsId: 4 }))
  await app.tap('邀请的人')
  // The list masks friends: the name keeps its first and last character, and the phone number its
  // first three and last four digits.
  await app.sees('欧***满139****0001')
  await app.tap('佣金记录')
  await app.sees('简历-简历终身会员')
  await app.sees('冻结中')

  // Remembers the commission from the friend's order before 2 more is added, so both parts can be
  // told apart after the promoter is dismissed.
  const earned = earnings.balance(app.user)
  earnings.add(app.user, { serviceType: 1, orderDeserveFee: 2 })
  const all = desk.queues.find(({ title }) => title === '推广大使')!
  const [{ id }] = all.waiting({}, undefined, student.tel)
  // Returns a function so that `toThrow` can catch the error. The amount goes into the first input
  // of the queue, whatever its key is.
  const end = (faked: number) => () => all.decide(id, '取消资格', '编造用户。', { [Object.keys(all.inputs!)[0]]: String(faked) })
  // Only the extra 2 may be struck off, so entering the commission from the order is out of range
  // and throws. After that, `end(2)` takes the balance from `earned` + 2 back to `earned`.
  expect(end(earned)).toThrow('0到2之间')
  end(2)()
  await app.reload()
  await app.at('pages/kol/join')
  expect(earnings.balance(app.user)).toBe(earned)
  // This order names the former promoter as its sharer, but must not earn them anything. Refunding
  // the friend's order then takes back the commission, which leaves exactly 0.
  orders.pay(orders.create(users.create({ tel: '13900000002' }), { orderType: orderTypes.resumeMember, goodsId: 4, shareUserId: app.user.id }))
  orderRefunds.refund(order, '')
  expect(earnings.balance(app.user)).toBe(0)

  // Former promoters can withdraw the rest, however small, as they can't earn any more.
  earnings.add(app.user, { serviceType: 2, orderDeserveFee: 3, gmtRelease: '' })
  const account = { accountName: '小红', accountIdCard: '1', accountBank: '工行', bankCity: '成都', bankCardNumber: '6222' }
  earnings.accounts.insert({ userId: app.user.id, ...account })
  // Opens the page that the latest message to the user points to, so the link in that message is
  // checked as well.
  void openPage(messages.records.first({ userId: app.user.id }, { latestFirst: true })!.page)
  await app.sees('¥3')
  await app.tap('提现')
  await app.sees('可提现 ¥3.00')
  await app.tap('全部提现')
  await app.tap('确认提现')
  await app.tap('确定')
  // The withdrawal is stored some time after the last tap, so the check is repeated until it
  // appears.
  await vi.waitFor(() => expect(earnings.withdrawals.count({ userId: app.user.id })).toBe(1))
})

it('a user who registers through a poster and buys something is credited to the promoter', async () => {
  const link = '/pages/course/index?courseId=1&userId=1&shareLinkId=1'
  // Only the id is filled in, hence the cast. It has to match `userId` and `shareLinkId` in
  // `link`.
  const kol = { id: 1 } as User
  const app = await openApp(link, { given({ promotedItems, promoters }) {
    promoters.saveDetails(kol, { name: '陈', phone: '13800000009', wechat: 'chen', title: '' })
    // The order matters: `saveDetails` creates the application whose id is decided here, and the
    // model is chosen once it has been accepted.
    promoters.decide(promoters.application(kol)!.id, true, '')
    promoters.chooseModel(kol, 2)
    // The link made for the promoter must be the very one that the guest opens, so the test can't
    // drift away from real posters.
    expect(promotedItems.link(kol, 'course-1', '')).toBe(link)
  } })
  const { captcha, earnings, invitations, orders, outbox } = app.services
  await app.tap('立即购买')
  await app.tap('验证码登录')
  await app.type('请输入手机号', '13900000002')
  await app.tap('获取验证码')
  await app.tap('同意并继续')
  await app.sees('安全验证')
  // The position of the puzzle piece and the code from the text message are both read from the
  // services, as no page shows them to the test.
  await app.type('拖动滑块完成拼图', captchaPosition({ captcha }))
  await app.tap('确认')
  await app.sees('60s')
  await app.type('验证码', codeTo('13900000002', { outbox }))
  // A new user first answers questions about their work, then the purchase goes on to the order
  // and the payment. Each tap relies on the one before it.
  for (const answer of ['职场人', '全职', '成都', '下一步', '互联网与软件', '电子商务', '下一步', 'Java开发工程师', '完成', '提交订单', '立即支付'])
    await app.tap(answer)
  await app.sees('课程是你的了')
  expect(invitations.friends(kol)).toMatchObject([{ tel: '13900000002' }])
  // With the second model the reward is the order's `totalFee` divided by 500, so a fee of 10000
  // would give 20.
  expect(earnings.rewards(kol)).toBe(orders.records.first({ orderType: orderTypes.course })!.totalFee / 500)
})

it('the user who has shared a link is remembered, even if a guest has to sign in first', async () => {
  const app = await openApp('/pages/user/member/aiPointRecord?shareLinkId=7')
  await app.at('pages/user/login/login')
  // The id is kept as a string in storage, where it outlasts the redirect to the login page.
  await vi.waitFor(() => expect(storage.get('shareLinkId')).toBe('7'))
  // An invitation also counts if the user registers on another page.
  let friend = 0
  // The link contains the `userDesId`, but storage must end up with the numeric record id of that
  // user, as a string.
  await openApp('/pages/user/inviteRegister?userId=friend', { given: ({ users }) => friend = users.create({ userDesId: 'friend' }).id })
  await vi.waitFor(() => expect(storage.get('shareLinkId')).toBe(String(friend)))
})
