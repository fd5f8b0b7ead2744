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

interface AdvertisementLink { jumpUrlType: number, jumpUrl: string }

/** Converts the link of an advertisement. Its `jumpUrlType` is 1 for a page of the app, and else for a web address. */
const shortcutOf = ({ jumpUrlType, jumpUrl }: AdvertisementLink) =>
  ({ urlType: jumpUrlType === 1 ? urlTypes.page : urlTypes.webAddress, jumpUrl })
export const openAdvertisement = (advertisement: AdvertisementLink) => openShortcut(shortcutOf(advertisement))
export const canOpenAdvertisement = (advertisement: AdvertisementLink) => hasTarget(shortcutOf(advertisement))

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
