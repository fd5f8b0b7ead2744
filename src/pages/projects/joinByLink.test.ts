/*
 * Follows a join link from the sales queue through the outbox to the page that redeems it, first
 * as the student and then as a second user. The second half relies on the record that the first
 * half leaves behind.
 */
import { expect, it } from 'vitest'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

it('the link to a sold programme can be used by one user', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  void openPage('/pages/user/projectBinding', { projectId: 'guessed' })
  await app.sees('无效链接')
  app.services.desk.queues.find(({ title }) => title === '项目销售')!.decide(2, '发送加入链接', '13800000000')
  // The message wraps the link in other text, so the pattern takes everything from `/pages` up to
  // the next whitespace.
  const link = /\/pages\S+/.exec(app.services.outbox.lastTo('13800000000')!.text)![0]
  void openPage(link)
  await app.tap('立即加入')
  await app.sees('加入成功')
  await app.sees('您已成功加入“科研背景提升计划”')
  await app.reload()
  await app.sees('加入成功')
  expect(app.services.store.records('salesProduct').find()).toMatchObject([{ userId: app.user.id }])

  // After one user has joined, the link is invalid for others.
  storage.set('token', app.services.sessions.start(app.services.users.create({ tel: '13900000000' })))
  void openPage(link)
  await app.tap('立即加入')
  await app.sees('链接已失效')
  // Still exactly one record, owned by the first user, so the refused attempt changed nothing.
  expect(app.services.store.records('salesProduct').find()).toMatchObject([{ userId: app.user.id }])
})
