import { isWechat } from '@domain/people/browsers'
import { hasChineseFonts } from '@/platform/device'
import { startAtAddress } from '@/platform/history'
import { findRoute } from '@/platform/routes'
import { followTranslation } from '@/platform/translation'
import { startApp } from './start'
import './style.css'

// For debugging on a phone, through its console.
console.info('App Launch')
const logVisibility = () => console.info(document.hidden ? 'App Hide' : 'App Show')
logVisibility()
document.addEventListener('visibilitychange', logVisibility)

followTranslation()
startApp(startAtAddress).then(() => {
  // Preloads the pages that most users open next.
  const nextPages = ['pages/cv/index', 'pages/my/my', 'pages/cv/home', 'pages/cv/previewCvNew']
  setTimeout(() => nextPages.forEach(path => findRoute(path)!.page().catch(() => {})), 2000)
  if (!hasChineseFonts)
    void import('./fonts')
  if (isWechat(navigator.userAgent))
    void import('./common/shareCards').then(({ offerCards }) => offerCards())
})
