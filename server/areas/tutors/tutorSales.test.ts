/*
 * Runs the sale of tutors' services against a fresh server in each test: prices and their changes,
 * discounts, coupons, the choice of a tutor for standard services, and who may see an order.
 * `order` saves the buyer's form as a tutor order, `buy` makes a bill for that order's id and pays
 * it, and the resulting work items are then found by the same id. Forms and offers hold yuan,
 * bills hold fen. Time stands still until a test sets `clock.now`, and deadlines take effect when
 * `runDue` is called.
 */
import { orderTypes } from '@domain/money/orders'
import { basePrice } from '@domain/tutors/fees'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'

/**
 * The form that `order` sends by default. Its phone number is the one that the buyer registers
 * with in `setUp`, and a later test expects this whole object back from `customerDetails`, so a
 * changed field also changes what that test demands.
 */
const contact = { ...noCustomer, userName: '林小满', userPhone: '13800000001', userWechat: 'xiaoman', workYear: 1, targetIndustry: '互联网', targetPosition: '运营' }

function setUp() {
  // The server gets a function that reads this object, so assigning `clock.now` moves the time for
  // services that already exist. Passing the date itself would freeze the time for the whole test.
  const clock = { now: new Date('2026-03-02T10:00:00') }
  const { services, fetch } = createServer({ now: () => clock.now })
  const { tutorMarket, orders, resumes, sessions, tutors, tutorSales, users, tutorWork } = services
  const buyer = users.create({ tel: '13800000001' })
  const resume = resumes.create(buyer, { basic: {}, sort: [], info: {} })
  // Finds a tutor that a new server already has. Because of the `!`, a misspelt name only fails
  // later, when a property of the missing record is read.
  const tutor = (name: string) => tutors.records.first({ tutorNameEn: name })!
  const offers = (name: string, ...types: number[]) =>
    tutorMarket.offersOf(tutor(name)).filter(({ serviceType }) => types.includes(serviceType))
  /** Orders services of a tutor. `orderFee` is the price that the buyer saw. */
  const order = (name: string, orderFee: number, more = {}) => tutorSales.save(buyer, {
    tutorId: tutor(name).id,
    services: offers(name, 0, 1).map(({ id }) => ({ ...noChoice, userSubmitCvId: resume.id, serviceId: id })),
    customer: contact,
    orderFee,
    shareUserId: 0,
    ...more,
  })
  // Takes the id of a saved tutor order, not that of a bill. The buyer is read again because tests
  // change the user's record after `setUp`; `more` can add a coupon.
  const buy = (goodsId: number, more = {}) =>
    orders.pay(orders.create(users.get(buyer.id)!, { orderType: orderTypes.tutorService, goodsId, ...more }))
  // Starts a new session for the given user id. For a tutor, this must be the id of their user
  // account, which differs from the tutor's own id.
  const ask = ({ id }: { id: number }, path: string) => callsFrom(sessions.start({ id }), fetch)(path)
  return { ask, buy, buyer, clock, tutorMarket, offers, order, orders, services, tutor, tutorSales, users, tutorWork }
}

it('an order of two services is paid at the tutor\'s prices, and creates two service items', () => {
  const { buy, offers, order, tutor, tutorWork } = setUp()
  const fee = offers('Vivian', 0, 1).reduce((sum, offer) => sum + basePrice(offer), 0)
  // One yuan is less than the services cost, so saving is refused instead of charging more than
  // the buyer saw.
  expect(() => order('Vivian', 1)).toThrow('价格有变化')
  // `more` replaces the default services, so this order contains the same service twice. Such a
  // wish has to be split into separate orders.
  expect(() => order('Vivian', fee, { services: [1, 2].map(() => ({ ...noChoice, serviceId: offers('Vivian', 1)[0].id })) })).toThrow('分开下单')
  const { id } = order('Vivian', fee)
  expect(buy(id)).toMatchObject({ status: 1, totalFee: fee * 100 })
  expect(tutorWork.records.find({ orderId: id })).toMatchObject([
    { serviceName: '中文简历修改', tutorDeserveFee: 90 },
    { serviceName: '面试辅导', tutorId: tutor('Vivian').id },
  ])
  // The bill for an order that is already paid is refused, so a repeated purchase can't charge the
  // buyer twice.
  expect(() => buy(id)).toThrow('已经付过款')
})

it('a price with decimals is converted to whole fen', () => {
  const { buyer, offers, order, orders, tutorMarket, users } = setUp()
  const [{ id: serviceId }] = offers('Vivian', 1)
  // In floating point, 19.9 * 100 is 1989.9999999999998. `toBe` compares exactly, so the fee must
  // be rounded to 1990 fen; cutting off the decimals would give 1989.
  tutorMarket.offers.update(serviceId, { priceRule: 0, tutorServicePrice: 19.9 })
  const { id: goodsId } = order('Vivian', 19.9, { services: [{ ...noChoice, serviceId }] })
  expect(orders.create(users.get(buyer.id)!, { orderType: orderTypes.tutorService, goodsId }).totalFee).toBe(19_90)
})

it('changed details update the unpaid order, but other services create a new one', () => {
  const { offers, order, orders, tutorSales, users, buyer } = setUp()
  // Creates a bill without paying it, and returns the bill's id. Comparing these ids shows whether
  // an earlier bill was kept or replaced.
  const checkOut = (goodsId: number) =>
    orders.create(users.get(buyer.id)!, { orderType: orderTypes.tutorService, goodsId }).id
  const [revision, meeting] = offers('Vivian', 0, 1)
  const fee = basePrice(revision) + basePrice(meeting)
  // The number under which the buyer's device knows the order. Saving again with the same number
  // is what allows the unpaid order to be updated instead of duplicated.
  const outTradeNo = '202631100000'
  const first = checkOut(order('Vivian', fee, { outTradeNo }).id)
  const { id } = order('Vivian', fee, { outTradeNo, customer: { ...contact, remark: '周三晚上有空' } })
  // A new remark leaves the price alone, so both the order and its bill survive. The next line
  // makes sure that the remark was stored nonetheless.
  expect(checkOut(id)).toBe(first)
  expect(tutorSales.records.get(id)!.customer.remark).toBe('周三晚上有空')
  // The work experience changes the price, so the old bill is removed.
  const dearer = basePrice(revision, 2) + basePrice(meeting)
  // The second argument of `basePrice` matches the `workYear` in the form. The order keeps its id
  // although its price differs, and only the revision is calculated with the second year.
  expect(order('Vivian', dearer, { outTradeNo, customer: { ...contact, workYear: 2 } }).id).toBe(id)
  // Saving already removes the outdated bill. A new one with the higher price appears only when
  // the order is checked out again.
  expect(orders.records.count({ userId: buyer.id })).toBe(0)
  checkOut(id)
  expect(orders.records.find({ userId: buyer.id })).toMatchObject([{ orderFee: dearer * 100 }])
  // The device number is the same, but the set of services isn't. That makes it another order, and
  // so it gets another bill.
  const alone = { outTradeNo, services: [{ ...noChoice, serviceId: meeting.id }] }
  expect(checkOut(order('Vivian', basePrice(meeting), alone).id)).not.toBe(first)
})

it('express delivery isn\'t charged if the tutor no longer offers it', () => {
  const { offers, order, tutorMarket, tutorSales } = setUp()
  const [revision] = offers('程一诺', 0)
  // This order only serves to get a resume id that fits a revision. The high fee spares
  // calculating the price, because a shown price above the real one is accepted.
  const [{ userSubmitCvId }] = order('程一诺', 1e4).services
  tutorMarket.offers.update(revision.id, { ifExpedited: 0 })
  const services = [{ ...noChoice, ifExpedited: 1, userSubmitCvId, serviceId: revision.id }]
  // The form still asks for express delivery, but the fee is the bare price. If the surcharge were
  // added, this would be less than the real price and saving would throw.
  const { id } = order('程一诺', basePrice(revision), { services })
  expect(tutorSales.records.get(id)!.services).toMatchObject([{ ifExpedited: 0 }])
})

it('the revision of a deleted resume can\'t be paid', () => {
  const { buyer, offers, order, orders, services: { resumes }, tutorWork } = setUp()
  const { id: goodsId } = order('Vivian', offers('Vivian', 0, 1).reduce((sum, offer) => sum + basePrice(offer), 0))
  // The bill has to exist before the resume is deleted, because the test is about a change between
  // checkout and payment.
  const waiting = orders.create(buyer, { orderType: orderTypes.tutorService, goodsId })
  // In this field, 0 marks a resume as deleted.
  resumes.records.update(resumes.exceptOnline(buyer)[0].id, { delFlag: 0 })
  // `checkedForPayment` checks a waiting bill again before the buyer pays. `orders.pay` below
  // doesn't stop at this check: it records the payment, finds that the work can't begin, and ends
  // with status -2, refunded.
  expect(() => orders.checkedForPayment(waiting)).toThrow('已经删除')
  // If the buyer pays the order anyway, the money is refunded and no work begins.
  expect([orders.pay(waiting).status, tutorWork.records.count({ orderId: goodsId })]).toEqual([-2, 0])
})

it('the first order form is filled from the user\'s profile, later ones from the last order', () => {
  const { buyer, offers, order, services, tutorSales, users } = setUp()
  services.resumes.create(buyer, { basic: { name: '林小满', wechat: 'xiaoman' }, sort: [], info: {} })
  // Two wanted jobs are stored in one string, separated by a comma. The form has room for one
  // position and takes the first, 用户运营.
  users.changeJobInfo(buyer, { identityType: 1, preferenceJob: '用户运营,产品经理' })
  const customer = { ...noCustomer, userName: '林小满', userPhone: '13800000001', userWechat: 'xiaoman', workYear: 1, targetPosition: '用户运营' }
  expect(tutorSales.customerDetails(users.get(buyer.id)!)).toEqual(customer)
  order('Vivian', offers('Vivian', 0, 1).reduce((sum, offer) => sum + basePrice(offer), 0))
  // The saved order now takes precedence over the profile. This shows in `targetIndustry`, which
  // the profile left empty, and in the position, which is 运营 again.
  expect(tutorSales.customerDetails(users.get(buyer.id)!)).toEqual(contact)
  // Student status and phone number can be outdated.
  const later = { graduationYear: '2020', tel: '13900000009' }
  // A graduation year that lies before the clock's 2026 resets `workYear` from 1 to 0, and the new
  // phone number replaces the one from the last order.
  expect(tutorSales.customerDetails(users.records.update(buyer.id, later)))
    .toMatchObject({ workYear: 0, userPhone: later.tel })
})

it('new tutors\' prices are subsidised by a tenth, and coupons apply to the rest', () => {
  const { buy, buyer, clock, tutorMarket, offers, order, orders, services, tutor, users } = setUp()
  services.coupons.giveWelcomeGift(buyer)
  expect(tutorMarket.isSubsidised(tutor('江河'))).toBe(true)
  const fee = offers('江河', 0, 1).reduce((sum, offer) => sum + basePrice(offer), 0)
  // This bill is created while the tutor is still subsidised and stays unpaid. The next line saves
  // a second order, which is the one that gets paid.
  const waiting = orders.create(users.get(buyer.id)!, { orderType: orderTypes.tutorService, goodsId: order('江河', fee).id })
  const { id } = order('江河', fee)
  const { list: [coupon] } = orders.couponsFor(buyer, { orderType: orderTypes.tutorService, goodsId: id })
  // With a fee of 100 yuan, the bill starts at 10000 fen. The subsidy takes a tenth, 1000, and the
  // coupon a tenth of the remaining 9000, which is 900, so the buyer pays 8100.
  expect(buy(id, { couponsId: coupon.id })).toMatchObject({
    orderFee: fee * 100,
    subsidyFee: fee * 10,
    reducedFee: fee * 9,
    totalFee: fee * 81,
  })
  // After three orders, a tutor isn't subsidised any more. Earlier unpaid orders keep their subsidy for a day.
  expect(tutorMarket.isSubsidised(tutor('江河'))).toBe(false)
  expect(orders.checkedForPayment(waiting).subsidyFee).toBe(fee * 10)
  // Two days after checkout the subsidy is no longer kept. The price is calculated without it and
  // exceeds that of the bill, so the buyer has to agree again.
  clock.now = new Date('2026-03-04T10:00:00')
  expect(() => orders.checkedForPayment(waiting)).toThrow('价格有变化')
})

it('the discount for a first order is given once', () => {
  const { buy, offers, order } = setUp()
  const bases = offers('老谭', 0, 1).map(offer => basePrice(offer))
  const sum = bases.reduce((all, base) => all + base, 0)
  // A lower price than the buyer saw is accepted.
  const { id } = order('老谭', sum)
  // The discount replaces the price of the dearest service with 52 yuan, and the other one stays
  // at its full price. Bases of 100 and 200, for example, would give 300 - 200 + 52 = 152 yuan, or
  // 15200 fen.
  expect(buy(id).totalFee).toBe((sum - Math.max(...bases) + 52) * 100)
  // The paid order above has used up the discount, so the next order with the same tutor is saved
  // without it.
  expect(order('老谭', sum).ifFirstOrderDiscount).toBe(0)
})

it('coupons can be used if the first-order discount saves nothing', () => {
  const { buy, buyer, tutorMarket, offers, order, services } = setUp()
  const [cheap] = offers('老谭', 0, 1)
  // At 49 yuan the service is cheaper than the 52 yuan of the first-order discount, which
  // therefore must not be applied and must not block the coupon.
  tutorMarket.offers.update(cheap.id, { priceRule: 0, tutorServicePrice: 49 })
  const voucher = { name: '导师券', couponsType: 2, coupons: 10, fullAmount: 0, maxAmount: 0, applianceType: 2 } as const
  services.coupons.give(buyer, voucher)
  const [{ id: userSubmitCvId }] = services.resumes.exceptOnline(buyer)
  const { id } = order('老谭', 49, { services: [{ ...noChoice, userSubmitCvId, serviceId: cheap.id }] })
  // The voucher takes 10 yuan off and has no minimum: 49 - 10 = 39 yuan, or 3900 fen.
  expect(buy(id, { couponsId: services.coupons.usable(buyer)[0].id }).totalFee).toBe(39_00)
})

it('a question is refunded after two days without an answer', () => {
  const { buy, buyer, clock, tutorMarket, orders, services, tutor, tutorSales, tutorWork } = setUp()
  // The count is read before the question is asked, because the tutor may already have orders. A
  // refunded question must leave it unchanged.
  const { orderNum } = tutorMarket.figuresOf(tutor('Grace'))
  // An image that doesn't belong to the buyer doesn't make the question fail. It is left out, as
  // the empty `questionImages` below shows.
  const { id } = tutorSales.ask(buyer, { tutorId: tutor('Grace').id, question: '两份录用通知怎么选？'.repeat(4), images: ['not-mine.png'], orderFee: 29, shareUserId: 0 })
  const paid = buy(id)
  expect(tutorWork.records.first({ orderId: id })).toMatchObject({ serviceStatus: -1, question: expect.stringContaining('录用'), questionImages: [] })
  // One second more than 48 hours after the payment. Changing the clock alone does nothing;
  // `runDue` carries out what has become due.
  clock.now = new Date('2026-03-04T10:00:01')
  services.deadlines.runDue()
  expect(orders.records.get(paid.id)).toMatchObject({ status: -2 })
  expect(tutorWork.records.first({ orderId: id })!.serviceStatus).toBe(-3)
  expect(tutorMarket.figuresOf(tutor('Grace')).orderNum).toBe(orderNum)
})

it('a standard service is assigned to the tutor with the fewest open services, but not to a colleague of the buyer', () => {
  const { buy, buyer, tutorMarket, services: { resumes, tutors: { records } }, tutorSales, tutorWork } = setUp()
  const [{ id: submitCvId }] = resumes.exceptOnline(buyer)
  // With `tutorId` 0 the platform chooses the tutor, and `serviceId` is the number of a standard
  // service instead of the id of an offer. The offers checked below carry this number as
  // `serviceFixedId`.
  const want = () => buy(tutorSales.save(buyer, {
    tutorId: 0,
    services: [{ ...noChoice, serviceId: 3, gmtReservation: '2026-03-09', reservationStart: '20:00' }],
    customer: { ...contact, submitCvId, remark: '运营还是产品？' },
    orderFee: 120,
    shareUserId: 0,
  }).id)
  // Six orders reach both tutors, although one of the two already has more open services.
  for (let orders = 0; orders < 6; orders++)
    want()
  const tutors = tutorWork.records.find({ userId: buyer.id }).map(({ tutorId }) => tutorId)
  expect(new Set(tutors).size).toBe(2)
  tutors.forEach(tutorId =>
    expect(tutorMarket.offersOf({ id: tutorId })).toContainEqual(expect.objectContaining({ serviceFixedId: 3 })),
  )
  // The resume names the tutor's employer with an added 有限公司. The comparison must recognise a
  // company by its short name too, or the tutor could see that a colleague is looking for a job.
  const companyName = `${records.get(tutors[0])!.company}有限公司`
  resumes.create(buyer, { basic: {}, sort: [], info: { practice: [{ companyName, ifNow: 1 }] } })
  for (let orders = 0; orders < 3; orders++)
    want()
  // The first six items belong to the orders placed before the resume named the employer, so they
  // are skipped.
  expect(tutorWork.records.find({ userId: buyer.id }).slice(6).map(({ tutorId }) => tutorId)).not.toContain(tutors[0])
})

it.each([
  ['医疗健康', 0, 100, 'Sunny'],
  ['金融', 1, 300, 'Dylan'],
  // The tutor from that industry has no express delivery.
  ['医疗健康', 1, 300, '程一诺'],
] as const)('a standard revision for %s, expedited %i, is assigned to a suitable tutor', (targetIndustry, ifExpedited, orderFee, name) => {
  const { buy, buyer, services: { resumes }, tutor, tutorSales, tutorWork } = setUp()
  const [{ id: submitCvId }] = resumes.exceptOnline(buyer)
  // The `goodsId` of a bill is the id of the tutor order, under which the work items are stored as
  // `orderId`.
  const { goodsId: orderId } = buy(tutorSales.save(buyer, {
    tutorId: 0,
    services: [{ ...noChoice, serviceId: 1, ifExpedited, userSubmitCvId: submitCvId }],
    customer: { ...contact, targetIndustry, submitCvId, remark: '周三要投' },
    orderFee,
    shareUserId: 0,
  }).id)
  expect(tutorWork.records.first({ orderId })!.tutorId).toBe(tutor(name).id)
})

it('only buyers who pay the surcharge get a tutor abroad, and it is divided among the services', () => {
  const { buy, buyer, orders, services: { desk, resumes, orderRefunds }, tutor, tutorSales, tutorWork } = setUp()
  const [{ id: submitCvId }] = resumes.exceptOnline(buyer)
  // The two services cost 100 and 180 yuan, and a tutor abroad adds 200 once for the whole order:
  // 280 or 480 yuan.
  const want = (ifForeignTutor: 0 | 1) => buy(tutorSales.save(buyer, {
    tutorId: 0,
    services: [
      { ...noChoice, serviceId: 1, userSubmitCvId: submitCvId },
      { ...noChoice, serviceId: 4, gmtReservation: '2026-03-09', reservationStart: '20:00' },
    ],
    customer: { ...contact, targetIndustry: '专业服务', remark: '想去伦敦', ifForeignTutor },
    orderFee: 280 + ifForeignTutor * 200,
    shareUserId: 0,
  }).id)
  // At first, only standard service 2 has a tutor abroad. The order needs services 1 and 4, so it
  // is refused until the desk confirms below that a suitable tutor lives abroad.
  expect(tutorSales.availableAbroad(buyer)).toEqual([2])
  expect(() => want(1)).toThrow('暂时没有海外导师做中文简历修改，请选择国内导师')
  const { id: tutorId } = tutor('程一诺')
  desk.queues.find(({ title }) => title === '海外导师')!.decide(tutorId, '住在海外', '')
  const abroad = want(1)
  expect(abroad.goodsName).toBe('海外导师 · 中文简历修改、面试辅导')
  expect(tutorWork.records.find({ orderId: abroad.goodsId }).map(item => [item.tutorId, item.tutorDeserveFee]))
    .toEqual([[tutorId, 111], [tutorId, 201]])
  orderRefunds.refundPart(abroad, { share: 1, name: '中文简历修改', reason: '' })
  // The surcharge is divided in proportion to the prices. The revision makes up 100 of 280 yuan,
  // so its part of the 480 paid is 171.43 yuan, rounded to 17143 fen.
  expect(orders.records.get(abroad.id)!.refundedFee).toBe(171_43)
  expect(tutorWork.records.count({ orderId: want(0).goodsId, tutorId })).toBe(0)
})

it('an included service begins without payment and without an appointment', () => {
  const { buyer, orders, tutorSales, tutorWork } = setUp()
  const services = [{ ...noChoice, serviceId: 4 }]
  // The third argument marks the order as included. `orders.create` then returns a bill that is
  // settled at 0 fen, so the test never calls `pay`, and the work item exists right away.
  const { id } = tutorSales.save(
    buyer,
    { tutorId: 0, services, customer: contact, orderFee: 180, shareUserId: 0 },
    { ifIncluded: 1 },
  )
  expect(orders.create(buyer, { orderType: orderTypes.tutorService, goodsId: id })).toMatchObject({
    totalFee: 0,
    status: 1,
  })
  expect(tutorWork.records.count({ orderId: id })).toBe(1)
})

it('only the buyer and their tutor can see an order', async () => {
  const { ask, buy, offers, order, tutor, users } = setUp()
  const { id } = order('Vivian', offers('Vivian', 0, 1).reduce((sum, offer) => sum + basePrice(offer), 0))
  const path = `tutor/userserviceorder/getTutorServiceByOrderId/${id}`
  const vivian = { id: tutor('Vivian').userId! }
  // Before the payment, even the chosen tutor gets no order, and so no contact details of the
  // buyer. A user who is neither buyer nor tutor gets a 404 even after it.
  expect((await ask(vivian, path)).userServiceOrder).toBeUndefined()
  buy(id)
  expect((await ask(vivian, path)).userServiceOrder.userOrderRelateInfoEntity.userWechat).toBe('xiaoman')
  expect(await ask(users.create({ tel: '13800000009' }), path)).toMatchObject({ code: 404 })
})

it('an order has the same details by its number as in the list', async () => {
  const { ask, buy, buyer, offers, order, orders, services: { orderRefunds } } = setUp()
  const fee = offers('Vivian', 0, 1).reduce((sum, offer) => sum + basePrice(offer), 0)
  const { id } = order('Vivian', fee, { outTradeNo: '202632100000' })
  const path = (name: string) => `app/tutor/userserviceorder/v2/${name}`
  const looked = async () =>
    (await ask(buyer, path('getTutorServiceByOutTradeNo/202632100000'))).userServiceOrder
  const listed = async () => (await ask(buyer, path('list'))).page.records[0]
  // These codes differ from those of bills: here -2 is an unpaid order and -1 a refunded one,
  // whereas a refunded bill has the status -2.
  expect(await looked()).toMatchObject({ orderStatus: -2, vouchers: [] })
  const paid = buy(id)
  expect(await looked()).toMatchObject({ orderStatus: 1, vouchers: [{ yuan: 5 }] })
  expect(await looked()).toEqual(await listed())
  orderRefunds.refund(paid, '导师太忙')
  expect(await looked()).toMatchObject({ orderStatus: -1, refundReason: '导师太忙' })
  // An order without a reason for the refund must not count as cancelled.
  orders.records.update(paid.id, { refundReason: '' })
  expect(await looked()).toMatchObject({ orderStatus: -1, refundReason: '平台退款' })
})

it('a tutor gets the full price from buyers they have invited', () => {
  const { buy, buyer, offers, order, services, tutor, users, tutorWork } = setUp()
  // The invitation has to be credited before the order is saved and paid, because the tutor's fee
  // is fixed in the work items.
  services.invitations.credit(tutor('Vivian').userId!, users.get(buyer.id)!)
  const { id } = order('Vivian', offers('Vivian', 0, 1).reduce((sum, offer) => sum + basePrice(offer), 0))
  buy(id)
  const done = tutorWork.records.find({ orderId: id })
  expect(done.map(({ servicePrice, tutorDeserveFee }) => tutorDeserveFee / servicePrice)).toEqual([1, 1])
  // The platform earns nothing from this order, so it gives no coupon.
  expect(services.coupons.usable(buyer)).toEqual([])
})

it('recommended tutors are shown with their lowest price', async () => {
  const { ask, buyer, tutorMarket } = setUp()
  const { tutorInfoList } = await ask(buyer, 'app/tutor/tutorinfo/getRecommendTutorList?categoryId=444')
  const lowest = (id: number) => Math.min(...tutorMarket.offersOf({ id }).map(offer => basePrice(offer)))
  // Without this check, the loop below would also pass for an empty list.
  expect(tutorInfoList).toHaveLength(3)
  for (const { id, minServicePrice } of tutorInfoList)
    expect(minServicePrice).toBe(lowest(id))
})

it('tutors recommended for a resume work in its language, and know the job or at least the industry', async () => {
  const { ask, buyer, services, tutor, users } = setUp()
  users.changeJobInfo(buyer, { preferenceJob: '机械设计工程师', preferenceIndustry: '工程机械' })
  const recommended = async (lang: number) =>
    (await ask(buyer, `app/tutor/tutorinfo/getRandomTutorEditorCvRelatePosition?lang=${lang}`)).tutorInfo[0].tutorNameEn
  // The same profile leads to different tutors, because `lang` 0 and 1 ask for different resume
  // languages.
  expect([await recommended(0), await recommended(1)]).toEqual(['老谭', 'Ruth'])
  // Tutors aren't recommended to themselves.
  services.tutors.records.update(tutor('Ruth').id, { userId: buyer.id })
  expect(await recommended(1)).not.toBe('Ruth')
})
