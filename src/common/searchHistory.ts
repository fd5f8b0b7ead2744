import type { lookups } from './lookups'
import type { Keys } from '@/platform/storage'
import { computed } from 'vue'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  /** What was chosen in one form is at hand in all others that ask for the same. */
  interface Keys extends Record<`recent.${keyof typeof lookups}`, string[]> {}
}

export type Histories = { [Key in keyof Keys]: Keys[Key] extends string[] ? Key : never }[keyof Keys]

/** What the user has searched for on this device, the latest first and each text once. */
export function useSearchHistory(key: Histories) {
  const list = computed(() => (storage.get(key) || []) as string[])
  return {
    list,
    /** A text that stands there already keeps its place. */
    remember(text: string) {
      if (text && !list.value.includes(text))
        storage.set(key, [text, ...list.value] as Keys[Histories])
    },
    clear: () => storage.set(key, ''),
  }
}
