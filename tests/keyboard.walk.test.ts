/*
 * Focuses the last field of the address form, shrinks the viewport to 330 pixels as a keyboard
 * would, and waits until the field ends above the foot of the page.
 */
import { expect, it } from 'vitest'
import { walk } from './walk'

it.each(['on top of the page, as on an iPhone', 'below a smaller page'])('a keyboard that comes %s leaves the field in sight', async (where) => {
  const { page } = await walk('/pages/user/set/addAddress', { as: { tel: '13800000000' } })
  const field = page.locator('.van-field textarea, .van-field input').last()
  await field.evaluate((one: HTMLElement) => one.focus({ preventScroll: true }))
  expect(await field.evaluate(one => Number.parseFloat(getComputedStyle(one).fontSize))).toBeGreaterThanOrEqual(16)
  // Keeps the reported window height at 812, so the app can't learn from `innerHeight` that space
  // was lost.
  if (where.startsWith('on top'))
    await page.evaluate(() => Object.defineProperty(globalThis, 'innerHeight', { value: 812 }))
  await page.setViewportSize({ width: 375, height: 330 })
  const foot = page.locator('.foot')
  await expect
    .poll(async () => (await field.boundingBox())!.y + (await field.boundingBox())!.height)
    .toBeLessThanOrEqual((await foot.boundingBox())!.y)
  expect((await foot.boundingBox())!.y).toBeLessThan(330)
})
