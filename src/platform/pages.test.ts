/*
 * Runs the app through navigation, reloads and lost connections, partly by taps and partly by
 * calling the navigation functions directly. Both ways act on the same `stack`, whose paths or
 * addresses some of the tests compare. Where a test goes on inside an opened page, it doesn't
 * await `openPage`, whose promise resolves only when that page closes.
 */
import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { http } from '@/common/service'
import { addressOf, resolveAddress } from '@/platform/address'
import { closeAndBack, goBack, openPage, replacePage, switchTab } from '@/platform/pages'
import { onNavigation, stack } from '@/platform/stack'
import { openApp, student } from '../../tests/kit'

it('a lost connection is reported, and the user\'s input stays', async () => {
  const app = await openApp('/pages/user/login/login')
  await app.tap('密码登录')
  await app.type('请输入手机号或邮箱', '13800000000')
  await app.type('请输入密码', 'abc123')
  await app.tap('同意用户协议和隐私政策')
  app.disconnect()
  await app.tap('登录')
  await app.sees('网络不给力，请稍后再试')
  await app.sees('13800000000')
  app.reconnect()
  await app.tap('登录')
  await app.sees('账号或密码不正确')
})

it('the same page opens twice, and a page without others below leads to the home tab', async () => {
  await openApp('/pages/my/my', { as: student })
  const first = openPage('/pages/index/webview', { jumpUrl: '"a&b=c"' })
  void openPage('webview')
  // Nothing is awaited before this check, so `openPage` has to change the stack synchronously.
  expect(stack.map(page => page.route.path)).toEqual(['pages/my/my', 'pages/index/webview', 'pages/index/webview'])
  expect(stack[1].query.jumpUrl).toBe('"a&b=c"')
  await goBack()
  await goBack()
  await first
  const closed = openPage('/pages/index/webview')
  await switchTab('/pages/my/my')
  await closed
  // Only the tab is left, so `goBack` computes a count of 0 and restarts at the home tab instead
  // of removing a page.
  await closeAndBack()
  expect(stack.map(page => page.route.path)).toEqual(['pages/index/index'])
  // Awaiting is fine here: for an unknown path the promise resolves at once and the stack stays as
  // it is.
  await openPage('/pages/no/such')
  expect(stack).toHaveLength(1)
  expect(resolveAddress('/pages/cv/index?name=a%26b').query).toEqual({ name: 'a&b' })
})

it('changes to a page\'s query survive a reload', async () => {
  const app = await openApp('/pages/packageA/mall/tmplMall')
  const addresses: string[] = []
  const following = effectScope()
  following.run(() => onNavigation(() => addresses.push(addressOf(stack[0]))))
  await app.tap('风格')
  following.stop()
  expect(addresses).toEqual(['/pages/packageA/mall/tmplMall?tab=3'])
  // Despite the changed query it counts as the same page: going back must not lead from it to itself.
  void openPage('/pages/packageA/mall/tmplMallSearch')
  // Takes the search page off, then compares the target with the page below, once by its current
  // query (`tab=3`) and once by its `initialQuery`. The latter matches, so that page goes too and
  // only the new one remains.
  await replacePage('/pages/packageA/mall/tmplMall')
  expect(stack).toHaveLength(1)
  await app.tap('风格')
  await app.reload()
  await expect.poll(() => document.querySelector('[role=tab][aria-selected=true]')?.textContent).toBe('风格')
})

it('a page without content says why, and offers to go back', async () => {
  const app = await openApp('/pages/user/set/addressChoose', { as: student })
  void openPage('/pages/user/set/addAddress', { id: 99 })
  await app.sees('内容不存在或已删除')
  await app.tap('返回')
  await app.at('pages/user/set/addressChoose')
})

it('a late response doesn\'t close the page that is open by then', async () => {
  const app = await openApp('/pages/user/set/addressChoose', { as: student })
  void openPage('/pages/user/set/addAddress', { cityName: '杭州' })
  await app.type('收件人', '小红')
  await app.type('手机号', '13800000000')
  await app.type('详细地址', '一号楼')
  await app.tap('保存')
  // Leaves before the response to the save is awaited. If the form then went back without checking
  // that it is still visible, it would close the address list as well.
  await closeAndBack()
  await app.sees('保存成功')
  await app.at('pages/user/set/addressChoose')
})

it('a failed request is retried once automatically, and then by a tap', async () => {
  const app = await openApp('/pages/user/set/index', { as: student })
  app.loseResponse('selectAddressByUserId', 1)
  await app.tap('地址管理')
  await app.sees('暂无收货地址')
  await app.misses('网络不给力')
  // Closes the loaded list, so that the next tap creates a new page which has to request its data
  // again.
  await goBack()
  app.disconnect()
  await app.tap('地址管理')
  await app.sees('点击重新加载')
  app.reconnect()
  await app.tap('点击重新加载')
  await app.sees('暂无收货地址')
  await app.misses('点击重新加载')
  // A POST request that only reads can be repeated, too.
  app.disconnect()
  void openPage('/pages/school-friend/apply')
  await app.sees('点击重新加载')
  app.reconnect()
  await app.tap('点击重新加载')
  await app.sees('提交申请')
})

it('an incomplete page loads again once online, even if the second tap of a double tap hit it', async () => {
  const app = await openApp('/pages/user/set/index', { as: student })
  app.disconnect()
  await app.tap('地址管理')
  await app.sees('点击重新加载')
  // Swallows the next click in the capture phase, before it reaches any element, and `once`
  // removes the listener afterwards. The click on `main` below therefore can't start a reload,
  // which leaves that to the `online` event.
  addEventListener('click', tap => tap.stopPropagation(), { capture: true, once: true })
  document.querySelector<HTMLElement>('[data-page] main')!.click()
  app.reconnect()
  dispatchEvent(new Event('online'))
  await app.sees('暂无收货地址')
})

it('a page offers to reload as long as something is missing', async () => {
  const app = await openApp('/pages/index/webview', { as: student })
  const load = () => http.get('app/user/getUserInfo').catch(() => {})
  app.disconnect()
  // A failed `count` isn't reported.
  http.count('common/addAdClicksNum/:id', { id: 1 })
  // Gives the request time to fail. Checked immediately, the absence of the message would prove
  // nothing.
  await new Promise(failed => setTimeout(failed, 50))
  await app.misses('点击重新加载')
  await load()
  await app.sees('点击重新加载')
  // Covers the page and uncovers it again: the offer to reload has to outlast that, as the data is
  // still missing.
  void openPage('/pages/index/webview')
  await goBack()
  await app.sees('点击重新加载')
  app.reconnect()
  await load()
  await app.misses('点击重新加载')
})
