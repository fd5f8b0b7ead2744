import { useEventListener, useMutationObserver } from '@vueuse/core'
import { nextTick } from 'vue'
import { isForInputMethod } from './inputMethods'
import { prefersReducedMotion } from './screen'

/** What those rely on who find their way by keys or a screen reader. */

/** Into a field only the user goes: the keyboard would open. */
const isField = (place: Element) => place.matches('input:not([readonly]), textarea, [contenteditable=true]')

/** Puts the focus on the first of these places that takes it. */
export function focusOn(...places: (Element | null | undefined)[]) {
  places.some((place) => {
    if (place && !isField(place))
      (place as HTMLElement).focus({ preventScroll: true })
    return place === document.activeElement
  })
}

/** Shows a part of a page, and goes on there. */
export function scrollAndFocus(part?: HTMLElement | null, behavior: ScrollBehavior = 'auto') {
  part?.scrollIntoView?.({ behavior: prefersReducedMotion() ? 'auto' : behavior })
  part?.setAttribute('tabindex', '-1')
  focusOn(part)
}

/** Rows, switches and stars that are no buttons of the browser's own answer Enter and Space like those. */
export function clickByKeyboard() {
  useEventListener('keydown', (event) => {
    const control = event.target as Element
    const isOwn = control.matches('[role=button], [role=radio], [role=checkbox], [role=switch]') && !control.matches('button, a, input')
    if (!isOwn || !['Enter', ' '].includes(event.key) || event.defaultPrevented)
      return
    // Space would scroll the page.
    event.preventDefault();
    (control as HTMLElement).click()
  })
}

/** The uppermost of those that lie over the page in sight, and stay there. */
function topDialog() {
  const shown = [...document.querySelectorAll<HTMLElement>('[role=dialog]')]
    .filter(dialog => dialog.style.display !== 'none' && !dialog.matches('[class*="-leave-"]') && !dialog.closest('.page-frame:not([data-page])'))
  return shown.sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex)).at(-1)
}

/** With Tab one goes round in what lies over a page, and not on behind it (a focus trap). */
export function trapFocus() {
  useEventListener('keydown', (event) => {
    const dialog = event.key === 'Tab' && !isForInputMethod(event) && topDialog()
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

const controls = 'button:not(:disabled), a[href], [tabindex="0"]'

/**
 * Whoever has used a control that is gone by then, such as a deleted row or the last step, goes on with what stands in
 * its place or follows it, and else with the page.
 */
export function restoreFocus() {
  let used: Element | undefined
  useEventListener('focusin', ({ target }) => used = target as Element)
  useMutationObserver(document.body, (changes) => {
    if (!used || used.isConnected)
      return
    const gone = used
    used = undefined
    const place = changes.findLast(({ removedNodes }) => [...removedNodes].some(node => node.contains(gone)))
    // What closes gives the focus back by itself.
    setTimeout(() => {
      if (!place?.target.isConnected || document.activeElement !== document.body)
        return
      const { previousSibling: before, target } = place
      const next = before?.isConnected ? before.nextSibling : target.firstChild
      const ground = topDialog() ?? document.querySelector('[data-page] main')
      const follows = (one: Element) =>
        next?.contains(one) || (next ?? target).compareDocumentPosition(one) & Node.DOCUMENT_POSITION_FOLLOWING
      const inSight = [...ground?.querySelectorAll(controls) ?? []].filter(one => one.getClientRects().length)
      focusOn(inSight.find(follows), ground)
    })
  }, { childList: true, subtree: true })
}

let quiet: Element[] = []

/**
 * What lies beside the uppermost dialog is neither read out nor reached, but for notices and the ground that closes it.
 * Answers the dialog.
 */
export function hideBackground() {
  quiet.forEach(one => one.removeAttribute('inert'))
  quiet = []
  const dialog = topDialog()
  for (let one: Element | null | undefined = dialog; one && one !== document.body; one = one.parentElement) {
    for (const other of one.parentElement?.children ?? []) {
      if (other !== one && !other.matches('[inert], [aria-live], .van-overlay'))
        quiet.push(other)
    }
  }
  quiet.forEach(one => one.setAttribute('inert', ''))
  return dialog
}

/**
 * Takes the user along into what opens on top of a page. Answers the way back to the control that opened it, or else to
 * whatever is on top by then.
 */
export function moveFocusInto() {
  const opener = document.activeElement
  let opened: HTMLElement | undefined
  void nextTick(() => {
    opened = hideBackground()
    if (opened && !opened.contains(document.activeElement))
      (opened.querySelector<HTMLElement>('[autofocus]') ?? opened).focus({ preventScroll: true })
  })
  return () => nextTick(() => {
    const dialog = hideBackground()
    const { activeElement: place, body } = document
    // Whoever has gone on elsewhere stays there.
    if (place === body || !place?.isConnected || opened?.contains(place))
      focusOn(dialog && !dialog.contains(opener) ? dialog : opener, dialog ?? document.querySelector('[data-page] main'))
  })
}
