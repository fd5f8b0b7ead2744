import type { Ref } from 'vue'
import { nextTick, watch } from 'vue'

/** What the finger is on stays there while a change above a scrolled list pushes it down or pulls it up. */
export function keepPlace(change: Ref, ...lists: Ref<HTMLElement | null>[]) {
  watch(change, async () => {
    const places = lists.map(({ value }) => ({ value, top: value?.getBoundingClientRect().top ?? 0 }))
    await nextTick()
    for (const { value, top } of places)
      value?.scrollBy(0, value.getBoundingClientRect().top - top)
  })
}
