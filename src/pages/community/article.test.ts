import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { expect, it, vi } from 'vitest'
import { storeLogin } from '@/common/login'
import { afterLogin } from '@/common/people/afterLogin'
import { openPage, switchTab } from '@/platform/pages'
import { openApp, student } from '../../../tests/kit'

const page = '/pages/community/articleInfo?id=1'
const title = '投了六十份简历没有回音，我只改了这三处'

/** Gives the user a complete community profile. */
const completeProfile = ({ profiles }: Services, user?: User) => profiles.records.update(profiles.of(user!).id, { name: '小红', headImg: 'me.png' })

it('a guest can read an article, and a reaction is sent after they have signed in', async () => {
  const app = await openApp('/pages/index/index', {
    given(services) {
      const user = services.users.create(student)
      completeProfile(services, user)
      services.users.changeJobInfo(user, { identityType: 1, preferenceJob: '产品经理' })
    },
  })
  await app.misses('阅读')
  await app.tap(title)
  await app.sees('答不上来，就从第二条开始改。')
  await app.sees('1 阅读')
  await app.tap('点赞')
  await app.at('pages/user/login/login')
  const { reactions, sessions, users } = app.services
  expect(reactions.liked.article.count(1)).toBe(0)
  storeLogin(sessions.start(users.by({ tel: student.tel! })!))
  await afterLogin()
  await app.at('pages/community/articleInfo')
  await vi.waitFor(() => expect(reactions.liked.article.count(1)).toBe(1))
  void openPage('/pages/community/articleInfoShare?id=999')
  await app.sees('文章已删除，或者正在修改和审核')
})

it('an article links to the services that its author offers as a tutor', async () => {
  const app = await openApp(page, {
    given: ({ articles, tutors }) => articles.records.update(1, { userId: tutors.get(4)!.userId }),
  })
  await app.sees('向作者请教')
  await app.sees('3 项辅导服务')
  app.services.tutorMarket.offers.remove({ tutorId: 4 })
  await app.reload()
  await app.sees('2 阅读')
  await app.misses('向作者请教')
})

it('only its author can open an article in review', async () => {
  const app = await openApp('/pages/index/index', { as: student, given: completeProfile })
  const { articles } = app.services
  const article = () => articles.records.get(1)!
  articles.publish(article())
  articles.submit(app.services.users.get(article().userId)!, { id: 1 })
  void openPage(page)
  await app.sees('文章已删除，或者正在修改和审核')

  articles.records.update(1, { userId: app.user.id })
  await app.reload()
  await app.sees('审核中，通过后大家都能看到')
  await app.misses('写评论')
  articles.returnToAuthor(article(), '请去掉公司的名字')
  await app.reload()
  await app.sees('未通过审核：请去掉公司的名字')
  await app.tap('修改')
  await app.at('pages/community/publishArticle')
  articles.publish(article())
  await app.tap('返回')
  await app.sees('写评论')
})

it('likes and collections are counted, and the article appears in the collection', async () => {
  const app = await openApp('/pages/recruitment/myCollect', { as: student, given: completeProfile })
  await app.tap('内容')
  await app.sees('暂无')
  await switchTab('/pages/index/index')
  await app.tap('关闭')
  await app.tap(title)
  await app.tap('点赞')
  const { projects, reactions } = app.services
  const collected = () => reactions.collected.article.count(1)
  await app.tap('收藏')
  await expect.poll(collected).toBe(1)
  await app.tap('取消收藏')
  await expect.poll(collected).toBe(0)
  await app.tap('收藏')
  await app.tap('返回')
  await app.sees('1 赞')
  await expect.poll(collected).toBe(1)
  projects.collected.add(app.user, 1)
  void openPage('/pages/recruitment/myCollect')
  await app.tap('内容 1')
  await app.sees(title)
  await app.tap('项目 1')
  await app.sees(projects.get(1).projectName)
})

it('a like that is withdrawn offline is withdrawn after reconnecting', async () => {
  const app = await openApp(page, { as: student, given: (services, user) => {
    completeProfile(services, user)
    services.reactions.collected.article.add(user!, 1)
  } })
  const likes = () => app.services.reactions.liked.article.count(1)
  await app.tap('点赞')
  await expect.poll(likes).toBe(1)
  app.disconnect()
  // After several quick taps, the page shows the likes and collections that the server has stored.
  await app.tap('取消点赞')
  await app.tap('点赞')
  await app.tap('取消点赞')
  await app.tap('取消收藏')
  await app.sees('网络不给力')
  await app.tap('取消点赞')
  app.reconnect()
  dispatchEvent(new Event('online'))
  await expect.poll(likes).toBe(0)
})

it('a comment requires a profile, survives a lost connection and can be deleted', async () => {
  const app = await openApp(page, { as: student, given: ({ files, profiles }, user) => {
    const { url } = files.save(new Uint8Array([1]), 'me.png', user!)
    profiles.records.update(profiles.of(user!).id, { headImg: url })
  } })
  await app.tap('写评论')
  await app.type('昵称', '小红')
  await app.tap('保存')
  await app.type('友善评论，文明发言', '第二条很有用')
  app.disconnect()
  await app.tap('发布')
  await app.sees('网络不给力')
  app.reconnect()
  const publish = [...document.querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === '发布')!
  await app.tap('发布')
  await app.sees('发布成功!')
  // Simulates the second click of a double click, while the form is closing.
  publish.click()
  await app.sees('小红')
  await app.tap('回复')
  await app.type('回复小红', '补充一句')
  await app.tap('发布')
  const { comments } = app.services.reactions
  await expect.poll(() => comments.find({ userId: app.user.id }).map(({ commentInfo }) => commentInfo)).toEqual(['第二条很有用', '补充一句'])
  await app.sees('评论 2')
  await app.tap('赞这条评论')
  await app.tap('更多')
  await app.tap('删除')
  await app.tap('确定')
  await app.sees('评论 1')
  await app.misses('补充一句')
})

it('long lists of comments continue page by page, and keep their place after a new comment', async () => {
  const app = await openApp(page, { as: student, given: (services, user) => {
    completeProfile(services, user)
    const article = services.articles.records.get(1)!
    for (let index = 1; index <= 35; index++)
      services.reactions.addComment('article', article, user!, `第${index}条`)
  } })
  await app.tap('查看全部回复')
  await app.sees('第6条')
  await app.misses('第5条')
  await app.tap('查看更多评论')
  await app.sees('第1条')
  await app.misses('查看更多评论')
  await app.tap('写评论')
  await app.type('友善评论，文明发言', '我也说一句')
  await app.tap('发布')
  await app.sees('我也说一句')
  await app.sees('第1条')
})
