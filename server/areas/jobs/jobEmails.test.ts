// @vitest-environment node
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'

it('letters without an end are refused, as each look at them would read them all', async () => {
  const { fetch, services: { users, sessions } } = createServer()
  const call = callsFrom(sessions.start(users.create({ ifLifeMember: 1 })), fetch)
  const letter = { emailTitle: '求职', emailBody: '长'.repeat(19_000) }
  const saved = []
  // 60 letters of 19,000 characters come to 1,140,000, so the limit must lie somewhere on the way.
  // The test leaves open which save is the first to be refused.
  for (let times = 0; times < 60; times++)
    saved.push((await call('app/email/jobemailinfo/save', letter)).msg)
  expect(saved[0]).toBe('success')
  expect(saved.at(-1)).toContain('求职信太多了')
})
