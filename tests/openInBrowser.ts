import type { User } from '@domain/records'
import type { Settings } from '@server/services'
import type { Browser, Page } from 'playwright-core'
import { serve } from '@hono/node-server'
import { createServer } from '@server/app'
import { startBrowser } from '@server/services/browser'
import { afterAll } from 'vitest'

let browser: Promise<Browser> | undefined
const closing: (() => unknown)[] = []

/**
 * The user agent of an Android phone. The app expects such a phone to have Chinese fonts. Otherwise it would load a
 * hundred font files for each page.
 */
const userAgent = 'Mozilla/5.0 (Linux; Android 14; Phone) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/143.0.0.0 Mobile Safari/537.36'

afterAll(async () => {
  await Promise.all(closing.splice(0).map(close => close()))
  await (await browser)?.close()
  browser = undefined
})

interface Options {
  /** The fields of a user, who is created and signed in. */
  as?: Partial<User>
  /** The address of the simulated WeChat, to open the app in WeChat's browser. */
  wechat?: string
  /** The settings of the server, which may depend on its address. */
  settings?: (site: string) => Settings
}

/** Opens the built app in a real browser at phone size, with its own server. `faults` collects errors of the page. */
export async function openInBrowser(path: string, { as, wechat, settings }: Options = {}) {
  let app: ReturnType<typeof createServer>
  const { server, port } = await new Promise<{ server: ReturnType<typeof serve>, port: number }>((started) => {
    const options = { fetch: (...args: Parameters<typeof app.fetch>) => app.fetch(...args), port: 0, hostname: 'localhost' }
    const server = serve(options, ({ port }) => started({ server, port }))
  })
  app = createServer(settings?.(`http://localhost:${port}`))
  const { services } = app
  server.on('upgrade', services.live.acceptConnection)
  closing.push(() => server.close(), () => services.printer.close())

  const context = await (await (browser ??= startBrowser())).newContext({
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    userAgent: wechat ? `${userAgent} MicroMessenger/8.0.50` : userAgent,
    locale: 'zh-CN',
  })
  if (wechat)
    await context.addInitScript(await (await fetch(`${wechat}/bridge.js`)).text())
  const user = as && services.users.create(as)
  if (user)
    await context.addInitScript(token => localStorage.setItem('velto.token', JSON.stringify(token)), services.sessions.start(user))
  // Leaving a page aborts its requests. The errors that it logs then don't count.
  await context.addInitScript(() => addEventListener('pagehide', () => console.error = () => {}))
  const page: Page = await context.newPage()
  const faults: string[] = []
  page.on('pageerror', error => faults.push(error.message))
  page.on('console', entry => entry.type() === 'error' && faults.push(entry.text()))
  await page.goto(`http://localhost:${port}${path}`)
  return { page, services, user: user!, faults, site: `http://localhost:${port}` }
}
