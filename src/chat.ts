/*
 * Starts the support chat alone; fonts follow only where Chinese ones are missing.
 */
import { createApp } from 'vue'
import SupportChat from './pages/home/SupportChat.vue'
import { hasChineseFonts } from './platform/device'
import './styles'

createApp(SupportChat).mount('#app')
if (!hasChineseFonts)
  void import('./fonts')
