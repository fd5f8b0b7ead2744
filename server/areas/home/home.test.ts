import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'

it('an invitation comes once each day, and whoever comes each day leaves no row for each', async () => {
  let day = 1
  const { fetch, services } = createServer({ now: () => new Date(`2027-03-0${day}T10:00:00+08:00`) })
  const user = services.users.create({ gmtCreate: '2026-01-01 08:00:00' })
  const call = callsFrom(services.sessions.start(user), fetch)
  for (; day < 4; day++) {
    for (const isFirst of [true, false])
      expect(await call('app/article/articleinfo/getCommunityPopup')).toMatchObject({ ifShowCommunityPopup: isFirst })
  }
  expect(services.store.records('shownPopup').count()).toBe(1)
  // Who has only looked can still join this account with another.
  expect(services.belongings.named(user)).toBe('')
})
