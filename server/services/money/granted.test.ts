/*
 * Buys, wins, merges and refunds through the services of one test server, and checks that users
 * are left with exactly what their remaining orders and gifts grant. Most checks compare snapshots
 * of a user's possessions: with an earlier snapshot, or with that of a twin who only received what
 * should have remained. The server and the clock are shared by the tests, so they work with users
 * of their own, and a test that moves the clock has to put it back if others follow.
 */
import type { ServiceItem, User } from '@domain/records'
import { orderTypes } from '@domain/money/orders'
import { projectStates } from '@domain/projects/projectApplications'
import { itemStates } from '@domain/tutors/itemStates'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { joinProject } from '../../../tests/participation'
import { couponOffers } from './coupons'

/** July and August have the same length, which makes the expected dates simple. */
const clock = { now: new Date('2026-07-10 10:00:00') }
/**
 * The server gets a function instead of a date, so assigning `clock.now` moves its time at once.
 */
const { services } = createServer({ now: () => clock.now })
const { accounts, aiPoints, accountRecords, camps, careerPlans, coins, coupons, courses, giftActivities } = services
const { aiTasks, memberships, messages, orders, personalityTests, points, orderRefunds } = services
const { projectApplications, resumes, revisions, shownOrders } = services
const { tutorMarket, tutors, tutorSales, users, tutorWork, workspaces, workspaceServices } = services

/**
 * Takes a snapshot of everything an order or gift can change, in a form that `toEqual` can compare
 * between users. An end date appears only while its membership is active, otherwise the falsy flag
 * takes its place. So a date that a refund has left behind doesn't count as a difference. Coupons
 * are compared by name, because their ids differ from user to user.
 */
const ownedBy = ({ id }: { id: number }) => {
  const user = users.get(id)!
  const { ifMember, ifLifeMember, ifCourseMember, gmtEnd, gmtEndCourse, personalityNum } = user
  return {
    ifMember,
    ifLifeMember,
    ifCourseMember,
    personalityNum,
    until: [ifMember && gmtEnd, ifCourseMember && gmtEndCourse],
    uses: aiTasks.paymentOptions(user, 'ghostwriting').userEquityNum,
    balances: [points, aiPoints, coins].map(ledger => ledger.balance(user)),
    coupons: coupons.usable(user).map(({ name }) => name).sort(),
    courses: courses.records.find().filter(course => courses.right(user, course.id)).map(course => course.id),
    reports: [
      personalityTests.records.count({ userId: id, status: 2 }),
      careerPlans.plans.count({ userId: id, status: 2 }),
    ],
    work: tutorWork.records.count({ userId: id }),
  }
}

const customer = { ...noCustomer, userName: '林小满', userPhone: '13800000001', userWechat: 'xiaoman', workYear: 1, targetIndustry: '互联网', targetPosition: '运营' }
const aResume = (user: User) => resumes.create(user, { basic: {}, sort: [], info: {} }).id

/** Everything that can be bought. `again`: it can be bought more than once. */
const sales: [name: string, orderType: number, goodsOf: (user: User, times: number) => number, again?: boolean][] = [
  ['a month of resume membership', orderTypes.resumeMember, () => 1, true],
  ['a lifetime', orderTypes.resumeMember, () => 4],
  ['a month of job-seeking membership', orderTypes.jobMember, () => 1, true],
  ['AI points', orderTypes.aiPoint, () => 2, true],
  ['uses of the writing assistant', orderTypes.aiWriting, () => 1, true],
  ['coins', orderTypes.coin, () => 2, true],
  ['a course', orderTypes.course, (_, times) => times, true],
  ['a camp', orderTypes.camp, () => camps.packages.first({ packageName: '小班版' })!.id],
  ['the report of a test', orderTypes.personalityReport, ({ id: userId }) =>
    personalityTests.records.insert({ userId, linkId: 1, status: 1, largeModelId: 1 } as any).id, true],
  ['the report of a plan', orderTypes.careerReport, ({ id: userId }, times) =>
    careerPlans.plans.insert({ userId, key: `${userId}-${times}`, status: 1 } as any).id, true],
  ['a question to a tutor', orderTypes.tutorService, (user, times) => {
    const tutor = tutors.records.first({ tutorNameEn: '江河' })!
    const { tutorServicePrice: orderFee } = tutorMarket.offersOf(tutor).find(({ serviceType }) => serviceType === 2)!
    // The fee comes from the tutor's current offer. `times` makes the text of each question
    // different.
    return tutorSales.ask(user, { tutorId: tutor.id, question: `第${times}份录用通知怎么选？`.repeat(8), images: [], orderFee, shareUserId: 0 }).id
  }, true],
  ['a service with a discount paid by the platform', orderTypes.tutorService, (user) => {
    const tutor = tutors.records.first({ tutorNameEn: '江河' })!
    const { id: serviceId } = tutorMarket.offersOf(tutor).find(({ serviceType }) => serviceType !== 2)!
    const wanted = { ...noChoice, userSubmitCvId: aResume(user), serviceId }
    return tutorSales.save(user, { tutorId: tutor.id, services: [wanted], customer, shareUserId: 0 }).id
  }, true],
]

// Runs once per row of `sales`: buy and refund, then buy again, and compare the result with a twin
// who never had a refund.
it.each(sales)('%s: the buyer owns exactly what paid orders have given', (name, orderType, goodsOf, again) => {
  const [buyer, twin] = [users.create({}), users.create({})]
  const before = ownedBy(buyer)
  // The user is read again for each order, because earlier orders and refunds have changed the
  // stored record.
  const buy = (user: User, times: number) =>
    orders.pay(orders.create(users.get(user.id)!, { orderType, goodsId: goodsOf(user, times) }))
  const first = buy(buyer, 1)
  // Without this check, goods that give nothing would pass the comparison after the refund.
  expect(ownedBy(buyer), name).not.toEqual(before)
  orderRefunds.refund(first)
  // Work records may outlast a refund, so `work` is compared with itself. Everything else must be
  // as before the purchase.
  expect(ownedBy(buyer), name).toEqual({ ...before, work: ownedBy(buyer).work })

  // This must also succeed for goods that can be bought only once, because the first order was
  // refunded.
  const second = buy(buyer, 2)
  if (again) {
    const third = buy(buyer, 3)
    // Refunds the older of two paid orders, so that the later one has to keep its gifts and its
    // status.
    orderRefunds.refund(second)
    expect(orders.records.get(third.id)!.status).toBe(1)
  }
  // The twin buys with the same `times` as the buyer's only remaining order. This matters for
  // courses, where `times` is the id of the course: after refunds of 1 and 2, the buyer owns
  // course 3.
  buy(twin, again ? 3 : 2)
  expect({ ...ownedBy(buyer), work: 0 }, name).toEqual({ ...ownedBy(twin), work: 0 })
})

it.each(sales)('%s: the price of an unpaid order doesn\'t change when others buy the same', (name, orderType, goodsOf) => {
  const [buyer, ...others] = Array.from({ length: 4 }, () => users.create({}))
  const place = (user: User, goodsId: number, shownFee?: number) =>
    orders.place(users.get(user.id)!, { orderType, goodsId, shownFee })
  const waiting = place(buyer, goodsOf(buyer, 1))
  // Three other users buy while the first order is waiting, in case the price depends on how many
  // were sold.
  others.forEach(other => orders.pay(place(other, goodsOf(other, 1))))
  expect(shownOrders.show(waiting).obstacle, name).toBeUndefined()
  // Placing the order again with the fee that was shown must neither be refused nor change the
  // fee. It uses the goods of the waiting order, since `goodsOf` would insert new records for some
  // rows.
  expect(place(buyer, waiting.goodsId, waiting.totalFee), name).toMatchObject({ totalFee: waiting.totalFee })
})

it('refunding a project\'s fee takes back the membership and coupons that came with it', () => {
  const join = (user: User) => {
    const way = joinProject(services, user)
    workspaces.enter(user, way)
    // Returns the refund as a function, so that a test can do other things between joining and
    // leaving.
    return () => projectApplications.setState(projectApplications.applied.get(way.applyId)!, projectStates.refunded)
  }
  const student = users.create({})
  const before = ownedBy(student)
  const leave = join(student)
  expect(ownedBy(student).coupons).toEqual(['求职会员每月10元导师券'])
  leave()
  expect(ownedBy(student)).toEqual(before)

  // Later memberships remain, whether bought or won.
  const [buyer, twin] = [users.create({}), users.create({})]
  const leaveLater = join(buyer)
  const getMore = ({ id }: { id: number }) => {
    orders.pay(orders.create(users.get(id)!, { orderType: orderTypes.jobMember, goodsId: 1 }))
    memberships.giveResume({ id }, { days: 7 })
    memberships.giveJob({ id }, { days: 7 })
  }
  [buyer, twin].forEach(getMore)
  leaveLater()
  expect(ownedBy(buyer)).toEqual(ownedBy(twin))
})

it('a service that a project includes once can\'t be used twice from two devices', () => {
  const buyer = users.create({})
  const place = workspaces.enter(buyer, joinProject(services, buyer))
  const wanted = [{ ...noChoice, serviceId: 1, userSubmitCvId: aResume(buyer) }]
  const reserve = () =>
    workspaceServices.order(place, buyer, { tutorId: 0, services: wanted, customer, shareUserId: 0 })
  // Both reservations are made before either is ordered, as on two devices. Reserving doesn't use
  // up the included service; creating the order does. So the first order is free and paid at once,
  // and the second is refused.
  const [first, second] = [reserve(), reserve()]
  const create = (goodsId: number) => orders.create(buyer, { orderType: orderTypes.tutorService, goodsId })
  expect(create(first)).toMatchObject({ totalFee: 0, status: 1 })
  expect(() => create(second)).toThrow('项目包含的次数已用完')
})

it('after leaving a camp, a service continues only if the tutor has begun it', () => {
  // Orders a service that a camp includes, lets `begin` act as the tutor, refunds part of the
  // camp, and returns the state of the service.
  const workAfter = (begin: (item: ServiceItem, tutor: User) => unknown) => {
    const buyer = users.create({})
    const { id: goodsId } = camps.packages.first({ packageName: '小班版' })!
    const camp = orders.pay(orders.create(buyer, { orderType: orderTypes.camp, goodsId }))
    const place = workspaces.ofOrder(camp.id, buyer)
    const wanted = [{ ...noChoice, serviceId: 1, userSubmitCvId: aResume(buyer) }]
    const id = workspaceServices.order(place, buyer, { tutorId: 0, services: wanted, customer, shareUserId: 0 })
    orders.create(buyer, { orderType: orderTypes.tutorService, goodsId: id })
    // The work record refers to the reservation's id, not to the id of the order created above.
    const item = tutorWork.records.first({ orderId: id })!
    tutorWork.open(item)
    begin(tutorWork.records.get(item.id)!, users.get(tutorWork.tutorOf(item).userId)!)
    orderRefunds.refundPart(camp, { share: 0.6, name: '', reason: '第三周走了' })
    return tutorWork.records.get(item.id)!.serviceStatus
  }
  // Opening the item isn't enough to count as begun, but a draft of a revision is.
  expect(workAfter(() => {})).toBe(itemStates.refunded)
  expect(workAfter((item, tutor) => revisions.draft(item, tutor))).toBe(itemStates.underway)
})

it('a refund takes back only its own gifts, and doesn\'t restore what was used', () => {
  const buyer = users.create({})
  const buy = (orderType: number, goodsId: number, couponsId = 0) =>
    orders.pay(orders.create(users.get(buyer.id)!, { orderType, goodsId, couponsId }))
  const vouchers = () => ownedBy(buyer).coupons.filter(name => name.includes('导师'))

  const spent = buy(orderTypes.aiPoint, 1)
  // The oldest credits are spent first, so these points come from the first pack. Its refund
  // removes only the rest of that pack and leaves the second one alone.
  aiPoints.spend(buyer, 50, '模拟面试')
  buy(orderTypes.aiPoint, 2)
  orderRefunds.refund(spent)
  expect(aiPoints.balance(buyer)).toBe(150)

  // Days that were bought during a lifetime membership remain after its refund. Free reports that were used are
  // deducted from the next one.
  const lifetime = buy(orderTypes.resumeMember, 4)
  const job = buy(orderTypes.jobMember, 1)
  // A lifetime membership adds two reports, so 1 means that one was used. The refund subtracts two
  // (1 - 2 = -1), and the next lifetime membership adds two again (-1 + 2 = 1).
  users.records.update(buyer.id, { personalityNum: 1 })
  orderRefunds.refund(lifetime)
  // The resume membership ends 30 days after 10 July, the job-seeking membership a calendar month
  // after it.
  expect(ownedBy(buyer)).toMatchObject({ ifLifeMember: 0, until: ['2026-08-09 23:59:59', '2026-08-10 23:59:59'] })
  const next = buy(orderTypes.resumeMember, 4)
  expect(ownedBy(buyer).personalityNum).toBe(1)
  orderRefunds.refund(next)

  // The monthly coupon belongs to the membership, even after it was used.
  expect(vouchers()).toContain('求职会员每月10元导师券')
  const monthly = coupons.records.first({ userId: buyer.id, name: '求职会员每月10元导师券' })!
  // Takes `goodsOf` from the last row of `sales`, the service with a discount, so that row has to
  // stay last.
  const [question] = sales.at(-1)!.slice(2) as [typeof sales[0][2]]
  const asked = buy(orderTypes.tutorService, question(users.get(buyer.id)!, 9), monthly.id)
  expect(vouchers()).toEqual(['5元导师礼券', '5元导师礼券', '5元导师礼券'])
  // The order of these refunds matters: when the service is refunded, the membership that brought
  // its coupon is already gone. So the used coupon must not come back.
  orderRefunds.refund(job)
  orderRefunds.refund(asked)
  expect(vouchers()).toEqual(['5元导师礼券'])
  buy(orderTypes.jobMember, 1)
  expect(vouchers()).toEqual(['5元导师礼券', '5元导师礼券', '求职会员每月10元导师券'])
})

it('a coupon that an unpaid order has reserved can\'t be used for another one', () => {
  const buyer = users.create({})
  const { id: couponsId } = coupons.give(buyer, couponOffers.find(({ name }) => name === '全场通用5元代金券')!)
  const create = (goodsId: number) =>
    orders.create(users.get(buyer.id)!, { orderType: orderTypes.resumeMember, goodsId, couponsId })
  const waiting = create(1)
  // Repeating the same order returns the waiting one instead of colliding with its own
  // reservation.
  expect(create(1).id).toBe(waiting.id)
  expect(() => create(2)).toThrow('正用于待付款的“简历月度会员”')
  const { list, heldList } = orders.couponsFor(buyer as User, { orderType: orderTypes.resumeMember, goodsId: 2 }, 38)
  // The reserved coupon isn't offered as usable, but listed separately with the order that holds
  // it.
  expect([list.length, heldList.map(({ heldBy }) => heldBy.id)]).toEqual([0, [waiting.id]])
  orders.cancel(waiting)
  // Cancelling releases the coupon. Fees are in hundredths of a yuan: 38.00 - 5.00 = 33.00.
  expect(create(2).totalFee).toBe(33_00)

  // Two stores request their coupons by the same call. So a coupon of one store that was shown in the other is accepted
  // there.
  const { id: ofMembers } = coupons.give(buyer, couponOffers.find(({ name }) => name === '简历会员满30减10元券')!)
  const points = { orderType: orderTypes.aiPoint, goodsId: 4 }
  expect(orders.couponsFor(buyer as User, points).list).toEqual([])
  expect(orders.create(users.get(buyer.id)!, { ...points, couponsId: ofMembers }).totalFee).toBe(86_00)
})

it('lifetime members can\'t claim a limited gift, and get AI points instead of days', () => {
  // The flag is set directly, without `giveResume`, so the member starts without the AI points of
  // a lifetime membership.
  const [member, friend] = [users.create({ ifLifeMember: 1 }), users.create({})]
  const gift = { title: '班级礼物', shareTitle: '', shareContent: '', memberLength: 30, coupons: [], places: 1 }
  const { id } = giftActivities.records.insert(gift)
  expect(() => giftActivities.claim(users.get(member.id)!, id, 'one')).toThrow('您已是终身会员')
  // The gift has a single place. This claim succeeds only if the refused one before it hasn't
  // taken that place.
  expect(giftActivities.claim(friend, id, 'two', member.userDesId)).toBe(true)
  // The inviter's 18 points are the value of 7 days: 7 / 30 * 75 = 17.5, rounded to 18.
  expect([users.get(friend.id)!.ifMember, aiPoints.balance(member)]).toEqual([1, 18])
  expect(messages.records.first({ userId: member.id })!.title).toBe('18点AI点数已到账')
})

it('partial refunds that add up to the whole price take back everything', () => {
  const buyer = users.create({})
  const buy = (orderType: number, goodsId: number) =>
    orders.pay(orders.create(users.get(buyer.id)!, { orderType, goodsId }))
  const half = { share: 0.5, name: '', reason: '' }
  const [member, charged] = [buy(orderTypes.resumeMember, 1), buy(orderTypes.coin, 2)]
  expect([orderRefunds.refundPart(member, half).status, orderRefunds.refundPart(charged, half).status]).toEqual([1, 1])
  // After half a refund the membership still runs, and half of the coins are left.
  expect([users.get(buyer.id)!.ifMember, coins.balance(buyer)]).toEqual([1, 15_00])
  const before = aiPoints.balance(buyer)
  const pack = buy(orderTypes.aiPoint, 4)
  aiPoints.spend(buyer, 20, '面试押题')
  orderRefunds.refundPart(pack, { ...half, share: 0.975 })
  // The refund takes the whole pack except the 20 spent points. That fits a pack of 800, of which
  // 0.975 are 780.
  expect(aiPoints.balance(buyer)).toBe(before)
  coins.spend(buyer, 1_00, '课程')
  // After spending 1.00, only 14.00 of the remaining 15.00 coins are left, too few for the second
  // half.
  expect(() => orderRefunds.refundPart(charged, half)).toThrow('职币余额不足')
  // The two halves make up the whole price, so the order now counts as refunded and the membership
  // ends.
  expect([orderRefunds.refundPart(member, half).status, users.get(buyer.id)!.ifMember]).toEqual([-2, 0])
})

it('payments for a closed account are refunded, but not coins that were spent', () => {
  const buyer = users.create({})
  const create = (goodsId: number) => orders.create(users.get(buyer.id)!, { orderType: orderTypes.coin, goodsId })
  const [waiting, charged] = [create(1), orders.pay(create(2))]
  coins.spend(buyer, 1_00, '课程')
  accountRecords.remove(buyer)
  users.erase(buyer)
  expect(() => orders.checkPayable(waiting)).toThrow('账号已注销')
  // A payment can still arrive after the account was closed. It is accepted, but the order ends as
  // refunded.
  expect(orders.pay(waiting).status).toBe(-2)
  expect(() => orderRefunds.refund(charged)).toThrow('职币余额不足')
})

it('each month of a membership brings AI points, and a refund takes them back', () => {
  const buyer = users.create({})
  const buy = (goodsId: number) =>
    orders.pay(orders.create(users.get(buyer.id)!, { orderType: orderTypes.resumeMember, goodsId }))
  const before = clock.now
  /** The balance on a given day, after all deadlines until then. */
  const on = (day: string) => {
    clock.now = new Date(`${day} 10:00:00`)
    // Moving the clock credits nothing by itself. The monthly points come from deadlines, which
    // have to be run.
    services.deadlines.runDue()
    return aiPoints.balance(buyer)
  }
  on('2027-01-31')
  buy(2)
  // Points are credited on 31 January, 28 February and 28 March. On 28 April the term has only two
  // days left, and terms with up to three days left don't count, so the balance stays at 30.
  expect(['2027-01-31', '2027-02-27', '2027-03-01', '2027-04-29'].map(on)).toEqual([10, 10, 20, 30])
  const year = buy(3)
  memberships.giveResume(buyer, { days: 30 })
  // No month is running any more, so the year brings 10 points at once. The 30 days extend a
  // running membership and bring none. The next credits follow on 29 May and 29 June.
  expect(['2027-04-29', '2027-05-31', '2027-07-05'].map(on)).toEqual([40, 50, 60])
  orderRefunds.refund(year)
  // The refund takes back the year's three credits (60 - 30 = 30). The 30 days then become the
  // current term and start a month with 10 points. They end on 4 August, before another month
  // would begin.
  expect(['2027-07-05', '2027-08-04', '2027-09-05'].map(on)).toEqual([40, 40, 40])
  buy(4)
  // A lifetime membership brings its 300 points at once and none later.
  expect(['2027-09-05', '2028-09-05'].map(on)).toEqual([340, 340])

  // A member whose membership consists of many rewards of one week gets points only once a month.
  const inviter = users.create({})
  for (const day of ['2028-10-01', '2028-10-06', '2028-10-12', '2028-10-17', '2028-11-02']) {
    on(day)
    memberships.giveResume(inviter, { days: 7 })
  }
  // The first week credits 10 points and starts a month. The next three only extend the
  // membership, up to 29 October. The deadline on 1 November finds no term, so the reward of 2
  // November starts a new month with another 10.
  expect(aiPoints.balance(inviter)).toBe(20)
  clock.now = before
})

it('merging two accounts adds their memberships, without new AI points', () => {
  const [old, kept, other] = [users.create({}), users.create({}), users.create({})]
  memberships.giveResume(old, { days: 30 })
  aiPoints.spend(old, 4, '面试押题')
  accounts.merge(old, kept)
  // The 6 unspent points move along. The 10 that come with the transferred days are taken back.
  expect([ownedBy(kept).ifMember, aiPoints.balance(kept)]).toEqual([1, 6])
  // A term with neither months nor days is a lifetime membership, which brings 300 points: 6 + 300
  // = 306.
  memberships.giveResume(other, {})
  accounts.merge(other, kept)
  expect([ownedBy(kept).ifLifeMember, aiPoints.balance(kept)]).toEqual([1, 306])

  // After merging two accounts with lifetime memberships, refunding one of them leaves the other.
  const [earned, buyer] = [users.create({}), users.create({})]
  const bought = orders.pay(orders.create(buyer, { orderType: orderTypes.resumeMember, goodsId: 4 }))
  memberships.giveResume(earned, {})
  accounts.merge(earned, buyer)
  orderRefunds.refund(bought)
  // Each lifetime membership brought two reports, and the refund takes back two of the four.
  expect(ownedBy(buyer)).toMatchObject({ ifLifeMember: 1, personalityNum: 2 })
})

it('a membership that is refunded on its last day ends at once, unless another one covers that day', () => {
  const buyer = users.create({})
  const buy = (goodsId = 1) =>
    orders.pay(orders.create(users.get(buyer.id)!, { orderType: orderTypes.resumeMember, goodsId }))
  const first = buy()
  const [lastDay] = String(ownedBy(buyer).until[0]).split(' ')
  const before = clock.now
  clock.now = new Date(`${lastDay} 10:00:00`)
  // The second month is appended to the first, so refunding it restores the end on the same day.
  // The first term still covers that day, so the membership doesn't end yet.
  orderRefunds.refund(buy())
  expect(ownedBy(buyer)).toMatchObject({ ifMember: 1, until: [`${lastDay} 23:59:59`, 0] })
  orderRefunds.refund(first)
  expect(ownedBy(buyer).ifMember).toBe(0)
  const [month, lifetime] = [buy(), buy(4)]
  orderRefunds.refund(month)
  // The end date no longer keeps the user a member here, but the lifetime membership does, until
  // it is refunded too.
  expect(ownedBy(buyer).ifMember).toBe(1)
  orderRefunds.refund(lifetime)
  expect(ownedBy(buyer).ifMember).toBe(0)
  clock.now = before
})

it('a refund doesn\'t deduct past days from later memberships', () => {
  const buyer = users.create({})
  const buy = (orderType: number, goodsId = 1, user = buyer) =>
    orders.pay(orders.create(users.get(user.id)!, { orderType, goodsId }))
  const first = [buy(orderTypes.resumeMember), buy(orderTypes.jobMember)]
  clock.now = new Date('2026-10-10 10:00:00')
  buy(orderTypes.resumeMember)
  buy(orderTypes.jobMember)
  // Both terms ended before October, so no days are left to take back, and the dates of the new
  // ones stay.
  first.forEach(order => orderRefunds.refund(order))
  // Now the second job-seeking membership includes the month of resume membership.
  expect(ownedBy(buyer).until).toEqual(['2026-12-10 23:59:59', '2026-11-10 23:59:59'])

  // After refunding two consecutive memberships, the third membership keeps all its days.
  const friend = users.create({})
  // The longer membership is bought first, and the month is appended to it.
  const [half, month] = [3, 1].map(goodsId => buy(orderTypes.jobMember, goodsId, friend))
  orderRefunds.refund(half)
  clock.now = new Date('2026-10-30 10:00:00')
  buy(orderTypes.jobMember, 1, friend)
  clock.now = new Date('2026-11-05 10:00:00')
  orderRefunds.refund(month)
  // On 5 November the third membership still has its full 30 days, which reach to 5 December. Only
  // the days before those belong to the refunded month. The stored `until` of that month still
  // counts the membership before it, so the limit comes from subtracting the days of later terms.
  expect(ownedBy(friend).until[1]).toBe('2026-12-05 23:59:59')
})
