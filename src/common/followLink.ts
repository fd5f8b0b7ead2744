import { urlTypes } from '@domain/homeShortcuts'
import { openPage, pageExists, switchTab } from '@/platform/pages'

/** Whether this version of the app has the page that a shortcut leads to. */
export const hasTarget = ({ urlType, jumpUrl }: { urlType: number, jumpUrl: string }) =>
  urlType === urlTypes.webAddress || pageExists(jumpUrl)

/** Opens a web address inside the app. */
export const openWebAddress = (address: string) => openPage('/pages/index/webview', { jumpUrl: JSON.stringify(address) })

/** Opens a shortcut of the home grid. */
export function openShortcut({ urlType, jumpUrl }: { urlType: number, jumpUrl: string }) {
  if (urlType === urlTypes.tab)
    return switchTab(jumpUrl)
  return urlType === urlTypes.page ? openPage(jumpUrl) : openWebAddress(jumpUrl)
}

/** Opens the link of an advertisement. `jumpUrlType`: 1 a page of the app, otherwise a web address. */
export const openAdvertisement = ({ jumpUrlType, jumpUrl }: { jumpUrlType: number, jumpUrl: string }) =>
  openShortcut({ urlType: jumpUrlType === 1 ? urlTypes.page : urlTypes.webAddress, jumpUrl })

/** Parses an address from the query of a link, where it is a JSON string that may be URL-encoded twice. */
export function addressIn(text: string): string {
  try {
    const address = JSON.parse(text.startsWith('%') ? decodeURIComponent(text) : text)
    return typeof address === 'string' ? address : ''
  }
  catch {
    return ''
  }
}
