import { expect, it } from 'vitest'
import { resumeLock } from './memberships'

const gmtEnd = '2026-03-01 00:00:00'
const chinese = { lang: 0 as const, keptAfter: '', gmtCreate: '2026-01-01 00:00:00' }
const english = { ...chinese, lang: 1 as const }
const kept = { ...chinese, keptAfter: gmtEnd }
const later = { ...chinese, gmtCreate: '2026-04-01 00:00:00' }

it.each([
  ['a member', { ifMember: 1, gmtEnd }, [chinese, chinese], 0, [1, 1]],
  ['whoever never was a member', { ifMember: 0, gmtEnd: '' }, [chinese, chinese], 0, [1, 1]],
  ['one of each language', { ifMember: 0, gmtEnd }, [chinese, english], 0, [1, 1]],
  ['two Chinese ones without a choice', { ifMember: 0, gmtEnd }, [chinese, chinese, english], 3, [0, 0, 1]],
  ['two of each', { ifMember: 0, gmtEnd }, [chinese, chinese, english, english], 1, [0, 0, 0, 0]],
  ['a choice made', { ifMember: 0, gmtEnd }, [chinese, kept], 0, [0, 1]],
  ['one was added since', { ifMember: 0, gmtEnd }, [chinese, later], 0, [1, 1]],
  ['one was added since the choice', { ifMember: 0, gmtEnd }, [chinese, kept, later], 0, [0, 1, 1]],
  ['one was added since, and chosen', { ifMember: 0, gmtEnd }, [chinese, { ...later, keptAfter: gmtEnd }], 0, [1, 1]],
  ['one was added before the choice', { ifMember: 0, gmtEnd }, [chinese, chinese, later], 3, [0, 0, 1]],
  ['a choice made after an earlier membership', { ifMember: 0, gmtEnd: '2027-01-01 00:00:00' }, [chinese, kept], 3, [0, 0]],
] as const)('after a membership: %s', (_, user, resumes, state, usable) => {
  const { ifSetDefaultCv, ifUsable } = resumeLock(user, [...resumes])
  expect([ifSetDefaultCv, resumes.map(ifUsable)]).toEqual([state, usable])
})
