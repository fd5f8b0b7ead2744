import { useEventListener } from '@vueuse/core'
import { getCurrentInstance, onMounted, shallowRef } from 'vue'
import './headPicture.css'

/** Lays a page's title bar over a picture, or over the `night` with which the page begins, until it is scrolled. */
export function useHeadPicture(unscrolled: 'seen' | 'night' = 'seen') {
  const { proxy } = getCurrentInstance()!
  const scroller = shallowRef<HTMLElement | null>()
  function show() {
    const frame = scroller.value?.closest<HTMLElement>('.page-frame')
    if (frame)
      frame.dataset.head = scroller.value!.scrollTop > 44 ? 'gone' : unscrolled
  }
  onMounted(() => {
    scroller.value = (proxy!.$el as Node).parentElement?.closest<HTMLElement>('.page-body')
    show()
  })
  useEventListener(scroller, 'scroll', show, { passive: true })
}
