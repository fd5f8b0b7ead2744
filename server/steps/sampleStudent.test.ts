/*
 * Starts a server with its sample data and looks up one student by nickname in each test, so both
 * need that record in the seeded store.
 */
import { createServer } from '@server/app'
import { expect, it } from 'vitest'

it('the sample student has all data for applications, and has applied', () => {
  const { services: { jobApplications, coupons, onlineResumes, users } } = createServer()
  const student = users.records.first({ nickName: '桐花开了没（示例）' })!
  expect(onlineResumes.describeMissing(student, users.jobInfo(student))).toBeFalsy()
  expect(jobApplications.records.count({ userId: student.id })).toBe(1)
  expect(coupons.welcomeGift(student)).toBeUndefined()
})

it('the sample student always graduates next June', () => {
  // On July 1 this year's June is already over, so the next one is in 2030. The profile and the
  // letter's dates have to follow the injected clock.
  const { services: { tutorWork, users } } = createServer({ now: () => new Date('2029-07-01T10:00:00+08:00') })
  const student = users.records.first({ nickName: '桐花开了没（示例）' })!
  expect(student).toMatchObject({ birthday: '2008-04-16', graduationYear: '2030-06' })
  const letter = tutorWork.records.find({ userId: student.id }).findLast(({ originalLetter }) => originalLetter)!
  expect(letter.originalLetter).toContain('I will graduate in June 2030')
  expect(letter.tutorSendEmail).toContain('From March to June 2029 I was an intern')
})
