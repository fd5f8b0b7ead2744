/*
 * Plays a second tab by dispatching a handmade `storage` event for a key that this tab already
 * holds in `sessionStorage`, and checks that the foreign value is ignored.
 */
import { afterEach, expect, it } from 'vitest'
import { keepPerTab, resetStorage, storage } from './storage'

declare module './storage' {
  interface Keys { text: string }
}

afterEach(resetStorage)

it('a tab keeps its own value, even after a reload and before `keepPerTab` was called', () => {
  sessionStorage.setItem('velto.text', '"begun"')
  const written = new StorageEvent('storage', { key: 'velto.text', newValue: '"elsewhere"' })
  localStorage.setItem('velto.text', '"elsewhere"')
  dispatchEvent(written)
  expect(storage.get('text')).toBe('begun')
  storage.set('text', 'finished')

  // Until here, the entry in `sessionStorage` alone marked the key.
  keepPerTab('text')
  dispatchEvent(written)
  expect([storage.get('text'), sessionStorage.getItem('velto.text')]).toEqual(['finished', '"finished"'])
})
