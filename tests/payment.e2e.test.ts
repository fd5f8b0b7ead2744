// @vitest-environment node
import type { Page } from 'playwright-core'
import { findSample } from '@domain/resumes/samples'
import { channelsOf } from '@server/services/money/channels/settings'
import { afterAll, expect, it } from 'vitest'
import { startGateways } from '../scripts/gateways'
import { people } from '../scripts/gateways/wechatUsers'
import { openInBrowser } from './openInBrowser'

/**
 * Awaited at the top level, because `cases` below already needs `gateways.url` when the tests are
 * defined.
 */
const gateways = await startGateways()
afterAll(gateways.close)

/**
 * The address is only known once the server listens on its free port, so `openInBrowser` calls
 * this with it. The channels get the same address as `SITE`.
 */
const settings = (address: string) => ({
  address,
  wechat: gateways.settings.WECHAT,
  channels: channelsOf({ ...gateways.settings, SITE: address }),
})

/** The steps that begin at the cashier. WeChat Pay only opens its page if the referrer is a known site. */
const cases: [where: string, wechat: string | undefined, pay: (page: Page) => Promise<unknown>][] = [
  ['on the pages of the channels', undefined, async (page) => {
    await page.getByText('确认支付').click()
    await page.getByText('付款', { exact: true }).waitFor()
    // Leaves the page of the first channel without paying. Back in the app, the user is asked
    // whether the payment is done, and chooses to pay again.
    await page.goBack()
    await page.getByText('请确认支付是否已完成').waitFor()
    await page.getByText('支付遇到问题重新支付').click()
    // The second try goes through WeChat Pay, and this time the payment is made.
    await page.getByText('微信支付').click()
    await page.getByText('确认支付').click()
    await page.getByText('付款', { exact: true }).click()
  }],
  ['inside WeChat after switching the account', gateways.url, async (page) => {
    // A frame locator looks for its frame anew at each use, so this one serves both the canceled
    // and the second payment.
    const wechat = page.frameLocator('[src*="bridge/pay"]')
    await page.getByText('确认支付').click()
    await wechat.getByText('取消').click()
    // The simulated WeChat now sees another `openid` than during the canceled payment. The cookie
    // belongs to the address of the gateways, not to that of the app.
    await page.context().addCookies([{ name: 'openid', value: people[1].openid, url: gateways.url }])
    await page.getByText('确认支付').click()
    await wechat.getByText('付款', { exact: true }).click()
  }],
]

it.each(cases)('after paying %s the user can download the Word file', async (_, wechat, pay) => {
  const { page, services, user, site, faults } = await openInBrowser('/pages/index/download', {
    as: { tel: '13800000000' },
    wechat,
    settings,
  })
  // The resume needs the user that `openInBrowser` has created. That's why a first page is opened
  // before the one for this resume.
  const { id } = services.resumes.create(user, { ...findSample(785)! }, { resumeName: '产品实习' })
  await page.goto(`${site}/pages/cv/downCvV3?resumeId=${id}`)
  await page.getByText('Word文档', { exact: true }).click()
  await page.getByText('升级会员').click()
  await page.getByText('立即开通').click()
  await pay(page)
  await page.getByText('支付成功').waitFor()
  await page.getByRole('button', { name: '返回', exact: true }).click()
  // The browser downloads the file. The app itself must only send a HEAD request.
  const methods: string[] = []
  // Listens only from here on, so that requests before the payment don't count.
  page.on('request', request => request.url().includes('.docx') && methods.push(request.method()))
  // The wait must begin before the click, or a quick download could be missed.
  const file = page.waitForEvent('download')
  await page.getByText('Word文档', { exact: true }).click()
  expect((await file).suggestedFilename()).toContain('产品实习')
  expect(methods).toEqual(['HEAD'])
  expect(faults).toEqual([])
})
