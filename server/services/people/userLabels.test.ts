import { expect, it } from 'vitest'
import { createServices } from '..'

it('the staff see a name from the profile or a resume if the account has none', () => {
  const { profiles, resumes, userLabels, users } = createServices()
  const user = users.create({ tel: '13800000001' })
  expect(userLabels.of(user.id)).toBe('13800000001')
  resumes.create(user, { basic: { name: '王晓红' }, sort: [], info: {} }, { resumeName: '门店运营' })
  expect(userLabels.of(user.id)).toBe('王晓红 13800000001')
  profiles.records.update(profiles.of(user).id, { name: '小红' })
  expect(userLabels.of(user.id)).toBe('小红 13800000001')
  expect(userLabels.of(0)).toBe('账号已注销')
})
