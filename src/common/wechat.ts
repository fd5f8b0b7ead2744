import { waitFor } from '@/platform/dialogs'
import { leaveFor } from '@/platform/otherSites'
import { forgetQuery, onAnswer, openPage, usePage } from '@/platform/pages'
import { keepPerSession, storage } from '@/platform/storage'
import { httpNoToken } from './service'

declare module '@/platform/storage' {
  interface Keys {
    /** Comes back with a code that WeChat has given to this browser, and to no other one. */
    wechatState: string
  }
}
keepPerSession('wechatState')

/** Stands in for WeChat where there is no official account. */
const standIn = 'pages/user/login/wechat'

const asked = () => httpNoToken.get('app/common/checkIfShowWechatLogin')

/** A public site has WeChat only by an official account, which signs nobody in outside WeChat's own browser. */
export const offersWechat = () => asked().then(({ ifShow }) => ifShow, () => false)

/** WeChat's own codes open accounts only where `useWechat` has asked for them: any other may be somebody else's. */
export const hasOfficialAccount = () => asked().then(({ appId }) => !!appId)

type Scope = 'snsapi_userinfo' | 'snsapi_base'

async function askWechat(scope: Scope) {
  const { appId, authorizePage } = await asked()
  if (!appId)
    return openPage(standIn)
  const state = crypto.getRandomValues(new Uint32Array(4)).join('')
  storage.set('wechatState', state)
  // In this order only.
  const fields = new URLSearchParams({ appid: appId, redirect_uri: location.href, response_type: 'code', scope, state })
  await leaveFor(`${authorizePage}?${fields}#wechat_redirect`, { passed: true })
}

/**
 * Asks WeChat who the user is, or by `snsapi_base` silently which of its accounts that is: `take` gets a one-time code
 * that only the server can read. Answers what asks.
 */
export function useWechat(take: (code: string) => unknown, scope: Scope = 'snsapi_userinfo') {
  const { query: { code, state }, answers } = usePage()
  // WeChat has led back to this page.
  if (state && state === storage.get('wechatState')) {
    storage.remove('wechatState')
    forgetQuery('code', 'state')
    answers.set(standIn, [code, {}])
  }
  onAnswer(standIn, (code: string) => waitFor('请稍候', async () => take(code)))
  return () => askWechat(scope)
}
