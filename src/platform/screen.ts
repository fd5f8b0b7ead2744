import { useEventListener } from '@vueuse/core'

/** Nothing moves by itself for whoever has told their device so. */
export const prefersReducedMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/**
 * iPhones lay the keyboard over the page. Here the app ends above it, as it does on other phones, and the field that is
 * typed into stays in sight.
 */
export function stayAboveKeyboard() {
  const view = globalThis.visualViewport
  if (!view)
    return
  useEventListener(view, 'resize', () => {
    const covered = view.scale === 1 && innerHeight - view.height > 100
    document.documentElement.style.height = covered ? `${view.height}px` : ''
    if (view.scale === 1)
      typedInto()?.scrollIntoView({ block: 'nearest' })
    if (covered)
      scrollTo(0, 0)
  })
}

/** The field that has the focus, with its label; of a long text the paragraph. */
function typedInto() {
  const field = document.activeElement as HTMLElement | null
  if (field?.isContentEditable)
    return getSelection()?.anchorNode?.parentElement
  return field?.matches('input, textarea') ? field.closest('.van-field') ?? field : undefined
}

/** Whatever a tap brings under the finger doesn't get the second half of a double tap. */
export function stopDoubleTaps() {
  let first: { control: unknown, timeStamp: number, clientX: number, clientY: number } | undefined
  let stray = false
  useEventListener('pointerdown', ({ target, timeStamp, clientX, clientY }) => {
    const control = (target as Element).closest('button, a, label, [role]') ?? target
    stray
      = !!first
        && control !== first.control
        && timeStamp - first.timeStamp < 300
        && Math.hypot(clientX - first.clientX, clientY - first.clientY) < 12
    if (!stray)
      first = { control, timeStamp, clientX, clientY }
  }, true)
  useEventListener('click', (event) => {
    // Keys click too, without a place.
    if (!stray || !event.detail)
      return
    stray = false
    event.stopPropagation()
    event.preventDefault()
  }, true)
}
