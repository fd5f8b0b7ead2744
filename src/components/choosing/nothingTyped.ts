import type { Ref } from 'vue'
import { refDebounced } from '@vueuse/core'
import { computed } from 'vue'

/**
 * Whether a field is empty, which it stays for a moment longer: a tap on what it offers then ends the word that is
 * being chosen from its letters, and mustn't lose what it was meant for.
 */
export function nothingTyped(text: Ref<string>) {
  const isEmpty = computed(() => !text.value.trim())
  return refDebounced(isEmpty, () => isEmpty.value ? 0 : 120)
}
