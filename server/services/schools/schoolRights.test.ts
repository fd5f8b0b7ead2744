// @vitest-environment node
import { expect, it } from 'vitest'
import { createServer } from '../../app'

it('students can use what their school has paid for, and failed attempts don\'t count', () => {
  const { services: { aiPoints, aiTasks, schoolStudents, store, users } } = createServer()
  const [student, stranger] = [users.create({}), users.create({})]
  const { id } = schoolStudents.records.first()!
  // Rights are looked up through the `userId` of student records, so the account needs this link.
  // The stranger has no such record and is refused.
  schoolStudents.records.update(id, { userId: student.id })
  aiTasks.offers('mockInterview', { name: '模拟面试', price: 5, write: ({ choose }) => choose() })
  const start = (mock: number, user = student, choose: () => [] = () => []) => aiTasks.start('mockInterview', mock, user, { choose }, { payType: 2 })

  expect(aiTasks.paymentOptions(student, 'mockInterview')).toMatchObject({ ifSchoolEquity: true, schoolEquityCanUse: 1 })
  expect(() => start(1, stranger)).toThrow('你的学校还没有开通这项权益')
  start(2)
  start(2)
  // Mock 2 was started twice but counts once, so three starts leave two uses. The limit per
  // student is 2 here: this start passes with one use counted, and the next one is refused because
  // 2 >= 2.
  start(3)
  expect(() => start(4)).toThrow('本年个人使用数量已达学校设置上限')
  expect(aiTasks.paymentOptions(student, 'mockInterview').schoolEquityCanUse).toBe(0)
  expect([aiPoints.balance(student), store.records('schoolRightUse').count()]).toEqual([0, 2])

  // Students of two schools can use the rights of both.
  const { schoolId } = schoolStudents.records.get(id)!
  const other = store.records('schoolRight').find({ work: 'mockInterview' }).find(right => right.schoolId !== schoolId)!
  schoolStudents.records.insert({ ...schoolStudents.records.get(id)!, schoolId: other.schoolId })
  // Uses are counted per right. The first school's right is at 0 now, while the other one is
  // untouched and at 1, so `of` prefers it.
  expect(aiTasks.paymentOptions(student, 'mockInterview')).toMatchObject({ schoolEquityCanUse: 1, schoolEquityId: other.id })
  start(5)
  expect(store.records('schoolRightUse').count({ rightId: other.id })).toBe(1)
})
