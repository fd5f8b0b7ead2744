import type { Browser, Page } from 'playwright-core'
import { execSync, spawn } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { startBrowser } from '../server/services/browser'

/** Prints the figures that users feel. Builds the app, and asks it as they do: through a browser and by requests. */
const PORT = '8199'
const site = `http://localhost:${PORT}`
const DATA = mkdtempSync(join(tmpdir(), 'bench-'))

execSync('npm run --silent build')
const server = spawn('node', ['dist/server/main.js'], { env: { ...process.env, PORT, DATA, LOOK: '1' }, stdio: 'ignore' })
const browser = await startBrowser()

async function bench(name: string, unit: string, measure: () => Promise<number>) {
  console.log(`${name.padEnd(58)} ${(await measure()).toFixed(1).padStart(8)} ${unit}`)
}

/** What a first visit loads until the page can be used, in compressed kB. */
async function firstLoad() {
  const names = new Set<string>()
  await visit(browser, '/', page => page.on('request', request => names.add(new URL(request.url()).pathname)))
  const files = readdirSync('dist/app/assets').filter(name => /\.(?:js|css)$/.test(name) && names.has(`/assets/${name}`) && !/^(?:fonts|\d00)-/.test(name))
  return files.reduce((sum, name) => sum + gzipSync(readFileSync(`dist/app/assets/${name}`)).length, 0) / 1000
}

/** Opens a page for the first time; answers ms until its tab bar stands. */
async function visit(browser: Browser, path: string, prepare: (page: Page) => unknown = () => {}) {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 } })
  const page = await context.newPage()
  await prepare(page)
  const start = performance.now()
  await page.goto(site + path)
  await page.locator('.tab-bar').waitFor()
  await page.locator('[data-page] .page-body > * > *').first().waitFor()
  const time = performance.now() - start
  await page.waitForLoadState('networkidle')
  await context.close()
  return time
}

async function slowly(page: Page) {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

async function requestsPerSecond(path: string) {
  const until = performance.now() + 2000
  let answered = 0
  await Promise.all(Array.from({ length: 16 }, async () => {
    while (performance.now() < until) {
      await (await fetch(site + path)).text()
      answered++
    }
  }))
  return answered / 2
}

try {
  while (!await fetch(site).catch(() => undefined))
    await new Promise(later => setTimeout(later, 100))

  await bench('First load, script and style, compressed', 'kB', firstLoad)
  await bench('Home tab shows', 'ms', () => visit(browser, '/'))
  await bench('Home tab shows on a phone four times slower', 'ms', () => visit(browser, '/', slowly))
  await bench('Requests answered', '/s', () => requestsPerSecond('/halvorin/app/common/getVeltoConfigInfo'))
}
finally {
  await browser.close()
  server.kill()
  rmSync(DATA, { recursive: true, force: true })
}
