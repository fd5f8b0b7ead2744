/* global gateways -- the URL of the simulated gateways */
// Simulates the functions of WeChat's browser. Calls the simulated gateways through a
// frame, because the app's security policy may forbid requests to another host.
if (window === window.top && /MicroMessenger/i.test(navigator.userAgent)) {
  const entered = location.href
  // On an iPhone, the signature must be for the URL by which the app was opened, whatever pages it has shown since.
  const signedAddress = () => /iPhone|iPad/.test(navigator.userAgent) ? entered : location.href
  let allowed = []

  const ask = (path, values, isSeen) => new Promise((resolve) => {
    const frame = document.createElement('iframe')
    frame.src = `${gateways}/bridge/${path}?${new URLSearchParams(values)}`
    frame.title = '微信'
    frame.style = isSeen ? 'position:fixed;inset:0;width:100%;height:100%;border:0;z-index:99999' : 'display:none'
    const take = ({ source, data }) => {
      if (source !== frame.contentWindow)
        return
      removeEventListener('message', take)
      frame.remove()
      resolve(data)
    }
    addEventListener('message', take)
    document.body.append(frame)
  })

  const share = name => ({ title, desc, link, imgUrl }) => {
    if (!allowed.includes(name))
      return 'permission denied'
    if (!URL.canParse(link) || new URL(link).host !== location.host)
      return 'fail_link必须在JS接口安全域名下'
    // Tests read here which link previews the recipients of a shared page would see.
    window.sharedCards = { ...window.sharedCards, [name]: { title, desc, link, imgUrl } }
    return 'ok'
  }
  const functions = {
    async preVerifyJSAPI(values) {
      const answer = await ask('config', { ...values, url: signedAddress() })
      allowed = answer === 'ok' ? values.verifyJsApiList : []
      return answer
    },
    getBrandWCPayRequest: values => ask('pay', values, true),
    updateAppMessageShareData: share('updateAppMessageShareData'),
    updateTimelineShareData: share('updateTimelineShareData'),
  }
  const names = { getBrandWCPayRequest: 'get_brand_wcpay_request', preVerifyJSAPI: 'config' }
  const invoke = async (name, values, done) =>
    done?.({ err_msg: `${names[name] ?? name}:${await functions[name]?.(values) ?? 'function not exist'}` })

  // Offers these functions as WeChat's JavaScript library does.
  let state
  const waiting = []
  const call = name => ({ success, fail, complete, ...values }) => invoke(name, values, ({ err_msg: errMsg }) => {
    (errMsg.endsWith(':ok') ? success : fail)?.({ errMsg })
    complete?.({ errMsg })
  })
  window.wx = {
    config: ({ appId, timestamp, nonceStr, signature, jsApiList }) => invoke('preVerifyJSAPI', {
      verifyAppId: appId,
      verifyTimestamp: timestamp,
      verifyNonceStr: nonceStr,
      verifySignature: signature,
      verifyJsApiList: jsApiList,
    }, ({ err_msg: errMsg }) => {
      state = { errMsg }
      waiting.splice(0).forEach(tell => tell())
    }),
    ready: tell => state ? tell() : waiting.push(tell),
    error: tell => waiting.push(() => state.errMsg !== 'config:ok' && tell(state)),
    updateAppMessageShareData: call('updateAppMessageShareData'),
    updateTimelineShareData: call('updateTimelineShareData'),
  }

  // WeChat provides the bridge some moments after the page has loaded.
  addEventListener('DOMContentLoaded', () => setTimeout(() => {
    window.WeixinJSBridge = { invoke, call: invoke, on() {} }
    document.dispatchEvent(new Event('WeixinJSBridgeReady'))
  }, 100))
}
