/*
 * Tests the template list, its search and the resume tab, from filtering and language choice to
 * the creation of a resume. Each case opens the app at a path, acts through visible texts, and
 * compares the resulting page, the device storage or the records in the services. Guest cases
 * create a user with a known password first, then sign in through the form when the app asks for
 * it.
 */
import type { Services } from '@server/services'
import { findSample } from '@domain/resumes/samples'
import { hashed } from '@server/services/people/passwords'
import { expect, it, vi } from 'vitest'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../../tests/kit'

/**
 * Also a prefix for sibling pages: adding NoGeneral, Detail or Search gives their paths.
 */
const mall = '/pages/packageA/mall/tmplMall'
/**
 * Reduces the records to two fields, so that whole lists can be compared without ids or other
 * data.
 */
const resumesOf = ({ resumes }: Services) => resumes.records.find().map(({ tmplId, lang }) => ({ tmplId, lang }))

const pwd = await hashed('secret-1')
/** A user with job preferences, who isn't signed in. */
const withPassword = ({ users }: Services) => void users.changeJobInfo(users.create({ ...student, pwd }), { identityType: 1, preferenceJob: '产品经理' })
/**
 * Expects the sign-in page to be open already, and a user created by `withPassword`.
 */
async function signIn(app: Awaited<ReturnType<typeof openApp>>) {
  await app.tap('密码登录')
  await app.type('请输入手机号或邮箱', student.tel!)
  await app.type('请输入密码', 'secret-1')
  await app.tap('登录')
  await app.tap('同意并继续')
}

it('a guest finds a template by industry or by job, and opens it', async () => {
  const app = await openApp(`${mall}NoGeneral`)
  await app.sees('后端开发工程师')
  await app.tap('行业岗位')
  await app.tap('金融')
  await app.misses('后端开发工程师')
  await app.sees('证券与基金研究员')
  // The current choice is tapped to get back to the options and pick another one.
  await app.tap('金融')
  await app.tap('财务审计')
  await app.misses('证券与基金研究员')
  await app.tap('语言不限')
  await app.sees('中文')
  await app.tap('英文')
  await app.misses('审计助理')
  await app.tap('审计师（英文）')
  await app.at('pages/packageA/mall/tmplMallDetail')
  await app.sees('审计师（英文）')
  await app.tap('返回')
  await app.sees('财务审计')
  // Array lengths must match too, so the stored list holds just the one template left by both
  // filters.
  expect(storage.get('tmplMallList')).toMatchObject([{ tmplId: 864 }])
})

it('links with an index work on a device without a stored list', async () => {
  const looks = await openApp(`${mall}?tab=3&style=4`)
  await looks.sees('通栏色带')
  const detail = await openApp(`${mall}Detail?index=1`, { as: student })
  await detail.sees('零经验应届生')
  // Liked templates move up in the list.
  await detail.tap('点赞')
  // Reloading before the like is stored would not test the changed order.
  await vi.waitFor(() => expect(detail.services.catalogue.liked.count(784)).toBe(1))
  await detail.reload()
  // Index 1 must still lead to 784, even though its like has moved it in the list.
  await detail.sees('零经验应届生')
})

it('schools are listed by region, on one of the pages only for signed-in users', async () => {
  const app = await openApp(`${mall}NoGeneral`)
  await app.tap('高校')
  await app.sees('北京大学')
  await app.tap('华南')
  await app.misses('北京大学')
  await app.tap('中山大学')
  await app.at('pages/packageA/mall/universityTmplDetail')

  // This path lacks the `openToGuests` prop of the one above, so the same tab leads to the
  // sign-in.
  const other = await openApp(mall, { given: withPassword })
  await other.tap('高校')
  await signIn(other)
  await other.at('pages/packageA/mall/tmplMall')
  await other.sees('北京大学')
})

it('one resume in each language is free; a template without an English version counts as Chinese', async () => {
  const app = await openApp(mall, { as: student })
  await app.tap('英文')
  await app.tap('程序/研发')
  await app.tap('使用此模板')
  await app.at('pages/cv/home')

  const other = await openApp(mall, {
    as: student,
    // Uses up the free Chinese resume, leaving only the English one.
    given: ({ resumes }, user) => void resumes.create(user!, findSample(785)!),
  })
  await other.tap('风格')
  await other.tap('使用此模板')
  await other.sees('普通用户可免费创建1份中文和1份英文简历,请升级会员')
  await other.tap('再想想')
  await other.tap('英文')
  await other.tap('使用此模板')
  await other.at('pages/cv/home')
  // Exactly two records: the refused attempt must not have stored anything.
  expect(resumesOf(other.services)).toMatchObject([{ lang: 0 }, { tmplId: 201, lang: 1 }])
})

it('the search has suggestions and a history, and always shows some templates', async () => {
  const app = await openApp(`${mall}Search`)
  const field = '搜索行业、职位或样式名称'
  await app.type(field, '区块链')
  await app.sees('暂未搜到相关模板，为您推荐以下模板')
  await app.sees('后端开发工程师')
  await app.type(field, '护')
  await app.tap('护士')
  await app.sees('浅色侧栏')
  await app.type(field, '')
  await app.sees('热门模板')
  // Only the tapped suggestion is remembered, not the typed 区块链 or 护.
  expect(storage.get('historyList')).toEqual(['护士'])
})

it('on the resume tab, the language of each template is changed separately, and kept during a sign-in', async () => {
  const app = await openApp('/pages/cv/index', { as: student })
  await app.tap('英文')
  // One tap on 英文 turns template 1 into 201, while the next card still shows 2.
  await vi.waitFor(() => expect(document.querySelectorAll('img[src$="template-201.webp"], img[src$="template-2.webp"]')).toHaveLength(2))
  await app.tap('使用此模板')
  await app.at('pages/cv/home')
  await app.tap('返回')
  await app.at('pages/cv/index')

  const guest = await openApp('/pages/cv/index', { given: withPassword })
  await guest.tap('使用此模板')
  // Leaving the sign-in drops the first attempt; the single record expected at the end shows that
  // it isn't carried out later.
  await guest.tap('返回')
  await guest.at('pages/cv/index')
  await guest.tap('使用此模板')
  await signIn(guest)
  await guest.at('pages/cv/home')
  expect(resumesOf(guest.services)).toEqual([{ tmplId: 1, lang: 0 }])
})

it('after a sign-in and a lost response, the next tap opens the resume instead of creating another one', async () => {
  const app = await openApp(mall, { given: withPassword })
  await app.tap('投行/咨询')
  await app.tap('使用此模板')
  // Set before signing in, because the resume is then requested without another tap.
  app.loseResponse('addResume')
  await signIn(app)
  await app.sees('网络不给力')
  await app.tap('使用此模板')
  await app.at('pages/cv/home')
  // The lost response belonged to a request that did create the resume, so a second record here
  // would be a duplicate.
  expect(resumesOf(app.services)).toHaveLength(1)
})
