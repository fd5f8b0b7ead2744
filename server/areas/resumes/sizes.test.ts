// @vitest-environment node
import { newResume } from '@domain/resumes/newResume'
import { sections } from '@domain/resumes/sections'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'
import { emptySource } from '../../services/resumes/resumes'

// One request per value, in order: the first three are refused as malformed, and only 20 reaches
// the record.
it('refuses line heights that no page has', async () => {
  const { fetch, services: { users, sessions, resumes } } = createServer()
  const user = users.create({})
  const { id } = resumes.create(user, emptySource(0))
  const call = callsFrom(sessions.start(user), fetch)
  const save = async (lineHeight: unknown) => (await call('app/cv/updateResumeEntity', { id, lineHeight })).msg
  expect([await save(10_000_000), await save(-5), await save('x'), await save(20)]).toEqual(['请求格式不正确', '请求格式不正确', '请求格式不正确', 'success'])
  // The font size still has its default, so a request with only a line height leaves the other
  // settings alone.
  expect(resumes.records.get(id)).toMatchObject({ fontSize: newResume.fontSize, lineHeight: 20 })
})

it('a resume can\'t grow beyond what can be printed, but it can get shorter', async () => {
  const { fetch, services: { users, sessions, resumes } } = createServer()
  const user = users.create({})
  const { id: resumeId } = resumes.create(user, emptySource(0))
  const call = callsFrom(sessions.start(user), fetch)
  const { add, update } = sections.practice.paths
  const save = async (text: string) => (await call(add!, { resumeId, jobDescription: text })).msg
  const long = '长'.repeat(19_000)
  // Fifteen texts of 19,000 characters make 285,000 and fit. A sixteenth would make 304,000 and is
  // refused.
  for (let entry = 0; entry < 15; entry++)
    expect(await save(long)).toBe('success')
  expect(await save(long)).toContain('内容过长')
  const [first] = resumes.entries.find({ resumeId, section: 'practice' })
  // Shortening one text to a single character leaves 266,001, so the next long one brings the
  // total to 285,001 and fits again.
  expect((await call(update, { ...first, jobDescription: '短' })).msg).toBe('success')
  expect(await save(long)).toBe('success')
  const [{ id: mainId }] = resumes.entries.find({ resumeId, section: 'skillOrCert' })
  const addSkill = async () => (await call('app/cv/insertSkillOrCert', { mainId, name: long, describe: long })).msg
  // Each skill carries the long text twice, 38,000 characters. The check asks for at least one
  // refusal among three attempts, so it doesn't fix which attempt crosses the limit.
  expect([await addSkill(), await addSkill(), await addSkill()]).toContain('简历内容过长，请精简后再试')
})
