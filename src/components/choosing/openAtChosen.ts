import type { Ref } from 'vue'
import type { Choice } from '@/common/choices'
import { nextTick, watch } from 'vue'

/**
 * Lists open at what was chosen before, once it is known. `turnTo` may first turn to its page and answers whether it is
 * there. The answer ends the wait: whoever has begun to tap stays where they are.
 */
export function openAtChosen(chosen: Ref<Choice[]>, lists: Ref<HTMLElement | null>[], turnTo = () => true) {
  const stop = watch(() => chosen.value.length > 0 && turnTo(), async (known) => {
    if (!known)
      return
    await nextTick()
    stop()
    lists.forEach(({ value }) => value?.querySelector('[aria-current=true], [aria-pressed=true]')?.scrollIntoView({ block: 'center' }))
  }, { immediate: true, flush: 'post' })
  return () => stop()
}
