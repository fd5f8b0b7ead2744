import type { lookups } from './lookups'
import type { Keys } from '@/platform/storage'
import { computed } from 'vue'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  /** Texts that the user has chosen in a form. All forms with the same kind of field suggest them. */
  interface Keys extends Record<`recent.${keyof typeof lookups}`, string[]> {}
}

export type HistoryKey = { [Key in keyof Keys]: Keys[Key] extends string[] ? Key : never }[keyof Keys]

/** The user's searches on this device, the latest first. */
export function useSearchHistory(key: HistoryKey) {
  const list = computed(() => (storage.get(key) || []) as string[])
  return {
    list,
    /** A text that is already in the list keeps its position. */
    remember(text: string) {
      if (text && !list.value.includes(text))
        storage.set(key, [text, ...list.value] as Keys[HistoryKey])
    },
    clear: () => storage.set(key, ''),
  }
}
