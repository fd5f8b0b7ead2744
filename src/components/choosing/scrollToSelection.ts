import type { Ref } from 'vue'
import type { Choice } from '@/common/choices'
import { nextTick, watch } from 'vue'

/**
 * Scrolls to the selected entry once it has loaded. `openSection` can first open the part of the list that contains it,
 * and returns false if the list hasn't loaded yet. Call the returned function when the user begins to tap: the list
 * then doesn't move any more.
 */
export function scrollToSelection(chosen: Ref<Choice[]>, lists: Ref<HTMLElement | null>[], openSection = () => true) {
  const stop = watch(() => chosen.value.length > 0 && openSection(), async (isReady) => {
    if (!isReady)
      return
    await nextTick()
    stop()
    lists.forEach(({ value }) => value?.querySelector('[aria-current=true], [aria-pressed=true]')?.scrollIntoView({ block: 'center' }))
  }, { immediate: true, flush: 'post' })
  return () => stop()
}
