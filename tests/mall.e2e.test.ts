// @vitest-environment node
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

it('the list of templates keeps its scroll position, and more styles load by swiping', async () => {
  const { page, faults } = await openInBrowser('/pages/packageA/mall/tmplMallNoGeneral')
  const cards = page.locator('.mall-card')
  const body = page.locator('[data-page] .page-body')
  const scrollTop = () => body.evaluate(element => element.scrollTop)
  // Scrolls in steps, since further cards only appear as the end of the list comes near. Each call
  // waits until its card exists.
  await cards.nth(9).scrollIntoViewIfNeeded()
  await cards.nth(19).scrollIntoViewIfNeeded()
  await cards.nth(24).scrollIntoViewIfNeeded()
  const [before, name] = [await scrollTop(), await cards.nth(24).locator('h2').textContent()]
  expect(before).toBeGreaterThan(2000)
  // Clicks while the list is still scrolling.
  await cards.nth(24).evaluate((card: HTMLElement) => {
    // Scrolling and clicking in the same task leaves the browser no time for a scroll event in
    // between. The position to restore is therefore `before - 50`, not the last one that an event
    // reported.
    card.closest('.page-body')!.scrollTop -= 50
    card.click()
  })
  await page.getByRole('heading', { name: name!.trim() }).waitFor()
  await page.getByLabel('返回').last().click()
  await expect.poll(scrollTop).toBe(before - 50)
  expect(await cards.nth(24).locator('h2').textContent()).toBe(name)

  await page.getByRole('tab', { name: '风格' }).click()
  const slides = page.locator('li[aria-current]')
  // Each swipe to the last slide loads up to three more, and the thirteenth comes alone.
  for (const count of [3, 6, 9, 12, 13]) {
    await expect.poll(() => slides.count()).toBe(count)
    await slides.last().scrollIntoViewIfNeeded()
  }
  await expect.poll(() => slides.last().getAttribute('aria-current')).toBe('true')
  expect(faults).toEqual([])
})
