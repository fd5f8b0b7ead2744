import type { Query } from '@/platform/address'
import { address } from '@/platform/address'
import { ask } from '@/platform/dialogs'
import { fetchOrFail } from '@/platform/errors'
import { launch } from '@/platform/launch'
import { openPage, usePage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { host } from './config'
import { requireLogin } from './login'
import { joinUrl } from './service'

// Support for running inside a host app: chat apps show pages of this app in a web view, often within a mini program
// that has some of the pages itself.

/** The account of a token. Undefined if the server doesn't know the token. */
async function accountOf(token: string): Promise<string | undefined> {
  const response = await fetchOrFail(joinUrl(host, 'app/user/getUserInfo'), { headers: { token } })
  return response.ok ? (await response.json()).userDesId : undefined
}

/**
 * Whether a link may sign the user in to this account, or to a new one if it names none. Asks the user if they would
 * leave their own account: otherwise an attacker could get them to enter data into the attacker's account.
 */
export async function maySwitchAccount(account = '') {
  const currentToken = storage.get('token')
  const ownAccount = currentToken && await accountOf(currentToken)
  return !ownAccount || ownAccount === account
    || !!await ask('这个链接会登录另一个账号，要切换吗？', { title: '切换账号', yes: '切换', no: '不切换' })
}

let signingIn: Promise<void> | undefined
/**
 * Signs in with the token that a host app has passed in the address. Several pages that open at once, such as the home
 * tab and a linked page on top of it, share one attempt.
 */
export const signInFromHost = () => signingIn ??= acceptHostToken().finally(() => signingIn = undefined)

async function acceptHostToken() {
  const { token } = launch
  const account = token && token !== storage.get('token') ? await accountOf(token) : undefined
  const isAccepted = !!account && await maySwitchAccount(account)
  // The token is only removed here: if `accountOf` fails without a connection, a reload of the page needs the token
  // again.
  launch.token = ''
  if (isAccepted)
    storage.set('token', token)
}

/** Like `requireLogin`, for pages that a host app may open with a login. */
export async function requireHostLogin(page = usePage()) {
  await signInFromHost()
  await requireLogin(page)
}

interface Bridge {
  switchTab: (options: { url: string }) => void
  navigateBack: (options: { url: string }) => void
  redirectTo: (options: { url: string }) => void
  navigateTo: (options: { url: string }) => void
}

const bridges: [name: RegExp, bridge: (globals: any) => Bridge | undefined | Promise<Bridge>][] = [
  [/AlipayClient/, () => undefined],
  // The SDK of WeChat contains the object by which pages navigate in mini programs.
  [/(?=.*miniProgram).*micromessenger/i, async () => (await import('weixin-js-sdk')).default.miniProgram],
  [/(?=.*miniProgram).*QQ/i, ({ qq }) => qq?.miniProgram],
  [/toutiaomicroapp/i, ({ tt }) => tt?.miniProgram],
  [/swan/i, ({ swan }) => swan?.webView],
]

let lastNavigation = 0
/** Navigates between the host's own pages, at most once a second. Returns false if there is no host app. */
export async function navigateHost(method: keyof Bridge, url: string) {
  const bridge = await bridges.find(([name]) => name.test(navigator.userAgent))?.[1](globalThis)
  if (bridge && Date.now() - lastNavigation > 1000) {
    lastNavigation = Date.now()
    bridge[method]({ url })
  }
  return !!bridge
}

/** Folders of this app's pages, each with the folder in which mini programs have their own versions of these pages. */
const folders = [
  ['/pages/cv/', 'packageCv/cv/'],
  ['/pages/course/', 'packageProject/course/'],
  ['/pages/user/member/', 'packageB/user/member/'],
  ['/pages/mentor-tutor/', 'packageTutor/tutor/'],
  ['/pages/', 'pages/'],
]
/**
 * Opens the mini program's own version of a page. Returns false if there is no host app. The address is decoded,
 * because mini programs don't decode its fields.
 */
export function tryOpenInHost(path: string, query?: Query) {
  const [ours, theirs] = folders.find(([ours]) => path.startsWith(ours))!
  return navigateHost('navigateTo', decodeURIComponent(address(path.replace(ours, theirs), query)))
}

/** Opens the mini program's own version of a page. Without a host app, opens the page in this app. */
export const openInMiniProgramOrHere = async (path: string, query?: Query): Promise<unknown> =>
  await tryOpenInHost(path, query) || openPage(path, query)
