import type { Ref } from 'vue'
import { watch } from 'vue'
import { useQuery } from '@/platform/pages'

/**
 * Keeps what a list is narrowed down by in the page's address: whoever comes back to a page that was loaded anew finds
 * the same list.
 *
 *     keepInAddress({ city, education })
 */
export function keepInAddress(chosen: Record<string, Ref<string> | Ref<number>>) {
  const query = useQuery()
  for (const [name, value] of Object.entries(chosen)) {
    const before = query[name]
    const first = value.value
    if (before)
      value.value = typeof value.value === 'number' ? Number(before) || 0 : before
    // What the page begins with by itself needs no place there.
    watch(() => value.value, now => query[name] = now === first ? undefined : String(now))
  }
}
