import type { Ref } from 'vue'
import { watch } from 'vue'
import { useQuery } from '@/platform/pages'

/**
 * Keeps the filters of a list in the page's address, so that they survive a reload.
 *
 *     keepInAddress({ city, education })
 */
export function keepInAddress(filters: Record<string, Ref<string> | Ref<number>>) {
  const query = useQuery()
  for (const [name, filter] of Object.entries(filters)) {
    const saved = query[name]
    const defaultValue = filter.value
    if (saved)
      filter.value = typeof filter.value === 'number' ? Number(saved) || 0 : saved
    watch(() => filter.value, value => query[name] = value === defaultValue ? undefined : String(value))
  }
}
