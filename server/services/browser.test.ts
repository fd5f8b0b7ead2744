// @vitest-environment node
import { mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { startBrowser } from './browser'

it('draws text with the bundled fonts, whatever the machine has', async () => {
  const browser = await startBrowser()
  const page = await browser.newPage()
  await page.setContent('<span style="font-family: sans-serif">Velto</span>')
  const session = await page.context().newCDPSession(page)
  // Fetching the document also enables the DOM domain, which `CSS.enable` requires.
  const { root } = await session.send('DOM.getDocument', { depth: -1 })
  await session.send('CSS.enable')
  const { nodeId } = await session.send('DOM.querySelector', { nodeId: root.nodeId, selector: 'span' })
  const { fonts } = await session.send('CSS.getPlatformFontsForNode', { nodeId })
  await browser.close()
  // Exactly one font may appear, and it must draw all 5 letters of Velto.
  expect(fonts).toMatchObject([{ glyphCount: 5 }])
})

// Uses a cache of its own with a made-up version 1.0.0. Unpacking the fonts deletes every entry
// but the current version, even where an installed browser is started, so one folder remains.
it('removes an earlier version', async () => {
  const cache = mkdtempSync(join(tmpdir(), 'velto-browser-'))
  mkdirSync(join(cache, '1.0.0/chromium'), { recursive: true })
  await (await startBrowser(cache)).close()
  expect(readdirSync(cache)).toHaveLength(1)
  rmSync(cache, { recursive: true })
})
