// @vitest-environment node
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

it('the user creates a template with a picture of their school, and replaces the picture later', async () => {
  const { page, services, user } = await openInBrowser('/pages/packageA/mall/universityList?origin=mallList', { as: { tel: '13800000000' } })
  await page.getByText('没找到?').click()
  // A screenshot is a valid PNG, so the test needs no image file of its own.
  const buffer = await page.screenshot()

  async function crop(name: string) {
    // Listening starts before the tap, because the event could otherwise fire unnoticed.
    const choice = page.waitForEvent('filechooser')
    await page.getByText(name).click()
    await (await choice).setFiles({ name: 'campus.png', mimeType: 'image/png', buffer })
    await page.getByLabel('旋转').waitFor()
  }
  const finish = () => page.getByText('完成', { exact: true }).click()

  await page.getByPlaceholder('请输入高校名称').fill('云上学院')
  await page.getByPlaceholder('请输入校训').fill('求真 & 求实')
  await crop('点此添加图片')
  // Going back drops the picture, and the form must then accept the same file again.
  await page.goBack()
  await crop('点此添加图片')
  // The upload fails at first. The second tap on 完成 must succeed with the picture that is still
  // open, without choosing it again.
  await page.route('**/uploadUniversityBg', route => route.abort())
  await finish()
  await page.getByText('网络不给力').waitFor()
  await page.unroute('**/uploadUniversityBg')
  await finish()
  await page.getByText('生成模板').click()
  await page.getByRole('heading', { name: '云上学院' }).waitFor()
  // An earlier tap in the same place would count as a double tap.
  await page.waitForTimeout(400)
  await page.getByText('使用此模板').click()
  await page.getByText('更换简历背景').waitFor()

  const resume = () => services.resumes.exceptOnline(user)[0]
  // The `&` in the motto must be stored as it was typed, neither escaped nor cut off.
  await expect.poll(resume).toMatchObject({ schoolId: 0, universityMotto: '求真 & 求实', ifShowUniversityMotto: 1 })
  // Remembers the first picture, because the end of the test checks that the same resume has a
  // different one.
  const { id, universityTmplBg1 } = resume()
  expect(services.files.find(universityTmplBg1, user)).toBeTruthy()

  await crop('更换简历背景')
  await finish()
  await page.waitForURL(/cv\/home/)
  await page.reload()
  await page.getByText('更换简历背景').waitFor()
  await page.waitForLoadState('networkidle')
  expect(services.resumes.records.get(id)!.universityTmplBg1).not.toBe(universityTmplBg1)
})
