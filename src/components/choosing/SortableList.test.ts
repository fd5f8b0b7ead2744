import { beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, shallowRef } from 'vue'
import SortableList from './SortableList.vue'

const list = shallowRef<{ id: string }[]>([])
const confirm = vi.fn()
const ticks = vi.fn()
const handle = (row: number) => document.querySelectorAll('[data-handle]')[row]
const order = () => document.body.textContent!.trim()

function drag(row: number, ...ways: number[]) {
  const point = (type: string, y: number) =>
    handle(row).dispatchEvent(new PointerEvent(type, { clientY: y, isPrimary: true, bubbles: true }))
  point('pointerdown', 100)
  ways.forEach(way => point('pointermove', 100 + way))
  point('pointerup', 0)
}

beforeEach(() => {
  document.body.innerHTML = '<div id="list"></div>'
  list.value = [...'abcdef'].map(id => ({ id }))
  navigator.vibrate = ticks
  vi.clearAllMocks()
  createApp(() => h(SortableList as any, { list: list.value, onConfirm: confirm }, { default: ({ row }: any) => row.id })).mount('#list')
})

it.each([
  [2, 32, 'abcdef'],
  [2, 33, 'abdcef'],
  [1, 120, 'acdbef'],
  [3, -33, 'abdcef'],
  [0, 9999, 'bcdefa'],
])('row %i dragged by %i px gives %s', async (row, way, expected) => {
  drag(row, way)
  await vi.waitFor(() => expect(order()).toBe(expected))
  expect(confirm).toHaveBeenCalledTimes(expected === 'abcdef' ? 0 : 1)
  expect(ticks).toHaveBeenCalledTimes(expected === 'abcdef' ? 0 : 1)
  expect(list.value.map(({ id }) => id).join('')).toBe('abcdef')
})

it('moves by the arrow keys, the handle keeping its focus', async () => {
  handle(0).dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown' }))
  await vi.waitFor(() => expect(order()).toBe('bacdef'))
  expect(document.activeElement).toBe(handle(1))
  handle(5).dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown' }))
  expect(confirm).toHaveBeenCalledTimes(1)
})
