/*
 * Tests the example texts with two signed-in users on one server, one with membership and one
 * without. It checks the category that fits a job, the order of the texts, the number that each
 * user sees, and the count of likes.
 */
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'

it('shows three examples to everyone and all to members, and counts one like for each user', async () => {
  const { fetch, services } = createServer()
  const callers = [{ tel: '13800000000' }, { tel: '13900000000', ifLifeMember: 1 as const }].map((user) => {
    const call = callsFrom(services.sessions.start(services.users.create(user)), fetch)
    return (path: string, body?: object) => call(`app/common/${path}`, body)
  })
  const [guest, member] = callers
  const { cvModuleCasesEntityList: classes } = await guest('getCvModuleCasesClass?id=18')
  expect(classes[0].list[0]).toMatchObject({ name: '证券/基金', moduleId: 20 })
  // The replies are compared in this order. '早餐店老板,会计' counts as a shop manager because of 店,
  // while in '老板,会计' the accountant wins: 老板 alone is only a fallback. The last job fits no
  // category.
  const jobs = ['主管护师', '炒锅师傅', '能源管理师', '早餐店老板,会计', '老板,会计', '老板', '服务员', '保安', '兽医', '种地的', '环境工程师', '厨房', '钢筋工', '修鞋匠']
  const fitting = await Promise.all(jobs.map(job => guest(`getCvModuleCasesClass?id=18&job=${job}`)))
  expect(fitting.map(reply => reply.fitting?.name)).toEqual([
    '医疗健康-临床/护理',
    '服务与技能岗位-厨师/后厨',
    '制造与工程-生产/供应链',
    '公共部门与其他-酒店/餐饮/零售',
    '财务与审计-会计/税务',
    '公共部门与其他-酒店/餐饮/零售',
    '公共部门与其他-酒店/餐饮/零售',
    '服务与技能岗位-安保/物业',
    '农业与环保-养殖/兽医',
    '农业与环保-种植/园林',
    '农业与环保-环保/水处理',
    '服务与技能岗位-厨师/后厨',
    '服务与技能岗位-装修/工地',
    undefined,
  ])

  // The job also sorts the texts within a category, so the matching one must come first.
  const forNurses = await guest('getCvModuleCasesByParentId?id=128&lang=0&job=护士')
  expect(forNurses.cvModuleCasesEntityList[0].caseTitleTwo).toBe('临床护士')
  const { fitting: schools } = await guest('getCvModuleCasesClass?id=18&job=主班老师')
  const forKindergartens = await guest(`getCvModuleCasesByParentId?id=${schools!.id}&lang=0&job=主班老师`)
  expect(forKindergartens.cvModuleCasesEntityList[0].caseTitleTwo).toBe('幼儿教师')

  const [few, all] = await Promise.all(callers.map(ask => ask('getCvModuleCasesByParentId?id=22&lang=0')))
  expect(few.cvModuleCasesEntityList).toHaveLength(3)
  // `total` tells the first user how many texts a member gets.
  expect(all.cvModuleCasesEntityList).toHaveLength(few.total)

  const { moduleId } = few.cvModuleCasesEntityList[0]
  // The first user likes twice but counts once. The member's like is withdrawn again, which leaves
  // `allAgree` at 1 and the member's own `agree` at 0.
  for (const ask of [guest, guest, member])
    await ask('giveLike', { moduleId, agree: 1 })
  await member('cancelLike', { moduleId, agree: 1 })
  const [first] = (await member('getCvModuleCasesByParentId?id=22&lang=0')).cvModuleCasesEntityList
  expect(first).toMatchObject({ allAgree: 1, agree: 0 })
})
