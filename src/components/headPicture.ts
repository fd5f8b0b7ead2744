import { useEventListener } from '@vueuse/core'
import { getCurrentInstance, onMounted, shallowRef } from 'vue'
import './headPicture.css'

/**
 * Shows a picture behind the page's title bar until the user scrolls. With the style `dark`, the title bar
 * is dark instead, like the top of a shop page.
 */
export function useHeadPicture(style: 'picture' | 'dark' = 'picture') {
  const { proxy } = getCurrentInstance()!
  const scroller = shallowRef<HTMLElement | null>()
  function show() {
    const frame = scroller.value?.closest<HTMLElement>('.page-frame')
    if (frame)
      frame.dataset.head = scroller.value!.scrollTop > 44 ? 'scrolled' : style
  }
  onMounted(() => {
    scroller.value = (proxy!.$el as Node).parentElement?.closest<HTMLElement>('.page-body')
    show()
  })
  useEventListener(scroller, 'scroll', show, { passive: true })
}
