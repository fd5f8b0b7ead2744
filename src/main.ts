import { knowsChinese } from '@/platform/device'
import { startAtAddress } from '@/platform/history'
import { startApp } from './start'
import './style.css'
import 'virtual:uno.css'

startApp(startAtAddress).then(() => {
  if (!knowsChinese)
    void import('./fonts')
})
