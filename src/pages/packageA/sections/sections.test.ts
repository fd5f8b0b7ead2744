/*
 * Tests editing the sections of a resume that starts out empty. A helper creates the resume on the
 * server, and the test then works through the pages, cuts the connection and finally compares the
 * stored entry.
 */
import type { SectionKey } from '@domain/sections'
import { emptySource } from '@server/services/resumes'
import { expect, it } from 'vitest'
import { openSection } from '@/common/editSession'
import { closeAndBack } from '@/platform/pages'
import { openApp, student } from '../../../../tests/kit'

/**
 * The id is set while openApp prepares the data, so it is known by the time the helper returns.
 * stored() reads the server's records anew at each call and therefore shows what has really been
 * saved.
 */
async function openEmptyResume(lang: 0 | 1 = 0) {
  let id = 0
  const app = await openApp('/pages/my/my', { as: student, given: ({ resumes }, user) => id = resumes.create(user!, emptySource(lang), { lang }).id })
  const stored = () => app.services.resumes.whole(app.services.resumes.records.get(id)!)
  const open = (section: SectionKey, options = {}) => void openSection(stored(), stored().sort.find(row => row.resumeModule === section)!, options)
  return { ...app, id, stored, open, list: (section: SectionKey) => stored().info[0][section] }
}

it('a newcomer writes an internship, loses the connection while saving, and loses nothing', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.sees('还没有实习工作经历')
  await app.tap('添加经历')
  await app.tap('保存')
  await app.sees('请完善经历信息')
  await app.type('公司全称', '星河科技')
  await app.tap('结束时间')
  await app.tap('至今')
  await app.tap('确认')

  // The save fails from here on, and the editor has to stay open with its input.
  app.lose()
  await app.tap('保存')
  await app.sees('网络不给力')
  await app.at('pages/packageA/practice/editDetail')
  // This isn't awaited, because the question that it raises is answered below.
  void closeAndBack()
  await app.sees('还没有保存成功')
  await app.tap('先离开')
  await app.at('pages/packageA/practice/editModule')

  // With the connection back, a new entry starts from the input that was left behind.
  app.lose(false)
  await app.tap('添加经历')
  await app.sees('已恢复上次未保存的内容')
  await app.sees('星河科技')
  await app.tap('工作内容')
  await app.tap('使用案例')
  await app.sees('已使用')
  // The first save returns the text to the entry, and only the second one, on the entry's own
  // page, leads back to the list.
  await app.tap('保存')
  await app.at('pages/packageA/practice/editDetail')
  await app.tap('保存')
  await app.at('pages/packageA/practice/editModule')
  await app.sees('星河科技')
  await app.sees('至今')
  expect(app.list('practice')).toMatchObject([{ companyName: '星河科技', ifNow: 1, jobDescription: expect.stringContaining('<li>') }])
})
