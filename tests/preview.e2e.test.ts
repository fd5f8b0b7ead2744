// @vitest-environment node
import { findSample } from '@domain/resumes/samples'
import { extractText, getDocumentProxy } from 'unpdf'
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

/** A sample resume in which the work experience is repeated. */
function longResume(times: number) {
  const sample = findSample(785)!
  // `flatMap` joins the copies into one list: 2 gives the entries of the sample twice, 1 gives
  // them as they are.
  const practice = Array.from({ length: times }).flatMap(() => sample.info.practice!)
  return { ...sample, info: { ...sample.info, practice } }
}

it('one tap fits a resume on one page, a second tap changes nothing, and a much too long resume stays unchanged', async () => {
  const { page, services, user, faults, site } = await openInBrowser('/pages/cv/newCv', { as: { tel: '13800000000' } })
  const open = async (times: number) => {
    const { id } = services.resumes.create(user, longResume(times), { resumeName: '产品实习', pageMargins: 20 })
    await page.goto(`${site}/pages/cv/previewCvNew?resumeId=${id}`)
    return id
  }
  // Reads the record afresh at each call, so it shows what has been saved on the server, not what
  // the page displays.
  const spaces = (id: number) => {
    const { fontSize, lineHeight, moduleMargins, pageMargins } = services.resumes.records.get(id)!
    return [fontSize, lineHeight, moduleMargins, pageMargins]
  }
  // `offsetHeight` ignores transforms, so it gives the height of the paper itself even where the
  // screen shows it smaller.
  const height = () => page.locator('.resume-main').evaluate((paper: HTMLElement) => paper.offsetHeight)

  const id = await open(2)
  await page.getByRole('button', { name: '布局' }).click()
  // An A4 page is 297 mm high, which is about 1122.5 pixels at 96 per inch. So more than 1123
  // means more than one page.
  expect(await height()).toBeGreaterThan(1123)
  await page.getByText('一键一页').click()
  await page.getByText('已调整为一页').waitFor()
  expect(await height()).toBeLessThan(1123)
  // The values are saved some time after the page shows the result, hence the poll. The list holds
  // the values before fitting; the margin of 20 comes from `open`.
  await expect.poll(() => spaces(id)).not.toEqual([12, 14, 14, 20])
  const fitted = spaces(id)
  await page.getByText('一键一页').click()
  // Nothing on the page tells that a second tap has no effect, so a late save gets time to show
  // up.
  await page.waitForTimeout(600)
  expect(spaces(id)).toEqual(fitted)

  // Unlike `offsetHeight`, this includes transforms: it's the width on the screen, which a double
  // click enlarges from 375.
  const width = () => page.locator('.resume-main').evaluate(paper => paper.getBoundingClientRect().width)
  expect(await width()).toBe(375)
  await page.mouse.dblclick(180, 300)
  expect(await width()).toBeGreaterThan(800)

  // Letter is wider but lower than A4, so fitting on one doesn't prove that it fits on the other.
  for (const paper of ['A4', 'Letter'] as const) {
    const pdf = await services.printer.pdf(
      { resume: services.resumes.whole(services.resumes.records.get(id)!), basic: services.resumes.basic(id) },
      paper,
    )
    // The PDF library wants a plain `Uint8Array` and refuses the `Buffer` of Node.
    expect((await extractText(await getDocumentProxy(new Uint8Array(pdf)))).totalPages).toBe(1)
  }

  const endless = await open(9)
  // The introduction to the page is only shown once.
  await page.getByText('布局').click()
  await page.getByText('一键一页').click()
  await page.getByText('无法一页纸,内容太多').waitFor()
  await page.waitForTimeout(400)
  // The same values as before the tap: where fitting fails, no half-shrunk layout may be saved.
  expect(spaces(endless)).toEqual([12, 14, 14, 20])

  // Each card shows a whole page.
  await page.getByText('风格').click()
  // The cards must stay small although each contains a page more than 1000 pixels high.
  expect((await page.getByRole('radio', { name: '经典双线' }).boundingBox())!.height).toBeLessThan(200)
  expect(faults).toEqual([])
})

it('on a computer a shared resume can be scrolled by keyboard and mouse wheel, selected as text, and printed', async () => {
  const { page, services, user, site } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  // The shared page is opened by `desId`, the preview further down by `id`. Both show this resume.
  const { id, desId } = services.resumes.create(user, longResume(4))
  await page.setViewportSize({ width: 1280, height: 700 })
  await page.goto(`${site}/pages/cv/shareCv?cvId=${desId}`)
  const paper = page.locator('.resume-main').first()
  await paper.waitFor()
  const top = async () => (await paper.boundingBox())!.y
  const before = await top()
  await page.keyboard.press('End')
  await expect.poll(top).toBeLessThan(before - 700)
  // The wheel scrolls what lies under the mouse, here a point near the left edge of the window.
  await page.mouse.move(60, 400)
  // The page may still be scrolling down.
  await expect.poll(async () => {
    // Turned again at each look, since a single turn could be undone by scrolling that is still
    // going on.
    await page.mouse.wheel(0, -9999)
    return top()
  }).toBe(before)
  await paper.locator('li, p').first().dblclick()
  // 794 pixels are the 210 mm of A4. On a computer, a double click must not enlarge the paper.
  expect((await paper.boundingBox())!.width).toBe(794)
  const title = paper.locator('h2 span').first()
  const { x, y, width } = (await title.boundingBox())!
  // Begins 9 pixels to the left of the title, so that its first character is selected, too.
  await page.mouse.move(x - 9, y + 9)
  await page.mouse.down()
  await page.mouse.move(x + width, y + 9, { steps: 5 })
  await page.mouse.up()
  expect((await page.evaluate(() => getSelection()!.toString())).trim()).toBe(await title.textContent())
  const print = async () => extractText(await getDocumentProxy(new Uint8Array(await page.pdf())))
  const printed = await print()
  expect(printed.totalPages).toBeGreaterThan(1)
  await page.goto(`${site}/pages/cv/previewCvNew?resumeId=${id}`)
  await paper.waitFor()
  // Compares the number of pages and the text of each page, so both addresses must print alike.
  expect(await print()).toEqual(printed)
})

it('the layout of a resume stays the same in Android apps that enlarge all text', async () => {
  const { page, services, user, site } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  const { id } = services.resumes.create(user, longResume(2))
  // Loads the page anew at each call. Only therefore do the settings made between the two calls
  // take effect in the second.
  const height = async () => {
    await page.goto(`${site}/pages/cv/previewCvNew?resumeId=${id}`)
    return page.locator('.resume-main').first().evaluate((paper: HTMLElement) => paper.offsetHeight)
  }
  const normalHeight = await height()
  // Only mobile browsers enlarge text.
  const phone = await page.context().newCDPSession(page)
  await phone.send('Emulation.setDeviceMetricsOverride', { width: 375, height: 812, deviceScaleFactor: 1, mobile: true })
  // At the start of the script the document is still empty. The first change of its state comes
  // when the head is there to take the style.
  await page.addInitScript(() => document.addEventListener('readystatechange', () =>
    document.head.insertAdjacentHTML('beforeend', '<style>* { -webkit-text-size-adjust: 130% !important }</style>'), { once: true }))
  // Allows for rounding: 1500 and 1505 pass as the same layout, 1500 and 1506 don't.
  expect(Math.abs(await height() - normalHeight)).toBeLessThan(6)
})

it('a mouse click closes the full-screen picture of a resume', async () => {
  const { page, services, user, site } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  await page.goto(`${site}/pages/cv/downCv?resumeId=${services.resumes.create(user, longResume(1)).id}`)
  await page.getByAltText('简历预览').click()
  const large = page.locator('.van-image-preview')
  // The click goes to the middle of the picture, not to a button for closing.
  await large.click()
  await large.waitFor({ state: 'hidden' })
})
