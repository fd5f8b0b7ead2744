/*
 * Pins the wording of amounts in contracts and the fee in fen.
 */
import { expect, it } from 'vitest'
import { projectFee, yuanInWords } from './prices'

// In 100060, 零 follows 万 because the remainder 60 is below 1000.
it.each([[0, '零元整'], [380, '叁佰捌拾元整'], [4300, '肆仟叁佰元整'], [1005, '壹仟零伍元整'], [23_800, '贰万叁仟捌佰元整'], [100_060, '壹拾万零陆拾元整']])('%i yuan in words', (price, words) => {
  expect(yuanInWords(price)).toBe(words)
})

it('job-seeking members pay 98 %', () => {
  expect([projectFee(399), projectFee(399, { ifCourseMember: 0 }), projectFee(399, { ifCourseMember: 1 })]).toEqual([
    39_900,
    39_900,
    39_102,
  ])
})
