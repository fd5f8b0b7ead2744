// @vitest-environment node
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

// Both tabs belong to one browser context, so they share the login and the localStorage. Each has
// its own entry open before the first one reloads and saves, so a mix-up between them would show
// in the stored entries.
it('two browser tabs edit different entries at the same time, even after a reload', async () => {
  const { page, services, user, site } = await openInBrowser('/pages/my/my', { as: { tel: '13800000000' } })
  const { resumes } = services
  const { id: resumeId } = resumes.create(user, { basic: {}, sort: [{ resumeModule: 'project', customModuleName: '项目经历', delFlag: 1 }], info: {} })
  const [near, far] = ['近处项目', '远方项目'].map((projectName, index) =>
    resumes.entries.insert({ resumeId, section: 'project', projectName, sort: index + 1, delFlag: 1 }))

  const other = await page.context().newPage()
  for (const [tab, name] of [[page, '近处项目'], [other, '远方项目']] as const) {
    await tab.goto(`${site}/pages/cv/home?cvId=${resumeId}`)
    await tab.getByLabel('编辑项目经历').click()
    await tab.getByText(name).locator('visible=true').click()
    await tab.waitForURL('**/pages/packageA/project/editDetail*')
  }
  // The other tab opened its editor last. After the reload this tab must still edit 近处项目, not the
  // entry that was opened most recently.
  await page.reload()
  await page.getByLabel('担任角色').fill('组长')
  await page.getByText('保存', { exact: true }).click()
  await page.getByText('保存成功').waitFor()

  expect(resumes.entries.get(near.id)).toMatchObject({ projectName: '近处项目', roleInProject: '组长' })
  expect(resumes.entries.get(far.id)).toMatchObject({ projectName: '远方项目' })
})
