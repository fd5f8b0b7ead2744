/*
 * Runs the app as a user would, by tapping and typing visible texts, and then checks the records
 * in its services. The given callback prepares data such as coupons, resumes or earlier orders,
 * and app.services gives access to the records during a test. Drafts in storage link many of the
 * steps: they have to survive a reload, and they must neither bring back outdated data nor cause a
 * second order. Steps depend on the ones before them, so their order within a test matters.
 */
import { orderTypes } from '@domain/money/orders'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { expect, it, vi } from 'vitest'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

/**
 * The coupon takes ¥20 off, and fullAmount is 0, so it already applies to the single service at
 * ¥128.
 */
const voucher = { name: '导师券', couponsType: 2, coupons: 20, fullAmount: 0, maxAmount: 0, applianceType: 2 } as const

it('two services of a tutor are chosen, ordered and paid with a coupon', async () => {
  const app = await openApp('/pages/tutor/index', { as: student, given(services, user) {
    // The resume has a name but no content, which causes the warning before the order is sent.
    services.resumes.create(user!, { basic: {}, sort: [], info: {} }, { resumeName: '造价岗简历' })
    services.coupons.give(user!, voucher)
  } })
  const { orders, store, tutors, tutorSales, tutorWork } = app.services
  await app.tap('百万补贴')
  await app.misses('Vivian')
  // The filter stays after the phone has closed the app.
  await app.reload()
  await app.sees('江河')
  await app.misses('Vivian')
  await app.tap('江河')
  await app.sees('还剩1单')
  await app.tap('土木留还是走')
  // The subsidy is a tenth of the price: 128 - 12.8 - 20 = 95.2.
  await app.sees('¥95.2¥128百万补贴减¥12.8，优惠券减¥20')
  await app.tap('返回')
  await app.tap('选择服务')
  await app.tap('下一步')
  await app.sees('请选择您需要的服务')
  await app.tap('土木留还是走')
  await app.tap('中文简历修改')
  // Adding the second service raises the sum to ¥227. The subsidy grows to 22.7, but the coupon
  // still counts once: 227 - 22.7 - 20 = 184.3.
  await app.sees('¥184.3¥227百万补贴减¥22.7，优惠券减¥20')
  // The draft of an earlier order has a resume that was deleted.
  const { id: tutorId } = tutors.records.first({ tutorNameEn: '江河' })!
  // The draft is written before the form opens, so the form starts with a resume id that doesn't
  // exist. The user must still be able to choose another resume and send the order.
  storage.set(`draft.tutorOrder-${tutorId}`, { customer: { submitCvId: 99 } })
  await app.tap('下一步')

  await app.at('pages/tutor/userOrder')
  await app.type('目标岗位', '造价员')
  await app.tap('目标行业')
  // The element is looked up at each call, because every list of options opens a new sheet.
  const sheet = () => document.querySelector('.van-action-sheet__content')
  sheet()!.scrollTop = 200
  await app.tap('房地产与建筑')
  // The first sheet has to be gone before the next one opens. Otherwise the selector could still
  // find the old sheet with its scroll position of 200.
  await expect.poll(sheet).toBeNull()
  await app.tap('工作年限')
  expect(sheet()!.scrollTop).toBe(0)
  await app.tap('在校生（含应届生）')
  await app.tap('中文简历')
  await app.tap('造价岗简历')
  // The form is prefilled with the user's name, so the first missing field is the WeChat account.
  await app.tap('去结算')
  await app.sees('请填写微信方便导师联系')
  await app.type('微信号', 'xiaohong')
  // The first attempt ends with a network error, so the user taps again. The count of one order
  // further down proves that the repeated request didn't create a second one.
  app.loseResponse('v2/save')
  await app.tap('去结算')
  await app.sees('简历里还没有内容')
  await app.tap('仍要发出')
  await app.sees('网络不给力')
  await app.tap('去结算')

  await app.at('pages/tutor/settlement')
  await app.sees('无需加急 2～4个工作日完成 在校生（含应届生）')
  await app.sees('-¥20')
  await app.tap('提交订单')
  await app.at('pages/user/member/payMember')
  await app.reload()
  // Back in the form, the price is the same: the coupon is reserved for this order.
  await app.tap('返回')
  await app.at('pages/tutor/settlement')
  await app.tap('返回')
  await app.at('pages/tutor/userOrder')
  await app.sees('¥184.3¥227百万补贴减¥22.7，优惠券减¥20')
  await app.tap('返回')
  await app.at('pages/tutor/chooseService')
  await app.sees('百万补贴减¥22.7，优惠券减¥20')
  await app.tap('下一步')
  await app.tap('去结算')
  await app.tap('提交订单')
  await app.tap('立即支付')
  await app.sees('导师看到订单就会开始')
  const mine = { userId: app.user.id }
  // The lost response, the reload on the payment page and the second submission all have to lead
  // to the same order.
  expect(store.records('tutorOrder').count(mine)).toBe(1)
  // These amounts are in hundredths of a yuan: 22700 - 2270 - 2000 for the coupon gives 18430.
  expect(
    orders.records
      .find(mine)
      .map(({ orderFee, subsidyFee, totalFee, status }) => [orderFee, subsidyFee, totalFee, status]),
  ).toEqual([[227_00, 22_70, 184_30, 1]])
  // One paid order produces a separate work record for each service.
  expect(tutorWork.records.find({ ...mine, tutorId }).map(({ serviceName }) => serviceName)).toEqual(['土木留还是走', '中文简历修改'])
  // The tutor gets the resume for every service, not only for the one that revises it.
  expect(tutorWork.records.find({ ...mine, submitCvId: 0 })).toEqual([])

  // The draft is deleted after the payment.
  await app.tap('完成')
  await app.at('pages/tutor/tutorDetails')

  // This meeting needs no wanted job, so the order doesn't contain it.
  await app.tap('土木留还是走')
  await app.tap('立即预约')
  await app.tap('去结算')
  await app.at('pages/tutor/settlement')
  // The user now has two orders, so the latest is taken. Its wanted job is empty, while the
  // details kept for the next form still contain 造价员: leaving a field out of an order must not
  // erase it.
  expect(store.records('tutorOrder').first(mine, { latestFirst: true })!.customer).toMatchObject({ userWechat: 'xiaohong', targetPosition: '' })
  expect(tutorSales.customerDetails(app.user)).toMatchObject({ workYear: 1, targetPosition: '造价员' })
})

it('standard services are ordered on one page, optionally from a tutor abroad', async () => {
  const app = await openApp('/pages/mentor-tutor/chooseServe?standard=true&serviceId=2', { as: student, given({ coupons, resumes }, user) {
    coupons.give(user!, voucher)
    resumes.create(user!, { basic: {}, sort: [], info: {} }, { resumeName: 'Audit', lang: 1 })
  } })
  await app.tap('职业规划')
  await app.tap('导师类型')
  await app.tap('海外导师 +¥200')
  // Career planning isn't available from tutors abroad, so the page explains the conflict. The
  // next tap on 职业规划 deselects it, and the message disappears.
  await app.sees('暂时没有海外导师做职业规划，请选择国内导师')
  await app.tap('职业规划')
  // The tutor abroad accounts for 200 of the 350, which leaves 150 for the service from the
  // address. The coupon then takes off 20.
  await app.sees('¥330¥350优惠券减¥20')
  await app.misses('暂时没有海外导师')
  // The user keeps the coupon for later.
  await app.tap('¥330¥350优惠券减¥20')
  // Tapping the coupon that is already selected deselects it. The full ¥350 is due, and the
  // checkout must respect this choice too instead of applying the coupon again.
  await app.tap('导师券')
  await app.tap('确定')
  await app.sees('¥350不使用优惠券')
  await app.tap('目标行业')
  await app.tap('专业服务')
  await app.type('目标岗位', '审计')
  await app.tap('英文简历')
  await app.tap('Audit')
  await app.tap('去结算')
  await app.sees('请选择英文简历修改时间')
  await app.tap('修改时间')
  await app.tap('2~4个工作日完成')
  await app.type('姓名', '小红')
  await app.type('微信号', 'xiaohong')
  await app.type('咨询导师的问题', '想去新加坡工作')
  await app.tap('去结算')
  await app.tap('仍要发出')
  await app.at('pages/mentor-tutor/orderDetails')
  await app.sees('海外导师￥200')
  await app.sees('不使用优惠券')
  await app.tap('支付')
  await app.tap('立即支付')
  await app.sees('导师看到订单就会开始')
  const { tutors, tutorWork } = app.services
  // The user only chose the type of tutor, never a person, so the order has to be assigned to a
  // tutor abroad by the time it is paid.
  expect(tutors.get(tutorWork.records.first({ userId: app.user.id })!.tutorId)!.tutorNameEn).toBe('Leo')
})

it('details that the user has deleted stay deleted after a reload', async () => {
  const earlier = { workYear: 3, targetIndustry: '互联网', targetPosition: '运营', targetPositionJd: '会写推送', ifInterdisciplinary: 1 } as const
  const app = await openApp('/pages/tutor/chooseService?tutorId=3', {
    as: student,
    // An earlier order is saved first, because the form takes its initial values from the details
    // of the last one.
    given({ tutorMarket, tutorSales }, user) {
      const { id: serviceId } = tutorMarket.offersOf({ id: 3 }).find(({ serviceName }) => serviceName === '面试辅导')!
      const customer = { ...noCustomer, userName: '小红', userPhone: student.tel!, userWechat: 'xiaohong', ...earlier }
      tutorSales.save(user!, { tutorId: 3, services: [{ ...noChoice, serviceId }], customer, shareUserId: 0 })
    },
  })
  await app.tap('面试辅导')
  await app.tap('下一步')
  await app.sees('会写推送')
  // An emptied field is a decision of the user. If the form treated it as missing, it would fill
  // in 运营 and 会写推送 again after the reload.
  await app.type('目标岗位', '')
  await app.type('岗位要求', '')
  await app.tap('跨专业求职')
  // The phone closes the app while the user looks something up in another one.
  await app.reload()
  await app.type('目标岗位', '会计')
  await app.reload()
  await app.tap('去结算')
  await app.at('pages/tutor/settlement')
  // The saved details must contain the empty text and the 0 as well, or the next form would bring
  // the deleted values back.
  expect(app.services.tutorSales.customerDetails(app.user)).toMatchObject({ targetPosition: '会计', targetPositionJd: '', ifInterdisciplinary: 0 })

  // Meanwhile the user looks at a service that needs no wanted job.
  await app.tap('返回')
  await app.tap('返回')
  // The first tap deselects 面试辅导 and the second selects a service without a wanted job. The job 会计
  // is hidden in between, but has to be there once 面试辅导 is selected again.
  await app.tap('面试辅导')
  await app.tap('群面小组实战')
  await app.tap('下一步')
  await app.tap('去结算')
  await app.at('pages/tutor/settlement')
  await app.tap('返回')
  await app.tap('返回')
  await app.tap('面试辅导')
  await app.tap('下一步')
  await app.sees('会计')
})

it('the chosen category stays after a reload', async () => {
  // This address starts with the category for questions, in which Ruth doesn't appear. After the
  // reload, the user's choice of 全部 has to win over the category from the route.
  const app = await openApp('/pages/tutor/chatHome')
  await app.sees('Vivian')
  await app.misses('Ruth')
  await app.tap('全部')
  await app.sees('Ruth')
  await app.reload()
  await app.sees('Ruth')
})

it('a service that is no longer offered can be replaced, and the order names the user who shared the link', async () => {
  const app = await openApp('/pages/tutor/chooseService?tutorId=1&userId=2', { as: student })
  const { store, tutorMarket } = app.services
  await app.tap('面试辅导')
  const meeting = tutorMarket.offersOf({ id: 1 }).find(({ serviceName }) => serviceName === '面试辅导')!
  // The date in the draft has passed.
  storage.set('draft.tutorOrder-1', {
    choices: { [`1-${meeting.id}`]: { ...noChoice, gmtReservation: '2026-01-05', reservationStart: '10:00' } },
  })
  await app.tap('下一步')
  // The form asks for a date again instead of showing or sending the one from the draft.
  await app.sees('希望哪天')
  await app.misses('2026.01.05')
  await app.type('姓名', '小红')
  await app.type('微信号', 'xiaohong')
  await app.type('目标岗位', '造价员')
  await app.tap('目标行业')
  await app.tap('房地产与建筑')
  // The offer disappears while the form is open, so only the attempt to order can reveal it.
  tutorMarket.offers.remove({ id: meeting.id })
  await app.tap('去结算')
  await app.sees('这项服务已经不提供了')
  tutorMarket.offers.insert({ ...meeting, serviceName: '面试演练', tutorServicePrice: 99 })
  await app.tap('重新选择')
  await app.tap('面试演练')
  await app.sees('¥99')
  await app.tap('下一步')
  // Tutors may have no description.
  app.services.tutors.records.update(1, { job: '' })
  await app.tap('去结算')
  // An empty description must not make the checkout treat the order as one without a tutor.
  await app.sees('提交订单')
  await app.misses('由平台安排导师')
  // Orders of tutors keep their fee in yuan, so 99 equals the price of the offer. Comparing with
  // an array of one element also proves that there is exactly one order.
  expect(store.records('tutorOrder').find({ userId: app.user.id })).toMatchObject([{ shareUserId: 2, orderFee: 99 }])
})

it('guests must log in to ask a question, and the order names the user who shared the link', async () => {
  const guest = await openApp('/pages/tutor/tutorDetails?tutorId=1')
  // Further evaluations are only loaded by a tap, since there is more content below.
  await guest.tap('查看更多')
  await guest.sees('没有更多数据')
  await guest.tap('图文咨询')
  await guest.tap('向TA提问')
  // Guests can read the profile and the evaluations, and are only asked to log in when they want
  // to write a question.
  await guest.at('pages/user/login/login')

  const app = await openApp('/pages/tutor/tutorDetails?tutorId=1&userId=1', { as: student })
  await app.tap('图文咨询')
  await app.tap('向TA提问')
  await app.type('我的问题', '两份录用通知怎么选？')
  // The short question has 10 characters and is refused. The longer one has 41 and passes the
  // minimum of 30.
  await app.tap('去结算')
  await app.sees('至少输入 30 字！')
  const question = '两份录用通知怎么选？一份在老家，工资低一点；一份在杭州，要经常加班，我更想去杭州。'
  await app.type('我的问题', question)
  // Meanwhile the tutor raises the price.
  const { offers } = app.services.tutorMarket
  const offer = offers.first({ tutorId: 1, serviceType: 2 })!
  offers.update(offer.id, { tutorServicePrice: 49 })
  // The first attempt only reports the new price. The user has to tap again, so nobody orders at a
  // price they haven't seen.
  await app.tap('去结算')
  await app.sees('价格有变化，请确认后再提交')
  await app.sees('¥49')
  await app.tap('去结算')
  // If the user returns to the tutor's page, the question is still there, and there is only one order.
  await app.at('pages/tutor/settlement')
  await app.tap('返回')
  await app.at('pages/tutor/userChatOrder')
  await app.tap('返回')
  await app.tap('向TA提问')
  await app.sees(question)
  // A user who goes back before the reply arrives isn't led to the checkout.
  const late = app.delayResponses('saveCharServiceOrder')
  await app.tap('去结算')
  // The request must have been sent before the user goes back. Otherwise the test would not cover
  // a reply that arrives on the wrong page.
  await expect.poll(() => late.length).toBe(1)
  await app.tap('返回')
  app.delayResponses('')
  late[0]()
  // This tap works only if the user is still on the tutor's page, so it proves that the late reply
  // didn't open the checkout.
  await app.tap('向TA提问')
  await app.tap('去结算')
  // The price changes again.
  await app.sees('提交订单')
  offers.update(offer.id, { tutorServicePrice: 59 })
  await app.tap('提交订单')
  await app.tap('重新下单')
  await app.sees('¥59')
  await app.tap('去结算')
  await app.tap('提交订单')
  await app.sees('立即支付')
  // The phone closes the app during the payment.
  await app.reload()
  await app.tap('立即支付')
  await app.sees('导师会在48小时内回答')
  await app.tap('返回')
  await app.at('pages/tutor/tutorDetails')
  await app.misses('已恢复上次未保存的内容')
  // After prices of 49 and 59, a late reply and several submissions, there is still one order, and
  // it has the last price that the user confirmed.
  expect(app.services.store.records('tutorOrder').find({ userId: app.user.id })).toMatchObject([{ serviceType: 2, shareUserId: 1, orderFee: 59 }])
})

it.each(['去结算', '提交订单'])('if the tutor leaves before %s, the question can be sent to another one', async (last) => {
  const question = '两份录用通知怎么选？一份在老家，工资低一点；一份在杭州，要经常加班，我更想去杭州。'
  const app = await openApp('/pages/tutor/userChatOrder?tutorId=1', { as: student })
  await app.type('我的问题', question)
  // The tutor leaves either while the form is open or one step later, at the checkout. Only the
  // second case needs this extra tap.
  if (last === '提交订单')
    await app.tap('去结算')
  await app.sees(last)
  app.services.tutors.records.update(1, { status: 4 })
  await app.tap(last)
  await app.sees('该导师暂不接单')
  await app.tap(last === '提交订单' ? '去看看' : '看看其他导师')
  await app.tap('Nora')
  // The way back differs: after the checkout, the user first has to open 图文咨询 on Nora's page. In
  // both cases the question moves to the new tutor, although it was written for another one.
  if (last === '提交订单')
    await app.tap('图文咨询')
  await app.tap('向TA提问')
  await app.sees(question)
})

it('a new question isn\'t deleted when the payment of the last one is confirmed late', async () => {
  const outTradeNo = '202631100000'
  const question = '两份录用通知怎么选？一份在老家，工资低一点；一份在杭州，要经常加班，我更想去杭州。'
  const app = await openApp('/pages/tutor/tutorDetails?tutorId=1', {
    as: student,
    // The order is already paid on the server, but the draft set below still holds its question
    // and number, as if the app had closed before it learned of the payment.
    given({ orders, tutorSales }, user) {
      const { id: goodsId } = tutorSales.ask(user!, { tutorId: 1, question, images: [], shareUserId: 0, outTradeNo })
      orders.pay(orders.create(user!, { orderType: orderTypes.tutorService, goodsId, outTradeNo }))
    },
  })
  storage.set('draft.tutorQuestion-1', { question, outTradeNo })
  const ask = globalThis.fetch
  let answer = () => {}
  const answered = new Promise<void>(done => answer = done)
  // Only the check of the payment is held back, until answer is called. All other requests go
  // through, so the user can type a new question in the meantime.
  globalThis.fetch = async (input, init) => {
    if (String(input).includes('checkServiceOrderIsPay'))
      await answered
    return ask(input, init)
  }
  await app.tap('图文咨询')
  await app.tap('向TA提问')
  await app.type('我的问题', '三方协议可以晚一点签吗？')
  answer()
  // The number disappears from the draft once the payment is confirmed. Waiting for this makes
  // sure that the last check runs after the cleanup, which may remove the old question but not the
  // new one.
  await vi.waitFor(() => expect(storage.get('draft.tutorQuestion-1')).not.toHaveProperty('outTradeNo'))
  await app.sees('三方协议可以晚一点签吗？')
})

it('an order that was cancelled on another device isn\'t shown as paid', async () => {
  const question = '两份录用通知怎么选？一份在老家，工资低一点；一份在杭州，要经常加班，我更想去杭州。'
  const app = await openApp('/pages/tutor/payorder?outTradeNo=202631100000', {
    as: student,
    // The question has a number, but no payment order is created for it, unlike in the test above.
    // The absence of an open order must not be taken as a payment.
    given: ({ tutorSales }, user) => tutorSales.ask(user!, { tutorId: 1, question, images: [], shareUserId: 0, outTradeNo: '202631100000' }),
  })
  await app.sees('订单已取消，请重新下单')
})

it('after a change of price, a new order for the same tutor is filled with the old details', async () => {
  const question = '两份录用通知怎么选？一份在老家，工资低一点；一份在杭州，要经常加班，我更想去杭州。'
  const app = await openApp('/pages/user/member/memberList?from=service', {
    as: student,
    given({ orders, resumes, tutorMarket, tutorSales }, user) {
      const resume = resumes.create(user!, { basic: {}, sort: [], info: {} }, { resumeName: '造价岗简历' })
      const [revision] = tutorMarket.offersOf({ id: 1 }).filter(({ serviceFixedId }) => serviceFixedId === 1)
      const customer = {
        ...noCustomer,
        userName: '小红',
        userPhone: student.tel!,
        userWechat: 'xiaohong',
        workYear: 1,
        targetIndustry: '互联网',
        targetPosition: '运营',
        remark: '想转行',
      }
      const unpaid = [
        tutorSales.ask(user!, { tutorId: 1, question, images: [], shareUserId: 0 }),
        tutorSales.save(user!, {
          tutorId: 1,
          services: [{ ...noChoice, serviceId: revision.id, userSubmitCvId: resume.id }],
          customer,
          shareUserId: 0,
        }),
      ]
      unpaid.forEach(({ id }) => orders.create(user!, { orderType: orderTypes.tutorService, goodsId: id }))
      // All prices of this tutor rise by 10 after both orders were made, so neither can be paid as
      // it is, and the list offers 重新下单 for each.
      for (const { id, tutorServicePrice, tutorServicePriceStep1 } of tutorMarket.offersOf({ id: 1 })) {
        tutorMarket.offers.update(id, {
          tutorServicePrice: tutorServicePrice + 10,
          tutorServicePriceStep1: tutorServicePriceStep1 + 10,
        })
      }
    },
  })
  await app.sees(question)
  await app.sees('2–4个工作日完成 · 在校生（含应届生）')
  await app.tap('重新下单')
  await app.at('pages/tutor/userChatOrder')
  await app.sees(question)
  await app.tap('返回')
  // The question has left the list, so the next 重新下单 belongs to the order for the resume.
  await app.misses(question)
  await app.tap('重新下单')
  await app.at('pages/tutor/userOrder')
  await app.sees('想转行')
  await app.sees('造价岗简历')
  // The old question is only meant for a new order with the same tutor. The form for a different
  // one has to start empty.
  const other = app.services.tutorMarket.offers.find({ serviceType: 2 }).find(({ tutorId }) => tutorId !== 1)!
  void openPage('/pages/tutor/userChatOrder', { tutorId: other.tutorId })
  await app.sees('这样问，答得更准')
  await app.misses(question)
})

it('a new tutor applies, is accepted by the staff, and offers a service', async () => {
  const app = await openApp('/pages/tutor/apply?formal=true', { as: student })
  const { desk, tutors } = app.services
  await app.tap('提交')
  await app.sees('请输入真实姓名')
  await app.type('真实姓名', '宋红')
  await app.type('英文名或昵称', '红姐')
  const job = '十年三甲医院护理经验，带过二十多名实习护士，擅长护士招聘面试和简历修改'
  await app.type('一句话描述', job)
  await app.tap('提交')
  await app.sees('您已完成导师信息登记')
  const queue = desk.queues.find(({ title }) => title === '导师登记')!
  const [matter] = queue.waiting()
  expect(matter).toMatchObject({ title: '宋红' })
  // Sending the form only creates a matter for the staff. The user becomes a tutor when it is
  // accepted.
  expect(tutors.of(app.user)).toBeUndefined()
  // After a rejection, the form is filled with the earlier data.
  queue.decide(matter.id, '不通过', '请填写真实姓名')
  void openPage('/pages/tutor/apply', { formal: 'true' })
  await app.sees('宋红')
  await app.type('真实姓名', '宋小红')
  await app.tap('提交')
  // The request may not have arrived yet. Until then, waiting()[0] is undefined and reading its id
  // throws, so waitFor tries again.
  await vi.waitFor(() => queue.decide(queue.waiting()[0].id, '通过', ''))
  expect(tutors.of(app.user)).toMatchObject({ tutorNameEn: '红姐' })
  // The profile contains the data of the application.
  void openPage('/pages/tutor/editInfo')
  await app.sees('想说的话')
  await app.sees(job)

  const teaching = await openApp('/pages/tutor/rate', {
    as: student,
    given: ({ tutors }, user) => tutors.add({ userId: user!.id, status: 1, tutorNameEn: '红姐' }),
  })
  await teaching.sees('新锐导师')
  await teaching.tap('上架新服务写好内容和价格，马上可以接单')
  // The content is deliberately chosen before the type. Two rounds don't suit an interview, which
  // is measured in minutes, so 上架 is refused, and the list then no longer offers rounds.
  await teaching.tap('内容')
  await teaching.tap('两轮')
  await teaching.tap('类型')
  await teaching.tap('面试辅导')
  await teaching.type('名称', '后厨面试演练')
  await teaching.type('价格（元）', '60')
  await teaching.type('学员得到什么', '照着餐厅的样子面一遍')
  await teaching.tap('上架')
  await teaching.sees('面试辅导请按“分钟”选择内容')
  await teaching.tap('内容')
  await teaching.misses('一轮')
  await teaching.tap('45分钟')
  await teaching.tap('上架')
  await teaching.at('pages/tutor/rate')
  // The new offer can be found at once by a part of its name, without a decision by the staff.
  expect(teaching.services.tutorMarket.search({ keyword: '后厨面试' }).tutors).toMatchObject([{ tutorNameEn: '红姐', minServicePrice: 60, ifDiscount: true }])
})

it('tutors who only teach lessons have no page, and keep their lessons when they also sell services', async () => {
  const app = await openApp('/pages/tutor/apply', { as: student })
  const { camps, desk, projectClasses, tutors } = app.services
  await app.sees('不会作为平台正式入驻导师对外公开展示和接受用户下单')
  await app.type('真实姓名', '宋红')
  await app.type('英文名或昵称', '红姐')
  await app.tap('提交')
  await app.at('pages/index/index')
  const queue = desk.queues.find(({ title }) => title === '导师登记')!
  // A function, because the test accepts two applications: first the one for lessons, then the one
  // for selling services.
  const accept = () => vi.waitFor(() => queue.decide(queue.waiting()[0].id, '通过', ''))
  await accept()
  // The camp refers to its tutor by name, so the link between the user and the group depends on
  // 红姐.
  camps.records.update(1, { tutorNames: ['红姐'] })
  const group = projectClasses.startingOn('camp-1', '2026-03-02')
  const leads = () => projectClasses.ledBy(app.user).some(({ id }) => id === group.id)
  expect([leads(), tutors.of(app.user)]).toEqual([true, undefined])

  void openPage('/pages/tutor/apply', { formal: 'true' })
  await app.sees('宋红')
  await app.type('英文名或昵称', '宋老师')
  await app.tap('提交')
  await app.sees('您已完成导师信息登记')
  // The second application has a new name and is still waiting. The user must go on leading the
  // group during this time, and also after the acceptance.
  expect(leads()).toBe(true)
  await accept()
  expect([leads(), tutors.of(app.user)]).toMatchObject([true, { tutorNameEn: '宋老师' }])
})

it.each(['chooseService', 'userOrder', 'userChatOrder'])('%s leads tutors to their own page, because they can\'t buy from themselves', async (page) => {
  const app = await openApp(`/pages/tutor/${page}?tutorId=1&services=1`, {
    as: student,
    // Tutor 1 is linked to the account of the buyer, so each address in the list would let the
    // user order from themselves.
    given: ({ tutors }, user) => tutors.records.update(1, { userId: user!.id }),
  })
  await app.at('pages/tutor/tutorDetails')
  await app.sees('分享我的主页')
})

it('a tutor can\'t use another tutor\'s name, and keeps their courses after a change of name', async () => {
  const app = await openApp('/pages/tutor/editInfo', {
    as: student,
    given: ({ tutors }, user) => tutors.records.update(1, { userId: user!.id }),
  })
  const { camps, courses } = app.services
  // The first number counts the courses found by the tutor's id, the second the camps that list
  // the new name.
  const taught = () => [courses.byTutor(1), camps.records.find().filter(({ tutorNames }) => tutorNames.includes('薇薇'))].map(({ length }) => length)
  expect(taught()).toEqual([1, 0])
  await app.type('昵称', 'Leo')
  await app.tap('保存')
  await app.sees('已经有导师用这个昵称，请换一个')
  await app.type('昵称', '薇薇')
  await app.tap('保存')
  // Camps store names, so the change has to reach them: two camps now list 薇薇, where none did
  // before. The course is found by id and stays at 1.
  await vi.waitFor(() => expect(taught()).toEqual([1, 2]))
})
