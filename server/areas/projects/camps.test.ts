// @vitest-environment node
import { orderTypes } from '@domain/money/orders'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom, payFrom } from '../../../tests/calls'

/**
 * The server reads the clock through a closure, so assigning to `time` moves it for the running
 * server. All tests here share this server and its records, and what one changes is still there
 * for the next.
 */
let time = new Date('2026-03-04T10:00:00')
const { fetch, services } = createServer({ now: () => time })
const { camps, courses, desk, messages, orders, orderRefunds, sessions, users, workspaces } = services

/**
 * Creates a user with a session of their own. `order` gives the whole answer, refusals included,
 * and `pay` takes the `orderInfo` from such an answer.
 */
function person(facts = {}) {
  const user = users.create(facts)
  const post = callsFrom(sessions.start(user), fetch)
  return {
    ...user,
    order: async (goodsId: number) => post('app/member/createMemberOrder', { orderType: orderTypes.camp, goodsId }),
    pay: (order: { outTradeNo: string }) => payFrom(post, order, 'alipay/appPayJobTrainingCamp'),
  }
}

const camp = camps.records.first({ projectName: '产品经理作品营' })!
const [term, later] = camps.withDetails(camp).jobTrainingCampTermList
const [standard, intense] = term.jobTrainingCampPackageList

it('lists show the lowest price of the next term', () => {
  expect(standard.price).toBeLessThan(intense.price)
  // The later term now has by far the lowest price. If the list looked beyond the next term, it
  // would show 1.
  camps.packages.update(later.jobTrainingCampPackageList[0].id, { price: 1 })
  expect(camps.listed(camp).price).toBe(standard.price)
})

it('of two simultaneous payments for the last place, only one succeeds', async () => {
  // The limit holds for each term by itself: after two sales in the first term, the later one
  // still has both of its places.
  camps.records.update(camp.id, { places: 2 })
  const [first, ...others] = [person(), person(), person()]
  await first.pay((await first.order(standard.id)).orderInfo)
  expect((await first.order(standard.id)).msg).toContain('请勿重复购买')

  // Both orders are made before either is paid. An order reserves nothing, so both succeed while
  // one place is left, and the payments have to settle who gets it.
  const waiting = await Promise.all(others.map(async other => (await other.order(intense.id)).orderInfo))
  const answers = await Promise.all(others.map((other, index) => other.pay(waiting[index])))
  // Either payment may win, so the answers are sorted. The Latin "success" sorts before the
  // Chinese message.
  expect(answers.map(({ msg }) => msg).sort()).toEqual(['success', expect.stringContaining('人数已达上限')])
  // The loser's order stays at 0, unpaid, and the winner's is at 1.
  expect(waiting.map(({ id }) => orders.records.get(id)!.status).sort()).toEqual([0, 1])
  const { jobTrainingCampTermList: terms } = camps.withDetails(camps.get(camp.id))
  expect(terms.map(({ placesLeft }) => placesLeft)).toEqual([0, 2])

  // Users who have a place can still buy the larger package of the same term.
  expect((await first.order(intense.id)).orderInfo).toMatchObject({ status: 0 })

  // A payment that arrives after the last place was sold is refunded.
  const late = person()
  // Ordered while both places of the later term were free. The two payments that follow fill it.
  const { orderInfo } = await late.order(later.jobTrainingCampPackageList[0].id)
  await Promise.all(
    [person(), person()].map(async other =>
      other.pay((await other.order(later.jobTrainingCampPackageList[0].id)).orderInfo),
    ),
  )
  // Goes to the service directly, as if the money had already arrived: the order can't be refused
  // any more, so it ends as refunded with the reason, and the buyer gets a message.
  expect(orders.pay(orderInfo)).toMatchObject({ status: -2, refundReason: expect.stringContaining('人数已达上限') })
  expect(messages.records.first({ userId: late.id })).toBeTruthy()
})

it('courses and lessons of a package are available until it is refunded', async () => {
  const buyer = person()
  const smallGroup = camps.packages.first({ packageName: '小班版' })!
  const { orderInfo } = await buyer.order(smallGroup.id)
  await buyer.pay(orderInfo)
  // Another purchase in the same term is refused after the larger package has been paid.
  const contained = camps.packages.first({ termId: smallGroup.termId })!
  expect((await buyer.order(contained.id)).msg).toContain('请勿重复购买')
  // A function, not a value, since the same question is asked again after each refund.
  const mine = () =>
    courses.records
      .find()
      .filter(({ id }) => courses.mayWatchAll(buyer, id))
      .map(({ courseName }) => courseName)
  expect([mine(), workspaces.schedule(buyer).length > 0]).toEqual([['简历，从空白页到投出去', '面试前一周'], true])
  // The homework needs a resume membership until the last day.
  expect(users.get(buyer.id)!.gmtEnd > workspaces.ofOrder(orderInfo.id, buyer).group.gmtEnd).toBe(true)
  // The camp is evaluated as a whole, not each of its courses.
  expect(courses.records.find().filter(course => courses.details(course, buyer).orderId)).toEqual([])
  orderRefunds.refund(orderInfo)
  expect([mine(), workspaces.schedule(buyer)]).toEqual([[], []])

  // A partial refund also ends the participation.
  const second = (await buyer.order(smallGroup.id)).orderInfo
  // The same package can be bought again after the full refund, so a refunded order doesn't count
  // as a place.
  await buyer.pay(second)
  // Sixty percent goes back, yet courses and calendar are empty afterwards, just as after a full
  // refund.
  desk.queues.find(({ title }) => title === '退款')!.decide(second.id, '退款', '第三周走了', { 退百分之几: '60' })
  expect([mine(), workspaces.schedule(buyer)]).toEqual([[], []])
  expect(orders.records.get(second.id)).toMatchObject({ status: -2, refundedFee: second.totalFee * 0.6 })
  expect(() => workspaces.enter(buyer, { projectType: 2, applyId: 0, applyNo: second.outTradeNo })).toThrow('已经退款')
})

it('job-seeking members pay less, and a term that has begun can\'t be bought', async () => {
  const member = person({ gmtEndCourse: '2027-01-01 00:00:00' })
  expect((await member.order(later.jobTrainingCampPackageList[1].id)).code).toBe(1)
  const { id } = camps.withDetails(camps.records.first({ projectName: '校招冲刺营' })!).jobTrainingCampTermList[0].jobTrainingCampPackageList[0]
  const { orderInfo } = await member.order(id)
  // Amounts are in cents: 98 percent of 39900 is 39102.
  expect(orderInfo).toMatchObject({ orderFee: 391_02, goodsName: '校招冲刺营(跟课版)' })
  // The clock moves between order and payment, so it is the payment that must notice that the term
  // has begun.
  time = new Date('2026-06-04T10:00:00')
  expect((await member.pay(orderInfo)).msg).toContain('已经开营')
})
