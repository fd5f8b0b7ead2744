/*
 * Tests how cities, industries and jobs are picked as job preferences, with the saved result read
 * from the server. Opening a picker with `from: 'jobSet'` makes `useGoal` work on the user's
 * preferences, while `goalsUpdate` makes it choose a single value for a resume. The pickers are
 * opened on top of another page, so saving returns to that page.
 */
import { expect, it } from 'vitest'
import { closeAndBack, openPage } from '@/platform/pages'
import { openApp, student } from '../../../../../tests/kit'

it('up to two cities are chosen from the list or the search, and saved', async () => {
  const app = await openApp('/pages/my/my', {
    as: student,
    given: ({ users }, user) => users.changeJobInfo(user!, { preferenceCity: '安庆', preferenceCityId: '61' }),
  })
  void openPage('/pages/onlinecv/expect/expectCity', { from: 'jobSet' })
  await app.tap('上海')
  await app.sees('已选 2 项')
  // Leaving without saving makes `useGoal` discard 上海, so only the saved 安庆 is left of the two.
  await closeAndBack()
  void openPage('/pages/onlinecv/expect/expectCity', { from: 'jobSet' })
  await app.sees('已选 1 项')
  await app.tap('上海')
  app.disconnect()
  await app.tap('保存')
  await app.sees('网络')
  // This time a save was tried and got no answer, so going back keeps the selection and both
  // cities are still there.
  await closeAndBack()
  app.reconnect()
  void openPage('/pages/onlinecv/expect/expectCity', { from: 'jobSet' })
  await app.sees('已选 2 项')
  await app.tap('移除上海')
  await app.tap('移除安庆')
  // With nothing chosen, `saveAndBack` shows its message and stays on the page.
  await app.tap('保存')
  await app.sees('请先选择城市')
  await app.tap('北京')
  await app.type('搜索城市', '州')
  await app.tap('广州')
  await app.sees('已选 2 项')
  // The two new cities aren't saved yet, so the reload shows that a selection in progress is kept.
  await app.reload()
  await app.sees('已选 2 项')
  // A third city is refused and doesn't push out an earlier one, so 成都 is missing from the saved
  // value.
  await app.tap('成都')
  await app.sees('最多选择两个')
  await app.tap('保存')
  await app.at('pages/my/my')
  expect(app.services.users.jobInfo(app.user)!.preferenceCity).toBe('北京,广州')
})

it.each([
  '/pages/onlinecv/expect/expectCity?from=jobSet',
  '/pages/user/jobInfoStepCity',
])('saved preferences are loaded before the user chooses more, even if %s is the first page', async (path) => {
  const app = await openApp(path, {
    as: student,
    given: ({ users }, user) => users.changeJobInfo(user!, { preferenceCity: '安庆', preferenceCityId: '61' }),
  })
  await app.tap('上海')
  // 安庆 can only be removed if the saved preference is part of the selection. A tap on 上海 that came
  // before loading must not replace it.
  await app.tap('移除安庆')
})

it('jobs and industries are chosen from their tree or the search', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  void openPage('/pages/onlinecv/expect/expectJob', { from: 'jobSet' })
  // 产品 is a group in the tree and only opens. What gets saved is 产品助理.
  await app.tap('产品')
  await app.tap('产品助理')
  await app.type('搜索目标岗位', 'java开发')
  await app.tap('Java开发工程师')
  await app.tap('保存')
  await app.at('pages/my/my')
  // Names and ids are separate lists joined by commas, and both follow the order of choosing: 1
  // belongs to Java开发工程师, the second choice.
  expect(app.services.users.jobInfo(app.user)).toMatchObject({ preferenceJob: '产品助理,Java开发工程师', preferenceJobId: expect.stringMatching(/^\d+,1$/) })
  void openPage('/pages/onlinecv/expect/expectIndustry', { from: 'jobSet' })
  await app.tap('保存')
  await app.sees('请先选择目标行业')
  // Industries are also found by common words for them.
  await app.type('搜索目标行业', '奶茶')
  await app.sees('餐饮')
  await app.type('搜索目标行业', '服装厂')
  await app.sees('服装与纺织')
  await app.type('搜索目标行业', '医美')
  await app.sees('医疗美容')
  await app.type('搜索目标行业', '直播带货')
  await app.sees('短视频与直播')
  await app.type('搜索目标行业', '早教中心')
  await app.sees('学前教育')
  await app.type('搜索目标行业', '物流')
  await app.tap('仓储')
  // 仓储 is already chosen, so these taps go beyond the limit of three.
  for (const name of ['互联网与软件', '电子商务', '社交网络', '搜索引擎', '在线游戏'])
    await app.tap(name)
  await app.sees('最多选择三个')
  // For a resume, the list opens at the current industry.
  void openPage('/pages/onlinecv/expect/expectIndustry', { from: 'goalsUpdate', cvId: 1, value: '仓储' })
  await app.sees('公路货运')
})
