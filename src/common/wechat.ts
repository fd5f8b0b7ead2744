import { withSpinner } from '@/platform/dialogs'
import { openExternalSite } from '@/platform/externalSites'
import { forgetQuery, onPageResult, openPage, usePage } from '@/platform/pages'
import { keepPerSession, storage } from '@/platform/storage'
import { httpNoToken } from './service'

declare module '@/platform/storage' {
  interface Keys {
    /** The OAuth `state`, by which a code is known to have been requested by this browser. */
    wechatState: string
  }
}
keepPerSession('wechatState')

/** Simulates WeChat's authorization page where there is no official account. */
const simulatedWechat = 'pages/user/login/wechat'

const getSettings = () => httpNoToken.get('app/common/checkIfShowWechatLogin')

/** Whether WeChat can be used here. A public site needs an official account, which only works in WeChat's browser. */
export const offersWechat = () => getSettings().then(({ ifShow }) => ifShow, () => false)

/**
 * Whether this site has an official account. If so, accept only codes that `useWechat` has requested: any other code
 * may be that of another user.
 */
export const hasOfficialAccount = () => getSettings().then(({ appId }) => !!appId)

type Scope = 'snsapi_userinfo' | 'snsapi_base'

async function authorize(scope: Scope) {
  const { appId, authorizePage } = await getSettings()
  if (!appId)
    return openPage(simulatedWechat)
  const state = crypto.getRandomValues(new Uint32Array(4)).join('')
  storage.set('wechatState', state)
  // WeChat requires the fields in this order.
  const fields = new URLSearchParams({ appid: appId, redirect_uri: location.href, response_type: 'code', scope, state })
  await openExternalSite(`${authorizePage}?${fields}#wechat_redirect`, { replace: true })
}

/**
 * Returns a function that asks WeChat to identify the user. `handleCode` then gets a one-time code for the server. With
 * `snsapi_base` the user isn't asked for permission, but the server only learns their WeChat id.
 */
export function useWechat(handleCode: (code: string) => unknown, scope: Scope = 'snsapi_userinfo') {
  const { query: { code, state }, results } = usePage()
  // The user has returned from WeChat's page.
  if (state && state === storage.get('wechatState')) {
    storage.remove('wechatState')
    forgetQuery('code', 'state')
    results.set(simulatedWechat, [code, {}])
  }
  onPageResult(simulatedWechat, (code: string) => withSpinner('请稍候', async () => handleCode(code)))
  return () => authorize(scope)
}
