import { isWechat } from '@domain/people/browsers'
import { supportBrowserTranslation } from '@/platform/browserTranslation'
import { hasChineseFonts } from '@/platform/device'
import { startAtAddress } from '@/platform/history'
import { findRoute } from '@/platform/routes'
import { startApp } from './start'
import './style.css'

// Helps to debug the app on a phone: its console shows when the user has left the app and returned.
console.info('App Launch')
const logVisibility = () => console.info(document.hidden ? 'App Hide' : 'App Show')
logVisibility()
document.addEventListener('visibilitychange', logVisibility)

supportBrowserTranslation()
startApp(startAtAddress).then(() => {
  // Preloads the pages that most users open next.
  const nextPages = ['pages/cv/index', 'pages/my/my', 'pages/cv/home', 'pages/cv/previewCvNew']
  setTimeout(() => nextPages.forEach(path => findRoute(path)!.page().catch(() => {})), 2000)
  if (!hasChineseFonts)
    void import('./fonts')
  if (isWechat(navigator.userAgent))
    void import('./common/shareCards').then(({ provideShareCards }) => provideShareCards())
})
