/*
 * Runs the writing assistant through the app with a fresh student: drafting from an instruction,
 * polishing existing text, and writing the result back to a resume entry. The page gets its
 * context either from the entry that was edited last or from the stored `aiWritingInfo`, so tests
 * must open an entry or set that value before they open the page. Results are checked on screen
 * and in the services, where runs, points and resume entries are kept.
 */
import { plainLines } from '@domain/richText'
import { emptyFacts } from '@domain/writing'
import { emptySource } from '@server/services/resumes/resumes'
import { waitFor } from '@testing-library/dom'
import { expect, it } from 'vitest'
import { openSection } from '@/common/resumes/openSection'
import { newWritingInfo } from '@/common/resumes/writingHelp'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../../tests/kit'

/**
 * Needs a page that already shows the button for adding keywords. It doesn't check that the word
 * was accepted, so it also serves for a word that is too long.
 */
async function addKeyword(app: Awaited<ReturnType<typeof openApp>>, word: string) {
  await app.tap('添加关键词')
  await app.type('关键词', word)
  await app.tap('添加')
}

it('the assistant\'s text is only added to the entry from which the assistant was opened', async () => {
  // Set by `given` while the app opens, so `stored` below must not be called before that.
  let id = 0
  const app = await openApp('/pages/my/my', { as: student, given({ resumes }, user) {
    id = resumes.create(user!, emptySource(0)).id
    // Two sections get one entry each, so that text written into the wrong entry shows up in the
    // other. The practice entry starts without a description.
    for (const [section, fields] of [
      ['practice', { companyName: '星河科技' }],
      ['project', { projectName: '校园二手书', projectDescription: '<p>我卖掉了900本书</p>' }],
    ] as const)
      resumes.entries.insert({ section, resumeId: id, sort: 1, delFlag: 1, ...fields })
  } })
  // A function, because the resume must be read again after each save; a constant would still hold
  // the old texts.
  const stored = () => app.services.resumes.whole(app.services.resumes.records.get(id)!)
  void openSection(stored(), stored().sort.find(row => row.resumeModule === 'project')!)
  await app.tap('校园二手书')
  await app.tap('项目内容')

  await app.tap('AI助手')
  await app.sees('我卖掉了900本书')
  await app.tap('AI帮写')
  await addKeyword(app, '定价')
  await app.tap('开始帮写')
  await app.sees('定价：')
  await app.tap('写入简历')
  await app.at('pages/packageA/project/editDescribe')
  await app.tap('保存')
  await app.at('pages/packageA/project/editDetail')
  // Each section has a single entry, so the first one is the one inserted above.
  const { project: [{ projectDescription }], practice: [{ jobDescription }] } = stored().info[0]
  // The pattern demands an order: the user's sentence comes first, and the draft follows it.
  expect(projectDescription).toMatch(/900本书.+定价：/)
  expect(jobDescription).toBeFalsy()

  // If the assistant is opened from another page, it still writes for that entry, even if the user has edited another
  // one.
  void openSection(stored(), stored().sort.find(row => row.resumeModule === 'practice')!)
  // Opening this entry makes it the one edited last, so it competes with the project entry for the
  // next draft.
  await app.tap('星河科技')
  await app.at('pages/packageA/practice/editDetail')
  void openPage('/pages/user/member/aiPoint')
  await app.tap('AI简历代写')
  await addKeyword(app, '选品')
  await app.tap('开始帮写')
  await app.tap('写入简历')
  await app.at('pages/packageA/project/editDescribe')
  await app.tap('保存')
  await app.at('pages/packageA/project/editDetail')
  // The second draft comes after the first, which must still be there: own text, then 定价, then 选品.
  expect(stored().info[0].project[0].projectDescription).toMatch(/900本书.+定价：.+选品/)
})

it('improved wording replaces its original, and a draft is added after the existing text', async () => {
  // One phrase has a figure (20%) and one has none (播放量有提升), which is why the hint below asks for
  // a number for the latter.
  const own = '<p>我主要负责剪视频，播放量有提升，带来20%的销量增长</p>'
  const app = await openApp('/pages/my/my', { as: student, given({ aiPoints, resumes }, user) {
    aiPoints.add(user!, 5, '测试')
    const { id: resumeId } = resumes.create(user!, emptySource(0))
    resumes.entries.insert({ section: 'project', resumeId, sort: 1, delFlag: 1, projectName: '校园二手书', projectDescription: own })
  } })
  const stored = () => app.services.resumes.whole(app.services.resumes.exceptOnline(app.user)[0])
  void openSection(stored(), stored().sort.find(row => row.resumeModule === 'project')!)
  await app.tap('校园二手书')
  await app.tap('项目内容')
  await app.tap('AI助手')
  await app.tap('开始优化（剩余5次）')
  await app.sees('“播放量有提升”还缺一个数字')
  // The page is reloaded.
  await app.reload()
  // Works only if the polished result has outlived the reload.
  await app.tap('写入简历')
  await app.at('pages/packageA/project/editDescribe')
  await app.tap('AI助手')
  await app.tap('AI帮写')
  // The first line is a fact, the second a wish about style. Only the fact may turn up in the
  // saved text.
  await app.type('给AI的指令', '每天贴海报，一天30张\n写得专业一点')
  // The instruction is kept if the user goes back by mistake.
  for (const step of ['返回', '项目内容', 'AI助手', 'AI帮写', '开始帮写'])
    await app.tap(step)
  await app.tap('写入简历')
  await app.tap('保存')
  await app.at('pages/packageA/project/editDetail')
  // The first line is the polished text in place of the original: 我主要 is gone and 剪视频 has become
  // 剪辑视频. If it had been added instead, the old sentence would appear as well. The second line is
  // the draft, without the wish about style.
  expect(plainLines(stored().info[0].project[0].projectDescription)).toBe('负责剪辑视频，播放量有提升，带来20%的销量增长\n每天张贴海报，一天30张')
})

it('opened from another page, the assistant uses the last edited entry', async () => {
  const app = await openApp('/pages/my/my', { as: student, given({ resumes }, user) {
    const { id: resumeId } = resumes.create(user!, emptySource(0))
    resumes.entries.insert({ section: 'project', resumeId, sort: 1, delFlag: 1, projectName: '校园二手书', projectDescription: '<p>我卖掉了900本书</p>' })
  } })
  // Read once, as it only serves to open the section and nothing is saved in this test.
  const stored = app.services.resumes.whole(app.services.resumes.exceptOnline(app.user)[0])
  void openSection(stored, stored.sort.find(row => row.resumeModule === 'project')!)
  await app.tap('校园二手书')
  // The entry's page must have opened before the test leaves it, since this visit is what the
  // assistant later refers to.
  await app.at('pages/packageA/project/editDetail')
  void openPage('/pages/user/member/aiPoint')
  await app.tap('AI简历优化')
  await app.sees('我卖掉了900本书')
  await app.tap('AI帮写')
  // The name comes from the entry, and the last line is left open for the user to continue.
  await app.sees('请写一段项目经历的描述\n名称：校园二手书\n我做过的事：')
})

it('the fields become an instruction, and a ready-made text for the job is shown before a generated one', async () => {
  const app = await openApp('/pages/packageA/basic/aiOptimize?type=1', { as: student })
  await app.type('目标岗位', '护士')
  await app.tap('工作经验')
  await app.tap('在校生')
  await app.sees('请写一段工作经历的描述\n岗位：护士\n工作经验：在校生\n我做过的事：')
  // Differs from the generated text in three ways: another job title, no line for the experience,
  // and a fact at the end.
  const instruction = '请写一段工作经历的描述\n岗位：护理员\n我做过的事：每天量血压20人'
  await app.type('给AI的指令', instruction)
  // The user's changes are kept when a field changes.
  await app.type('公司', '市一院')
  // Only the new company line is added. The title stays 护理员 although the field says 护士, and the
  // deleted line about experience doesn't come back.
  await app.sees('请写一段工作经历的描述\n公司：市一院\n岗位：护理员\n我做过的事：每天量血压20人')
  await app.tap('开始帮写')
  // Waits up to four seconds, longer than the library's default of one second.
  await waitFor(() => app.sees('热门岗位的现成文字'), { timeout: 4000 })
  await app.sees('实习岗位是护士')
  // A tap on the instruction opens the assistant, and going back returns to the result.
  await app.tap('岗位：护理员')
  await app.tap('返回')
  await app.sees('实习岗位是护士')
  // Showing a ready-made text isn't counted as a run.
  expect(app.services.aiTasks.countRuns(app.user, 'ghostwriting')).toBe(0)
  await app.tap('返回')
  await app.tap('开始帮写')
  // Starting again with the same instruction now leads to a generated text, built from the user's
  // own fact.
  await app.sees('每天测量血压20人')
  await app.tap('返回')
  await app.type('给AI的指令', '每天量血压30人')
  await app.tap('开始帮写')
  // The figure changes from 20 to 30, so an earlier result shown again would fail here.
  await app.sees('每天测量血压30人')
})

it('a copied example is marked as one after saving, and isn\'t passed to the assistant', async () => {
  const app = await openApp('/pages/my/my', { as: student, given({ resumes }, user) {
    const { id: resumeId } = resumes.create(user!, emptySource(0))
    resumes.entries.insert({ section: 'project', resumeId, sort: 1, delFlag: 1, projectName: '校园二手书', projectDescription: '<p>我卖掉了900本书</p>' })
  } })
  const stored = app.services.resumes.whole(app.services.resumes.exceptOnline(app.user)[0])
  void openSection(stored, stored.sort.find(row => row.resumeModule === 'project')!)
  await app.tap('校园二手书')
  await app.tap('项目内容')
  await app.tap('使用案例')
  await app.tap('保存')
  await app.at('pages/packageA/project/editDetail')
  await app.sees('示例')
  await app.tap('项目内容')
  await app.sees('这是示例内容')
  await app.tap('AI助手')
  // The counter covers the user's own sentence only: 我卖掉了 (4), 900 (3) and 本书 (2) make 9. A copied
  // example would raise it.
  await app.sees('9/400')
  await app.tap('返回')
  await app.tap('项目内容')
  await app.tap('删除示例')
  await app.tap('保存')
  await app.at('pages/packageA/project/editDetail')
  // Compared with the exact HTML inserted above, so removing the example must not alter the user's
  // text at all.
  expect(app.services.resumes.entries.first({ section: 'project' })!.projectDescription).toBe('<p>我卖掉了900本书</p>')
})

it('an English resume requires English input, and Chinese input isn\'t charged', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  // Has to be set before the page opens. It stands in for opening the assistant from a practice
  // entry of an English resume (`lang: 1`).
  storage.set('aiWritingInfo', { ...newWritingInfo, section: 'practice', lang: 1 })
  void openPage('/pages/packageA/basic/aiOptimize?type=1')
  await app.type('给AI的指令', '收银，一天200单')
  await app.tap('开始帮写')
  await app.sees('请用英文写')
  // The refusal comes before a run is recorded, so the user can try again at no cost.
  expect(app.services.aiTasks.countRuns(app.user, 'ghostwriting')).toBe(0)
  await app.type('给AI的指令', 'served 200 guests a day')
  await app.tap('开始帮写')
  await app.sees('Served 200 guests a day')
})

it('texts that repeat the user\'s words are free; after three others, a membership or a pack is required', async () => {
  const app = await openApp('/pages/packageA/basic/aiOptimize?type=1', { as: student })
  const { orders, aiTasks, coupons } = app.services
  await app.type('给AI的指令', '我在店里收银，每天大概200单。教新人')
  await app.tap('开始帮写')
  await app.sees('基本是你说过的内容，这次不计次数')
  await app.tap('返回')
  // With the user's own text cleared, the request rests on the company and the keyword entered
  // next.
  await app.type('给AI的指令', '')
  await app.type('公司', '老王超市')
  await addKeyword(app, '盘点')
  await app.tap('开始帮写')
  await app.sees('在老王超市')
  await app.sees('盘点：【')
  await app.sees('基本是你说过的内容，这次不计次数')
  await app.tap('返回')
  expect(aiTasks.countRuns(app.user, 'ghostwriting')).toBe(0)
  // Uses up the three trial runs directly in the service. The number differs each time, so no
  // request repeats an earlier one.
  for (const times of [1, 2, 3])
    await aiTasks.generate('ghostwriting', app.user, { ...emptyFacts, told: `每天剪音频${times}段` })
  await app.type('给AI的指令', '我在店里收银，每天300单。教新人')
  await app.tap('开始帮写')
  // Even with the trial used up, a text that merely repeats the user's words is still shown.
  await app.sees('基本是你说过的内容，这次不计次数')
  await app.tap('返回')
  await app.type('给AI的指令', '每天剪音频')
  await app.tap('开始帮写')
  await app.sees('AI助手为会员功能，体验次数已用尽!')
  await app.sees('AI助手30次加油包')
  // Points pay for polishing, so they must not be offered for drafts.
  await app.misses('购买AI点数')
  const { id } = orders.pay(orders.create(app.user, { orderType: 5, goodsId: 1 }))
  // Paying for the pack also issues a voucher, exactly one.
  expect(coupons.vouchersOf(id)).toMatchObject([{ name: '导师礼券', yuan: 5 }])
  await app.tap('返回')
  await app.tap('开始帮写')
  await app.sees('剪辑音频')
  // The pack holds 30 runs, and the draft just shown took one: 30 - 1 = 29.
  expect(aiTasks.paymentOptions(app.user, 'ghostwriting').userEquityNum).toBe(29)
})

it('a member who has reached the daily limit gets a message, but no offer for a membership', async () => {
  const app = await openApp('/pages/packageA/basic/aiOptimize?type=1', { as: { ...student, ifLifeMember: 1 } })
  // Ten runs reach the daily limit, so the tap below asks for the eleventh.
  for (let times = 0; times < 10; times++)
    await app.services.aiTasks.generate('ghostwriting', app.user, { ...emptyFacts, told: `每天剪音频${times}段` })
  await app.type('给AI的指令', '每天剪音频')
  await app.tap('开始帮写')
  await app.sees('每日仅限使用10次AI助手，请明日再试!')
  await app.misses('升级会员')
})

it('an improved text costs one point, unless the changes are insignificant, and the original can be restored', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: ({ aiPoints }, user) => void aiPoints.add(user!, 5, '测试') })
  // Two different texts: the page starts with the first, for which no better wording is found, and
  // the button 用简历里的原文 later brings in the second, which can be improved.
  storage.set('aiWritingInfo', { ...newWritingInfo, section: 'project', aiOptimizeOriginal: '<p>大家的积极性也高了</p>', ownText: '<p>我主要负责剪视频</p>' })
  void openPage('/pages/packageA/basic/aiOptimize?type=0')
  await app.tap('开始优化（剩余5次）')
  await app.sees('没有找到更好的用词')
  expect(app.services.aiPoints.balance(app.user)).toBe(5)
  // This sentence already says 剪辑, so what little changes isn't worth a point and the balance
  // stays at 5.
  await app.services.aiTasks.generate('polishing', app.user, { html: '<p>我主要负责剪辑💪</p>' })
  expect(app.services.aiPoints.balance(app.user)).toBe(5)
  await app.tap('清空')
  await app.tap('用简历里的原文')
  await app.tap('开始优化（剩余5次）')
  await app.sees('优化后')
  // The first real improvement costs one point: 5 - 1 = 4.
  expect(app.services.aiPoints.balance(app.user)).toBe(4)
  await app.tap('返回')
  await app.tap('开始优化（剩余4次）')
  await app.sees('优化后')
  // The same text was paid for a moment ago, so polishing it again leaves the balance at 4.
  expect(app.services.aiPoints.balance(app.user)).toBe(4)
})

it('without points, a pack is only offered for real improvements, and the user\'s text is kept during the purchase', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  storage.set('aiWritingInfo', { ...newWritingInfo, section: 'project', aiOptimizeOriginal: '<p>大家的积极性也高了</p>', ownText: '<p>我主要负责剪视频</p>' })
  void openPage('/pages/packageA/basic/aiOptimize')
  // The button works with zero points, because whether there is something to pay for is known only
  // after the text has been examined.
  await app.tap('开始优化（剩余0次）')
  await app.sees('没有找到更好的用词，这次不收费')
  await app.tap('用简历里的原文')
  await app.tap('开始优化（剩余0次）')
  await app.sees('AI点数已用尽，前往购买AI点数!')
  await app.tap('先免费试用AI帮写')
  // Going to the drafts and back must keep the text, or the next start would have nothing to
  // polish.
  await app.tap('AI优化')
  await app.tap('开始优化（剩余0次）')
  await app.tap('立即购买')
  await app.at('pages/user/member/payMember')
  // The page is reloaded after the payment in another app.
  await app.reload()
  await app.tap('确认支付')
  await app.at('pages/user/member/paySuccessAi')
  await app.sees('可以在AI写作助手里用了')
  await app.tap('返回AI写作助手')
  // The text has now outlived the change of tabs, the reload and the purchase.
  await app.sees('我主要负责剪视频')
  await app.tap('开始优化（剩余30次）')
  await app.sees('优化后')
})

it('a keyword has at most ten characters, and can be added twice', async () => {
  const app = await openApp('/pages/packageA/basic/aiOptimize?type=1', { as: student })
  for (const word of ['静脉穿刺', '静脉穿刺'])
    await addKeyword(app, word)
  await app.sees('请写一段工作经历的描述\n关键词：静脉穿刺、静脉穿刺\n我做过的事：')
  await app.tap('移除静脉穿刺')
  // Removing takes away one of the two equal words, not both.
  await app.sees('请写一段工作经历的描述\n关键词：静脉穿刺\n我做过的事：')
  // Eleven characters, one more than allowed.
  await addKeyword(app, '一二三四五六七八九十一')
  await app.sees('最多10个字')
  await app.misses('一二三四五六七八九十一')
})
