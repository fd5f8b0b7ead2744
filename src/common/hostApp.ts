import type { Query } from '@/platform/address'
import { address } from '@/platform/address'
import { ask } from '@/platform/dialogs'
import { fetchOrFail } from '@/platform/faults'
import { launch } from '@/platform/launch'
import { openPage, usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { API_GET_USER_INFO, host } from './config'
import { membersOnly } from './login'
import { joinUrl } from './service'

/** The account that a login opens; nothing for one that the server doesn't know. */
async function accountOf(token: string): Promise<string | undefined> {
  const reply = await fetchOrFail(joinUrl(host, API_GET_USER_INFO), { headers: { token } })
  return reply.ok ? (await reply.json()).userDesId : undefined
}

/**
 * Whether a link may open this account, or a new one where it names none. It must not move anybody into a foreign one
 * unasked: what they write there would be read by others.
 */
export async function maySwitch(account = '') {
  const present = storage.get('token')
  const own = present && await accountOf(present)
  return !own || own === account
    || !!await ask('这个链接会登录另一个账号，要切换吗？', { title: '切换账号', yes: '切换', no: '不切换' })
}

let taking: Promise<void> | undefined
/**
 * Pages that a chat app shows in a web view of its own may come with a login in their address. Two that open at once,
 * such as the home tab and a linked page on top of it, share what comes of it.
 */
export const takeHostLogin = () => taking ??= take().finally(() => taking = undefined)

async function take() {
  const { token } = launch
  const account = token && token !== storage.get('token') ? await accountOf(token) : undefined
  const isTaken = !!account && await maySwitch(account)
  // Without a connection it waits here until the page is loaded again.
  launch.token = ''
  if (isTaken)
    storage.set('token', token)
}

/** What `membersOnly` is elsewhere, where a host app may have brought the login along. */
export async function hostMembersOnly(page = usePage()) {
  await takeHostLogin()
  await membersOnly(page)
}

interface Bridge {
  switchTab: (options: { url: string }) => void
  navigateBack: (options: { url: string }) => void
  redirectTo: (options: { url: string }) => void
  navigateTo: (options: { url: string }) => void
}

const bridges: [name: RegExp, bridge: (globals: any) => Bridge | undefined | Promise<Bridge>][] = [
  [/AlipayClient/, () => undefined],
  // WeChat puts none into the page: it comes with its SDK.
  [/(?=.*miniProgram).*micromessenger/i, async () => (await import('weixin-js-sdk')).default.miniProgram],
  [/(?=.*miniProgram).*QQ/i, ({ qq }) => qq?.miniProgram],
  [/toutiaomicroapp/i, ({ tt }) => tt?.miniProgram],
  [/swan/i, ({ swan }) => swan?.webView],
]

let moved = 0
/** Moves the host's own pages, for two taps once. Answers whether a host listens: an ordinary browser has none. */
export async function moveHost(way: keyof Bridge, url: string) {
  const bridge = await bridges.find(([name]) => name.test(navigator.userAgent))?.[1](globalThis)
  if (bridge && Date.now() - moved > 1000) {
    moved = Date.now()
    bridge[way]({ url })
  }
  return !!bridge
}

/** Where mini programs have their own in place of our pages. */
const folders = [
  ['/pages/cv/', 'packageCv/cv/'],
  ['/pages/course/', 'packageProject/course/'],
  ['/pages/user/member/', 'packageB/user/member/'],
  ['/pages/mentor-tutor/', 'packageTutor/tutor/'],
  ['/pages/', 'pages/'],
]
/**
 * Opens the page that a mini program has in place of ours. Answers whether one listens. It takes fields as they stand:
 * nothing decodes them there.
 */
export function openBeside(path: string, query?: Query) {
  const [ours, theirs] = folders.find(([ours]) => path.startsWith(ours))!
  return moveHost('navigateTo', decodeURIComponent(address(path.replace(ours, theirs), query)))
}

/** The same; where no host listens, ours opens. */
export const openInHost = async (path: string, query?: Query): Promise<unknown> =>
  await openBeside(path, query) || openPage(path, query)
