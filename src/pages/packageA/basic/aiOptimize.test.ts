/*
 * Opens the writing assistant in the test app and checks both what appears on the pages and what
 * the services hold. The first test follows a draft from a resume entry through the assistant and
 * back until it is saved. The second uses up the free drafts and goes on with a paid pack.
 */
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it } from 'vitest'
import { openSection } from '@/common/resumes/editSession'
import { openApp, student } from '../../../../tests/kit'

it('what the assistant writes stands in the section that it was opened from, and nowhere else', async () => {
  let id = 0
  const app = await openApp('/pages/my/my', { as: student, given({ resumes }, user) {
    id = resumes.create(user!, emptySource(0)).id
    // The internship has no description, so a draft that landed in the wrong section would show up
    // there.
    for (const [section, fields] of [['practice', { companyName: '星河科技' }], ['project', { projectName: '校园二手书', projectDescription: '<p>我卖掉了900本书</p>' }]] as const)
      resumes.items.insert({ section, resumeId: id, sort: 1, delFlag: 1, ...fields })
  } })
  const stored = () => app.services.resumes.whole(app.services.resumes.records.get(id)!)
  void openSection(stored(), stored().sort.find(row => row.resumeModule === 'project')!)
  await app.tap('校园二手书')
  await app.tap('项目内容')

  await app.tap('AI帮写')
  await app.sees('校园二手书')
  await app.type('添加关键词', '定价')
  await app.tap('添加')
  await app.tap('开始帮写')
  await app.sees('负责定价')
  await app.tap('写入简历')
  await app.at('pages/packageA/project/editDescribe')
  await app.tap('保存')
  await app.at('pages/packageA/project/editDetail')
  const { project: [{ projectDescription }], practice: [{ jobDescription }] } = stored().info[0]
  // The old sentence has to come before the new one, so the draft is added to the text and doesn't
  // replace it.
  expect(projectDescription).toMatch(/900本书.+负责定价/)
  expect(jobDescription).toBeFalsy()
})

it('after three drafts members-only begins, and a pack of uses goes on', async () => {
  const app = await openApp('/pages/packageA/basic/aiOptimize', { as: student })
  const { orders, makings } = app.services
  // These requests go straight to the service and spend the three free drafts, so the page's first
  // draft is already the fourth.
  for (const told of ['一', '二', '三'])
    await makings.ask('ghostwriting', app.user, { name: '', role: '', jobName: '', workYear: '', keywords: [], told })
  await app.type('添加关键词', '定价')
  await app.tap('添加')
  await app.tap('开始帮写')
  await app.sees('AI助手为会员功能，体验次数已用尽!')
  await app.sees('AI助手30次加油包')
  orders.pay(orders.create(app.user, { orderType: 5, goodsId: 1 }))
  await app.tap('返回')
  await app.tap('开始帮写')
  await app.sees('负责定价')
  // The pack holds 30 uses and one draft was written, which leaves 29. The refused attempt cost
  // nothing.
  expect(makings.means(app.user, 'ghostwriting').userEquityNum).toBe(29)
})
