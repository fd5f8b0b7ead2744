import { createApp } from 'vue'
import SupportChat from './pages/home/SupportChat.vue'
import { knowsChinese } from './platform/device'
import './styles'

createApp(SupportChat).mount('#app')
if (!knowsChinese)
  void import('./fonts')
