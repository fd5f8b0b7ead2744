// @vitest-environment node
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

it('the user crops a photo and a school badge for their resume', async () => {
  const { page, services, user, faults, site } = await openInBrowser('/pages/packageA/basic/editorPhoto', { as: { tel: '13800000000' } })
  // An empty resume has no name yet, so the page offers to fill it in.
  const { id } = services.resumes.create(user, emptySource(0))
  await page.goto(`${site}/pages/cv/home?cvId=${id}`)
  await page.getByText('填写姓名').click()
  await page.getByText('添加照片').waitFor()
  // Any PNG will do as a picture, so the head of the page serves as one.
  const buffer = await page.locator('.page-head').last().screenshot()

  async function choosePicture() {
    // The wait for the file dialog has to begin before the clicks that open it.
    const choice = page.waitForEvent('filechooser')
    await page.getByText('添加照片').click()
    await page.getByText('添加新照片').click()
    await (await choice).setFiles({ name: 'me.png', mimeType: 'image/png', buffer })
    await page.getByLabel('旋转').waitFor()
  }

  await choosePicture()
  // Going back must only close the cropping view and leave the user on the page with the basic
  // information.
  await page.goBack()
  await page.getByLabel('旋转').waitFor({ state: 'hidden' })
  await page.waitForURL(/editorBasicInfo/)

  await choosePicture()
  await page.getByLabel('旋转').click()
  await page.getByText('完成', { exact: true }).click()
  await page.getByText('更换照片').waitFor()

  // In a PNG, the width is stored in the four bytes from 16 on and the height in those from 20 on,
  // with the highest byte first.
  const sizeOf = (url: string) => {
    const png = services.files.read(services.files.find(url, user)!)
    return [png.readUInt32BE(16), png.readUInt32BE(20)]
  }
  // The wide picture has become an upright photo.
  expect(sizeOf(services.resumes.basic(id).headImg)).toEqual([512, 688])

  // An uploaded school badge isn't cropped, but the empty part of the frame around it is cut off.
  await page.goto(`${site}/pages/packageA/education/crestSet`)
  await page.getByText('武汉大学').click()
  const choice = page.waitForEvent('filechooser')
  await page.getByText('上传校徽').click()
  await (await choice).setFiles({ name: 'badge.png', mimeType: 'image/png', buffer })
  await page.getByLabel('旋转').waitFor()
  await page.getByText('完成', { exact: true }).last().click()
  await page.waitForURL(/cv\/home/)
  // The same picture keeps a flat shape as a badge, almost eight times as wide as high.
  expect(sizeOf(services.resumes.records.get(id)!.schoolBadge)).toEqual([660, 84])
  expect(faults).toEqual([])
})
