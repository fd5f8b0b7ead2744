/*
 * Tests the life of orders: paying, cancelling, refunds, links to products, access by others and
 * long lists. Orders are mostly created through the services in `given`, before the page opens,
 * and then handled through the list. In these tests status 0 is unpaid and 1 is paid. The tests
 * also cover the page of privileges, which depends on the kind of membership.
 */
import { orderTypes } from '@domain/money/orders'
import { basePrice } from '@domain/tutors/fees'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it, vi } from 'vitest'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'
import { resumePrivileges } from './privileges'

/**
 * The lifetime membership. It costs ¥96, which explains the ¥86 shown below with a coupon of ¥10.
 */
const lifetime = { orderType: 0, goodsId: 4 }

it('an unpaid order can be paid from the list, or cancelled, which releases its coupon', async () => {
  const app = await openApp('/pages/user/member/memberList', {
    as: student,
    given: ({ coupons, orders }, user) => {
      // Meets its own condition: the price of ¥96 is above the `fullAmount` of 30, so the coupon
      // can be attached to the order.
      const { id } = coupons.records.insert({
        userId: user!.id,
        name: '会员券',
        couponsType: 0,
        coupons: 10,
        fullAmount: 30,
        maxAmount: 0,
        applianceType: 1,
        gmtOverdue: '2999-01-01 00:00:00',
        status: 0,
      })
      orders.create(user!, { ...lifetime, couponsId: id })
    },
  })
  const { coupons, orders } = app.services
  await app.sees('待付款')
  await app.sees('¥86')
  await app.tap('取消订单')
  await app.tap('确定')
  await app.sees('已取消')
  await app.misses('立即付款')
  await app.sees('重新购买')
  // While the order was unpaid, it held the coupon. The cancellation must make it usable again.
  expect(coupons.usable(app.user)).toHaveLength(1)

  // Created behind the open list and without a coupon. Leaving and entering the list again makes
  // it load this order.
  orders.create(app.user, lifetime)
  await app.tap('返回')
  await app.tap('我的订单')
  await app.tap('立即付款')
  await app.tap('确认支付')
  await app.sees('支付成功')
  await app.tap('查看订单')
  await app.sees('已付款')
  // After looking at another tab, the new order is shown again.
  await app.tap('课程')
  await app.sees('还没有课程订单')
  // The cancelled order belongs to the same user, so the search by status 1 is needed to get the
  // number of the paid one.
  const { outTradeNo } = orders.records.first({ userId: app.user.id, status: 1 })!
  void openPage('/pages/user/member/paySuccess', { outTradeNo })
  await app.tap('查看订单')
  await app.at('pages/user/member/memberList')
  await app.sees('已付款')
  // The support chat begins with the order number.
  await app.tap('申请退款')
  // The chat is an iframe whose address appears after rendering, so it is polled.
  await vi.waitFor(() => expect(document.querySelector('iframe')?.src).toContain(outTradeNo))
  await app.tap('返回')
  await app.tap('返回')
  await app.at('pages/my/my')
  expect(app.services.users.get(app.user.id)!.ifLifeMember).toBe(1)
})

it('an order has buttons for each of its states', async () => {
  const app = await openApp('/pages/user/member/memberList', {
    as: student,
    given({ orders, orderRefunds, sales }, user) {
      // One label for each state that gets a link: 0 unpaid, 1 paid, -2 refunded. Seeing a label
      // on the page proves that `details` was asked with the right status.
      const labels: Record<number, string> = { '0': '改预约时间', '1': '进入服务', '-2': '另找导师' }
      // Registers a minimal product for this order type, with a price of ¥10. `grant` and `revoke`
      // do nothing, as only the order list matters here.
      sales.open(orderTypes.aiWriting, {
        product: goodsId => ({ goodsName: `第${goodsId}次`, fee: 10_00 }),
        grant: () => {},
        revoke: () => {},
        details: ({ status }) => ({ links: [{ name: labels[status], url: '/pages/my/my' }] }),
      })
      // Creates three orders, of which the second and third are paid. The third is then refunded,
      // so the list contains one order in each state.
      const [, , refunded] = [1, 2, 3]
        .map(goodsId => orders.create(user!, { orderType: orderTypes.aiWriting, goodsId }))
        .map(order => (order.goodsId > 1 ? orders.pay(order) : order))
      orderRefunds.refund(refunded, '导师已离职')
    },
  })
  for (const text of ['立即付款', '改预约时间', '进入服务', '退款原因：导师已离职'])
    await app.sees(text)
  // An order that was paid on another phone can't be cancelled, and the list is updated.
  const { orders } = app.services
  // Pays the order on the server while the page still shows it as unpaid. The button is therefore
  // still there, and the refusal has to come from the server.
  orders.pay(orders.records.first({ userId: app.user.id, status: 0 })!)
  await app.tap('取消订单')
  await app.tap('确定')
  await app.sees('只能取消未付款的订单')
  await app.misses('取消订单')
  await app.tap('另找导师')
  await app.at('pages/my/my')
})

it('an order links to its product, several services have prices, and a refunded call has no date', async () => {
  const app = await openApp('/pages/user/member/memberList?from=service', {
    as: student,
    given({ courses, orders, resumes, tutorMarket, tutorSales, tutors }, user) {
      const tutor = tutors.records.first({ tutorNameEn: 'Vivian' })!
      // Takes only the offers with a service type below 2, so that one order contains several
      // services.
      const offers = tutorMarket.offersOf(tutor).filter(({ serviceType }) => serviceType < 2)
      const { id: userSubmitCvId } = resumes.create(user!, emptySource(0))
      const { id: goodsId } = tutorSales.save(user!, {
        tutorId: tutor.id,
        services: offers.map(({ id }) => ({ ...noChoice, userSubmitCvId, serviceId: id, gmtReservation: '2999-03-01', reservationStart: '19:30' })),
        customer: { ...noCustomer, userName: '林小满', userPhone: '13800000001', userWechat: 'xiaoman', workYear: 1, targetIndustry: '互联网', targetPosition: '运营' },
        orderFee: offers.reduce((sum, offer) => sum + basePrice(offer), 0),
        shareUserId: 0,
      })
      orders.pay(orders.create(user!, { orderType: orderTypes.tutorService, goodsId }))
      orders.create(user!, { orderType: orderTypes.course, goodsId: courses.records.first()!.id })
    },
  })
  await app.sees('中文简历修改 ¥')
  await app.sees('预约时间：03-01 19:30')
  const { tutorWork } = app.services
  // Marks all services of the user as fully refunded, directly in the records. The list learns of
  // it only when it loads again, hence the change of tabs below.
  tutorWork.records.find({ userId: app.user.id }).forEach(({ id }) => tutorWork.records.update(id, { refundShare: 1 }))
  await app.tap('课程')
  await app.tap('导师服务')
  await app.misses('预约时间')
  await app.tap('课程')
  await app.tap(app.services.courses.records.first()!.courseName)
  await app.at('pages/course/webview')
})

it('users can\'t see or cancel the orders of others', async () => {
  // Declared outside so that `given` can hand over the id of an order that belongs to another
  // user.
  let id = 0
  const app = await openApp('/pages/user/member/memberList', {
    as: student,
    given: ({ orders, users }) => id = orders.create(users.create({}), lifetime).id,
  })
  await app.sees('还没有会员、点数或报告的订单')
  // Calls the server directly with the user's own valid token, because the page offers no button
  // for an order it doesn't show.
  const reply = await fetch(`${location.origin}/halvorin/app/member/cancleMyMemberOrder`, {
    method: 'POST',
    headers: { token: storage.get('token') },
    body: JSON.stringify({ id }),
  })
  // The reply is the same as for an unknown order, so it doesn't reveal that the id exists. The
  // order must also remain unpaid rather than cancelled.
  expect((await reply.json()).code).toBe(404)
  expect(app.services.orders.records.get(id)!.status).toBe(0)
})

it('privileges are shown as locked for some users, and lead to the store', async () => {
  // Counts the elements whose label ends with the words for unlocking by membership. The count is
  // compared only with zero, so the number of privileges may change.
  const locks = () => document.querySelectorAll('[aria-label$=会员解锁]').length
  // A membership with an end date still sees locks and a button to renew; a lifetime membership
  // sees neither.
  const cases = [[{ gmtEnd: '2999-01-01 00:00:00' }, true, '立即续费'], [{ ifLifeMember: 1 }, false, '']] as const
  for (const [fields, locked, button] of cases) {
    const app = await openApp(
      `/pages/user/member/cvMemberEquity?index=${resumePrivileges().findIndex(({ name }) => name === 'Word下载')}`,
      { as: { ...student, ...fields } },
    )
    await app.sees('把简历下载为Word文档')
    await expect.poll(() => locks() > 0).toBe(locked)
    if (button) {
      await app.tap(button)
      await app.at('pages/user/member/member')
    }
    else {
      // Searches for the shared beginning of the button texts, so neither buying nor renewing may
      // be offered.
      await app.misses('立即')
    }
  }
})

it('after returning to a long list of orders, all of them are still there', async () => {
  // Simulates a user who keeps scrolling to the end of the list.
  let scrolls = true
  // Replaces the browser's observer. Each `observe` call reports once, in a later task, and reads
  // `scrolls` only then, so switching the variable off also affects observers that are already
  // waiting.
  vi.stubGlobal('IntersectionObserver', class {
    constructor(private callback: (entries: { isIntersecting: boolean }[]) => void) {}
    observe = () => setTimeout(() => this.callback([{ isIntersecting: scrolls }]))
    disconnect() {}
  })
  const app = await openApp('/pages/user/member/memberList', {
    as: student,
    given: ({ orders }, user) => {
      // Removes the id, so that each copy is inserted as a record of its own. One original and the
      // copies 1 to 129 make 130 orders.
      const { id: _, ...order } = orders.create(user!, lifetime)
      for (let number = 1; number < 130; number++)
        orders.records.insert({ ...order, outTradeNo: `no${number}` })
    },
  })
  const shown = () => document.querySelectorAll('[data-page$=memberList] .card').length
  await vi.waitFor(() => expect(shown()).toBe(130))
  // From here on the end of the list is never reached. The orders after the return can't come from
  // scrolling again and must have been kept or restored.
  scrolls = false
  void openPage('/pages/my/contact')
  await app.at('pages/my/contact')
  await app.tap('返回')
  await app.at('pages/user/member/memberList')
  // Gives a late reload time to shorten the list. Without the pause, the count could be taken
  // before that happens.
  await new Promise(done => setTimeout(done, 300))
  expect(shown()).toBe(130)
  vi.unstubAllGlobals()
})
