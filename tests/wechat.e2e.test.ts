// @vitest-environment node
import type { Page } from 'playwright-core'
import { findSample } from '@domain/resumes/samples'
import { afterAll, expect, it } from 'vitest'
import { startGateways } from '../scripts/gateways'
import { people } from '../scripts/gateways/wechatUsers'
import { openInBrowser } from './openInBrowser'
import { wechatCode } from './wechatCode'

/**
 * Started once while the tests are being loaded, and shared by all of them until `afterAll` closes
 * it.
 */
const { url: wechat, settings: { WECHAT }, close } = await startGateways()
afterAll(close)

const settings = (address: string) => ({ address, wechat: WECHAT })

/** A field of the card that WeChat would share now. By default its link. */
const cardOf = (page: Page, field = 'link') =>
  page.evaluate(field => (globalThis as any).sharedCards?.updateAppMessageShareData?.[field], field)

it('after signing in inside WeChat the user returns to the same page, which can be shared as a card', async () => {
  const { page, services, site, faults } = await openInBrowser('/pages/index/index', { wechat, settings })
  // A page may set its card some time after loading, so the value is polled. Until there is a
  // card, `cardOf` gives undefined.
  await expect.poll(() => cardOf(page)).toBe(`${site}/pages/index/index`)
  await page.goto(`${site}/pages/recruitment/positionDetail?jobId=1`)
  // Nobody is signed in yet, so this tap leads to the login. It isn't repeated afterwards: the
  // count of 1 below shows that the app completes it after signing in.
  await page.getByText('收藏').click()
  await page.getByText('微信登录').click()
  await page.getByText('同意并继续').click()
  await page.getByText('周知行').click()
  await page.getByText('绑定后也可以用手机号登录').waitFor()
  // Going back from the offer to bind a phone number must skip the login pages and end at the
  // position.
  await page.goBack()
  await page.waitForURL(`${site}/pages/recruitment/positionDetail?jobId=1`)
  await expect.poll(() => services.positions.collected.count(1)).toBe(1)
  await expect.poll(() => cardOf(page)).toBe(`${site}/pages/recruitment/positionDetailShare?jobId=1`)
  // The shared link has a path of its own. It keeps `interviewId` but drops `from`, which just
  // tells how this user got here.
  await page.goto(`${site}/pages/interview/interviewInfo?interviewId=5&from=myAnswerAndEdit`)
  await expect.poll(() => cardOf(page)).toBe(`${site}/pages/interview/interviewInfoShare?interviewId=5`)
  expect(faults).toEqual([])
})

it('after sharing a resume, the next card is that of the visible page again', async () => {
  const { page, services, user, site } = await openInBrowser('/pages/index/index', { as: { tel: '13800000000' }, wechat, settings })
  // The resume has two ids: its owner's download page uses `id`, and the shared link uses `desId`.
  const { id, desId } = services.resumes.create(user, { ...findSample(785)! }, { resumeName: '产品实习' })
  const downloadPage = `${site}/pages/cv/downCvV3?resumeId=${id}`
  await page.goto(downloadPage)
  await expect.poll(() => cardOf(page)).toBe(downloadPage)
  await page.getByText('微信', { exact: true }).click()
  await expect.poll(() => cardOf(page)).toBe(`${site}/pages/cv/shareCv?cvId=${desId}`)
  await page.getByText('请点击右上角').click()
  await page.getByText('邮箱').click()
  await page.waitForURL(/sendEmail/)
  await page.goBack()
  // If the card weren't set again on the way back, it would still lead to `shareCv`.
  await expect.poll(() => cardOf(page)).toBe(downloadPage)
})

it('a card shows the picture of its content, or else the logo of the app', async () => {
  const { page, services, site } = await openInBrowser('/pages/index/index', { wechat, settings })
  await expect.poll(() => cardOf(page, 'imgUrl')).toBe(`${site}/images/icon-180.png`)
  services.articles.records.update(1, { coverPic: 'cover.jpg' })
  await page.goto(`${site}/pages/pro-sch/details?id=1`)
  // The address adds `.jpg` to the whole file name, whatever its extension is, so `cover.jpg`
  // becomes `cover.jpg.jpg`.
  await expect.poll(() => cardOf(page, 'imgUrl')).toBe(`${site}/file/images/thumbnail/cover.jpg.jpg`)
  // Logos are converted, because WeChat doesn't support SVG. Companies without a logo get a generated one.
  for (const [companyLogo, picture] of [['sample/company1.svg', 'sample/company1.svg'], ['', 'company/1']]) {
    services.positions.companies.update(1, { companyLogo })
    await page.goto(`${site}/pages/recruitment/positionDetail?jobId=1`)
    const address = `${site}/file/images/thumbnail/${picture}.jpg`
    await expect.poll(() => cardOf(page, 'imgUrl')).toBe(address)
    // The address ends in `.jpg` for an SVG logo too, so the content type has to be checked on the
    // response itself.
    expect((await fetch(address)).headers.get('content-type')).toBe('image/jpeg')
  }
  // Many users may request a picture from the same IP address, such as a school class.
  const shown = await Promise.all(Array.from({ length: 20 }, () => fetch(`${site}/file/images/thumbnail/company/2.jpg`)))
  expect(shown.filter(({ ok }) => !ok)).toEqual([])
  // The card of an invitation describes the gift, and links to the user who invites.
  const invitation = `${site}/pages/school-friend/shareFriend?userId=friend`
  await page.goto(invitation)
  await expect.poll(() => cardOf(page, 'title')).toBe('简历会员限时领取，推荐你一个超好用的简历神器')
  expect(await cardOf(page)).toBe(invitation)
})

it('a link can\'t sign the user in to the account of its sender', async () => {
  const { page, site } = await openInBrowser('/pages/user/login/login', { wechat, settings })
  const official = await (await fetch(`${site}/halvorin/app/common/checkIfShowWechatLogin`)).json()
  // Both pages are opened with a `code` in the address. It belongs to an existing person, but
  // `state=x` comes from no login that was begun in this browser.
  for (const path of ['login', 'bindPhone']) {
    const code = await wechatCode(official, people[0].openid)
    await page.goto(`${site}/pages/user/login/${path}?code=${code}&state=x`)
    await page.getByText('微信登录').waitFor()
    // The login button is visible by now, so the page has offered a normal login instead of using
    // the code.
    expect(await page.evaluate(() => localStorage.getItem('velto.token'))).toBeNull()
  }
})
