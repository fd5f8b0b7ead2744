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
    // Where a page begins with a choice of its own, 0 is one, too.
    const first = value.value
    if (before)
      value.value = typeof value.value === 'number' ? Number(before) || 0 : before
    watch(value, now => query[name] = now || first ? String(now) : undefined)
  }
}
