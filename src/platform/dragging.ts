import { useEventListener } from '@vueuse/core'

/** Elements in which dragging the mouse already does something, such as selecting text. */
const handlesDragItself = 'input, textarea, canvas, [contenteditable], [draggable=true]'

/** A drag with the mouse. It begins once the pointer has moved by more than 5 pixels. */
interface Drag { move: (to: PointerEvent) => void, end: () => void }

function closestWhere(target: Element | null, matches: (element: Element, style: CSSStyleDeclaration) => boolean) {
  for (let element = target; element; element = element.parentElement) {
    if (matches(element, getComputedStyle(element)))
      return element as HTMLElement
  }
}
const horizontalScroller = (target: Element) =>
  closestWhere(target, (element, { overflowX }) =>
    element.scrollWidth > element.clientWidth + 1 && /auto|scroll/.test(overflowX))
/** The closest element that scrolls vertically, or a fixed element, so that the page behind a dialog doesn't scroll. */
const verticalScroller = (target: Element | null) =>
  closestWhere(target, (element, { overflowY, position }) =>
    position === 'fixed' || (element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(overflowY)))

/** Scrolls smoothly to the nearest snap point. A short flick is enough to reach the next one. */
function snap(row: HTMLElement, from: number) {
  const left = row.scrollLeft
  row.style.scrollSnapType = ''
  if (getComputedStyle(row).scrollSnapType === 'none')
    return
  row.scrollTo({ left: left + Math.sign(left - from) * row.clientWidth * 0.4, behavior: 'instant' })
  const snapped = row.scrollLeft
  row.style.scrollSnapType = 'none'
  row.scrollTo({ left, behavior: 'instant' })
  row.scrollTo({ left: snapped, behavior: 'smooth' })
  setTimeout(() => row.style.scrollSnapType = '', 500)
}

function dragRow(row: HTMLElement, pressed: PointerEvent): Drag {
  const { scrollLeft: from, scrollTop: top } = row
  return {
    move({ clientX, clientY }) {
      row.style.scrollSnapType = 'none'
      row.scrollLeft = from + pressed.clientX - clientX
      // An enlarged resume scrolls in both directions.
      row.scrollTop = top + pressed.clientY - clientY
    },
    end: () => snap(row, from),
  }
}

/** Simulates touch events, because Vant's wheels, carousels and picture previews handle no others. */
function simulateTouch(widget: Element, pressed: PointerEvent): Drag {
  const dispatch = (type: string, ...touches: PointerEvent[]) =>
    widget.dispatchEvent(Object.assign(new Event(type, { cancelable: true }), { touches }))
  dispatch('touchstart', pressed)
  return { move: to => dispatch('touchmove', to), end: () => dispatch('touchend') }
}

function dragFrom(pressed: PointerEvent) {
  const { target } = pressed
  if (!(target instanceof Element) || target.closest(handlesDragItself))
    return
  const widget = target.closest('.van-picker-column, .van-image-preview__swipe-item, .van-swipe__track')
  const row = !widget && horizontalScroller(target)
  return widget ? () => simulateTouch(widget, pressed) : row ? () => dragRow(row, pressed) : undefined
}

/** Lets the mouse drag what a finger can: wheels, carousels, and rows that scroll horizontally. */
export function dragByMouse() {
  // Vant's clear button only handles touches. Preventing the default keeps the focus in the field.
  useEventListener('mousedown', (pressed) => {
    const clear = pressed.target instanceof Element && pressed.target.closest('.van-field__clear')
    if (!clear)
      return
    pressed.preventDefault()
    clear.dispatchEvent(new Event('touchstart', { cancelable: true }))
  })
  // On a wide screen the mouse wheel also scrolls the page when the pointer is beside it.
  useEventListener('wheel', ({ target, clientY, deltaY, ctrlKey }) => {
    if (target === document.documentElement && !ctrlKey)
      verticalScroller(document.elementFromPoint(innerWidth / 2, clientY))?.scrollBy(0, deltaY)
  }, { passive: true })
  useEventListener('pointerdown', (pressed) => {
    const begin = pressed.pointerType === 'mouse' && pressed.button === 0 && dragFrom(pressed)
    if (!begin)
      return
    const gesture = new AbortController()
    const during = { signal: gesture.signal }
    // Vant's picture preview also needs simulated touches for a mere click, which closes or enlarges the picture.
    let drag = (pressed.target as Element).closest('.van-image-preview') ? begin() : undefined

    function end() {
      gesture.abort()
      if (!drag)
        return
      drag.end()
      // Ignores the click that the browser sends when a drag ends above a button.
      const blocking = new AbortController()
      addEventListener('click', event => event.stopPropagation(), { capture: true, signal: blocking.signal })
      setTimeout(() => blocking.abort())
    }
    addEventListener('pointermove', (to) => {
      if (!to.buttons)
        return end()
      if (!drag && Math.hypot(to.clientX - pressed.clientX, to.clientY - pressed.clientY) > 5)
        drag = begin()
      drag?.move(to)
    }, during)
    addEventListener('pointerup', end, during)
    // Keeps the browser from dragging pictures or selecting text during a drag.
    for (const kind of ['dragstart', 'selectstart'])
      addEventListener(kind, event => event.preventDefault(), during)
  })
}
