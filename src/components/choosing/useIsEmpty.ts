import type { Ref } from 'vue'
import { refDebounced } from '@vueuse/core'
import { computed } from 'vue'

/**
 * Whether a search field is empty. Turns false with a delay: if the user taps an entry below the field while an input
 * method is composing a word, that word is entered first, and the entry must not disappear before it gets the tap.
 */
export function useIsEmpty(text: Ref<string>) {
  const isEmpty = computed(() => !text.value.trim())
  return refDebounced(isEmpty, () => isEmpty.value ? 0 : 120)
}
