/*
 * Checks `resumeLock` against small sets of resumes, comparing the language that still needs a
 * choice with the editable flag of each resume in order.
 */
import { expect, it } from 'vitest'
import { resumeLock } from './memberships'

const gmtEnd = '2026-03-01 00:00:00'
const chinese = { lang: 0 as const, keptAfter: '', gmtCreate: '2026-01-01 00:00:00' }
const english = { ...chinese, lang: 1 as const }
/**
 * A choice counts only while `keptAfter` equals the user's `gmtEnd`. The last row moves the end to
 * 2027, so this choice lapses and Chinese needs a new one (state 3).
 */
const chosen = { ...chinese, keptAfter: gmtEnd }
/**
 * Later than `gmtEnd` as a string, which works because the fixed-width format sorts by time.
 */
const createdLater = { ...chinese, gmtCreate: '2026-04-01 00:00:00' }

it.each([
  ['a member', { ifMember: 1, gmtEnd }, [chinese, chinese], 0, [1, 1]],
  ['a user who never was a member', { ifMember: 0, gmtEnd: '' }, [chinese, chinese], 0, [1, 1]],
  ['one resume in each language', { ifMember: 0, gmtEnd }, [chinese, english], 0, [1, 1]],
  ['two Chinese resumes, none chosen', { ifMember: 0, gmtEnd }, [chinese, chinese, english], 3, [0, 0, 1]],
  ['two in each language, none chosen', { ifMember: 0, gmtEnd }, [chinese, chinese, english, english], 1, [0, 0, 0, 0]],
  ['one of two was chosen', { ifMember: 0, gmtEnd }, [chinese, chosen], 0, [0, 1]],
  ['a resume created after the end', { ifMember: 0, gmtEnd }, [chinese, createdLater], 0, [1, 1]],
  ['a resume created after the choice', { ifMember: 0, gmtEnd }, [chinese, chosen, createdLater], 0, [0, 1, 1]],
  ['a resume created after the end, and chosen', { ifMember: 0, gmtEnd }, [chinese, { ...createdLater, keptAfter: gmtEnd }], 0, [1, 1]],
  ['a resume created before the choice', { ifMember: 0, gmtEnd }, [chinese, chinese, createdLater], 3, [0, 0, 1]],
  ['a choice after an earlier membership', { ifMember: 0, gmtEnd: '2027-01-01 00:00:00' }, [chinese, chosen], 3, [0, 0]],
] as const)('after a membership: %s', (_, user, resumes, state, usable) => {
  // `as const` makes the rows readonly, while `resumeLock` takes a mutable array, hence the copy.
  const { ifSetDefaultCv, ifUsable } = resumeLock(user, [...resumes])
  expect([ifSetDefaultCv, resumes.map(ifUsable)]).toEqual([state, usable])
})
