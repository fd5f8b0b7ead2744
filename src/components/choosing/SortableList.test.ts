/*
 * Mounts the list on a bare page and moves its rows by synthetic pointer and key events. The mocks
 * count saved orders and vibrations, and the parent's list is a shared ref that is refilled before
 * each test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, shallowRef } from 'vue'
import SortableList from './SortableList.vue'

/**
 * A shallow ref only reacts to a new array, so tests replace the list instead of changing it.
 */
const list = shallowRef<{ id: string }[]>([])
const confirm = vi.fn()
const ticks = vi.fn()
const handle = (row: number) => document.querySelectorAll('[data-handle]')[row]
const order = () => document.querySelector('ul')!.textContent!.trim()

const point = (row: number, type: string, y: number) =>
  handle(row).dispatchEvent(new PointerEvent(type, { clientY: y, isPrimary: true, bubbles: true }))

function drag(row: number, distance: number) {
  point(row, 'pointerdown', 100)
  point(row, 'pointermove', 100 + distance)
  // The position 0 must not matter: the last `pointermove` decides where the row lands.
  point(row, 'pointerup', 0)
}

beforeEach(() => {
  document.body.innerHTML = '<div id="list"></div>'
  list.value = [...'abcdef'].map(id => ({ id }))
  navigator.vibrate = ticks
  vi.clearAllMocks()
  const props = () => ({ list: list.value, nameOf: ({ id }: any) => id, onConfirm: confirm })
  createApp(() => h(SortableList as any, props(), { default: ({ row }: any) => row.id })).mount('#list')
})

// The results fit rows of 65 px with rounding: 32 / 65 = 0.49 stays, 33 / 65 = 0.51 moves one
// place, and 120 / 65 = 1.85 moves two. A drag of 9999 px stops at the last place.
it.each([
  [2, 32, 'abcdef'],
  [2, 33, 'abdcef'],
  [1, 120, 'acdbef'],
  [3, -33, 'abdcef'],
  [0, 9999, 'bcdefa'],
])('row %i dragged by %i px gives %s', async (row, distance, expected) => {
  drag(row, distance)
  await vi.waitFor(() => expect(order()).toBe(expected))
  expect(confirm).toHaveBeenCalledTimes(expected === 'abcdef' ? 0 : 1)
  // One vibration comes even if nothing moves. Passing two rows in a single `pointermove` adds one
  // more, not two.
  expect(ticks).toHaveBeenCalledTimes(expected === 'abcdef' ? 1 : 2)
  // The parent's list stays as it was. The new order reaches it through `onConfirm`.
  expect(list.value.map(({ id }) => id).join('')).toBe('abcdef')
})

it('moves a row by the arrow keys, and keeps the focus on its handle', async () => {
  handle(0).dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown' }))
  await vi.waitFor(() => expect(order()).toBe('bacdef'))
  expect(document.activeElement).toBe(handle(1))
  expect(document.querySelector('[role=status]')!.textContent).toContain('a，第2个，共6个')
  // The last row can't go further down, so nothing more is confirmed.
  handle(5).dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown' }))
  expect(confirm).toHaveBeenCalledTimes(1)
})

it('a drag continues when the parent passes the saved order of the previous one', async () => {
  drag(0, 55)
  await vi.waitFor(() => expect(order()).toBe('bacdef'))
  point(5, 'pointerdown', 100)
  // New objects with the same ids arrive in mid-drag. Row 5, 'f', must still follow the pointer
  // and end up before 'e'.
  list.value = [...'bacdef'].map(id => ({ id }))
  await nextTick()
  point(5, 'pointermove', 45)
  point(5, 'pointerup', 0)
  await vi.waitFor(() => expect(order()).toBe('bacdfe'))
})
