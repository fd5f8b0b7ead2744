/*
 * Drives the campus recruitment pages through the app by the texts a student sees, and asks the
 * campus service directly about the daily limit.
 */
import { expect, it } from 'vitest'
import { openApp, student } from '../../../../tests/kit'

it('the calendar can be filtered, and users who have reached the daily limit are offered a membership', async () => {
  const app = await openApp('/pages/recruitment/campus', { as: student })
  const { campus } = app.services
  await app.tap('城市')
  await app.tap('昆明')
  await app.at('pages/recruitment/campus')
  await app.misses('禾木科技春芽计划')
  await app.tap('筛选')
  await app.tap('央企')
  await app.tap('确定')
  await app.sees('筛选·1')
  // The filter has to outlive the page's own state: after the reload its count is still 1 and the
  // unmatched recruitment is still hidden.
  await app.reload()
  await app.sees('筛选·1')
  await app.misses('萤灯公益同行者招聘')
  await app.tap('澜川能源集团应届生招聘')
  await app.at('pages/recruitment/campusInfo')
  await app.tap('前往网申')
  await app.at('pages/recruitment/transfer')
  await app.sees('/employer.html')
  await app.tap('返回')
  await app.tap('在招职位')
  // The company's open position, with its tag 人才公寓 and its city.
  await app.sees('人才公寓昆明')
  // Repeated applications and future recruitments don't count towards the limit.
  const [open, coming] = [2, 3].map(ifDeadline => campus.find({ ifDeadline }))
  for (const id of [...coming.slice(0, 5), ...open.slice(0, 3)])
    campus.recordApplication(app.user, id)
  await app.tap('复制网址')
  await app.sees('复制')
  // open[0] was already recorded, so it may be opened again. open[4] is new and refused, as the
  // three recorded open ones used up the limit. coming[5] was never recorded and is still allowed,
  // because future recruitments aren't counted.
  expect([open[0], open[4], coming[5]].map(one => campus.mayApply(app.user, one))).toEqual([true, false, true])
})

it('the calendar\'s search says if positions only match roughly', async () => {
  const app = await openApp('/pages/recruitment/campus?jobType=1&searched=成都学校')
  await app.sees('没有完全符合的，先看看这些')
})

it('without sample offers, a link to one leads to the positions', async () => {
  const app = await openApp('/pages/recruitment/offer', { given: ({ store }) => store.records('offerInfo').remove({}) })
  await app.sees('还没有Offer喜讯')
  await app.tap('看看职位')
  await app.at('pages/recruitment/recommendPosition')
})
