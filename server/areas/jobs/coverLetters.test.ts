// @vitest-environment node
import { expect, it, vi } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { withOnlineResume } from '../../../tests/onlineResume'
import { createServer } from '../../app'

// Sixty letters of 19,000 characters come to over a million. The first must be saved and the last
// refused, so the limit has to be reached somewhere in between.
it('very long letters are rejected, as they are all loaded at once', async () => {
  const { fetch, services: { users, sessions } } = createServer()
  const call = callsFrom(sessions.start(users.create({ ifLifeMember: 1 })), fetch)
  const letter = { emailTitle: '求职', emailBody: '长'.repeat(19_000) }
  const saved = []
  for (let times = 0; times < 60; times++)
    saved.push((await call('app/email/jobemailinfo/save', letter)).msg)
  expect(saved[0]).toBe('success')
  expect(saved.at(-1)).toContain('求职信太多了')
})

it('attached resumes don\'t mention wishes for other jobs, in mails as in applications', async () => {
  const { fetch, services } = createServer()
  const user = services.users.create({ tel: '13800000000' })
  withOnlineResume()(services, user)
  const call = callsFrom(services.sessions.start(user), fetch)
  // The stub spares real printing and records the resume data that each PDF would have been made
  // from.
  const pdf = vi.spyOn(services.printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  const { resumeEmail } = services.positions.records.first({ jobName: '心内科护士' })!
  // Both mails go to the same employer, but only the second subject names the advertised job,
  // which makes it an application to that position.
  for (const emailTitle of ['求职-宋佳怡', '应聘心内科护士-宋佳怡'])
    await call('app/email/sendemail/send', { receivedBy: resumeEmail, emailTitle, emailBody: '您好' })
  // The first mail keeps the wished job and city, the second has both blanked.
  expect(pdf.mock.calls.map(([{ basic }]) => [basic.expectJob, basic.targetCityName])).toEqual([['产品运营', '杭州'], ['', '']])
})
