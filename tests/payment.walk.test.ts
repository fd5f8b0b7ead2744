// @vitest-environment node
import type { Page } from 'playwright-core'
import { findSample } from '@domain/resumes/samples'
import { channelsOf } from '@server/services/money/channels/settings'
import { afterAll, expect, it } from 'vitest'
import { startGateways } from '../scripts/gateways'
import { people } from '../scripts/gateways/people'
import { walk } from './walk'

/**
 * The gateways must run before `ways` is built, since its second entry holds their address.
 */
const gateways = await startGateways()
afterAll(gateways.close)

/**
 * Called with the address of the app's server as soon as that is known. `channelsOf` needs it as
 * `SITE`, next to the settings of the gateways.
 */
const settings = (address: string) => ({
  address,
  wechat: gateways.settings.WECHAT,
  channels: channelsOf({ ...gateways.settings, SITE: address }),
})

/** What somebody does from the cashier on. WeChat Pay opens its page only for those who come from a known site. */
const ways: [where: string, wechat: string | undefined, pay: (page: Page) => Promise<unknown>][] = [
  ['on the pages of the channels', undefined, async (page) => {
    await page.getByText('确认支付').click()
    await page.getByText('付款', { exact: true }).waitFor()
    // Going back without having paid is the point of this first part: the app can't know how the
    // payment ended and has to ask.
    await page.goBack()
    await page.getByText('请确认支付是否已完成').waitFor()
    await page.getByText('支付遇到问题重新支付').click()
    // Another channel than the preselected one is picked here, so one run passes through two of
    // them.
    await page.getByText('微信支付').click()
    await page.getByText('确认支付').click()
    await page.getByText('付款', { exact: true }).click()
  }],
  ['inside WeChat with another account than before', gateways.url, async (page) => {
    // Stands for whichever payment frame is there at the moment. After the first is canceled, the
    // same locator finds the next.
    const wechat = page.frameLocator('[src*="bridge/pay"]')
    await page.getByText('确认支付').click()
    await wechat.getByText('取消').click()
    // Between the two tries the account changes: from here on, requests to the gateways carry the
    // `openid` of the second entry in `people`.
    await page.context().addCookies([{ name: 'openid', value: people[1].openid, url: gateways.url }])
    await page.getByText('确认支付').click()
    await wechat.getByText('付款', { exact: true }).click()
  }],
]

it.each(ways)('whoever pays %s on the way to a Word document gets it then', async (_, wechat, pay) => {
  const { page, services, user, site, faults } = await walk('/pages/index/download', {
    as: { tel: '13800000000' },
    wechat,
    settings,
  })
  // Can't happen earlier, as both `services` and `user` come from `walk`. The name given here
  // returns in the name of the downloaded file.
  const { id } = services.resumes.create(user, { ...findSample(785)! }, { resumeName: '产品实习' })
  await page.goto(`${site}/pages/cv/downCvV3?resumeId=${id}`)
  await page.getByText('Word文档', { exact: true }).click()
  await page.getByText('升级会员').click()
  await page.getByText('立即开通').click()
  await pay(page)
  await page.getByText('支付成功').waitFor()
  // Leads from the cashier back to the download page, where the same button as before the payment
  // is clicked again.
  await page.getByRole('button', { name: '返回', exact: true }).click()
  // The browser fetches the file in any case: what the page fetched, too, would travel twice.
  const asked: string[] = []
  page.on('request', request => request.url().includes('.docx') && asked.push(request.method()))
  // Set up ahead of the click that causes the download, because an event that has already passed
  // isn't reported.
  const file = page.waitForEvent('download')
  await page.getByText('Word文档', { exact: true }).click()
  expect((await file).suggestedFilename()).toContain('产品实习')
  expect(asked).toEqual(['HEAD'])
  // Comes last, so that errors from the whole way are included.
  expect(faults).toEqual([])
})
