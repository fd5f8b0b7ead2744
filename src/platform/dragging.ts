import { useEventListener } from '@vueuse/core'

/** What a drag would do something else to. */
const others = 'input, textarea, canvas, [contenteditable], [draggable=true]'

/** Follows the mouse from where it was pressed, once it has moved so far that nobody meant a click. */
interface Drag { move: (to: PointerEvent) => void, end: () => void }

function scrollerAt(target: Element | null, scrolls: (one: Element, style: CSSStyleDeclaration) => boolean) {
  for (let one = target; one; one = one.parentElement) {
    if (scrolls(one, getComputedStyle(one)))
      return one as HTMLElement
  }
}
const rowAt = (target: Element) =>
  scrollerAt(target, (one, { overflowX }) => one.scrollWidth > one.clientWidth + 1 && /auto|scroll/.test(overflowX))
/** What lies behind a dialog stays where it is. */
const columnAt = (target: Element | null) =>
  scrollerAt(target, (one, { overflowY, position }) =>
    position === 'fixed' || (one.scrollHeight > one.clientHeight + 1 && /auto|scroll/.test(overflowY)))

/** Pages come to rest at their edges. A short flick is enough for the next one. */
function settle(row: HTMLElement, from: number) {
  const left = row.scrollLeft
  row.style.scrollSnapType = ''
  if (getComputedStyle(row).scrollSnapType === 'none')
    return
  row.scrollTo({ left: left + Math.sign(left - from) * row.clientWidth * 0.4, behavior: 'instant' })
  const rest = row.scrollLeft
  row.style.scrollSnapType = 'none'
  row.scrollTo({ left, behavior: 'instant' })
  row.scrollTo({ left: rest, behavior: 'smooth' })
  setTimeout(() => row.style.scrollSnapType = '', 500)
}

function dragRow(row: HTMLElement, pressed: PointerEvent): Drag {
  const { scrollLeft: from, scrollTop: top } = row
  return {
    move({ clientX, clientY }) {
      row.style.scrollSnapType = 'none'
      row.scrollLeft = from + pressed.clientX - clientX
      // An enlarged resume goes both ways.
      row.scrollTop = top + pressed.clientY - clientY
    },
    end: () => settle(row, from),
  }
}

/** Wheels, carousels and large pictures move by themselves where they are touched. */
function touch(widget: Element, pressed: PointerEvent): Drag {
  const tell = (kind: string, ...touches: PointerEvent[]) =>
    widget.dispatchEvent(Object.assign(new Event(kind, { cancelable: true }), { touches }))
  tell('touchstart', pressed)
  return { move: to => tell('touchmove', to), end: () => tell('touchend') }
}

function dragFrom(pressed: PointerEvent) {
  const { target } = pressed
  if (!(target instanceof Element) || target.closest(others))
    return
  const widget = target.closest('.van-picker-column, .van-image-preview__swipe-item, .van-swipe__track')
  const row = !widget && rowAt(target)
  return widget ? () => touch(widget, pressed) : row ? () => dragRow(row, pressed) : undefined
}

/** On a laptop the mouse drags whatever a finger does: what scrolls sideways, wheels and carousels. */
export function dragByMouse() {
  // What empties a field hears fingers alone. The field keeps the focus.
  useEventListener('mousedown', (pressed) => {
    const clear = pressed.target instanceof Element && pressed.target.closest('.van-field__clear')
    if (!clear)
      return
    pressed.preventDefault()
    clear.dispatchEvent(new Event('touchstart', { cancelable: true }))
  })
  // On a wide screen there is much room beside the page. The wheel does there what it does above it.
  useEventListener('wheel', ({ target, clientY, deltaY, ctrlKey }) => {
    if (target === document.documentElement && !ctrlKey)
      columnAt(document.elementFromPoint(innerWidth / 2, clientY))?.scrollBy(0, deltaY)
  }, { passive: true })
  useEventListener('pointerdown', (pressed) => {
    const begin = pressed.pointerType === 'mouse' && pressed.button === 0 && dragFrom(pressed)
    if (!begin)
      return
    const gesture = new AbortController()
    const during = { signal: gesture.signal }
    // A large picture hears clicks, too, only from fingers: they close or enlarge it.
    let drag = (pressed.target as Element).closest('.van-image-preview') ? begin() : undefined

    function end() {
      gesture.abort()
      if (!drag)
        return
      drag.end()
      // Whoever lets go above a button hasn't tapped it.
      const stopped = new AbortController()
      addEventListener('click', event => event.stopPropagation(), { capture: true, signal: stopped.signal })
      setTimeout(() => stopped.abort())
    }
    addEventListener('pointermove', (to) => {
      if (!to.buttons)
        return end()
      if (!drag && Math.hypot(to.clientX - pressed.clientX, to.clientY - pressed.clientY) > 5)
        drag = begin()
      drag?.move(to)
    }, during)
    addEventListener('pointerup', end, during)
    // Pictures and words would be taken along.
    for (const kind of ['dragstart', 'selectstart'])
      addEventListener(kind, event => event.preventDefault(), during)
  })
}
