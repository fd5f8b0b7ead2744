import { previewPicture } from '@domain/thumbnail'
import { ask, showMenuHint, toast } from './dialogs'
import { Cancelled } from './errors'

/** Whether the device has Chinese fonts. Only Linux desktops may lack them. */
export const hasChineseFonts = !/Linux(?!.*Android)/.test(navigator.userAgent)

/**
 * The factor by which the text is enlarged. Apps on Android with a built-in browser apply the user's font size to it.
 */
export function fontScale() {
  const probe = document.createElement('i')
  probe.style.cssText = 'font-size: 100px; -webkit-text-size-adjust: none'
  document.body.append(probe)
  const size = Number.parseFloat(getComputedStyle(probe).fontSize)
  probe.remove()
  return size / 100 || 1
}

async function textBlob(promise: Promise<string>) {
  const text = await promise
  if (!text)
    throw new Cancelled('nothing to copy')
  return new Blob([text], { type: 'text/plain' })
}

async function writeToClipboard(text: string | Promise<string>) {
  try {
    // iPhones only allow copying directly after a tap, but then accept a promise for the text.
    if (typeof text === 'string')
      await navigator.clipboard.writeText(text)
    else
      await navigator.clipboard.write([new ClipboardItem({ 'text/plain': textBlob(text) })])
    return true
  }
  catch {
    const value = await text
    if (!value)
      return false
    // Without HTTPS or a permission there is no Clipboard API. The older `execCommand` still works.
    const field = Object.assign(document.createElement('textarea'), { value })
    document.body.append(field)
    field.select()
    const copied = !!document.execCommand?.('copy')
    field.remove()
    return copied
  }
}

/**
 * Copies a text to the clipboard, and tells the user. Returns whether it was copied. A text that must first be
 * requested from the server is passed as a promise. If that resolves to '', nothing is copied.
 */
export async function copyText(text: string | Promise<string>, note = '复制成功') {
  let copied = await writeToClipboard(text)
  const content = await text
  if (content && !copied) {
    // iPhones only copy directly after a tap. If the request took too long, the user has to tap again.
    if (!await ask(content, { title: '再点一次就能复制', yes: '复制' }))
      return false
    copied = await writeToClipboard(content)
  }
  if (content)
    toast(copied ? note : '复制失败，请长按文字复制')
  return copied
}

export const vibrate = (ms = 15) => void navigator.vibrate?.(ms)

export const callPhone = (number: string) => location.assign(`tel:${number.replace(/[^\d+-]/g, '')}`)

/** Opens a web address in a new window. Ignores other addresses, such as `javascript:`. */
export function openOutside(address: string) {
  if (isWebAddress(address))
    open(address, '_blank', 'noopener')
}

export function isWebAddress(address: string) {
  try {
    // `URL.canParse` needs Safari 17.
    return /^https?:\/\//i.test(address) && !!new URL(address)
  }
  catch {
    return false
  }
}

export interface ShareContent {
  title: string
  text: string
  url: string
  /** A short text that replaces title and text where there is room for only one line. */
  line?: string
  /** The address of a picture. `file` is the same picture as a file. */
  picture?: string
  file?: File
}

/** Whether the app around this one, such as WeChat, can share this content by its own menu. Set by `shareCards`. */
export const hostMenu = { offers: (_: ShareContent) => false }

/** The web pages by which these platforms accept links. */
const sharePages: Record<string, string | undefined> = {
  'QQ好友/群': 'https://connect.qq.com/widget/shareqq/index.html',
  '微博': 'https://service.weibo.com/share/share.php',
}

/**
 * Opens the device's share dialog. A browser without one opens the platform's web page for sharing, or copies the link.
 * Returns whether the content was shared.
 */
export async function share(shared: ShareContent, platform = '') {
  const { title, text, url, picture = '', file } = shared
  if (hostMenu.offers(shared)) {
    await showMenuHint()
    return true
  }
  const copyLink = () => copyText(url, '链接已复制，去粘贴给好友吧')
  if (!navigator.share) {
    const page = sharePages[platform]
    if (!page)
      return copyLink()
    // Posts on Weibo show the app's logo.
    const pic = platform === '微博' ? new URL('/images/icon-512.png', location.origin).href : previewPicture(picture)
    openOutside(`${page}?${new URLSearchParams({ url, title, summary: text, pic, pics: pic })}`.replaceAll('+', '%20'))
    return true
  }
  try {
    await navigator.share({ title, text, url, ...file && navigator.canShare?.({ files: [file] }) && { files: [file] } })
    return true
  }
  catch (error) {
    console.info('not shared', error)
    // Some browsers inside other apps have `navigator.share`, but forbid its use.
    return (error as Error).name === 'NotAllowedError' ? copyLink() : false
  }
}

/** The platform of the app. A native wrapper would set it to 'ios' or 'android'. */
export const system = { platform: 'web', appVersionCode: 1 }
