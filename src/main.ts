import { isWechat } from '@domain/people/browsers'
import { hasChineseFonts } from '@/platform/device'
import { startAtAddress } from '@/platform/history'
import { findRoute } from '@/platform/routes'
import { followTranslation } from '@/platform/translation'
import { startApp } from './start'
import './style.css'

// For whoever follows a phone's console.
console.info('App Launch')
const tellState = () => console.info(document.hidden ? 'App Hide' : 'App Show')
tellState()
document.addEventListener('visibilitychange', tellState)

followTranslation()
startApp(startAtAddress).then(() => {
  // Where most go next: it is there before they tap.
  setTimeout(() => ['pages/cv/index', 'pages/my/my', 'pages/cv/home', 'pages/cv/previewCvNew'].forEach(path => findRoute(path)!.page().catch(() => {})), 2000)
  if (!hasChineseFonts)
    void import('./fonts')
  if (isWechat(navigator.userAgent))
    void import('./common/shareCards').then(({ offerCards }) => offerCards())
})
