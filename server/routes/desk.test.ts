// @vitest-environment node
import { orderTypes } from '@domain/money/orders'
import { expect, it } from 'vitest'
import { createServer } from '../app'

// Each row changes at most one thing about a local HTTP/1.1 request. `DESK_PASSWORD` must be unset
// when the tests start, as the desk reads it once on loading.
it.each([
  ['this machine', {}, {}, 200],
  ['a proxy that adds headers', { 'x-forwarded-for': '1.2.3.4' }, {}, 401],
  ['a proxy that only shows by HTTP/1.0', {}, { httpVersion: '1.0' }, 401],
  ['another machine', {}, { socket: { remoteAddress: '::ffff:192.168.0.7' } }, 401],
])('without a password the desk only opens on this machine: %s', async (_, headers, incoming, status) => {
  const { fetch } = createServer()
  const request = new Request('http://localhost/desk', { headers })
  expect((await fetch(request, { incoming: { httpVersion: '1.1', socket: { remoteAddress: '127.0.0.1' }, ...incoming } })).status).toBe(status)
})

// The messages hold 13.5 million characters together, so a first page below 300,000 can only show
// a small part of them.
it('the desk shows thousands of messages page by page, and each can be decided', async () => {
  const { fetch, services } = createServer()
  const messages = services.store.records('supportMessage')
  const long = '长'.repeat(1500)
  messages.insertAll(Array.from({ length: 9000 }, (_, index) => ({ content: `第${index + 1}条。${long}`, contact: '13800000000', answered: 0 })))
  const read = async (address: string, init?: RequestInit) => (await fetch(new Request(`http://localhost${address}`, init))).text()
  const first = await read('/desk')
  expect(first.length).toBeLessThan(300_000)
  const [, next] = /href="([^"]+)">下一页/.exec(first)!
  expect(await read(next)).toContain('第31条')
  const last = messages.first({}, { latestFirst: true })!.id
  // Without an `origin` equal to the desk's own address the CSRF check would refuse this. No
  // `read` is sent, so the comparison with the item's content hash is skipped.
  const decision = { method: 'POST', headers: { origin: 'http://localhost' }, body: new URLSearchParams({ choice: '已处理' }) }
  await read(`/desk/${encodeURIComponent('客服留言')}/${last}`, decision)
  expect(messages.get(last)!.answered).toBe(1)
})

it('a refusal needs a reason, a decision counts once, and an order number links to its refund', async () => {
  const { fetch, services: { desk, orders, store, users } } = createServer()
  const buyer = users.create({ tel: '13800000000', email: 'lin@qq.com' })
  const deviceNo = '1766000000000'
  // The order is created with the number from the device, and the message quotes that one. The
  // link must nevertheless show the `outTradeNo` that the paid order has.
  const wish = { orderType: orderTypes.course, goodsId: 1, outTradeNo: deviceNo }
  const { outTradeNo } = orders.pay(orders.create(buyer, wish))
  store.records('supportMessage').insert({ content: `${deviceNo} 想退款`, contact: '13800000000', answered: 0 })
  const read = async (address: string, init?: RequestInit) => (await fetch(new Request(`http://localhost${address}`, init))).text()
  const page = await read('/desk')
  const [, link] = new RegExp(`点编号可以退款：\n<a href="([^"]+)">订单编号${outTradeNo}`).exec(page)!
  expect(await read(link)).toContain(`value="${outTradeNo}"`)
  for (const searchText of ['+86 138-0000-0000', 'Lin@qq.com'])
    expect(await read(`/desk?${new URLSearchParams({ '订单编号、手机号或邮箱': searchText })}`), searchText).toContain(`\n编号${outTradeNo}`)

  const decided: string[] = []
  let details = '第一稿'
  desk.queues.push({
    title: '试',
    choices: ['通过', '不通过'],
    // Ignores the filter and offers the item until something is decided. `details` is read anew at
    // each call, so assigning to it changes the item's content hash.
    waiting: () => decided.length ? [] : [{ id: 1, title: '一件事', details }],
    decide: (_, choice, remark) => decided.push(choice + remark),
  })
  let shown = await read('/desk')
  // Posts the hash from the page shown last, then keeps the reply as the page for the next call.
  // So after a refusal the following decision carries the hash of the new text.
  async function decide(choice: string, remark: string) {
    const [, seen] = /一件事[\s\S]+?name="read" value="([^"]+)"/.exec(shown)!
    return shown = await read(`/desk/${encodeURIComponent('试')}/1`, {
      method: 'POST',
      headers: { origin: 'http://localhost' },
      body: new URLSearchParams({ choice, remark, read: seen }),
    })
  }
  // The item has changed while a reason was typed: the form shows the new text, and keeps the reason.
  details = '第二稿'
  expect(await decide('不通过', '照片看不清')).toMatch(/有了变化[\s\S]+第二稿[\s\S]+value="照片看不清"/)
  expect(await decide('不通过', ' ')).toContain('请写明原因')
  const latest = shown
  await decide('不通过', '照片看不清')
  // A successful decision answers with a redirect, which has no form to take a hash from. Going
  // back to the earlier page also plays a second tap on an old form.
  shown = latest
  expect(await decide('通过', '')).toContain('已经处理过了')
  // The outdated, the blank and the repeated attempt left nothing here. The full stop was added to
  // the reason by `asSentence`.
  expect(decided).toEqual(['不通过照片看不清。'])
})

// Twelve digits get a tab in front, a leading `=` gets an apostrophe, and a quote inside a cell is
// doubled.
it('initial passwords are exported as CSV that spreadsheets don\'t reinterpret', async () => {
  const { fetch, services: { schoolStudents, store } } = createServer()
  const { id: schoolId } = store.records('partnerSchool').first()!
  const { firstPwd } = schoolStudents.enrol({ schoolId, studentId: '999912345678', userName: '=1+1', className: '一"班' })
  const read = async (address: string) => (await fetch(new Request(`http://localhost${address}`))).text()
  const [, link] = /href="(\/desk\/[^"]+)" download/.exec(await read('/desk'))!
  expect(await read(link)).toContain(`"\t999912345678","'=1+1","一""班","${firstPwd}"`)
  // Where no waiting item with a table is found, `orNotFound` throws, and `onError` turns that
  // into an error page.
  expect(await read('/desk/%E9%80%80%E6%AC%BE/1')).toContain('不存在')
})
