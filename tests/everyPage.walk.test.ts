import type { Page } from 'playwright-core'
import type { Route } from '@/platform/routes'
import axe from 'axe-core'
import { expect, it } from 'vitest'
import { walk } from './walk'

const tables = import.meta.glob<Route[]>('../src/pages/**/routes.ts', { eager: true, import: 'default' })
const routes = Object.values(tables).flat().map(({ path }) => path)

/** What shuts somebody out: controls without a name, pale text, controls in controls, headings that skip. */
const rules = ['button-name', 'link-name', 'label', 'image-alt', 'aria-required-children', 'nested-interactive', 'color-contrast', 'heading-order', 'landmark-one-main']

async function faultsOf(page: Page, path: string) {
  await page.goto(new URL(`/${path}`, page.url()).href)
  await page.locator('.page-frame, [role=alert]').first().waitFor()
  await page.waitForLoadState('networkidle')
  const found = await page.evaluate(async (rules) => {
    // Notices pass, and what is still loading has no headings yet.
    const { violations } = await (globalThis as any).axe.run({ include: ['#app'], exclude: ['.notice', '.van-skeleton'] }, { runOnly: rules, resultTypes: ['violations'] })
    return violations.map(({ id, nodes }: any) => `${id}: ${nodes[0].html.slice(0, 150)}`)
  }, rules)
  return found.map((fault: string) => `${path} ${fault}`)
}

it('every page can be read and used by everyone', async () => {
  const { page, site, faults } = await walk('/', { as: { tel: '13800000000', nickName: '小红', ifLifeMember: 1 } })
  const context = page.context()
  await context.addInitScript(axe.source)
  const waiting = [...routes]
  const found: string[] = []
  await Promise.all(Array.from({ length: 6 }, async () => {
    const tab = await context.newPage()
    await tab.emulateMedia({ reducedMotion: 'reduce' })
    tab.on('pageerror', fault => found.push(`${tab.url().replace(site, '')} ${fault.message}`))
    await tab.goto(site)
    for (let path = waiting.shift(); path; path = waiting.shift())
      found.push(...await faultsOf(tab, path))
    await tab.close()
  }))
  expect(found.sort()).toEqual([])
  expect(faults).toEqual([])
}, 300_000)
