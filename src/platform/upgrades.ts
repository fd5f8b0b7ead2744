import { useEventListener } from '@vueuse/core'
import { watch } from 'vue'
import { ask, toast } from './dialogs'
import { visiblePage } from './stack'

let isAsking = false

async function offerReload(title: string) {
  isAsking = true
  const agreed = await ask('重新加载后就能继续。正在填写的内容请先保存。', { title, yes: '重新加载', no: '稍后' })
  isAsking = false
  if (agreed)
    location.reload()
}

const runningBuild = () => document.querySelector('script[type=module][src^="/assets/"]')?.getAttribute('src')
let isOutdated = false

/** Checks whether the app is outdated. Each response of the server contains the name of the current build. */
export function checkBuild(build: string | null) {
  isOutdated ||= !!build && !!runningBuild() && build !== runningBuild()
}

/**
 * Offers to reload the app when it is outdated, or when one of its files couldn't be loaded: after an update the old
 * file may be gone, and browsers don't retry a failed import. Pages that couldn't be loaded show their own message.
 */
export function watchForUpdates() {
  // Asks only once, and only when another page opens, so that it doesn't interrupt the user.
  const stop = watch(visiblePage, (page) => {
    if (!isOutdated || !page || isAsking)
      return
    stop()
    void offerReload('应用有更新')
  })
  useEventListener(window, 'vite:preloadError', async () => {
    // Ignores files that were only preloaded, because the user doesn't wait for them.
    if (navigator.userActivation?.isActive === false)
      return
    const isOnline = await fetch('/').then(({ ok }) => ok, () => false)
    if (visiblePage.value?.failed || isAsking)
      return
    if (!isOnline)
      return toast('网络不给力，请稍后再试')
    await offerReload('有内容没加载出来')
  })
}
