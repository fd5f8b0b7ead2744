import { useEventListener, useMutationObserver } from '@vueuse/core'
import { nextTick } from 'vue'
import { isForInputMethod } from './inputMethods'
import { prefersReducedMotion } from './screen'

// Focus management, for users of keyboards and screen readers

/** Text fields are never focused by the app, because that would open the phone's keyboard. */
const isField = (element: Element) => element.matches('input:not([readonly]), textarea, [contenteditable=true]')

/** Focuses the first of these elements that accepts the focus. */
export function focusOn(...elements: (Element | null | undefined)[]) {
  elements.some((element) => {
    if (element && !isField(element))
      (element as HTMLElement).focus({ preventScroll: true })
    return element === document.activeElement
  })
}

/** Scrolls to a part of a page, and moves the focus there. */
export function scrollAndFocus(part?: HTMLElement | null, behavior: ScrollBehavior = 'auto') {
  part?.scrollIntoView?.({ behavior: prefersReducedMotion() ? 'auto' : behavior })
  part?.setAttribute('tabindex', '-1')
  focusOn(part)
}

/** Makes Enter and Space click elements that only have the role of a control, such as Vant's rows and switches. */
export function clickByKeyboard() {
  useEventListener('keydown', (event) => {
    const control = event.target as Element
    const isCustom = control.matches('[role=button], [role=radio], [role=checkbox], [role=switch]') && !control.matches('button, a, input')
    if (!isCustom || !['Enter', ' '].includes(event.key) || event.defaultPrevented)
      return
    // Space would also scroll the page.
    event.preventDefault();
    (control as HTMLElement).click()
  })
}

/** The topmost open dialog. Ignores dialogs that are closing or belong to a hidden page. */
function topDialog() {
  const shown = [...document.querySelectorAll<HTMLElement>('[role=dialog]')]
    .filter(dialog => dialog.style.display !== 'none' && !dialog.matches('[class*="-leave-"]') && !dialog.closest('.page-frame:not([data-page])'))
  return shown.sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex)).at(-1)
}

/** Keeps the focus within an open dialog when the user presses Tab. */
export function trapFocus() {
  useEventListener('keydown', (event) => {
    const dialog = event.key === 'Tab' && !isForInputMethod(event) && topDialog()
    if (!dialog)
      return
    const controls = [...dialog.querySelectorAll<HTMLElement>('button, a, input, textarea, [tabindex="0"]')]
      .filter(control => control.getClientRects().length && !control.matches(':disabled'))
    const ends = event.shiftKey ? [dialog, controls[0]] : [controls.at(-1)]
    const focused = document.activeElement as HTMLElement
    if (dialog.contains(focused) && !ends.includes(focused))
      return
    event.preventDefault()
    controls.at(event.shiftKey ? -1 : 0)?.focus()
  })
}

const controlSelector = 'button:not(:disabled), a[href], [tabindex="0"]'

/**
 * When the focused element is removed, such as a deleted row, moves the focus to the control that took its place or
 * follows it, or else to the page.
 */
export function restoreFocus() {
  let focused: Element | undefined
  useEventListener('focusin', ({ target }) => focused = target as Element)
  useMutationObserver(document.body, (changes) => {
    if (!focused || focused.isConnected)
      return
    const removed = focused
    focused = undefined
    const removal = changes.findLast(({ removedNodes }) => [...removedNodes].some(node => node.contains(removed)))
    // After a delay, because a closing dialog restores the focus itself.
    setTimeout(() => {
      if (!removal?.target.isConnected || document.activeElement !== document.body)
        return
      const { previousSibling, target: parent } = removal
      const next = previousSibling?.isConnected ? previousSibling.nextSibling : parent.firstChild
      const container = topDialog() ?? document.querySelector('[data-page] main')
      const follows = (control: Element) =>
        next?.contains(control) || (next ?? parent).compareDocumentPosition(control) & Node.DOCUMENT_POSITION_FOLLOWING
      const following = [...container?.querySelectorAll(controlSelector) ?? []]
        .find(control => control.getClientRects().length && follows(control))
      focusOn(following, container)
    })
  }, { childList: true, subtree: true })
}

let inertElements: Element[] = []

/** Makes everything outside the topmost dialog inert, except for notices and the overlay. Returns that dialog. */
export function hideBackground() {
  inertElements.forEach(element => element.removeAttribute('inert'))
  inertElements = []
  const dialog = topDialog()
  for (let child: Element | null | undefined = dialog; child && child !== document.body; child = child.parentElement) {
    for (const sibling of child.parentElement?.children ?? []) {
      if (sibling !== child && !sibling.matches('[inert], [aria-live], .van-overlay'))
        inertElements.push(sibling)
    }
  }
  inertElements.forEach(element => element.setAttribute('inert', ''))
  return dialog
}

/**
 * Moves the focus into the dialog that is opening. Returns a function that moves it back to the control which opened
 * the dialog, or else to the topmost dialog or page.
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
    const { activeElement: focused, body } = document
    // If the user has already focused something else, it stays focused.
    if (focused === body || !focused?.isConnected || opened?.contains(focused))
      focusOn(dialog && !dialog.contains(opener) ? dialog : opener, dialog ?? document.querySelector('[data-page] main'))
  })
}
