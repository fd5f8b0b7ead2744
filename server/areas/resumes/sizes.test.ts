// @vitest-environment node
import { newResume } from '@domain/resumes/newResume'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'
import { emptySource } from '../../services/resumes/resumes'

it('a resume whose lines are higher than any page is refused, not printed', async () => {
  const { fetch, services: { users, sessions, resumes } } = createServer()
  const user = users.create({})
  const { id } = resumes.create(user, emptySource(0))
  const call = callsFrom(sessions.start(user), fetch)
  const save = async (lineHeight: unknown) => (await call('app/cv/updateResumeEntity', { id, lineHeight })).msg
  expect([await save(10_000_000), await save(-5), await save('x'), await save(20)]).toEqual(['请求格式不正确', '请求格式不正确', '请求格式不正确', 'success'])
  expect(resumes.records.get(id)).toMatchObject({ fontSize: newResume.fontSize, lineHeight: 20 })
})
