/*
 * These tests drive one server in memory, partly by HTTP requests and partly by calling its
 * services directly, and check commissions, refunds, rewards for registrations, gift memberships,
 * free consultations and ambassador terms. The helpers take a user from registration to an
 * accepted promoter or a paid order, and the tests then read the results from the services. The
 * server, its records, the clock `time` and the phone counter are shared, so data stays from one
 * test to the next. In the order written here the clock only moves forward, and each test
 * registers or creates its own users.
 */
import { orderTypes } from '@domain/money/orders'
import { findSample } from '@domain/resumes/samples'
import { createServer } from '@server/app'
import { previewTags } from '@server/routes/linkPreviews'
import { expect, it } from 'vitest'
import { payFrom } from '../../../tests/calls'
import { codeTo } from '../../../tests/codes'

/**
 * The server reads this variable anew through `() => time`, so assigning a new date moves its
 * clock at once.
 */
let time = new Date('2026-03-01T10:00:00')
const {
  fetch,
  services,
  services: {
    ambassadors,
    codes,
    courses,
    deadlines,
    desk,
    earnings,
    giftActivities,
    orders,
    outbox,
    promotedItems,
    promoters,
    resumes,
    orderRefunds,
    sessions,
    tutors,
    tutorSales,
    users,
  },
} = createServer({ now: () => time })

/**
 * Returns the parsed body whatever the HTTP status is, so tests check the `code` or `msg` in it.
 * An empty `key` spreads to nothing, and the header is then left out.
 */
async function ask(method: string, path: string, token = '', body?: object, key = '') {
  const headers = { token, ...key && { 'idempotency-key': key } }
  const answer = await fetch(new Request(`http://localhost/halvorin/${path}`, { method, headers, body: body && JSON.stringify(body) }))
  return answer.json()
}
const post = (path: string, body: object, token?: string) => ask('POST', path, token, body)

/**
 * Decides on the first item that waits in the queue, so the item meant must be at its head. An
 * empty queue or an unknown title makes this throw.
 */
const decide = (queue: string, choice: string) => {
  const { waiting, decide } = desk.queues.find(({ title }) => title === queue)!
  decide(waiting()[0].id, choice, '')
}

/**
 * The next unused phone number. Its prefix 139 matters too: the first test expects it in the
 * masked number.
 */
let number = 13900000000
/** Registers a new user through a link, as the app does. */
async function register(shareLinkId = 0, tel = String(number++)) {
  // The code has to be sent before it can be read from the outbox.
  codes.send(tel, 'login', tel)
  const smsCode = codeTo(tel, { outbox })
  const { token } = await post('app/user/userLoginAndRegisterByPhone', { tel, smsCode, shareLinkId })
  // The result serves both as credentials for requests and as a user for services. It is a copy
  // made at registration, so later changes to the user don't show in it.
  return { token, ...sessions.user(token)! }
}

/**
 * Takes a new user through the whole application. Choosing `chareModel` is refused with 403 until
 * the staff have accepted the user, and the choice can't be changed afterwards: `3 - chareModel`
 * turns 1 into 2 and 2 into 1.
 */
async function promoter(chareModel: number) {
  const { token, ...user } = await register()
  expect((await post('app/kol/kolapply/apply', { chareModel }, token)).code).toBe(403)
  await post('app/kol/kolapply/apply', { name: '陈小满', phone: '13800000000', wechat: 'xiaoman', applyState: 0 }, token)
  // This second step leaves out the name, yet the name must survive it. The stored state becomes 1
  // although 3 is sent.
  await post('app/kol/kolapply/apply', { platformZhihu: '小满', applyState: 3 }, token)
  expect(promoters.application(user)).toMatchObject({ applyState: 1, name: '陈小满' })
  decide('推广大使申请', '通过')
  await post('app/kol/kolapply/apply', { chareModel }, token)
  expect((await post('app/kol/kolapply/apply', { chareModel: 3 - chareModel }, token)).msg).toBe('分佣模式选定后不能修改')
  return { token, ...user }
}

/**
 * Creates an order and pays it as the given user. The record is read again at the end because
 * `orderInfo` dates from before the payment.
 */
const buy = async ({ token }: { token: string }, order: object) => {
  const { orderInfo } = await post('app/member/createMemberOrder', order, token)
  await payFrom((path, body = {}) => post(path, body, token), orderInfo)
  return orders.records.get(orderInfo.id)!
}

it('a commission is frozen at first, then it can be withdrawn, and a refund deducts it', async () => {
  const kol = await promoter(1)
  const link = new URL(promotedItems.link(kol, 'member-1', 'http://localhost'))
  const friend = await register(Number(link.searchParams.get('shareLinkId')))
  const order = await buy(friend, { orderType: orderTypes.jobMember, goodsId: 2 })
  // Pays the same order a second time, which must not earn anything more: the sum below is just
  // 95.2 for this order and 38.4 for the later one.
  await payFrom((path, body = {}) => post(path, body, friend.token), order)
  const later = await buy(friend, { orderType: orderTypes.resumeMember, goodsId: 4 })
  expect(earnings.summary(kol)).toMatchObject({ orderDeserveFee: 133.6, freezeAllFee: 133.6 })

  const { page } = await ask('GET', 'app/kol/withdrawalRecore/getInviteByPage', kol.token)
  expect(page.records).toMatchObject([{ tel: expect.stringMatching(/^139\*{4}\d{4}$/) }])
  const { kOLRebateList } = await ask('GET', 'app/kol/withdrawalRecore/getKOLRebateList', kol.token)
  expect(kOLRebateList.records.map(({ commissionAmount, status }: any) => [commissionAmount, status])).toEqual([
    [38.4, 0],
    [95.2, 0],
  ])

  // The promoter has earned 133.6, but all of it is still frozen, so even 100 is too much. Sixteen
  // days later the same amount can be withdrawn.
  expect(() => earnings.withdraw(kol, 100)).toThrow('已超出可提现金额上限')
  time = new Date('2026-03-17T10:00:00')
  earnings.accounts.insert({ userId: kol.id, accountName: '陈', accountIdCard: '1', accountBank: '1', bankCity: '1', bankCardNumber: '1' })
  await post('app/tutor/tutorwithdrawinfo/save', { withdrawMoney: 100 }, kol.token)
  expect(earnings.balance(kol)).toBe(33.6)
  orderRefunds.refund(later)
  // The balance may become negative when a refund follows a withdrawal: 133.6 - 100 = 33.6, and
  // 33.6 - 38.4 = -4.8.
  expect(earnings.balance(kol)).toBe(-4.8)
})

it('one user gets the commission: who has recommended the product, or else who has invited the buyer', async () => {
  const [inviter, other] = [await promoter(1), await promoter(2)]
  const friend = await register(inviter.id)
  const course = { orderType: orderTypes.course, goodsId: 1 }
  const earned = (...people: { id: number }[]) => people.map(user => earnings.rewards(user))
  const { totalFee } = await buy(friend, { ...course, shareUserId: other.id })
  // Fees are in fen and rewards in yuan, so `totalFee / 500` is a commission of 20%: a fee of 1000
  // fen earns 2 yuan.
  expect(earned(inviter, other)).toEqual([0, totalFee / 500])
  // If the recommending user isn't a promoter, the commission goes to the user who invited the buyer.
  const stranger = await register()
  const { totalFee: second } = await buy(friend, { ...course, goodsId: 2, shareUserId: stranger.id })
  expect(earned(inviter, stranger)).toEqual([second / 500, 0])
  // Nobody invited this buyer, and recommending a product to oneself earns nothing, so the total
  // stays the same.
  await buy(inviter, { ...course, shareUserId: inviter.id })
  expect(earned(inviter)).toEqual([second / 500])

  // Tutors who have brought the buyer get the whole fee, so there is no commission.
  const tutor = tutors.all().find(({ tutorNameEn }) => tutorNameEn === 'Grace')!
  // Makes the inviter the tutor, so that the buyer was brought by the tutor's own account.
  tutors.records.update(tutor.id, { userId: inviter.id })
  const question = { tutorId: tutor.id, question: '两份录用通知怎么选？'.repeat(4), images: [], orderFee: 29 }
  const buyAnswer = () => buy(friend, {
    orderType: orderTypes.tutorService,
    goodsId: tutorSales.ask(users.get(friend.id)!, { ...question, shareUserId: other.id }).id,
  })
  await buyAnswer()
  expect(earned(inviter, other)).toEqual([second / 500, totalFee / 500])
  // Promoters see that a friend has paid a tutor, but neither which one nor for what.
  tutors.records.update(tutor.id, { userId: stranger.id })
  // The tutor now belongs to a user who didn't bring the buyer, so this time the recommending
  // promoter does get a commission.
  await buyAnswer()
  const { kOLRebateList } = await ask('GET', 'app/kol/withdrawalRecore/getKOLRebateList', other.token)
  expect(kOLRebateList.records[0]).toMatchObject({ commissionType: 3, goodsName: '' })
})

// Each row has the price in yuan, the commission in fen and what is left of it after each refund.
// For 19.99 the commission is 20% of 1999 fen, rounded to 400. Two refunds of 33% take 132 each,
// leaving 268 and 136, and the last one takes the remaining 136. With a commission of 1 fen, the
// first refund takes nothing and the second takes the whole fen, so the shares have to be added up
// before rounding.
it.each([
  [0.05, 1, '1,0,0'],
  [0.07, 1, '1,0,0'],
  [0.76, 15, '10,5,0'],
  [19.99, 400, '268,136,0'],
])('three partial refunds of a course for ¥%f deduct the commission exactly', async (price, earned, left) => {
  const kol = await promoter(1)
  const friend = await register(kol.id)
  courses.records.update(3, { price })
  const order = await buy(friend, { orderType: orderTypes.course, goodsId: 3 })
  // Rounding removes the floating-point error of amounts in yuan.
  const fen = () => Math.round(earnings.rewards(kol) * 100)
  expect(fen()).toBe(earned)
  const rest = [0.33, 0.33, 1].map((share) => {
    orderRefunds.refundPart(order, { share, name: '', reason: '' })
    return fen()
  })
  expect(rest.join()).toBe(left)
  // A refund too small to deduct a fen must not leave an entry of zero among the incomes.
  expect(earnings.incomes.find({ userId: kol.id }).filter(({ orderDeserveFee }) => !orderDeserveFee)).toEqual([])
})

it('the commission rate for memberships grows with the number of friends who pay in a month', async () => {
  time = new Date('2026-05-04T10:00:00')
  const kol = await promoter(2)
  // Derives the rate from the growth of the promoter's rewards, so payments must run one after
  // another. With a fee of 1000 fen and 1 yuan earned, 1 / 1000 * 10,000 is 10, and a hundredth of
  // that is the rate 0.1.
  const payAndGetRate = async (friend: { token: string }) => {
    const before = earnings.rewards(kol)
    const order = await buy(friend, { orderType: orderTypes.resumeMember, goodsId: 1 })
    return [Math.round((earnings.rewards(kol) - before) / order.totalFee * 10_000) / 100, order] as const
  }
  const friends = await Promise.all(Array.from({ length: 12 }, () => register(kol.id)))
  const shares = []
  for (const friend of friends.slice(0, 10))
    shares.push((await payAndGetRate(friend))[0])
  // The tenth friend's own payment already counts, so it is the first to earn 0.2.
  expect(shares).toEqual([...Array.from({ length: 9 }, () => 0.1), 0.2])
  // A friend who pays again earns the lower rate, even though ten friends have paid by now.
  expect((await payAndGetRate(friends[0]))[0]).toBe(0.1)
  const [share, refunded] = await payAndGetRate(friends[10])
  expect(share).toBe(0.2)
  // The first friend has paid twice, so these are three orders. With the eleventh friend's order
  // refunded too, eight paying friends remain, and the next one is only the ninth.
  const first = orders.records.find({ userId: friends.slice(0, 2).map(({ id }) => id), status: 1 })
  for (const order of [refunded, ...first])
    orderRefunds.refund(order)
  expect((await payAndGetRate(friends[11]))[0]).toBe(0.1)
})

it('a registration is rewarded once per phone number, and only if the user writes a resume', async () => {
  const kol = await promoter(2)
  const write = (friend: { id: number }) => resumes.create(friend, findSample(785)!)
  // Moves the clock eight days, safely past a week, and then runs the deadlines by hand, as
  // changing `time` alone triggers nothing.
  const aWeekPasses = () => {
    time = new Date(time.getTime() + 8 * 864e5)
    deadlines.runDue()
  }
  const writer = await register(kol.id)
  write(writer)
  users.records.update(writer.id, { userName: '欧阳小满' })
  // This user never writes a resume, so the reward stays at 0.5 for one friend.
  await register(kol.id)
  aWeekPasses()
  expect(earnings.rewards(kol)).toBe(0.5)
  expect(earnings.incomes.first({ userId: kol.id })!.serviceName).toBe('欧***满')
  // Erasing the account must not make its phone number new again: the same number registers and
  // writes a resume, but earns nothing more.
  users.erase(writer)
  write(await register(kol.id, writer.tel))
  aWeekPasses()
  expect(earnings.rewards(kol)).toBe(0.5)
})

it('a gift with ten places is given ten times, even if many claim it at once', async () => {
  const { id } = giftActivities.records.insert({ title: '班级礼物', shareTitle: '', shareContent: '', memberLength: 30, coupons: [], places: 10 })
  const people = Array.from({ length: 100 }, (_, index) => users.create({ tel: String(13700000000 + index) }))
  // All requests start before any answer is awaited, so they compete for the ten places. The
  // answers keep the order of `people`.
  const answers = await Promise.all(people.map(user => post(`wx/common/appCheckMemberActive/${user.tel}/${id}`, {}, sessions.start(user))))
  expect(answers.filter(({ code }) => code === '0')).toHaveLength(10)
  expect(people.filter(user => users.get(user.id)!.ifMember)).toHaveLength(10)
  expect(answers.at(-1).msg).toBe('这份礼物已经领完了')
})

it('ten consultations a day are free, and repeated requests count once', async () => {
  // Sends the same request twice with the same idempotency key and returns the second answer,
  // which must be a success like the first.
  const book = async (phone: string) => {
    codes.send(phone, 'form', phone)
    const smsCode = codeTo(phone, { outbox })
    const lead = { projectId: 5, userName: '小林', phone, smsCode, wechat: 'lin', school: '南方大学' }
    const send = () => ask('POST', 'app/applyproject/saveQMRVApply', '', lead, `${phone} ${smsCode}`)
    // The client repeats the request because it didn't receive the first response.
    await send()
    return (await send()).msg
  }
  const phones = Array.from({ length: 11 }, () => String(number++))
  const answers = []
  // The first phone books twice, which makes twelve bookings. Eleven succeed because its second
  // booking takes up no further place, and only the eleventh phone is refused.
  for (const phone of [phones[0], ...phones])
    answers.push(await book(phone))
  expect(answers.filter(msg => msg === 'success')).toHaveLength(11)
  expect(answers.at(-1)).toBe('今天约满了，名额每天零点更新')
  time = new Date(time.getTime() + 864e5)
  expect(await book(phones[10])).toBe('success')
})

it('an ambassador gets one membership per term, and can give others away', async () => {
  const { token, ...user } = await register()
  const resume = resumes.create(user, findSample(785)!)
  const application = {
    name: '小林',
    school: '南方大学',
    wechatId: 'lin',
    selectDirection: 1,
    resumeId: resume.id,
    question1: '改简历',
    question2: '面试',
    question3: '三小时',
    advice: '字小',
  }
  // The resume must be the applicant's own; another id gives 404.
  expect((await post('app/user/applicationambassador/save', { ...application, resumeId: 1 }, token)).code).toBe(404)
  await post('app/user/applicationambassador/save', application, token)
  expect((await post('app/user/updateUserMember', {}, token)).code).toBe(403)
  decide('校园大使申请', '不通过')
  expect(ambassadors.state(user)).toBe(1)
  await ask('PUT', 'app/user/applicationambassador/update', token, application)
  decide('校园大使申请', '通过')
  // The claims run in turn: the first gets the membership, the second is told that it is used up
  // for this term.
  const claims = [await post('app/user/updateUserMember', {}, token), await post('app/user/updateUserMember', {}, token)]
  expect(claims.map(({ code }) => code)).toEqual([0, 1])

  // One payout is requested, one has succeeded, and one has failed.
  for (const status of [0, 1, -1] as const)
    earnings.withdrawals.insert({ userId: user.id, withdrawNum: '', withdrawMoney: 100, status })
  const { entity } = await post('app/user/applicationambassador/getRemainderTime', {}, token)
  // Only one of the three payouts of 100 may count.
  expect(entity.withdrawalAmount).toBe(100)

  const claim = (days: number, friend: { token: string, tel: string }) =>
    post(`wx/common/authMemberByTelFromActivity/${friend.tel}/${days}/${user.userDesId}/xyds`, {}, friend.token)
  const friend = await register(user.id)
  // Claiming the same link again reports `ifReceive` 1 instead of failing. The accepted
  // ambassador's link is valid for 15 days of membership but not for 30, and that refusal has no
  // `ifReceive`, so its message is compared.
  expect([await claim(15, friend), await claim(15, friend), await claim(30, friend)].map(({ ifReceive, msg }) => ifReceive ?? msg)).toEqual([0, 1, '无效链接!'])
  const { list } = await ask('GET', 'app/user/getRegUserListById', token)
  expect(list).toMatchObject([{ regUserNumWeek: 1, userName: expect.stringContaining('****') }])
  const card = () => previewTags(services)(`http://localhost/pages/school-friend/shareFriendAmbassador?userId=${user.userDesId}`)
  expect(card()).toContain('送你15天简历会员')

  // By now the term has run out without any action by the staff, and the ambassador's link and its
  // preview stop working with it.
  time = new Date('2027-03-01T10:00:00')
  expect(ambassadors.state(user)).toBe(-1)
  expect(card()).toBe('')
  expect((await claim(7, friend)).msg).toBe('无效链接!')

  await ask('PUT', 'app/user/applicationambassador/update', token, application)
  decide('校园大使申请', '通过')
  // Being accepted for a new term doesn't by itself grant the membership.
  expect([ambassadors.state(user), users.get(user.id)!.ifMember]).toEqual([2, 0])
  await ask('PUT', 'app/user/applicationambassador/update', token, application)
  decide('校园大使申请', '通过')
  // Renewing during a running term does switch the membership on without a claim, and the new
  // term's own one is still unclaimed.
  expect([users.get(user.id)!.ifMember, ambassadors.of(user)!.ifMemberReceive]).toEqual([1, 0])
  // The staff can end a term early.
  decide('校园大使', '结束任期')
  expect(ambassadors.state(user)).toBe(-1)
})
