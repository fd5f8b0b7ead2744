import { useWebSocket } from '@vueuse/core'
import { onHide, onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { host } from './config'

/**
 * Asks anew as soon as the server says that something has changed, while the page shows: `onNews('service-12', load)`.
 * Whatever gets lost on the way is seen at the next look.
 */
export function onServerChange(about: string, renew: () => unknown) {
  const { open, close } = useWebSocket(`${host}/live`.replace(/^http/, 'ws'), {
    immediate: false,
    autoReconnect: { delay: 3000 },
    onConnected(socket) {
      socket.send(storage.get('token'))
      // Something may have happened while nobody listened.
      void renew()
    },
    onMessage: (_, { data }) => data === about && renew(),
  })
  onShow(open)
  onHide(() => close())
}
