/*
 * Tests the page of a single template by tapping and reading visible texts, then checks what
 * reached the services behind the app. The cases cover using, collecting and liking a template,
 * mostly where a sign-in, a page change or a failed request comes in between.
 */
import { hashed } from '@server/services/people/passwords'
import { expect, it, vi } from 'vitest'
import { http } from '@/common/service'
import { goBack, openPage } from '@/platform/pages'
import { openApp, student } from '../../../../tests/kit'

it('a guest who uses a template signs in, returns to it, and gets a resume in its design', async () => {
  // The hash has to come from the same password that is typed into the sign-in form below.
  const pwd = await hashed('secret-1')
  const app = await openApp('/pages/packageA/mall/tmplMallDetail?tmplId=785', {
    given: ({ users }) => users.changeJobInfo(users.create({ ...student, pwd }), { identityType: 1, preferenceJob: '产品经理' }),
  })
  await app.tap('英文')
  await app.sees('外企校招应届生')
  await app.tap('使用此模板')
  await app.tap('密码登录')
  await app.type('请输入手机号或邮箱', student.tel!)
  await app.type('请输入密码', 'secret-1')
  await app.tap('登录')
  await app.tap('同意并继续')
  await app.at('pages/packageA/mall/tmplMallDetail')
  await app.sees('外企校招应届生')
  // On this page the sign-in only leads back to the template, so creating the resume takes a
  // second tap.
  await app.tap('使用此模板')
  await app.at('pages/cv/home')
  // The link opened 785, but choosing 英文 switched to its English counterpart, hence 816 with lang
  // 1.
  expect(app.services.resumes.records.first()).toMatchObject({ tmplId: 816, lang: 1, styleId: 2 })
})

it('creating a resume doesn\'t navigate away from a page that was opened meanwhile', async () => {
  const app = await openApp('/pages/packageA/mall/tmplMallSearch', { as: student })
  void openPage('tmplMallDetail', { tmplId: 785 })
  await app.tap('使用此模板')
  await goBack()
  await expect.poll(() => app.services.resumes.records.first()).toBeTruthy()
  // One more round trip gives a late navigation time to happen; without it, the check below could
  // pass too early.
  await http.get('app/user/getUserInfo')
  await app.at('pages/packageA/mall/tmplMallSearch')
})

it('a collected template is listed in the collection until it is removed', async () => {
  const app = await openApp('/pages/recruitment/myCollect?from=mall', { as: student })
  await app.sees('暂无简历收藏模板')
  await app.tap('查看更多模板')
  await app.tap('岗位')
  await app.tap('后端开发工程师')
  await app.tap('收藏')
  await app.misses('收藏')
  // The page can change before the request is finished, so the stored collection is polled.
  await vi.waitFor(() => expect(app.services.catalogue.collected.of(app.user!)).toHaveLength(1))
  void openPage('/pages/recruitment/myCollect?from=mall')
  await app.at('pages/recruitment/myCollect')
  await app.tap('后端开发工程师')
  await app.tap('取消收藏')
  await app.tap('返回')
  await app.sees('暂无简历收藏模板')
})

it('a failed like is undone', async () => {
  const app = await openApp('/pages/packageA/mall/universityTmplDetail?tmplId=1101', { as: student })
  await app.sees('北京大学')
  await app.tap('点赞')
  const likes = () => app.services.catalogue.liked.count(1101)
  // The first like must be stored before the connection is cut, or the count below would not be 1.
  await vi.waitFor(() => expect(likes()).toBe(1))
  app.disconnect()
  await app.tap('取消点赞')
  await app.sees('网络不给力')
  // This tap is itself a check: the label is 取消点赞 again only if the failed removal was undone.
  await app.tap('取消点赞')
  expect(likes()).toBe(1)
})

it('a failed like is undone even if another template is shown by then', async () => {
  const app = await openApp('/pages/packageA/mall/universityTmpl?schoolId=1', { as: student })
  app.loseResponse('giveLikeToTmpl')
  await app.tap('点赞')
  await app.tap('英文')
  await app.sees('网络不给力')
  await app.tap('中文')
  // 点赞 can be tapped again only if the Chinese template lost its like, although the English one
  // was shown when the error appeared.
  await app.tap('点赞')
})
