import type { ShareContent } from '@/platform/device'
import type { OpenPage } from '@/platform/stack'
import { previewPicture } from '@domain/thumbnail'
import { shallowRef, watch } from 'vue'
import { address } from '@/platform/address'
import { hostMenu } from '@/platform/device'
import { entryUrl } from '@/platform/launch'
import { visiblePage } from '@/platform/stack'
import { CDN_FILE_URL, host, WEIXIN_SHARE_HOST } from './config'
import { joinUrl } from './service'

/** Uses `fetch` and not `httpNoToken`, so that the page doesn't count as incomplete if this fails. */
const request = async (path: string) => (await fetch(joinUrl(host, path))).json()

/** The title, text and link by which a page is shared. By default the link leads to the page itself. */
export const cardOf = ({ title, route, query, shared }: OpenPage): ShareContent => ({
  title: title || route.title || 'Velto简历',
  text: document.querySelector<HTMLMetaElement>('[name=description]')?.content ?? '',
  // Leaves out personal fields: a phone number, a claimed coupon, and the access to a trial lesson.
  url: WEIXIN_SHARE_HOST + address(route.path, { ...query, tel: undefined, coupon: undefined, trial: undefined }),
  ...shared,
})

/** Tells WeChat which preview to show when the user shares the visible page by WeChat's own menu. */
export async function provideShareCards() {
  const { appId } = await request('app/common/checkIfShowWechatLogin')
  if (!appId)
    return
  const { default: wx } = await import('weixin-js-sdk')

  let signedUrl = ''
  async function sign() {
    // On iPhones WeChat checks the signature against the address by which the app was opened.
    const url = /iPhone|iPad/.test(navigator.userAgent) ? entryUrl : location.href
    if (url === signedUrl)
      return
    const signature = await request(`wx/common/createJsapiSignature/${appId}?${new URLSearchParams({ url })}`)
    if (signature.code)
      throw new Error(`no signature: ${signature.msg}`)
    wx.config({ ...signature, jsApiList: ['updateAppMessageShareData', 'updateTimelineShareData'] })
    signedUrl = url
  }

  type Callbacks = Record<'success' | 'fail', () => void>
  const succeeds = (call: (callbacks: Callbacks) => void) =>
    new Promise<boolean>(resolve => call({ success: () => resolve(true), fail: () => resolve(false) }))

  async function setCard({ title, text: desc, line = title, url: link, picture }: ShareContent) {
    const card = { link, imgUrl: previewPicture(picture || `${CDN_FILE_URL}icon-180.png`) }
    // The server creates the thumbnail on the first request. WeChat may not wait for that.
    void fetch(card.imgUrl).catch(() => {})
    const results = await Promise.all([
      succeeds(callbacks => wx.updateAppMessageShareData({ ...card, title, desc, ...callbacks })),
      succeeds(callbacks => wx.updateTimelineShareData({ ...card, title: line, ...callbacks })),
    ])
    return results.every(Boolean)
  }

  let isCardSet = false
  /**
   * Content that the user has chosen to share on this page. It replaces the page's own preview until the user leaves
   * the page or opens another tab of it.
   */
  const chosen = shallowRef<ShareContent>()
  watch(visiblePage, () => chosen.value = undefined, { flush: 'sync' })
  watch(() => visiblePage.value?.shared?.url, url => url && (chosen.value = undefined))
  hostMenu.offers = (shared) => {
    // WeChat only accepts links to this site.
    const isPossible = isCardSet && shared.url.startsWith(WEIXIN_SHARE_HOST)
    if (isPossible)
      chosen.value = shared
    return isPossible
  }

  watch(() => chosen.value ?? (visiblePage.value && cardOf(visiblePage.value)), async (shared, _, onCleanup) => {
    isCardSet = false
    let isDone = !shared
    onCleanup(() => isDone = true)
    // Retries, because WeChat refuses until it has checked the signature, and the address bar changes after the page.
    for (let ms = 200; !isDone && ms < 5000; ms *= 2) {
      await sign().catch(console.info)
      await new Promise<void>(ready => wx.ready(ready))
      const isAccepted = !isDone && await setCard(shared!)
      // Another page has opened meanwhile.
      if (isDone)
        return
      isCardSet = isDone = isAccepted
      await new Promise(later => setTimeout(later, ms))
    }
  }, { immediate: true })
}
