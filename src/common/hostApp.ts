import type { Query } from '@/platform/pages'
import { launch } from '@/platform/launch'
import { address, openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { host } from './config'
import { join } from './service'

/**
 * Pages that a chat app shows in a web view of its own. They may come with a login in their address; one that the
 * server doesn't know changes nothing.
 */
export async function takeHostLogin() {
  const { token } = launch
  launch.token = ''
  if (!token || token === storage.get('token'))
    return
  const reply = await fetch(join(host, 'app/user/getUserInfo'), { headers: { token } })
  if (reply.ok && (await reply.json()).code === 0)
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
