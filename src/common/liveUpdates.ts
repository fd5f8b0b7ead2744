import { useWebSocket } from '@vueuse/core'
import { onHide, onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { host } from './config'

/**
 * Calls `reload` when the server reports a change of this topic, as long as the page is visible:
 * `onServerChange('service-12', load)`.
 */
export function onServerChange(topic: string, reload: () => unknown) {
  const { open, close } = useWebSocket(`${host}/live`.replace(/^http/, 'ws'), {
    immediate: false,
    autoReconnect: { delay: 3000 },
    onConnected(socket) {
      socket.send(storage.get('token'))
      // Reloads on each new connection, because the server couldn't report changes before it.
      void reload()
    },
    onMessage: (_, { data }) => data === topic && reload(),
  })
  onShow(open)
  onHide(() => close())
}
