import { openPage, switchTab } from '@/platform/pages'

/** Opens a web address inside the app. */
const openWeb = (address: string) => openPage('/pages/index/webview', { jumpUrl: JSON.stringify(address) })

/** Follows an entrance of the home grid: 0 a web address, 1 a page, 2 a tab. */
export function openEntrance({ urlType, jumpUrl }: { urlType: number, jumpUrl: string }) {
  if (urlType === 2)
    return switchTab(jumpUrl)
  return urlType === 1 ? openPage(jumpUrl) : openWeb(jumpUrl)
}

/** Follows an advertisement, which names a page of the app (1) or a web address. */
export const openAdvertisement = ({ jumpUrlType, jumpUrl }: { jumpUrlType: number, jumpUrl: string }) => openEntrance({ urlType: jumpUrlType === 1 ? 1 : 0, jumpUrl })
