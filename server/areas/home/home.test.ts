/*
 * Checks over three simulated days that only the first call of a day shows the community popup.
 */
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'

it('a popup is shown once a day, and only the last day is stored', async () => {
  // The server's clock reads this variable at each call, so raising it moves the time on.
  let day = 1
  const { fetch, services } = createServer({ now: () => new Date(`2027-03-0${day}T10:00:00+08:00`) })
  // Registered long before, as new users see no popups at first.
  const user = services.users.create({ gmtCreate: '2026-01-01 08:00:00' })
  const call = callsFrom(services.sessions.start(user), fetch)
  for (; day < 4; day++) {
    for (const isFirst of [true, false])
      expect(await call('app/article/articleinfo/getCommunityPopup')).toMatchObject({ ifShowCommunityPopup: isFirst })
  }
  expect(services.store.records('shownPopup').count()).toBe(1)
  // Seeing a popup doesn't prevent merging this account with another.
  expect(services.accountRecords.describe(user)).toBe('')
})
