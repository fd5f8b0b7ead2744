import type { Shared } from '@/platform/device'
import type { OpenPage } from '@/platform/stack'
import { drawable } from '@domain/thumbnail'
import { shallowRef, watch } from 'vue'
import { address } from '@/platform/address'
import { hostMenu } from '@/platform/device'
import { entryUrl } from '@/platform/launch'
import { top } from '@/platform/stack'
import { API_CREATEJSAPISIGNATURE, API_IFSHOWWECAHTLOGIN, CDN_FILE_URL, host, WEIXIN_SHARE_HOST } from './config'
import { joinUrl } from './service'

/** A page that gets no answer to this lacks nothing. */
const ask = async (path: string) => (await fetch(joinUrl(host, path))).json()

/** What friends get of a page: itself, as far as it says nothing else. */
export const cardOf = ({ title, route, query, shared }: OpenPage): Shared => ({
  title: title || route.title || 'Velto简历',
  text: document.querySelector<HTMLMetaElement>('[name=description]')?.content ?? '',
  // Results of gifts are opened with the number that has them, a coupon was taken by its owner, and a trial course is
  // for whoever has said who they are.
  url: WEIXIN_SHARE_HOST + address(route.path, { ...query, tel: undefined, coupon: undefined, trial: undefined }),
  ...shared,
})

/** WeChat shares by a menu of its own, which shows each page as a card: this says what stands there. */
export async function offerCards() {
  const { appId } = await ask(API_IFSHOWWECAHTLOGIN)
  if (!appId)
    return
  const { default: wx } = await import('weixin-js-sdk')

  let signed = ''
  async function sign() {
    // An iPhone compares the address by which the app was entered.
    const url = /iPhone|iPad/.test(navigator.userAgent) ? entryUrl : location.href
    if (url === signed)
      return
    const signature = await ask(`${API_CREATEJSAPISIGNATURE}/${appId}?${new URLSearchParams({ url })}`)
    if (signature.code)
      throw new Error(`no signature: ${signature.msg}`)
    wx.config({ ...signature, jsApiList: ['updateAppMessageShareData', 'updateTimelineShareData'] })
    signed = url
  }

  type Answers = Record<'success' | 'fail', () => void>
  const taken = (show: (answers: Answers) => void) =>
    new Promise<boolean>(answer => show({ success: () => answer(true), fail: () => answer(false) }))

  async function offer({ title, text: desc, line = title, url: link, picture }: Shared) {
    const card = { link, imgUrl: drawable(picture || `${CDN_FILE_URL}icon-180.png`) }
    // Drawn when it is first asked for, which a friend's phone may not wait for.
    void fetch(card.imgUrl).catch(() => {})
    const answers = await Promise.all([
      taken(answers => wx.updateAppMessageShareData({ ...card, title, desc, ...answers })),
      taken(answers => wx.updateTimelineShareData({ ...card, title: line, ...answers })),
    ])
    return answers.every(Boolean)
  }

  let isOffered = false
  /** What somebody passes on just now. Back on this page later, they mean the page again. */
  const chosen = shallowRef<Shared>()
  watch(top, () => chosen.value = undefined, { flush: 'sync' })
  // Another tab or template of the same page is what they see by now.
  watch(() => top.value?.shared?.url, url => url && (chosen.value = undefined))
  hostMenu.offers = (shared) => {
    // Cards lead to this site alone.
    const isOurs = isOffered && shared.url.startsWith(WEIXIN_SHARE_HOST)
    if (isOurs)
      chosen.value = shared
    return isOurs
  }

  watch(() => chosen.value ?? (top.value && cardOf(top.value)), async (shared, _, onCleanup) => {
    isOffered = false
    let isOver = !shared
    onCleanup(() => isOver = true)
    // WeChat refuses until it has looked at the signature, and the address may only just follow the page.
    for (let ms = 200; !isOver && ms < 5000; ms *= 2) {
      await sign().catch(console.info)
      await new Promise<void>(ready => wx.ready(ready))
      // Whoever has gone on or back meanwhile passes on another page.
      const isTaken = !isOver && await offer(shared!)
      if (isOver)
        return
      isOffered = isOver = isTaken
      await new Promise(later => setTimeout(later, ms))
    }
  }, { immediate: true })
}
