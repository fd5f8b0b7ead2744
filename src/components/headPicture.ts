import { useEventListener } from '@vueuse/core'
import { getCurrentInstance, onMounted, shallowRef } from 'vue'
import './headPicture.css'

/** Lays the title bar of a page over a picture until the page is scrolled. */
export function useHeadPicture() {
  const { proxy } = getCurrentInstance()!
  const scroller = shallowRef<HTMLElement | null>()
  function show() {
    const frame = scroller.value?.closest<HTMLElement>('.page-frame')
    if (frame)
      frame.dataset.head = scroller.value!.scrollTop > 44 ? 'gone' : 'seen'
  }
  onMounted(() => {
    scroller.value = (proxy!.$el as Node).parentElement?.closest<HTMLElement>('.page-body')
    show()
  })
  useEventListener(scroller, 'scroll', show, { passive: true })
}
