/*
 * Pins exact results for darkening and mixing colours, including short codes such as #fff and
 * lower-case output.
 */
import { expect, it } from 'vitest'
import { readable, tint } from './colours'

it.each([
  ['#000000', '#000000'],
  ['#1F3A5F', '#1f3a5f'],
  ['#FEA100', '#b77400'],
  ['#fff', '#858585'],
])('text in %s is darkened to %s', (colour, expected) => {
  expect(readable(colour)).toBe(expected)
})

it('a tint lies between the colour and white', () => {
  // Half of black is 255 - 255 * 50 / 100 = 127.5, which rounds to 128, or 80 in hex.
  expect(['#000', '#FF0000'].map(colour => tint(colour, 50))).toEqual(['#808080', '#ff8080'])
})
