import type { InjectionKey } from 'vue'
import { inject } from 'vue'

/** Whether the reader of a resume may write to its owner. */
export const reachable: InjectionKey<boolean> = Symbol('reachable')

/** What an address on a resume does: it opens beside the app, or is mere words on samples and to its owner. */
export function useLinks() {
  const isLive = inject(reachable, false)
  return (href: string) => isLive ? { href, target: '_blank', rel: 'noopener' } : {}
}
