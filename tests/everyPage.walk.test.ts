/*
 * Opens every route in a browser with example data, and collects what is wrong: another page than
 * expected, a message in place of content, an empty page, a broken accessibility rule or a script
 * error. Six tabs take their paths from one shared list. On each page stillness waits for the
 * network, look inspects the document from within, and tapByKey tries the kinds of controls that
 * are still untried. The findings are compared with an empty list only at the end, so one run
 * reports them all.
 */
import type { Page, Request } from 'playwright-core'
import type { Route } from '@/platform/routes'
import { setTimeout } from 'node:timers/promises'
import axe from 'axe-core'
import { expect, it } from 'vitest'
import { address } from '@/platform/address'
import { fillWithExamples } from './examples'
import { forgetNewer } from './olderBrowser'
import { walk } from './walk'

const tables = import.meta.glob<Route[]>('../src/pages/**/routes.ts', { eager: true, import: 'default' })
const routes = Object.values(tables).flat().map(({ path }) => path)

/** What shuts somebody out: controls without a name, pale text, controls in controls, headings that skip. */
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

/** Waits until a page has heard all that it asked for, and asks for nothing more. */
function stillness(tab: Page) {
  const open = new Set<Request>()
  let last = 0
  const end = (request: Request) => {
    open.delete(request)
    last = performance.now()
  }
  tab.on('request', request => open.add(request)).on('requestfinished', end).on('requestfailed', end)
  return async () => {
    // Checks every 15 ms whether no request is open and the last one ended at least 60 ms ago, so
    // that a request sent in reply to a response is waited for too. After ten seconds it gives up,
    // and a request that hangs can't block the test.
    for (
      const start = performance.now();
      performance.now() < start + 10_000 && (open.size || performance.now() < last + 60);
    )
      await setTimeout(15)
    // Drops requests that outlasted the ten seconds, as they would also hold up the wait on the
    // next page.
    open.clear()
  }
}

/** Looks at what is shown, inside the page. */
async function look({ paths, rules, mayBeEmpty }: { paths: string[], rules: string[], mayBeEmpty: boolean }) {
  // Brings animations to their end, so that colours and positions are judged in their final state.
  // Endless ones are left out, because finish throws an error for them.
  document
    .getAnimations()
    .filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    .forEach(one => one.finish())
  const page = document.querySelector<HTMLElement>('[data-page]')
  if (!page || !paths.includes(page.dataset.page!))
    return [`opens ${page?.dataset.page}`]
  // An alert counts on every page. The text of an empty list counts only where content is
  // expected, and only if it is visible, since an element that isn't rendered has no client rects.
  const refusal = page.querySelector('[role=alert] p') ?? (!mayBeEmpty && [...page.querySelectorAll('[data-empty] p')].find(one => one.getClientRects().length))
  if (refusal)
    return [`says “${refusal.textContent!.trim()}”`]
  const body = page.querySelector<HTMLElement>('.page-body')!
  // A page with hardly any text still passes if it has a picture, a drawing or a field.
  if (!mayBeEmpty && body.textContent!.trim().length < 2 && !body.querySelector('img, canvas, iframe, input, textarea, svg'))
    return ['shows nothing']
  // Notices pass, what is still loading has no headings yet, and a resume on its paper is a picture.
  const { violations } = await (globalThis as any).axe.run(
    { include: ['#app'], exclude: ['.notice', '.van-skeleton', '.resume-main'] },
    { runOnly: rules, resultTypes: ['violations'] },
  )
  // Gives one line for each broken rule, with only the first element concerned, cut to 150
  // characters.
  return violations.map(({ id, nodes }: any) => `${id}: ${nodes[0].html.slice(0, 150)}`) as string[]
}

/** Whoever uses keys taps each of these by Enter, and once. */
const kinds = [
  'button',
  '.van-cell[role=button]',
  '[role=switch]:not(button)',
  '[role=checkbox]:not(button)',
  '.van-radio',
  '.van-rate__item',
  '.card[role=button]',
]

async function tapByKey(tab: Page, kind: string) {
  const control = tab.locator(`[data-page] main :is(${kind})`).filter({ visible: true }).first()
  // Returning undefined tells the caller that nothing was tried, so the kind stays open for
  // another page.
  if (!await control.count())
    return
  await tab.evaluate(() => {
    Object.assign(globalThis, { taps: 0 })
    addEventListener('click', () => (globalThis as any).taps++, true)
  })
  // A native button turns Enter into a click by itself, while an element that only has the role
  // needs a key handler.
  await control.press('Enter')
  return tab.evaluate(() => (globalThis as any).taps as number)
}

it('every page shows something, and can be read and used by everyone', async () => {
  const { page, site, services, user, faults } = await walk('/', { as: { tel: '13800000000', nickName: '小红', ifLifeMember: 1 } })
  const { queryOf, storage, leadOn, empty } = fillWithExamples(services, user)
  const context = page.context()
  // Defines the global axe in each page that opens from now on, which look relies on.
  await context.addInitScript(axe.source)
  // Each page finds the phone as its examples say, whatever the other tabs do.
  await context.addInitScript((storage) => {
    // This listener is registered before those of the page, and so keeps changes to the shared
    // localStorage by other tabs from reaching them.
    addEventListener('storage', event => event.stopImmediatePropagation())
    sessionStorage.clear()
    // If several beginnings match the address, the later entry wins for a key that both contain.
    const kept = Object.assign({}, ...storage.filter(([start]) => location.pathname.startsWith(`/${start}`)).map(([, values]) => values))
    Object.entries(kept).forEach(([key, value]) => sessionStorage.setItem(`velto.${key}`, JSON.stringify(value)))
  }, storage)
  await context.addInitScript(forgetNewer)
  await page.close()

  const waiting = [...routes]
  const found: string[] = []
  const untried = new Set(kinds)
  await Promise.all(Array.from({ length: 6 }, async () => {
    const tab = await context.newPage()
    await tab.emulateMedia({ reducedMotion: 'reduce' })
    tab.on('pageerror', fault => found.push(`${tab.url().replace(site, '')} ${fault.message}`))
    const still = stillness(tab)
    // The path is taken without an await in between, so no two tabs get the same one. An empty
    // list gives undefined, which ends the loop.
    for (let path = waiting.shift(); path; path = waiting.shift()) {
      await tab.goto(site + address(path, queryOf(path)))
      await tab.locator('.page-frame, [role=alert]').first().waitFor()
      await still()
      // Where leadOn has an entry, the path must end on one of the pages named there, and else on
      // itself.
      const wanted = { paths: [leadOn[path] ?? path].flat(), rules, mayBeEmpty: empty.includes(path) }
      let faults = await tab.evaluate(look, wanted)
      // On a busy machine a page may still be on its way when nothing has stirred for a moment.
      for (let looks = 1; faults.length && looks < 5; looks++) {
        // Looks up to four more times, 1.5 seconds apart or more. Only the findings of the last
        // look are kept.
        await setTimeout(1500)
        await still()
        faults = await tab.evaluate(look, wanted)
      }
      found.push(...faults.map(fault => `${path} ${fault}`))
      for (const kind of untried) {
        const taps = await tapByKey(tab, kind)
        if (taps === undefined)
          continue
        // A kind is done once it has been tried, even if the number of taps was wrong.
        untried.delete(kind)
        if (taps !== 1)
          found.push(`${path} taps ${kind} ${taps} times`)
      }
    }
    await tab.close()
  }))
  expect(found.sort(), 'What a page needs to show something stands in tests/examples').toEqual([])
  expect(faults).toEqual([])
  // A kind that is left over was never tested, which would otherwise go unnoticed.
  expect([...untried], 'no page shows such a control').toEqual([])
}, 600_000)
