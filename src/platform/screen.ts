import { nextTick } from 'vue'

/**
 * iPhones lay the keyboard over the page. Here the app ends above it, as it does on other phones, and the field that is
 * typed into stays in sight.
 */
export function stayAboveKeyboard() {
  const view = globalThis.visualViewport
  view?.addEventListener('resize', () => {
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
  addEventListener('pointerdown', ({ target, timeStamp, clientX, clientY }) => {
    const control = (target as Element).closest('button, a, label, [role]') ?? target
    stray
      = !!first
        && control !== first.control
        && timeStamp - first.timeStamp < 300
        && Math.hypot(clientX - first.clientX, clientY - first.clientY) < 12
    if (!stray)
      first = { control, timeStamp, clientX, clientY }
  }, true)
  addEventListener('click', (event) => {
    // Keys click too, without a place.
    if (!stray || !event.detail)
      return
    stray = false
    event.stopPropagation()
    event.preventDefault()
  }, true)
}

/** Where the focus may go by itself. Into a field only the user goes: the keyboard would open. */
export const takesFocus = (place: Element | null): place is HTMLElement => !!place?.matches('h1, button, a, [readonly]')

/** The uppermost of those that lie over the page in sight. */
function topDialog() {
  const shown = [...document.querySelectorAll<HTMLElement>('[role=dialog]')]
    .filter(dialog => dialog.style.display !== 'none' && !dialog.closest('.page-frame:not([data-page])'))
  return shown.sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex)).at(-1)
}

/** With Tab one goes round in what lies over a page, and not on behind it (a focus trap). */
export function stayInDialogs() {
  addEventListener('keydown', (event) => {
    const dialog = event.key === 'Tab' && topDialog()
    if (!dialog)
      return
    const controls = [...dialog.querySelectorAll<HTMLElement>('button, a, input, textarea, [tabindex="0"]')]
      .filter(one => one.getClientRects().length && !one.matches(':disabled'))
    const ends = event.shiftKey ? [dialog, controls[0]] : [controls.at(-1)]
    const place = document.activeElement as HTMLElement
    if (dialog.contains(place) && !ends.includes(place))
      return
    event.preventDefault()
    controls.at(event.shiftKey ? -1 : 0)?.focus()
  })
}

/**
 * Whoever finds their way by keys or a screen reader is taken along into what opens on top of a page. Answers the way
 * back to the button that opened it.
 */
export function takeFocusAlong() {
  const opener = document.activeElement
  void nextTick(() => {
    const dialog = topDialog()
    if (!dialog?.contains(document.activeElement))
      (dialog?.querySelector<HTMLElement>('[autofocus]') ?? dialog)?.focus({ preventScroll: true })
  })
  return () => takesFocus(opener) && opener.focus({ preventScroll: true })
}
