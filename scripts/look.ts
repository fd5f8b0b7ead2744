/*
 * Takes a picture of a page of the running app, in a browser window the size of a phone. It can
 * sign in as a user first, then fills in fields, taps on texts and saves the picture. The steps
 * build on each other in this order, so all typing happens before the first tap, however the
 * options are arranged.
 */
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
// `fetch` only rejects if there is no connection, so a reply with an error status counts as a
// running server, too.
await fetch(site).catch(() => {
  console.error(`No server responds at ${site}: start \`npm run dev\` first.`)
  process.exit(1)
})

const browser = await startBrowser()
const browserPage = await browser.newPage({ viewport: { width: Number(values.width), height: 812 }, deviceScaleFactor: 2, locale: 'zh-CN', hasTouch: true })
// Warnings of the bundler about packages say nothing about the page.
browserPage.on(
  'console',
  entry =>
    ['error', 'warning'].includes(entry.type())
    && !entry.text().includes('externalized for browser')
    && console.log(entry.type(), entry.text()),
)
browserPage.on('pageerror', fault => console.log('fault', fault.message))

if (values.as) {
  // The session token, which only the development server provides.
  const token = await (await fetch(`${site}/look?as=${values.as}`)).text()
  // The script runs before those of the page, so it must be added before `goto` for the app to
  // start signed in.
  await browserPage.addInitScript((text) => {
    localStorage.setItem('velto.token', JSON.stringify(text))
    // Without this flag, a greeting for new promoters would cover the page 我的.
    localStorage.setItem('velto.ifGuideKol', 'true')
  }, token)
}
await browserPage.goto(site + page, { waitUntil: 'networkidle' })
await browserPage.waitForTimeout(Number(values.wait))
for (const entry of values.type) {
  const [label, text] = entry.split('=')
  await browserPage.getByPlaceholder(label).or(browserPage.getByLabel(label)).locator('visible=true').first().fill(text)
}
for (const text of values.tap) {
  // If several visible elements match, the last one in the document is tapped.
  await browserPage.getByText(text, { exact: true }).or(browserPage.getByLabel(text, { exact: true })).locator('visible=true').last().click()
  await browserPage.waitForTimeout(Number(values.wait))
}
await browserPage.waitForLoadState('networkidle')
// Otherwise, the picture might show text in fallback fonts.
await browserPage.evaluate(() => document.fonts.ready)

if (values.full) {
  // Pages scroll inside the app, so the window must be as high as their content.
  const height = await browserPage.evaluate(() => Math.max(812, ...[...document.querySelectorAll('.page-body')].map(body => body.scrollHeight + 120)))
  // Content of 1500 pixels gives a window of 1620; the height stays between 812 and 6000.
  await browserPage.setViewportSize({ width: Number(values.width), height: Math.min(height, 6000) })
  await browserPage.waitForTimeout(300)
}
await browserPage.screenshot({ path: picture })
console.log(`${browserPage.url()} → ${picture}`)
await browser.close()
