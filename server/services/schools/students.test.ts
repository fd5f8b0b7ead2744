// @vitest-environment node
import { expect, it } from 'vitest'
import { createServices } from '..'

it('nobody finds out by guessing who has a student number', () => {
  const { schoolStudents, users } = createServices()
  const named = { schoolId: 1, studentId: '2023001' }
  // A `userId` of 0 leaves the number free; `bind` would refuse one that another account holds.
  schoolStudents.records.insert({ ...named, userName: '王小明', className: '', userId: 0 })
  const bind = (user: ReturnType<typeof users.create>, userName: string) =>
    schoolStudents.bind(user, { ...named, userName })
  const [guesser, student] = [users.create({}), users.create({})]
  for (let tries = 0; tries < 10; tries++)
    expect(() => bind(guesser, `王小${tries}`)).toThrow('姓名与学号不一致')
  // Even the right name is refused now, so the eleventh try tells the guesser nothing.
  expect(() => bind(guesser, '王小明')).toThrow('请10分钟后再试')
  // The wait holds for the guesser alone: another account still binds the same number.
  bind(student, '王小明')
  expect(schoolStudents.records.first({ userId: student.id })?.userName).toBe('王小明')
})
