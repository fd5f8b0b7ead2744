/**
 * Plays the user's part in WeChat's login by posting the `openid` to the authorization page and
 * taking the code from its redirect.
 */
interface OfficialAccount { appId: string, authorizePage: string }

/** The code that WeChat's authorization page returns for the user with this `openid`. */
export async function wechatCode({ appId, authorizePage }: OfficialAccount, openid: string, scope = 'snsapi_userinfo') {
  const page = 'https://velto.example/pages/user/login/login'
  const fields = new URLSearchParams({ appid: appId, redirect_uri: page, response_type: 'code', scope, state: 'x' })
  // Following the redirect would load the login page and lose the `location` header.
  const { headers } = await fetch(`${authorizePage}?${fields}`, {
    method: 'POST',
    headers: { 'user-agent': 'MicroMessenger' },
    body: new URLSearchParams({ openid }),
    redirect: 'manual',
  })
  // Without a redirect, `new URL(null)` throws here.
  return new URL(headers.get('location')!).searchParams.get('code')!
}
