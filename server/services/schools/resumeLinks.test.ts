/*
 * Checks when handed-in resumes disappear and what goes with them. Both tests copy the first
 * sample homework link into a new link, because submissions hang on a link. The first sends
 * resumes through `handIn` with a faked PDF and moves the server's clock past the deadline. The
 * second stores a submission directly and compares the staff's page before and after the teacher
 * or the samples go.
 */
import type { User } from '@domain/records'
import type { Services } from '..'
import { Buffer } from 'node:buffer'
import { linkFieldNames } from '@domain/schools/links'
import { createServer } from '@server/app'
import { expect, it, vi } from 'vitest'
import { withOnlineResume } from '../../../tests/onlineResume'
import { removeSampleData } from '../../steps/noSamples'

it('a submitted resume and its mail are deleted after ninety days, but not the student\'s own resume', async () => {
  // The server gets a closure over `time`, so assigning a later date moves its clock too.
  let time = new Date('2026-03-02T10:00:00')
  const { services } = createServer({ now: () => time })
  const { deadlines, desk, files, outbox, printer, resumeLinks, resumes, users } = services
  vi.spyOn(printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  const { id, ...homework } = resumeLinks.records.first({ ifHomework: 1 })!
  // With `ifHomework: 0`, `handIn` skips the target group and the limit of one submission, so this
  // user needs no student record.
  const link = resumeLinks.records.insert({ ...homework, ifHomework: 0 })
  const user = users.create({ tel: '13800000000' })
  withOnlineResume()(services, user)
  const { onlineCvId: cvId } = users.get(user.id)!
  const answers = Object.fromEntries(linkFieldNames.map(field => [field, '1'])) as Record<typeof linkFieldNames[number], string>
  const handIn = () => resumeLinks.handIn(users.get(user.id)!, { ...answers, shareLinkId: link.id, cvId, name: '宋佳怡' })
  await handIn()
  expect(outbox.latest(1)[0].attachments[0].name).toBe('1 宋佳怡的简历.pdf')
  const { url } = resumeLinks.of(user, link)!
  const closing = resumeLinks.records.insert({ ...homework, ifHomework: 0 }).id
  // Not awaited yet: `handIn` finds the link, then pauses for printing. `close` runs in that
  // pause, so the second lookup inside the transaction throws and nothing is stored.
  const late = resumeLinks.handIn(users.get(user.id)!, { ...answers, shareLinkId: closing, cvId, name: '宋佳怡' })
  resumeLinks.close(closing)
  await expect(late).rejects.toThrow('链接不存在或已停用')

  const after = (days: number) => {
    time = new Date(time.getTime() + days * 86_400_000)
    deadlines.runDue()
    const isInMail = outbox.latest().some(({ text }) => text.includes('宋佳怡'))
    const isOwn = resumes.owned(cvId, user).id === cvId
    return [resumeLinks.handedIn.count({ userId: user.id }), !!files.find(url), isInMail, isOwn]
  }
  // The days add up: the first call looks at day 89, the second at day 91. The count of 1 also
  // shows that the late submission left no record.
  expect([after(89), after(2)]).toEqual([[1, true, true, true], [0, false, false, true]])

  // A changed resume can be submitted again. The staff can delete submissions if the teacher can't be reached.
  await handIn()
  // The same resume again makes a second record, since only homework ignores a repeat.
  await handIn()
  const { waiting, decide } = desk.queues.find(({ title }) => title === '交给老师的简历')!
  expect(waiting({}, { limit: 1 }, '13900000000')).toEqual([])
  const both = waiting({}, { limit: 9 }, user.tel)
  expect(both).toHaveLength(2)
  both.forEach(({ id }) => decide(id, '撤下', ''))
  expect(resumeLinks.of(user, link)).toBeUndefined()
})

it.each<[string, (services: Services, teacher: User) => unknown]>([
  ['the teacher closes the account', ({ accountRecords, resumeLinks }, teacher) => {
    resumeLinks.erase(teacher)
    accountRecords.remove(teacher)
  }],
  ['the samples are deleted', removeSampleData],
])('submissions are deleted, and the staff\'s page still works, when %s', async (_, go) => {
  const { fetch, services } = createServer()
  const { resumeLinks, users } = services
  const [teacher, student] = [users.create({ tel: '13900000000' }), users.create({ tel: '13800000000' })]
  const { id, ...homework } = resumeLinks.records.first({ ifHomework: 1 })!
  const { id: shareLinkId } = resumeLinks.records.insert({ ...homework, userId: teacher.id })
  const answers = Object.fromEntries(linkFieldNames.map(field => [field, '宋佳怡'])) as Record<typeof linkFieldNames[number], string>
  // Inserted directly, which avoids printing and the check that the student belongs to the
  // homework's classes.
  resumeLinks.handedIn.insert({ ...answers, shareLinkId, userId: student.id, cvId: 0, url: 'resume.pdf' })
  const desk = async () => (await fetch(new Request('http://localhost/desk'))).text()
  expect(await desk()).toContain('宋佳怡')
  go(services, teacher)
  // The `s` flag lets the dot cross line breaks, so the heading must still be there and the name
  // nowhere after it.
  expect(await desk()).toMatch(/交给老师的简历(?!.*宋佳怡)/s)
})
