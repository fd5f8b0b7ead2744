import type { Query } from '@/platform/address'
import { address } from '@/platform/address'
import { ask } from '@/platform/dialogs'
import { reach } from '@/platform/faults'
import { launch } from '@/platform/launch'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { API_GET_USER_INFO, host } from './config'
import { join } from './service'

/** The account that a login opens; nothing for one that the server doesn't know. */
async function accountOf(token: string): Promise<string | undefined> {
  const reply = await reach(join(host, API_GET_USER_INFO), { headers: { token } })
  return reply.ok ? (await reply.json()).userDesId : undefined
}

let taking: Promise<void> | undefined
/**
 * Pages that a chat app shows in a web view of its own may come with a login in their address. Two that open at once,
 * such as the home tab and a linked page on top of it, share what comes of it.
 */
export const takeHostLogin = () => taking ??= take().finally(() => taking = undefined)

/** A link must not move anybody into a foreign account unasked: what they write there would be read by others. */
async function take() {
  const { token } = launch
  const present = storage.get('token')
  const [account, own]
    = token && token !== present ? await Promise.all([accountOf(token), present && accountOf(present)]) : []
  // Without a connection it waits here until the page is loaded again.
  launch.token = ''
  if (account && (!own || own === account || await ask('这个链接会登录另一个账号，要切换吗？', { title: '切换账号', yes: '切换', no: '不切换' })))
    storage.set('token', token)
}

interface Bridge {
  navigateBack: (options: { url: string }) => void
  redirectTo: (options: { url: string }) => void
  navigateTo: (options: { url: string }) => void
}

const bridges: [name: RegExp, bridge: (globals: any) => Bridge | undefined][] = [
  [/AlipayClient/, () => undefined],
  [/(?=.*miniProgram).*micromessenger/i, ({ wx }) => wx?.miniProgram],
  [/(?=.*miniProgram).*QQ/i, ({ qq }) => qq?.miniProgram],
  [/toutiaomicroapp/i, ({ tt }) => tt?.miniProgram],
  [/swan/i, ({ swan }) => swan?.webView],
]

/** How to move the host's own pages. Nothing in an ordinary browser. */
export const hostBridge = () => bridges.find(([name]) => name.test(navigator.userAgent))?.[1](globalThis)

/** Opens the host's own page of this name; where no host listens, ours. */
export function openInHost(path: string, query?: Query): unknown {
  const bridge = hostBridge()
  return bridge ? bridge.navigateTo({ url: address(path.replace('/pages/', 'packageCv/'), query) }) : openPage(path, query)
}
