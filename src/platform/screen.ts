import { useEventListener } from '@vueuse/core'

export const prefersReducedMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/**
 * On iPhones the keyboard covers the page. This shrinks the app to the space above the keyboard, as other phones do,
 * and keeps the focused field visible.
 */
export function stayAboveKeyboard() {
  const view = globalThis.visualViewport
  if (!view)
    return
  useEventListener(view, 'resize', () => {
    const covered = view.scale === 1 && innerHeight - view.height > 100
    document.documentElement.style.height = covered ? `${view.height}px` : ''
    if (view.scale === 1)
      focusedField()?.scrollIntoView({ block: 'nearest' })
    if (covered)
      scrollTo(0, 0)
  })
}

/** The focused field with its label, or the paragraph that is being edited in a rich text. */
function focusedField() {
  const field = document.activeElement as HTMLElement | null
  if (field?.isContentEditable)
    return getSelection()?.anchorNode?.parentElement
  return field?.matches('input, textarea') ? field.closest('.van-field') ?? field : undefined
}

/** Ignores the second tap of a double tap if the first one has moved another control under the finger. */
export function stopDoubleTaps() {
  let firstTap: { control: unknown, timeStamp: number, clientX: number, clientY: number } | undefined
  let isStray = false
  useEventListener('pointerdown', ({ target, timeStamp, clientX, clientY }) => {
    const control = (target as Element).closest('button, a, label, [role]') ?? target
    isStray
      = !!firstTap
        && control !== firstTap.control
        && timeStamp - firstTap.timeStamp < 300
        && Math.hypot(clientX - firstTap.clientX, clientY - firstTap.clientY) < 12
    if (!isStray)
      firstTap = { control, timeStamp, clientX, clientY }
  }, true)
  useEventListener('click', (event) => {
    // Clicks by the keyboard have no `detail`.
    if (!isStray || !event.detail)
      return
    isStray = false
    event.stopPropagation()
    event.preventDefault()
  }, true)
}
