import { startAtAddress } from '@/platform/history'
import { startApp } from './start'
import './style.css'
import 'virtual:uno.css'

startApp(startAtAddress).then(() => {
  // Phones, Macs and Windows have Chinese fonts of their own; a bare Linux may have none.
  if (/Linux(?!.*Android)/.test(navigator.userAgent))
    void import('./fonts')
})
