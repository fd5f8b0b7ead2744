import { createApp } from 'vue'
import SupportChat from './pages/index/SupportChat.vue'
import './style.css'
import 'virtual:uno.css'

createApp(SupportChat).mount('#app')
if (/Linux(?!.*Android)/.test(navigator.userAgent))
  void import('./fonts')
