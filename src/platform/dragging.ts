/** What a drag would do something else to. */
const others = 'input, textarea, canvas, [contenteditable], [draggable=true]'

function rowAt(target: EventTarget | null) {
  if (!(target instanceof Element) || target.closest(others))
    return
  for (let one: Element | null = target; one; one = one.parentElement) {
    if (one.scrollWidth > one.clientWidth + 1 && /auto|scroll/.test(getComputedStyle(one).overflowX))
      return one as HTMLElement
  }
}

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

/** On a laptop the mouse drags whatever scrolls sideways, as a finger does. */
export function dragRows() {
  addEventListener('pointerdown', ({ pointerType, button, target, clientX: pressedAt }) => {
    const row = pointerType === 'mouse' && button === 0 && rowAt(target)
    if (!row)
      return
    const from = row.scrollLeft
    const gesture = new AbortController()
    const during = { signal: gesture.signal }
    let dragged = false

    function end() {
      gesture.abort()
      if (!dragged)
        return
      settle(row as HTMLElement, from)
      // Whoever lets go above a button hasn't tapped it.
      const stopped = new AbortController()
      addEventListener('click', event => event.stopPropagation(), { capture: true, signal: stopped.signal })
      setTimeout(() => stopped.abort())
    }
    addEventListener('pointermove', ({ clientX, buttons }) => {
      if (!buttons)
        return end()
      dragged ||= Math.abs(clientX - pressedAt) > 5
      if (dragged) {
        row.style.scrollSnapType = 'none'
        row.scrollLeft = from + pressedAt - clientX
      }
    }, during)
    addEventListener('pointerup', end, during)
    // Pictures and words would be taken along.
    for (const kind of ['dragstart', 'selectstart'])
      addEventListener(kind, event => event.preventDefault(), during)
  })
}
