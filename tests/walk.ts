import type { User } from '@domain/records'
import type { Settings } from '@server/services'
import type { Browser, Page } from 'playwright-core'
import { serve } from '@hono/node-server'
import { createServer } from '@server/app'
import { startBrowser } from '@server/services/browser'
import { afterAll } from 'vitest'

let browser: Promise<Browser> | undefined
const closing: (() => unknown)[] = []

/** An Android phone has Chinese letters of its own: the app doesn't load a hundred files of them for each page. */
const userAgent = 'Mozilla/5.0 (Linux; Android 14; Phone) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/143.0.0.0 Mobile Safari/537.36'

afterAll(async () => {
  await Promise.all(closing.splice(0).map(close => close()))
  await (await browser)?.close()
  browser = undefined
})

interface Walked {
  as?: Partial<User>
  /** The stand-in for WeChat, in whose own browser the app is opened. */
  wechat?: string
  /** Of the server, whose address is known by then. */
  settings?: (site: string) => Settings
}

/** Opens the built app in a real browser at phone size, on a server of its own. */
export async function walk(path: string, { as, wechat, settings }: Walked = {}) {
  let app: ReturnType<typeof createServer>
  const { server, port } = await new Promise<{ server: ReturnType<typeof serve>, port: number }>((started) => {
    const server = serve({ fetch: (...asked) => app.fetch(...asked), port: 0, hostname: 'localhost' }, ({ port }) => started({ server, port }))
  })
  app = createServer(settings?.(`http://localhost:${port}`))
  const { services } = app
  server.on('upgrade', services.live.enter)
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
  // Requests that a page leaves behind are cut off: what it still says of them is no fault.
  await context.addInitScript(() => addEventListener('pagehide', () => console.error = () => {}))
  const page: Page = await context.newPage()
  const faults: string[] = []
  page.on('pageerror', fault => faults.push(fault.message))
  page.on('console', entry => entry.type() === 'error' && faults.push(entry.text()))
  await page.goto(`http://localhost:${port}${path}`)
  return { page, services, user: user!, faults, site: `http://localhost:${port}` }
}
