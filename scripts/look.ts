import { parseArgs } from 'node:util'
import { startBrowser } from '../server/services/browser'

const { values, positionals: [page = '/', picture = 'look.png'] } = parseArgs({
  allowPositionals: true,
  options: {
    as: { type: 'string' },
    tap: { type: 'string', multiple: true, default: [] },
    type: { type: 'string', multiple: true, default: [] },
    width: { type: 'string', default: '375' },
    full: { type: 'boolean', default: false },
    wait: { type: 'string', default: '600' },
  },
})

const site = `http://localhost:${process.env.PORT ?? 8080}`
await fetch(site).catch(() => {
  console.error(`Nothing answers at ${site}: start \`npm run dev\` first.`)
  process.exit(1)
})

const browser = await startBrowser()
const view = await browser.newPage({ viewport: { width: Number(values.width), height: 812 }, deviceScaleFactor: 2, locale: 'zh-CN', hasTouch: true })
// The bundler's remarks on packages say nothing about a page.
view.on(
  'console',
  entry =>
    ['error', 'warning'].includes(entry.type())
    && !entry.text().includes('externalized for browser')
    && console.log(entry.type(), entry.text()),
)
view.on('pageerror', fault => console.log('fault', fault.message))

if (values.as) {
  // Only the server that one develops with gives a login away like this.
  const token = await (await fetch(`${site}/look?as=${values.as}`)).text()
  await view.addInitScript((text) => {
    localStorage.setItem('velto.token', JSON.stringify(text))
    // 我的 greets new promoters once on each phone, and would hide behind that.
    localStorage.setItem('velto.ifGuideKol', 'true')
  }, token)
}
await view.goto(site + page, { waitUntil: 'networkidle' })
await view.waitForTimeout(Number(values.wait))
for (const entry of values.type) {
  const [label, text] = entry.split('=')
  await view.getByPlaceholder(label).or(view.getByLabel(label)).locator('visible=true').first().fill(text)
}
for (const text of values.tap) {
  await view.getByText(text, { exact: true }).or(view.getByLabel(text, { exact: true })).locator('visible=true').last().click()
  await view.waitForTimeout(Number(values.wait))
}
await view.waitForLoadState('networkidle')
await view.evaluate(() => document.fonts.ready)

if (values.full) {
  // The page scrolls inside the app: make the window as tall as what it holds.
  const height = await view.evaluate(() => Math.max(812, ...[...document.querySelectorAll('.page-body')].map(body => body.scrollHeight + 120)))
  await view.setViewportSize({ width: Number(values.width), height: Math.min(height, 6000) })
  await view.waitForTimeout(300)
}
await view.screenshot({ path: picture })
console.log(`${view.url()} → ${picture}`)
await browser.close()
