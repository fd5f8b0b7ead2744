import { drawable } from '@domain/thumbnail'
import { ask, showMenuHint, toast } from './dialogs'
import { Cancelled } from './faults'

/** Phones, Macs and Windows have Chinese letters of their own, as wide as ours. A bare Linux may have none. */
export const hasChineseFonts = !/Linux(?!.*Android)/.test(navigator.userAgent)

/**
 * How many times larger letters are drawn than a page says. Apps on Android that show it enlarge them, and nothing
 * else, as their user wants it.
 */
export function fontScale() {
  const probe = document.createElement('i')
  probe.style.cssText = 'font-size: 100px; -webkit-text-size-adjust: none'
  document.body.append(probe)
  const size = Number.parseFloat(getComputedStyle(probe).fontSize)
  probe.remove()
  return size / 100 || 1
}

async function plain(text: Promise<string>) {
  const known = await text
  if (!known)
    throw new Cancelled('nothing to copy')
  return new Blob([known], { type: 'text/plain' })
}

async function intoClipboard(text: string | Promise<string>) {
  try {
    // iPhones want to be asked within the tap, and wait for the text themselves.
    if (typeof text === 'string')
      await navigator.clipboard.writeText(text)
    else
      await navigator.clipboard.write([new ClipboardItem({ 'text/plain': plain(text) })])
    return true
  }
  catch {
    const value = await text
    if (!value)
      return false
    // No clipboard without https or a permission: the older way still works there.
    const field = Object.assign(document.createElement('textarea'), { value })
    document.body.append(field)
    field.select()
    const copied = !!document.execCommand?.('copy')
    field.remove()
    return copied
  }
}

/**
 * Puts a text on the clipboard and says so. Answers whether it is there. One that must be asked for first comes as a
 * promise; where that gives nothing, nothing is copied.
 */
export async function copyText(text: string | Promise<string>, note = '复制成功') {
  let copied = await intoClipboard(text)
  const known = await text
  if (known && !copied) {
    // iPhones copy only within a tap. The last one is over where the server was asked since.
    if (!await ask(known, { title: '再点一次就能复制', yes: '复制' }))
      return false
    copied = await intoClipboard(known)
  }
  if (known)
    toast(copied ? note : '复制失败，请长按文字复制')
  return copied
}

export const vibrate = (ms = 15) => void navigator.vibrate?.(ms)

export const callPhone = (number: string) => location.assign(`tel:${number.replace(/[^\d+-]/g, '')}`)

/** Opens an address in a window of its own; only what a browser may show. */
export function openOutside(address: string) {
  if (isWebAddress(address))
    open(address, '_blank', 'noopener')
}

export function isWebAddress(address: string) {
  try {
    // `URL.canParse` came to iPhones with Safari 17 only.
    return /^https?:\/\//i.test(address) && !!new URL(address)
  }
  catch {
    return false
  }
}

export interface Shared {
  title: string
  text: string
  url: string
  /** Says it all where only one line is shown. */
  line?: string
  /** The same picture, as its address and as a file. */
  picture?: string
  file?: File
}

/** An app that shows this one, such as WeChat, may share by a menu of its own. `offers` says whether it does so now. */
export const hostMenu = { offers: (_: Shared) => false }

/** Pages on which these platforms take links. */
const pages: Record<string, string | undefined> = {
  'QQ好友/群': 'https://connect.qq.com/widget/shareqq/index.html',
  '微博': 'https://service.weibo.com/share/share.php',
}

/**
 * Hands something to the device's own share function. A browser without one opens the page on which that platform takes
 * links, or puts the link on the clipboard. Answers whether it was shared.
 */
export async function share(shared: Shared, platform = '') {
  const { title, text, url, picture = '', file } = shared
  if (hostMenu.offers(shared)) {
    await showMenuHint()
    return true
  }
  const copyLink = () => copyText(url, '链接已复制，去粘贴给好友吧')
  if (!navigator.share) {
    const page = pages[platform]
    if (!page)
      return copyLink()
    // A post there bears the app's own sign.
    const pic = platform === '微博' ? new URL('/images/icon-512.png', location.origin).href : drawable(picture)
    openOutside(`${page}?${new URLSearchParams({ url, title, summary: text, pic, pics: pic })}`.replaceAll('+', '%20'))
    return true
  }
  try {
    await navigator.share({ title, text, url, ...file && navigator.canShare?.({ files: [file] }) && { files: [file] } })
    return true
  }
  catch (refused) {
    console.info('not shared', refused)
    // Some browsers inside other apps offer it and then forbid it.
    return (refused as Error).name === 'NotAllowedError' ? copyLink() : false
  }
}

/** What the app runs in. A phone's own shell around it would name its platform here. */
export const system = { platform: 'web', appVersionCode: 1 }
