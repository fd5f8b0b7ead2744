// @vitest-environment node
import type { Page } from 'playwright-core'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

// Plays two conflicts: one in the long text, where the phone gives way, and one in the form, where
// the phone's input wins.
it('an editor that was left open doesn\'t overwrite changes from another device without asking', async () => {
  const { page: phone, services: { resumes, sessions }, user, faults, site } = await openInBrowser('/pages/index/index', { as: { tel: '13800000000' } })
  const { id: resumeId } = resumes.create(user, emptySource(0))
  const { id } = resumes.entries.insert({ section: 'project', resumeId, sort: 1, delFlag: 1, projectName: '校园二手书', projectDescription: '<p>卖出900本书</p>' })
  // Reads the entry anew at each call, so that polling notices a save.
  const stored = () => resumes.entries.get(id)!

  const other = await phone.context().browser()!.newContext({ viewport: { width: 1280, height: 800 } })
  await other.addInitScript(token => localStorage.setItem('velto.token', JSON.stringify(token)), sessions.start(user))
  const computer = await other.newPage()

  async function openEntry(page: Page) {
    await page.goto(`${site}/pages/cv/home?cvId=${resumeId}`)
    await page.getByText('校园二手书').first().click()
    await page.getByLabel('项目名称').waitFor()
  }
  // Waiting for the old text makes sure that the editor has loaded it before anything is typed.
  async function openText(page: Page) {
    await openEntry(page)
    await page.getByRole('button', { name: '项目内容' }).click()
    await page.locator('[contenteditable=true]').getByText('卖出900本书').waitFor()
  }
  const add = async (page: Page, text: string) => {
    await page.locator('[contenteditable=true]').click()
    await page.keyboard.press('Control+End')
    await page.keyboard.type(text)
  }
  const save = (page: Page) => page.getByRole('button', { name: '保存', exact: true }).click()

  // Leaving the editor by the back button also saves the text.
  await openText(phone)
  await add(phone, '，还')
  await openText(computer)
  await add(computer, '，捐出80本')
  await save(computer)
  // The computer's text must be stored before the phone leaves its editor, or there would be no
  // conflict to ask about.
  await expect.poll(() => stored().projectDescription).toContain('捐出80本')
  await phone.getByRole('button', { name: '返回' }).click()
  await phone.getByText('用别处改的').click()
  await phone.getByLabel('项目名称').waitFor()
  // The phone chose the version from elsewhere, so its own ，还 is dropped and not appended.
  expect(stored().projectDescription).toBe('<p>卖出900本书，捐出80本</p>')

  await openEntry(computer)
  await computer.getByLabel('项目名称').fill('旧书市集')
  await computer.getByLabel('担任角色').fill('发起人')
  await save(computer)
  await expect.poll(() => stored().projectName).toBe('旧书市集')
  // The phone's form was filled before the computer's second save, so the two now disagree about
  // the name.
  await phone.getByLabel('项目名称').fill('二手书市集')
  await save(phone)
  await phone.getByText('用这里写的').click()
  // The name comes from the phone, while 发起人 stays from the computer, because the phone didn't
  // edit that field.
  await expect.poll(() => stored()).toMatchObject({ projectName: '二手书市集', roleInProject: '发起人' })
  expect(faults).toEqual([])
})
