/*
 * Checks that a page still gets the choice made on a page opened from it when the app is reloaded
 * in between. Each row of `cases` runs through one shared test: open the first page, tap through
 * to the second, reload, choose, look for the text. The reload drops the promise that `openPage`
 * returned, so a caller that merely awaits it fails here.
 */
import { expect, it } from 'vitest'
import { openApp, student } from '../../tests/kit'

type App = Awaited<ReturnType<typeof openApp>>

/** Pages that get a result from another one: the taps that open it, the choice made there, and the text shown then. */
const cases: [page: string, taps: string[], choose: (app: App) => Promise<unknown>, expected: string][] = [
  ['user/member/aiPoint', ['50点', '立即购买'], app => app.tap('确认支付'), 'AI点数已到账'],
  ['user/member/member', ['立即开通'], app => app.tap('确认支付'), '支付成功'],
  ['user/purse/bankInfo', ['开户银行所在地'], app => app.tap('杭州'), '杭州'],
  ['user/set/addAddress', ['所在城市'], app => app.tap('杭州'), '杭州'],
  ['mockInterview/index', ['面试岗位'], pickJob, '数据分析师'],
  ['mockInterview/index?interviewType=0', ['按岗位筛选'], pickJob, '数据分析师'],
  ['packageA/basic/aiOptimize?type=1', ['选择岗位', '搜索岗位'], app => app.type('岗位名称', '数据分析师').then(() => app.tap('数据分析师')), '数据分析师'],
  ['career/majorEdit', ['高校名称'], app => app.type('请输入', '浙江大学').then(() => app.tap('浙江大学')), '浙江大学'],
  ['tutor/index', ['筛选'], app => app.tap('金选导师').then(() => app.tap('确定')), '筛选 1'],
  ['user/set/accountSecurity', ['微信绑定', '立即绑定'], app => app.tap('阿哲'), '微信绑定成功'],
]

/**
 * Has to be a hoisted function declaration, because `cases` already refers to it further up.
 */
async function pickJob(app: App) {
  await app.type('搜索岗位', '数据分析师')
  await app.tap('数据分析师')
}

it.each(cases)('%s gets the result of another page even after a reload', async (page, taps, choose, expected) => {
  const app = await openApp(`/pages/${page}`, { as: student })
  for (const text of taps)
    await app.tap(text)
  // Without this wait the reload could hit the first page, before the second one has opened.
  await expect.poll(() => document.querySelector('[data-page]')?.getAttribute('data-page')).not.toBe(`pages/${page.split('?')[0]}`)
  await app.reload()
  await choose(app)
  await app.sees(expected)
})
