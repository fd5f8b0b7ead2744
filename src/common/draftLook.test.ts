import { expect, it } from 'vitest'
import { openApp, student } from '../../tests/kit'

it('a mere look writes no draft, which another tab would take for what was typed', async () => {
  const writes: string[] = []
  const set = Storage.prototype.setItem
  Storage.prototype.setItem = function (key: string, value: string) {
    if (key.includes('draft.job-goals'))
      writes.push(value)
    set.call(this, key, value)
  }
  const app = await openApp('/pages/onlinecv/basic/jobGoals', {
    as: student,
    given: ({ users }, user) => void users.changeJobInfo(user!, { identityType: 1, jobType: 4, jobState: 2, preferenceJob: '产品经理' }),
  })
  await app.sees('在校-毕业后到岗')
  Storage.prototype.setItem = set
  expect(writes).toEqual([])
})
