/*
 * Tests the life of an online resume: completing it, offering it to employers, previewing, sorting
 * its sections and replacing it. `withOnlineResume` seeds a resume with the id 1 that is already
 * online, and tests then change it through `app.services`, as another page or device would. The
 * pages have to notice such changes when they are reloaded or returned to.
 */
import { findSample } from '@domain/resumes/samples'
import { expect, it, vi } from 'vitest'
import { closeAndBack, useQuery } from '@/platform/pages'
import { openApp, student } from '../../../../tests/kit'
import { withOnlineResume } from '../../../../tests/onlineResume'

const page = '/pages/onlinecv/onlineCv?cvId=1'

it('an incomplete resume isn\'t offered to employers until it is complete', async () => {
  // An empty `honor` is what makes the description of the education count as missing.
  const app = await openApp(page, { as: student, given: withOnlineResume({ honor: '' }) })
  const { resumes, users } = app.services
  const state = () => users.get(app.user.id)!.ifRecommend
  await app.sees('· 待完善')
  await app.tap('推荐我')
  await app.sees('教育经历中描述未完善!')
  // The refused request must leave the flag on the server untouched, and not just show a message.
  expect(state()).toBe(0)

  await app.tap('描述')
  await app.at('pages/packageA/education/editDescribe')
  // Fills in the description directly on the server while its editor is open, so the page below
  // must load the resume again when the user returns.
  resumes.entries.find({ section: 'education' }).forEach(({ id }) => resumes.entries.update(id, { honor: '奖学金' }))
  await closeAndBack()
  // 推荐我 isn't tapped a second time. The request made before the repair is carried out once nothing
  // is missing.
  await app.sees('已开启推荐')
  await app.misses('· 待完善')
  expect(state()).toBe(1)

  // If something is missing again, the resume is no longer shown as recommended.
  resumes.entries.find({ section: 'education' }).forEach(({ id }) => resumes.entries.update(id, { honor: '' }))
  await app.reload()
  await app.sees('补上后继续推荐给企业')
  await app.misses('已开启推荐')
})

it('a complete resume is only offered to employers on request, and has a preview', async () => {
  const app = await openApp('/pages/cv/index', { as: student, given: withOnlineResume() })
  await app.tap('宋佳怡')
  await app.sees('已完成【更新在线简历】任务')
  await app.tap('预览')
  await app.at('pages/onlinecv/onlineCvPreview')
  await app.sees('预计到岗：2099-07')
  await app.sees('实习 | 杭州 | 每周实习3天 | 可实习5月')
  await closeAndBack()
  // Completing and previewing a resume doesn't offer it to anyone. The flag changes only with the
  // tap that follows.
  expect(app.services.users.get(app.user.id)!.ifRecommend).toBe(0)
  await app.tap('推荐我')
  await app.sees('开启成功')
  await app.at('pages/recruitment/recommendPosition')
  expect(app.services.users.get(app.user.id)!.ifRecommend).toBe(1)
})

it('if the online resume was replaced on another device, the new one is edited', async () => {
  const app = await openApp(page, { as: student, given: withOnlineResume() })
  await app.sees('宋佳怡')
  const { onlineResumes, resumes, users } = app.services
  const user = users.get(app.user.id)!
  onlineResumes.putOnline(resumes.create(user, { ...findSample(785)!, basic: { name: '宋佳' } }), user)
  // The URL still has `cvId=1`. `useOnlineResume` covers this case: if the loaded resume is no
  // longer online, it replaces the page with one for the user's current `onlineCvId`.
  await app.reload()
  // 宋佳 is contained in 宋佳怡, so the old name has to be gone before the new one is tapped.
  await app.misses('宋佳怡')
  await app.tap('宋佳')
  await app.at('pages/onlinecv/basic/basicInfo')
  expect(useQuery()).toMatchObject({ cvId: '2' })
})

it('the preview of the online resume returns to its own editor', async () => {
  const app = await openApp('/pages/cv/previewCv?resumeId=1', { as: student, given: withOnlineResume() })
  await app.sees('宋佳怡')
  // The preview contains the job preferences, as for employers.
  await app.sees('每周到岗')
  await app.tap('继续编辑')
  await app.at('pages/onlinecv/onlineCv')
})

it('an online resume earns points once on each day on which it was changed', async () => {
  const app = await openApp(page, { as: student, at: '2026-03-01T23:59:00', given: withOnlineResume() })
  const { resumes, tasks } = app.services
  const report = () => tasks.report(app.services.users.get(app.user.id)!, 13).taskFlag
  // The points for the first day come from opening the page, not from a call in this test, so they
  // may take a moment.
  await vi.waitFor(() => expect(app.services.points.balance(app.user)).toBe(4))
  expect(report()).toBe(false)
  // One minute later it is a new day, but the resume hasn't been changed on it, so there is
  // nothing to earn until `touch`.
  app.clock('2026-03-02T00:00:00')
  expect(report()).toBe(false)
  resumes.touch(1)
  expect(report()).toBe(true)
})

it('schools stay above the other sections', async () => {
  const app = await openApp('/pages/onlinecv/moduleList?resumeId=1', { as: student, given: withOnlineResume() })
  await app.sees('教育经历及个人优势为必填模块')
  const titles = () => app.services.resumes.sections.find({ resumeId: 1, delFlag: 1 }, { by: 'sort' }).map(row => row.customModuleName)
  expect(titles().slice(0, 3)).toEqual(['教育经历', '实习经历', '项目经历'])
  const late = app.delayResponses('getCvInfo')
  // Sorting also works with the keyboard. The first handle belongs to 实习经历, since the schools
  // above it can't be moved, so ArrowDown swaps it with 项目经历.
  document.querySelector('[data-handle]')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true }))
  await vi.waitFor(() => expect(titles().slice(0, 3)).toEqual(['教育经历', '项目经历', '实习经历']))

  // Looks for modules in both states, so a second row would be noticed even if it weren't active.
  const added = () => app.services.resumes.sections.find({ resumeId: 1, customModuleName: '自定义模块', delFlag: [-2, 1] }).map(({ delFlag }) => delFlag)
  // The user taps the button again while the list is loading.
  await app.tap('自定义模块')
  // One held response belongs to the sorting and one to the added module, so the list on the
  // screen is out of date when the button is tapped again.
  await expect.poll(() => late.length).toBe(2)
  await app.tap('自定义模块')
  app.delayResponses('')
  late.forEach(come => come())
  await app.tap('重命名自定义模块')
  // The second tap must neither add another module nor switch off the first, so exactly one active
  // row remains.
  expect(added()).toEqual([1])
  await app.tap('返回')
  // An empty summary would be invisible, so its editor opens first.
  await app.tap('添加个人总结')
  await app.at('pages/packageA/personal/editDescribe')
})

it('content from the account isn\'t missing in the online resume, and suggestions open its page', async () => {
  const app = await openApp('/pages/cv/optimizeSuggestion?cvId=1', { as: { ...student, ifLifeMember: 1 }, given: (services, user) => {
    withOnlineResume()(services, user)
    services.resumes.entries.remove({ resumeId: 1, section: 'personal' })
    // Two fields are emptied, but only one suggestion is expected: the job is known from the
    // account, while the email address is really missing.
    services.resumes.basics.update(services.resumes.basic(1).id, { expectJob: '', email: '' })
  } })
  await app.tap('基本信息（1条）')
  await app.misses('总结你的优势')
  await app.tap('填写邮箱')
  await app.at('pages/onlinecv/onlineCv')
})

it('importing a new online resume moves the previous one to the list, and sets the city', async () => {
  const app = await openApp('/pages/cv/index', { as: student, given: withOnlineResume() })
  // Clears the preference, so the cities found below can only come from the imported file.
  app.services.users.changeJobInfo(app.user, { preferenceCity: '' })
  await app.tap('在线简历操作')
  await app.tap('更换在线简历')
  await app.tap('支持Word、PDF、TXT和图片，自动识别内容')
  await app.tap('手机文件')
  await app.chooses(new File(['张三\n13900000000\n期望城市：杭州市/武汉\n教育经历\n2020.09-2024.06 同济大学 会计学 本科'], '张三.txt'))
  await app.at('pages/onlinecv/basic/basicInfo')
  const { records } = app.services.resumes
  // The previous resume isn't deleted, it only loses its `ifOnline` flag to the new one.
  expect([1, 2].map(id => records.get(id))).toMatchObject([{ delFlag: 1, ifOnline: 0 }, { delFlag: 1, ifOnline: 1 }])
  // 杭州市/武汉 is normalized on import: the suffix 市 is dropped, and the slash becomes the comma that
  // separates preferences.
  expect(app.services.users.jobInfo(app.user)!.preferenceCity).toBe('杭州,武汉')
})
