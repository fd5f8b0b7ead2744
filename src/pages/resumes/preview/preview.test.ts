/*
 * Tests the preview of a resume: layout and font settings, templates, school themes, export and
 * shared links, in the whole app with its server services. The page shows a change before the
 * server has answered, so many checks look at the page first and then wait with `vi.waitFor` until
 * the record has followed. Several tests start through `preview`, others open an address of their
 * own because they need another user, clock or resume. All of them build on sample 785, whose
 * texts and school appear in the checks.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { formatAge } from '@domain/resumes/paper/filters'
import { findSample } from '@domain/resumes/samples'
import { schools } from '@domain/tables/schools'
import { expect, it, vi } from 'vitest'
import { http } from '@/common/service'
import { closeAndBack } from '@/platform/pages'
import { openApp, student } from '../../../../tests/kit'

/**
 * `info` is split off so that `given` can replace the `practice` entries and keep the other
 * sections of the sample.
 */
const { info, ...sample } = findSample(785)!
/**
 * A single entry with both dates makes the date format visible as text: '2025.07' in one format,
 * '2025年07月' in the other.
 */
const practice = [{ companyName: '橙篮生鲜', startTime: '2025-07', endTime: '2025-12' } as object]
const given = ({ resumes }: Services, user?: { id: number }) => void resumes.create(user!, { ...sample, info: { ...info, practice } }, { resumeName: '产品实习' })

/**
 * Opens the preview and gets past the first prompt. `resume` is a function so that each check
 * reads the record as it is then, not as it was at the start.
 */
async function preview(as: Partial<User> = student) {
  const app = await openApp('/pages/cv/previewCvNew?resumeId=1', { as, given })
  await app.tap('跳过')
  return { ...app, resume: () => app.services.resumes.records.get(1)! }
}

it('a change is shown at once, and sent again with the next one if the connection failed', async () => {
  const app = await preview()
  await app.tap('布局')
  await app.tap('模块标题')
  await app.sees('2025.07-2025.12')
  app.disconnect()
  await app.tap('日期格式2021年03月-2021年04月')
  await app.sees('2025年07月-2025年12月')
  await app.sees('网络不给力')
  // The page already shows the new format, while the record still has the old `dateType` 1.
  expect(app.resume()).toMatchObject({ dateType: 1, titleType: 0 })
  app.reconnect()
  await app.tap('标题行数一行')
  // Only the title setting was tapped after reconnecting, so `dateType` 0 shows that the failed
  // change was sent along with it.
  await vi.waitFor(() => expect(app.resume()).toMatchObject({ dateType: 0, titleType: 1 }))
})

it('a change that the server refuses is undone, and the reason is shown', async () => {
  // The membership ends at the very moment at which the clock of this test stands, so it is
  // already over.
  const as = { ...student, gmtEnd: '2026-01-01 00:00:00' }
  const app = await openApp('/pages/cv/previewCv?resumeId=1', { as, at: '2026-01-01T00:00:00', given(...all) {
    // The second resume takes the user beyond the one that stays editable without a membership,
    // which is what locks them. The call reaches the outer `given`, since a method's name isn't in
    // scope in its own body.
    [1, 2].forEach(() => given(...all))
    // This font size is larger than the font allows. The preview reduces it, but can't save that in a locked resume.
    all[0].resumes.records.update(1, { fontFamily: 0, fontSize: 16 })
  } })
  // The spy starts after the page has opened, so both counts below cover the requests sent from
  // here on.
  const sent = vi.spyOn(http, 'post')
  await app.tap('布局')
  await app.tap('模块标题')
  await app.tap('日期格式2021年03月-2021年04月')
  await app.sees('2025年07月-2025年12月')
  await app.sees('此简历已锁定')
  // The old format is back: the refused change is undone on the page without a reload.
  await app.sees('2025.07-2025.12')
  await app.reload()
  await app.sees('2025.07-2025.12')
  // Gives a delayed save the time to show up. The single request counted next is the refused
  // change, so the reload didn't try to save the reduced font size.
  await new Promise(done => setTimeout(done, 400))
  expect(sent).toHaveBeenCalledTimes(1)

  // Once the resume is unlocked, the reduced size is saved.
  const { services, user } = app
  services.users.records.update(user.id, { gmtEnd: '' })
  await app.reload()
  await vi.waitFor(() => expect(services.resumes.records.get(1)!.fontSize).toBe(14))
  // The second request is the one that saves the font size, reduced from 16 to 14.
  expect(sent).toHaveBeenCalledTimes(2)
})

it('a message explains which settings exclude each other', async () => {
  const app = await preview()
  await app.tap('布局')
  await app.tap('模块标题')
  // The order of the taps matters, as each setting decides whether the next is allowed. One line
  // rules out hiding the city. Back at two lines, the alignment to both sides is refused, and so
  // is centring until the date is moved to the left.
  await app.tap('标题行数一行')
  await app.tap('城市隐藏')
  await app.sees('城市仅在两行标题时显示')
  await app.tap('标题行数两行')
  await app.tap('标题对齐两端')
  await app.sees('标题两端对齐仅在一行标题时可用')
  await app.tap('标题对齐居中')
  await app.sees('居中对齐仅在一行标题或两行标题日期居左时可用')
  await app.tap('日期位置居左')
  await app.tap('标题对齐居中')
  // These values are the last accepted choices: two lines, centred, with the date on the left. The
  // refused taps have left no trace.
  await vi.waitFor(() => expect(app.resume()).toMatchObject({ titleType: 0, titleAlign: 1, dateAlignType: 0 }))
  // The chosen font doesn't allow 15 px, so the size is reduced.
  await app.tap('文字')
  await app.type('字号', '15')
  await app.tap('字体微软雅黑')
  await vi.waitFor(() => expect(app.resume()).toMatchObject({ fontFamily: 0, fontSize: 14 }))
  // Going back only closes the panel.
  await closeAndBack()
  await app.misses('字号')
  await app.at('pages/cv/previewCvNew')
})

it('entries are sorted by date: ongoing ones first, those without a date last', async () => {
  // Each row gives company, start, end and whether it is ongoing. C has the earliest start of the
  // dated entries and no end, so only its last value can bring it to the front.
  const practice = [['A', '2020-01', '2020-05'], ['B'], ['C', '2019-03', '', 1], ['D', '2021-01', '2021-02']]
    .map(([companyName, startTime, endTime, ifNow]) => ({ companyName, startTime, endTime, ifNow }) as object)
  const app = await openApp('/pages/cv/previewCv?resumeId=1', {
    as: student,
    given: ({ resumes }, user) => void resumes.create(user!, { ...findSample(785)!, info: { practice } }),
  })
  await app.tap('布局')
  await app.tap('时间倒序')
  await app.sees('已按时间倒序排列')
  // Reading by `sort` checks the saved order, not just the one on the page. It happens right after
  // the message, which works only if the message comes after the save.
  const items = app.services.resumes.entries.find({ resumeId: 1 }, { by: 'sort' })
  // C is ongoing, D ended in 2021-02, A in 2020-05, and B has no date.
  expect(items.map(({ companyName }) => companyName)).toEqual(['C', 'D', 'A', 'B'])
})

it('anyone can try templates for members, but only members can export them', async () => {
  const app = await preview()
  await app.tap('风格')
  await app.tap('搜索模板')
  await app.type('搜索风格模板', '个性')
  await app.tap('时间轴，会员')
  await app.sees('升级优享会员可使用此模板')
  await app.tap('保存')
  await app.tap('导出')
  await app.sees('会员专享')
  await app.tap('再想想')
  // The style is saved although the user isn't a member. The limit applies to the export.
  await vi.waitFor(() => expect(app.resume().styleId).toBe(11))
  // The same export without the page: the server has to refuse it by itself, with the reason that
  // the page gives.
  await expect(http.get('app/ignore/toPdf/resumeToPdfApp/V3/:id', { id: 1, from: 'sheet' })).rejects.toMatchObject({ code: 403, message: '升级优享会员可使用此模板' })

  app.services.users.records.update(app.user.id, { ifLifeMember: 1 })
  // The page isn't reloaded, so the export must go by the membership as it is now and not as it
  // was when the page opened.
  await app.tap('导出')
  await app.sees('隐藏联系方式')
})

it('the school from the template store is shown until the resume gets the theme of another one', async () => {
  const { id } = schools.find(({ name }) => name === '清华大学')!
  const app = await openApp(`/pages/cv/previewCvWeApp?resumeId=1&from=universityList&schoolId=${id}`, { as: student, given })
  await app.sees('清华大学')
  await app.tap('搜索高校')
  await app.type('搜索高校名称', '兰州大学')
  await app.tap('兰州大学')
  await app.at('pages/cv/previewCvWeApp')
  await app.tap('校园延伸线条')
  await app.sees('模板应用成功！')
  await app.tap('关闭')
  await app.tap('风格')
  // The address still names the first school, but the theme that was applied since takes
  // precedence.
  await app.sees('兰州大学')
})

it('a school theme is replaced after a confirmation, and removed by a general template', async () => {
  const app = await preview()
  // The user has collected this template in the template store, for an English resume.
  app.services.catalogue.collected.add(app.user, 309)
  await app.tap('风格')
  await app.tap('高校模板')
  await app.sees('华中师范大学')
  await app.tap('校园全景')
  await app.sees('模板应用成功！')
  // The resume had no school theme yet, so this one is applied without a question. The next one
  // has to be confirmed because it replaces the background, badge and motto.
  expect(app.resume()).toMatchObject({ styleId: 109, tmplCateg: 1, universityMotto: '求实创新 立德树人' })

  await app.tap('搜索高校')
  await app.type('搜索高校名称', '清华大学')
  await app.tap('清华大学')
  await app.at('pages/cv/previewCvNew')
  await app.tap('校园延伸线条')
  await app.sees('当前简历高校背景、校徽、校训将被替换')
  await app.tap('确定')
  await vi.waitFor(() => expect(app.resume()).toMatchObject({ styleId: 101, universityMotto: '自强不息 厚德载物' }))
  // A template that was collected without a school doesn't change the theme.
  await app.tap('我的收藏')
  await app.tap('校园全景')
  // The template was collected as 309, yet the resume gets style 109, the same one that 校园全景 gave
  // it above. The motto stays that of the second school.
  await vi.waitFor(() => expect(app.resume()).toMatchObject({ styleId: 109, universityMotto: '自强不息 厚德载物' }))
  // No `pointerup` follows, so the press counts as a long one, which asks whether to remove the
  // template from the collection.
  document.querySelector('[aria-label=校园全景]')!.dispatchEvent(new Event('pointerdown'))
  await app.sees('是否取消收藏？')
  await app.tap('确定')
  await app.sees('长按模板即可收藏')

  await app.tap('风格模板')
  await app.tap('渐变标题')
  // `tmplCateg` is 0 for a general template and 1 for one of a school. Changing to 0 also takes
  // the motto off the page.
  await vi.waitFor(() => expect(app.resume()).toMatchObject({ styleId: 3, tmplCateg: 0 }))
  await app.misses('自强不息')
})

it('the preview from an editor can adapt the resume to another kind of job, and returns to the editor', async () => {
  const app = await openApp('/pages/cv/previewCv?resumeId=1', { as: student, given })
  await app.sees('实习经历')
  await app.tap('切换模板')
  await app.tap('程序/研发')
  await app.sees('工作经历')
  const [first] = app.services.resumes.sections.find({ resumeId: 1 }, { by: 'sort' })
  // Choosing another kind of job also changes the saved order of the sections, so that education
  // no longer comes first.
  expect(first.resumeModule).not.toBe('education')
  await app.tap('继续编辑')
  await app.at('pages/cv/home')
})

it('anyone can open a shared resume, without hidden contact details, and use it if the owner allows that', async () => {
  let owner: User
  let link = ''
  // Runs before the page opens and fills in `owner` and `link`, which the test needs later. The
  // link is the `desId` of the resume, not its numeric id.
  const shared = ({ users, resumes }: Services) => {
    owner = users.create({ tel: '13900000000', cvPrivacy: 1 })
    const sample = findSample(785)!
    link = resumes.create(owner, { ...sample, basic: { ...sample.basic, birthday: '2003-05-20', birthdayShow: 1 } }, { ifHideInfo: 1 }).desId
  }
  const app = await openApp('/pages/cv/newCv', { as: student, given: shared })
  const { openPage } = await import('@/platform/pages')
  void openPage('/pages/cv/shareCv', { cvId: link })
  await app.sees('宋佳怡的简历')
  await app.sees('2003.05.20')
  await app.misses('138-0000-0012')
  await app.tap('用作我的简历模板')
  await app.at('pages/cv/home')
  const [mine] = app.services.resumes.exceptOnline(app.user)
  // The copy takes over the sample's content but not the person: name and phone are those of the
  // user who copies, and the photo is left out.
  expect(app.services.resumes.basic(mine.id)).toMatchObject({ name: student.userName, phone: student.tel, headImg: '' })

  app.services.users.records.update(owner!.id, { cvPrivacy: 0 })
  const [{ id }] = app.services.resumes.exceptOnline(owner!)
  app.services.resumes.records.update(id, { ifHideInfo: 0 })
  // The basic details are a record of their own, so the update needs their id and not that of the
  // resume.
  app.services.resumes.basics.update(app.services.resumes.basic(id).id, { birthdayShow: 0 })
  void openPage('/pages/cv/shareCv', { cvId: link })
  await app.sees('宋佳怡的简历')
  await app.misses('用作我的简历模板')
  // With `birthdayShow` 0, the page gives the age instead of the date that it showed before.
  await app.sees(`${formatAge('2003-05-20')}岁`)
  // Leaving the date off the page isn't enough. The response itself must not contain it either.
  expect(JSON.stringify(await http.get('app/cv/getSharedCv', { cvId: link }))).not.toContain('2003-05')
  // In a shared resume, the email address is a link. In a sample, it isn't.
  const addresses = () => document.querySelectorAll('[data-page] .resume-main a[href^="mailto:"]').length
  expect(addresses()).toBe(1)
  void openPage('/pages/packageA/mall/tmplMallDetail', { tmplId: 785 })
  await app.sees('模板效果')
  await app.sees('songjiayi')
  // The selector covers the whole document, so 0 also requires that no link from the shared resume
  // is left in it.
  expect(addresses()).toBe(0)
})
