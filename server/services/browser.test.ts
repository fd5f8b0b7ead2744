// @vitest-environment node
import { expect, it } from 'vitest'
import { startBrowser } from './browser'

it('draws text with the fonts that come along, whatever the machine has', async () => {
  const browser = await startBrowser()
  const page = await browser.newPage()
  await page.setContent('<span style="font-family: sans-serif">Velto</span>')
  const session = await page.context().newCDPSession(page)
  const { root } = await session.send('DOM.getDocument', { depth: -1 })
  await session.send('CSS.enable')
  const { nodeId } = await session.send('DOM.querySelector', { nodeId: root.nodeId, selector: 'span' })
  const { fonts } = await session.send('CSS.getPlatformFontsForNode', { nodeId })
  await browser.close()
  expect(fonts).toMatchObject([{ glyphCount: 5 }])
})
