// @vitest-environment node
import { expect, it } from 'vitest'
import { captchaPosition, codeTo } from './codes'
import { openInBrowser } from './openInBrowser'

it('signing in by a code survives a reload and a lost connection, and leads back to the page before', async () => {
  const { page, services } = await openInBrowser('/pages/packageA/mall/universityList')
  const tel = '13900001111'
  await page.getByText('验证码登录').click()
  await page.getByPlaceholder('请输入手机号').fill(tel)
  // An extra digit is ignored, and doesn't remove the last one.
  await page.getByPlaceholder('请输入手机号').press('Home')
  await page.keyboard.type('1')
  await page.getByText('获取验证码').click()
  await page.getByText('同意并继续').click()
  const slider = page.getByLabel('拖动滑块完成拼图')
  await slider.waitFor()
  await slider.fill(captchaPosition(services))
  await slider.press('Enter')
  await page.getByText('139****1111').waitFor()
  await expect.poll(() => services.outbox.lastTo(tel)).toBeTruthy()

  await page.reload()
  await page.getByText('139****1111').waitFor()
  await page.context().setOffline(true)
  await page.getByLabel('验证码', { exact: true }).fill(codeTo(tel, services))
  await page.getByText('网络不给力').waitFor()
  await page.context().setOffline(false)
  await page.getByRole('button', { name: '登录' }).click()

  await page.getByText('稍后完善').click()
  await page.getByText('放弃领取').click()
  await page.waitForURL('**/pages/packageA/mall/universityList')
  await page.getByText('北京大学').first().waitFor()
  // If the browser clears the app's storage, the login is restored by a cookie.
  await page.evaluate(() => localStorage.clear())
  await page.reload()
  await expect.poll(() => page.evaluate(() => !!localStorage.getItem('velto.token'))).toBe(true)
  await page.getByText('北京大学').first().waitFor()

  // The app has no previous page now. The browser's back button does the same as the back button of the page.
  await page.goBack()
  await page.waitForURL('**/pages/packageA/mall/tmplMall')
  await page.goBack()
  await page.waitForURL('**/pages/index/index')
})
