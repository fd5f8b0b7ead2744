/*
 * Checks that made names suit file systems and links.
 */
import { expect, it } from 'vitest'
import { fileName } from './fileName'

it('a file can have every name that is made for it, and links can carry it', () => {
  expect(fileName('../a/b: c?')).toBe('_a_b_ c_')
  expect(fileName(' ')).toBe('未命名')
  // Cutting at 120 units halves the emoji, and `encodeURIComponent` throws on half a character.
  expect(encodeURIComponent(fileName(`${'长'.repeat(119)}😀`))).toMatch(/%E9%95%BF_$/)
})
