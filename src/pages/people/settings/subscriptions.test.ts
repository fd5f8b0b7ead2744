/*
 * Drives the subscription settings page as a signed-in student and compares what its switches show
 * with the job info that the server holds. Each step builds on the state that the previous one
 * saved, so their order matters.
 */
import { expect, it } from 'vitest'
import { openApp, student } from '../../../../tests/kit'

it('switches show what the server has saved, and stay if the user cancels', async () => {
  const app = await openApp('/pages/user/set/subscribe', { as: student })
  const saved = () => app.services.users.jobInfo(app.user)
  await app.tap('校招资讯订阅')
  await app.sees('当前订阅行业：全部行业')
  await app.tap('接收校招资讯邮件推送')
  await expect.poll(() => saved()?.ifCampusPushEmail).toBe(0)
  await app.tap('校招资讯订阅')
  await app.tap('取消')
  expect(saved()).toMatchObject({ ifCampusPushEmail: 0, ifCampusPush: 1 })

  await app.tap('订阅行业设置')
  // All industries are selected at first, so this tap clears them and the next two leave just that
  // pair.
  await app.tap('全选')
  await app.tap('金融')
  await app.tap('消费品')
  await app.tap('确认')
  await app.sees('当前订阅行业：金融 消费品')
  expect(saved()?.followIndustry).toBe('3,7')

  // Invitations depend on the preferred job.
  await app.tap('岗位信息订阅')
  await app.tap('选好以后才能收到邀约')
  await app.type('搜索', '律师助理')
  await app.tap('律师助理')
  await app.tap('保存')
  await app.at('pages/user/set/subscribe')
  await app.misses('选好以后才能收到邀约')
  expect(app.services.messages.records.count({ userId: app.user.id })).toBe(1)
  await app.tap('岗位信息订阅')
  await app.misses('接收岗位邮件推送邀约')

  // The switch was turned off just before, so a failed save has to leave it off.
  app.disconnect()
  await app.tap('岗位信息订阅')
  await app.sees('网络不给力，请稍后再试')
  await app.misses('接收岗位邮件推送邀约')
})
