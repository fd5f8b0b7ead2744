import { createApp } from 'vue'
import SupportChat from './pages/index/SupportChat.vue'
import { knowsChinese } from './platform/device'
import './style.css'
import 'virtual:uno.css'

createApp(SupportChat).mount('#app')
if (!knowsChinese)
  void import('./fonts')
