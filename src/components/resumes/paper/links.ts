import type { InjectionKey } from 'vue'
import { inject } from 'vue'

/** Whether the reader of a resume may write to its owner. */
export const reachable: InjectionKey<boolean> = Symbol('reachable')

/** What an address on a resume does: a website opens beside the app. On samples and to its owner it is mere words. */
export function useLinks() {
  const isLive = inject(reachable, false)
  return (href: string) => isLive ? { href, ...href.startsWith('http') && { target: '_blank', rel: 'noopener' } } : {}
}
