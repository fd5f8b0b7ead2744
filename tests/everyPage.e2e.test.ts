import type { Page, Request } from 'playwright-core'
import type { Route } from '@/platform/routes'
import { setTimeout } from 'node:timers/promises'
import axe from 'axe-core'
import { expect, it } from 'vitest'
import { address } from '@/platform/address'
import { fillWithExamples } from './examples'
import { removeNewFeatures } from './olderBrowser'
import { openInBrowser } from './openInBrowser'

const tables = import.meta.glob<Route[]>('../src/pages/**/routes.ts', { eager: true, import: 'default' })
const routes = Object.values(tables).flat().map(({ path }) => path)

/** The accessibility rules of axe that every page must meet. */
const rules = [
  'button-name',
  'link-name',
  'label',
  'image-alt',
  'aria-required-children',
  'nested-interactive',
  'color-contrast',
  'heading-order',
  'landmark-one-main',
  'aria-dialog-name',
  'definition-list',
]

/** Returns a function that waits until a page has no running requests, and sends no new ones. */
function untilNetworkIdle(tab: Page) {
  const running = new Set<Request>()
  let lastEnd = 0
  const end = (request: Request) => {
    running.delete(request)
    lastEnd = performance.now()
  }
  tab.on('request', request => running.add(request)).on('requestfinished', end).on('requestfailed', end)
  return async () => {
    for (
      const start = performance.now();
      performance.now() < start + 10_000 && (running.size || performance.now() < lastEnd + 60);
    )
      await setTimeout(15)
    running.clear()
  }
}

/** Runs within the page, and returns its problems. */
async function findProblems({ paths, rules, mayBeEmpty }: { paths: string[], rules: string[], mayBeEmpty: boolean }) {
  document
    .getAnimations()
    .filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    .forEach(animation => animation.finish())
  const page = document.querySelector<HTMLElement>('[data-page]')
  if (!page || !paths.includes(page.dataset.page!))
    return [`opens ${page?.dataset.page}`]
  const message = page.querySelector('[role=alert] p')
    ?? (!mayBeEmpty && [...page.querySelectorAll('[data-empty] p')].find(text => text.getClientRects().length))
  if (message)
    return [`says “${message.textContent!.trim()}”`]
  const body = page.querySelector<HTMLElement>('.page-body')!
  if (!mayBeEmpty && body.textContent!.trim().length < 2 && !body.querySelector('img, canvas, iframe, input, textarea, svg'))
    return ['shows nothing']
  // Notices disappear by themselves, placeholders have no headings, and a resume counts as a picture.
  const { violations } = await (globalThis as any).axe.run(
    { include: ['#app'], exclude: ['.notice', '.van-skeleton', '.resume-main'] },
    { runOnly: rules, resultTypes: ['violations'] },
  )
  return violations.map(({ id, nodes }: any) => `${id}: ${nodes[0].html.slice(0, 150)}`) as string[]
}

/** Kinds of controls. Enter must click each of them exactly once. */
const kinds = [
  'button',
  '.van-cell[role=button]',
  '[role=switch]:not(button)',
  '[role=checkbox]:not(button)',
  '.van-radio',
  '.van-rate__item',
  '.card[role=button]',
]

/** Presses Enter on the first such control. Returns the number of clicks, or undefined if the page has none. */
async function countClicks(tab: Page, kind: string) {
  const control = tab.locator(`[data-page] main :is(${kind})`).filter({ visible: true }).first()
  if (!await control.count())
    return
  await tab.evaluate(() => {
    const counter = globalThis as any
    // Several kinds may be tested on the same page, which must not count each click several times.
    if (counter.taps === undefined)
      addEventListener('click', () => counter.taps++, true)
    counter.taps = 0
  })
  await control.press('Enter')
  return tab.evaluate(() => (globalThis as any).taps as number)
}

it('every page has content and is accessible, also in older browsers', async () => {
  const { page, site, services, user, faults } = await openInBrowser('/', { as: { tel: '13800000000', nickName: '小红', ifLifeMember: 1 } })
  const { queryOf, storage, redirects, empty } = fillWithExamples(services, user)
  const context = page.context()
  await context.addInitScript(axe.source)
  // Each page gets the stored data that its example defines. Changes by the other tabs are ignored.
  await context.addInitScript((storage) => {
    addEventListener('storage', event => event.stopImmediatePropagation())
    sessionStorage.clear()
    const stored = Object.assign({}, ...storage.filter(([start]) => location.pathname.startsWith(`/${start}`)).map(([, values]) => values))
    Object.entries(stored).forEach(([key, value]) => sessionStorage.setItem(`velto.${key}`, JSON.stringify(value)))
  }, storage)
  await context.addInitScript(removeNewFeatures)
  await page.close()

  const remaining = [...routes]
  const problems: string[] = []
  const untestedKinds = new Set(kinds)
  await Promise.all(Array.from({ length: 6 }, async () => {
    const tab = await context.newPage()
    await tab.emulateMedia({ reducedMotion: 'reduce' })
    tab.on('pageerror', error => problems.push(`${tab.url().replace(site, '')} ${error.message}`))
    const networkIdle = untilNetworkIdle(tab)
    for (let path = remaining.shift(); path; path = remaining.shift()) {
      await tab.goto(site + address(path, queryOf(path)))
      await tab.locator('.page-frame, [role=alert]').first().waitFor()
      await networkIdle()
      const expected = { paths: [redirects[path] ?? path].flat(), rules, mayBeEmpty: empty.includes(path) }
      let found = await tab.evaluate(findProblems, expected)
      // On a busy machine a page may still be loading although there are no requests for a moment.
      for (let tries = 1; found.length && tries < 5; tries++) {
        await setTimeout(1500)
        await networkIdle()
        found = await tab.evaluate(findProblems, expected)
      }
      problems.push(...found.map(problem => `${path} ${problem}`))
      for (const kind of untestedKinds) {
        const clicks = await countClicks(tab, kind)
        if (clicks === undefined)
          continue
        untestedKinds.delete(kind)
        if (clicks !== 1)
          problems.push(`${path} clicks ${kind} ${clicks} times`)
      }
    }
    await tab.close()
  }))
  expect(problems.sort(), 'tests/examples provides the content that a page needs').toEqual([])
  expect(faults).toEqual([])
  expect([...untestedKinds], 'no page has such a control').toEqual([])
}, 600_000)
