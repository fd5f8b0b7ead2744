/*
 * Checks how `textUpTo` trims, cuts and cleans texts, and that `versionOf` treats a text the same
 * before and after cleaning.
 */
import { expect, it } from 'vitest'
import { versionOf } from '../fieldVersions'
import { textUpTo } from './fields'

// The 196 characters take 252 UTF-16 units, as each emoji takes two, so a limit of 200 units would
// wrongly shorten the text.
it('a text is limited by characters, as in its input field, and no character is cut in half', () => {
  const said = '讲得很清楚👍👍'.repeat(28)
  expect([...said]).toHaveLength(196)
  expect(textUpTo(200)(` ${said}\n`)).toBe(said)
  expect(textUpTo(6)(said)).toBe('讲得很清楚👍')
})

it('invisible characters of pasted texts are removed', () => {
  expect(textUpTo(200)('提交\u0000代码\b\v带教\n新\u0085人')).toBe('提交代码\n带教\n新人')
  // Both count as the same version, so no conflict is reported.
  expect(versionOf(['提交\b代码'])).toBe(versionOf(['提交代码']))
  expect(textUpTo(200)('陈\uE863')).toBe('陈䶮')
  expect(versionOf('陈\uE863')).toBe(versionOf('陈䶮'))
})
