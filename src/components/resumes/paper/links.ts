import type { InjectionKey } from 'vue'
import { inject } from 'vue'

/** Whether the contact details in a resume are links. */
export const linksEnabled: InjectionKey<boolean> = Symbol('linksEnabled')

/**
 * The attributes of a link in a resume. In samples and for the owner, links are only text. Websites open in a new tab.
 */
export function useLinks() {
  const isLive = inject(linksEnabled, false)
  return (href: string) => isLive ? { href, ...href.startsWith('http') && { target: '_blank', rel: 'noopener' } } : {}
}
