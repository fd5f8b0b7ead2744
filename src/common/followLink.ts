import { openPage, pageExists, switchTab } from '@/platform/pages'

/** Whether an entrance leads anywhere yet. */
export const hasTarget = ({ urlType, jumpUrl }: { urlType: number, jumpUrl: string }) =>
  urlType === 0 || pageExists(jumpUrl)

/** Opens a web address inside the app. */
const openWeb = (address: string) => openPage('/pages/index/webview', { jumpUrl: JSON.stringify(address) })

/** Follows an entrance of the home grid: 0 a web address, 1 a page, 2 a tab. */
export function openEntrance({ urlType, jumpUrl }: { urlType: number, jumpUrl: string }) {
  if (urlType === 2)
    return switchTab(jumpUrl)
  return urlType === 1 ? openPage(jumpUrl) : openWeb(jumpUrl)
}

/** Follows an advertisement, which names a page of the app (1) or a web address. */
export const openAdvertisement = ({ jumpUrlType, jumpUrl }: { jumpUrlType: number, jumpUrl: string }) =>
  openEntrance({ urlType: jumpUrlType === 1 ? 1 : 0, jumpUrl })

/** The address that a link hands over as a JSON text, which may have been encoded once more. */
export function addressIn(text: string): string {
  try {
    const address = JSON.parse(text.startsWith('%') ? decodeURIComponent(text) : text)
    return typeof address === 'string' ? address : ''
  }
  catch {
    return ''
  }
}
