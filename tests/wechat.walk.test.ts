// @vitest-environment node
import type { Page } from 'playwright-core'
import { findSample } from '@domain/resumes/samples'
import { afterAll, expect, it } from 'vitest'
import { startGateways } from '../scripts/gateways'
import { people } from '../scripts/gateways/people'
import { walk } from './walk'
import { wechatCode } from './wechatCode'

/**
 * `walk` runs `bridge.js` from this address in its pages, and the server gets `WECHAT`, so both
 * sides use the same gateways.
 */
const { url: wechat, settings: { WECHAT }, close } = await startGateways()
afterAll(close)

/**
 * `walk` calls this after its server has started, because the system picks the port and the
 * address isn't known earlier.
 */
const settings = (address: string) => ({ address, wechat: WECHAT })

/** What stands on the card that friends would get now: where it leads, unless something else is asked for. */
const cardOf = (page: Page, field = 'link') =>
  page.evaluate(field => (globalThis as any).sharedCards?.updateAppMessageShareData?.[field], field)

it('whoever signs in inside WeChat comes back to what they wanted, and can pass it on as a card', async () => {
  // Without `as`, `walk` creates no user and puts no token into the storage, so this begins signed
  // out.
  const { page, services, site, faults } = await walk('/pages/index/index', { wechat, settings })
  await expect.poll(() => cardOf(page)).toBe(`${site}/pages/index/index`)
  await page.goto(`${site}/pages/recruitment/positionDetail?jobId=1`)
  await page.getByText('收藏').click()
  await page.getByText('微信登录').click()
  await page.getByText('同意并继续').click()
  await page.getByText('周知行').click()
  await page.getByText('绑定后也可以用手机号登录').waitFor()
  await page.goBack()
  await page.waitForURL(`${site}/pages/recruitment/positionDetail?jobId=1`)
  // 收藏 was tapped once, before signing in. The position is collected without a second tap.
  await expect.poll(() => services.jobs.collected.count(1)).toBe(1)
  await expect.poll(() => cardOf(page)).toBe(`${site}/pages/recruitment/positionDetailShare?jobId=1`)
  await page.goto(`${site}/pages/interview/interviewInfo?interviewId=5&from=myAnswerAndEdit`)
  await expect.poll(() => cardOf(page)).toBe(`${site}/pages/interview/interviewInfoShare?interviewId=5`)
  // `walk` collects uncaught errors and console errors of the page here. What a page logs after it
  // was left doesn't count, as its `console.error` is silenced on `pagehide`.
  expect(faults).toEqual([])
})

it('a resume that was passed on once doesn\'t go along with what is passed on later', async () => {
  const { page, services, user, site } = await walk('/pages/index/index', { as: { tel: '13800000000' }, wechat, settings })
  const { id, desId } = services.resumes.create(user, { ...findSample(785)! }, { resumeName: '产品实习' })
  const place = `${site}/pages/cv/downCvV3?resumeId=${id}`
  await page.goto(place)
  await expect.poll(() => cardOf(page)).toBe(place)
  await page.getByText('微信', { exact: true }).click()
  // The tap alone changes the card: it now leads to the resume by `desId`, and no longer to the
  // download page by `id`.
  await expect.poll(() => cardOf(page)).toBe(`${site}/pages/cv/shareCv?cvId=${desId}`)
  await page.getByText('请点击右上角').click()
  await page.getByText('邮箱').click()
  await page.waitForURL(/sendEmail/)
  await page.goBack()
  // Coming back must set the page's own card again, or the next friend would get the resume.
  await expect.poll(() => cardOf(page)).toBe(place)
})

it('friends see the picture of whatever has one, and otherwise the app\'s', async () => {
  const { page, services, site } = await walk('/pages/index/index', { wechat, settings })
  await expect.poll(() => cardOf(page, 'imgUrl')).toBe(`${site}/images/icon-180.png`)
  services.articles.records.update(1, { coverPic: 'cover.jpg' })
  await page.goto(`${site}/pages/pro-sch/details?id=1`)
  await expect.poll(() => cardOf(page, 'imgUrl')).toBe(`${site}/file/images/thumbnail/cover.jpg.jpg`)
  // WeChat knows no SVG, and a company may have no logo.
  for (const [companyLogo, picture] of [['sample/company1.svg', 'sample/company1.svg'], ['', 'company/1']]) {
    // Both rounds use the same company and position, so the second also shows that a removed logo
    // is noticed. The picture is then `company/1`, named after the company's id instead of a file.
    services.jobs.companies.update(1, { companyLogo })
    await page.goto(`${site}/pages/recruitment/positionDetail?jobId=1`)
    const address = `${site}/file/images/thumbnail/${picture}.jpg`
    await expect.poll(() => cardOf(page, 'imgUrl')).toBe(address)
    expect((await fetch(address)).headers.get('content-type')).toBe('image/jpeg')
  }
  // A whole class may follow a link behind one address.
  const shown = await Promise.all(Array.from({ length: 20 }, () => fetch(`${site}/file/images/thumbnail/company/2.jpg`)))
  // Keeps the refused responses instead of counting them, so that a failure shows what they were.
  expect(shown.filter(({ ok }) => !ok)).toEqual([])
  // An invitation says what it brings, and stays the inviter's.
  const invitation = `${site}/pages/school-friend/shareFriend?userId=friend`
  await page.goto(invitation)
  await expect.poll(() => cardOf(page, 'title')).toBe('简历会员限时领取，推荐你一个超好用的简历神器')
  // The link keeps `userId=friend`, although the visitor who would pass it on isn't signed in.
  expect(await cardOf(page)).toBe(invitation)
})

it('no link signs anybody in as whoever has sent it', async () => {
  // `as` has to be left out: with it `walk` would write a token at each page load, and the check
  // for null below would fail without any code.
  const { page, site } = await walk('/pages/user/login/login', { wechat, settings })
  const official = await (await fetch(`${site}/halvorin/app/common/checkIfShowWechatLogin`)).json()
  for (const path of ['login', 'bindPhone']) {
    // Each path gets a new code, so the second can't fail merely because its code was used before.
    const code = await wechatCode(official, people[0].openid)
    await page.goto(`${site}/pages/user/login/${path}?code=${code}&state=x`)
    await page.getByText('微信登录').waitFor()
    // Waiting for the login button gives the page time to act on the code before the storage is
    // read.
    expect(await page.evaluate(() => localStorage.getItem('velto.token'))).toBeNull()
  }
})
