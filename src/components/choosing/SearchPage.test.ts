/*
 * Runs search pages in the app and checks what they remember: the history in storage, and the
 * current search in the page's `searched` query field, which outlives a reload.
 */
import { expect, it, vi } from 'vitest'
import { visiblePage } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

it('the history only contains searches whose results were opened', async () => {
  const app = await openApp('/pages/interview/search')
  await app.sees('搜过的会留在这里')
  const field = '搜索面试问题、面试题集等'
  await app.type(field, '水獭')
  await app.sees('暂无结果')
  await app.type(field, '产品')
  await app.tap('玩家在《星夜茶馆》')
  await app.at('pages/interview/interviewInfo')
  // The results are still there after a reload.
  await app.reload()
  await app.tap('返回')
  await app.sees('玩家在《星夜茶馆》')
  await app.type(field, '')
  // '水獭' found nothing to open, so only '产品' was recorded.
  expect(storage.get('interviewSearchHistoryList')).toEqual(['产品'])
  // The query follows the field with a delay. Typing goes on once the emptied search has left it.
  await vi.waitFor(() => expect(visiblePage.value!.query.searched).toBeUndefined())
  // The tap ends the input method, which enters the incomplete word.
  await app.type(field, 'chan')
  await app.tap('产品')
  await app.sees('单题')
  await app.type(field, '')
  await app.tap('清空搜索历史')
  await app.sees('搜过的会留在这里')
})

it('after a reload the page shows the last search, and not the one it was opened with', async () => {
  const app = await openApp('/pages/project/search?keywords=面试')
  await app.type('搜索项目、课程名称', '数据')
  // Reloading before the query holds '数据' could bring back '面试' from the address.
  await vi.waitFor(() => expect(visiblePage.value!.query.searched).toBe('数据'))
  await app.reload()
  await app.sees('数据')
})

it('a chosen text is added to the history of all forms, but a refused one isn\'t', async () => {
  const app = await openApp('/pages/onlinecv/expect/universitySearch', { as: student })
  await app.type('请输入高校名称', '北')
  await app.tap('确认')
  await app.sees('至少输入 2 个字')
  await app.type('请输入高校名称', '武汉理')
  await app.tap('武汉理工大学')
  await app.at('pages/user/jobInfo')
  expect(app.services.users.jobInfo(app.user)).toMatchObject({ schoolName: '武汉理工大学' })
  // Neither the refused '北' nor the typed '武汉理' is in the history, only the name that was tapped.
  expect(storage.get('recent.schools')).toEqual(['武汉理工大学'])
})
