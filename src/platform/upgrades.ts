import { useEventListener } from '@vueuse/core'
import { watch } from 'vue'
import { ask, toast } from './dialogs'
import { top } from './stack'

let isAsking = false

async function offerReload(title: string) {
  isAsking = true
  const agreed = await ask('重新加载后就能继续。正在填写的内容请先保存。', { title, yes: '重新加载', no: '稍后' })
  isAsking = false
  if (agreed)
    location.reload()
}

const ownBuild = () => document.querySelector('script[type=module][src^="/assets/"]')?.getAttribute('src')
let isOutdated = false

/** Each answer of the server names the build that it belongs to: older scripts may not know what to do with it. */
export function checkBuild(build: string | null) {
  isOutdated ||= !!build && !!ownBuild() && build !== ownBuild()
}

/**
 * Parts of the app come when they are needed. One may be gone by then, because the app was updated meanwhile, or lost
 * on its way: browsers ask for neither again before a new start. A page that didn't come says so itself.
 */
export function watchForUpdates() {
  // Once, and never over what somebody has begun.
  const stop = watch(top, (page) => {
    if (!isOutdated || !page || isAsking)
      return
    stop()
    void offerReload('应用有更新')
  })
  useEventListener(window, 'vite:preloadError', async () => {
    // Nobody waits for what is only loaded ahead.
    if (navigator.userActivation?.isActive === false)
      return
    const isReached = await fetch('/').then(({ ok }) => ok, () => false)
    if (top.value?.failed || isAsking)
      return
    if (!isReached)
      return toast('网络不给力，请稍后再试')
    await offerReload('有内容没加载出来')
  })
}
