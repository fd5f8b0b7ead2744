import { createServer } from '@server/app'
import { expect, it } from 'vitest'

it('the sample student could apply at once, and has', () => {
  const { services: { applications, coupons, resumes, users } } = createServer()
  const student = users.records.first({ nickName: '桐花开了没（示例）' })!
  expect(resumes.lacking(student, users.jobInfo(student))).toBeFalsy()
  expect(applications.records.count({ userId: student.id })).toBe(1)
  expect(coupons.welcomeGift(student)).toBeUndefined()
})
