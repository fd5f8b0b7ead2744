import { expect, it, vi } from 'vitest'
import { top } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

it('words that led to something are offered again, half typed ones are not', async () => {
  const app = await openApp('/pages/interview/search')
  await app.sees('搜过的会留在这里')
  const field = '搜索面试问题、面试题集等'
  await app.type(field, '水獭')
  await app.sees('暂无结果')
  await app.type(field, '产品')
  await app.tap('玩家在《星夜茶馆》')
  await app.at('pages/interview/interviewInfo')
  // A phone that has dropped the app meanwhile finds the same again.
  await app.reload()
  await app.tap('返回')
  await app.sees('玩家在《星夜茶馆》')
  await app.type(field, '')
  expect(storage.get('interviewSearchHistoryList')).toEqual(['产品'])
  await vi.waitFor(() => expect(top.value!.query.searched).toBeUndefined())
  // An input method hands over half a word as the tap ends it.
  await app.type(field, 'chan')
  await app.tap('产品')
  await app.sees('单题')
  await app.type(field, '')
  await app.tap('清空搜索历史')
  await app.sees('搜过的会留在这里')
})

it('loaded anew, a page finds what was looked for last, and not what it was opened with', async () => {
  const app = await openApp('/pages/project/search?keywords=面试')
  await app.type('搜索项目、课程名称', '数据')
  await vi.waitFor(() => expect(top.value!.query.searched).toBe('数据'))
  await app.reload()
  await app.sees('数据')
})

it('what one form was filled with is at hand in the next; what is refused is not', async () => {
  const app = await openApp('/pages/onlinecv/expect/universitySearch', { as: student })
  await app.type('请输入高校名称', '北')
  await app.tap('确认')
  await app.sees('至少输入 2 个字')
  await app.type('请输入高校名称', '武汉理')
  await app.tap('武汉理工大学')
  await app.at('pages/user/jobInfo')
  expect(app.services.users.jobInfo(app.user)).toMatchObject({ schoolName: '武汉理工大学' })
  expect(storage.get('recent.schools')).toEqual(['武汉理工大学'])
})
