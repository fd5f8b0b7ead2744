/*
 * Plays through writing articles, interview stories and answers, and checks that no text is lost,
 * doubled or overwritten. Typed text goes from the page to the device and to a draft in the
 * services, and publishing hands that draft in. The tests interrupt this path with `lose` for the
 * connection, `loseAnswer` for a single response and `restartAt` or `reload` for the app. Another
 * device is played by calling the services as `app.user`, often after `clock` has moved the time
 * on. In the articles' records, `status` is 0 for a draft, 3 when handed in, 1 when published and
 * 2 when given back.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { expect, it, vi } from 'vitest'
import { addressOf } from '@/platform/address'
import { closeAndBack, openPage, restartAt } from '@/platform/pages'
import { stack, top } from '@/platform/stack'
import { openApp, student } from '../../../tests/kit'

/**
 * Several tests append a paragraph or set another text against it, so that the version typed here
 * can be told from the one written elsewhere.
 */
const text = '<p>先把最近的一段经历改成三行，再去投递。</p>'

/** With a face and a name in the community. */
const known = ({ profiles }: Services, user?: User) => profiles.records.update(profiles.of(user!).id, { name: '小红', headImg: 'me.png' })

it('an article is written, read by the staff, and stands in the feed', async () => {
  const app = await openApp('/pages/community/publishArticle', { as: student, given: known })
  await app.type('开始输入...', text)
  // The title is still missing, so this must end in a message and not in a submission.
  await app.tap('发布')
  await app.sees('请填写文章标题!')
  await app.type('请输入标题', '投递以前')
  await app.tap('添加话题')
  await app.tap('#简历技巧')
  await app.tap('完成')
  await app.tap('发布')
  await app.at('pages/community/convention')
  await app.tap('同意并继续创作')
  // In a hurry: that is asked once.
  await app.tap('发布')
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('提交成功，等待审核')
  await app.sees('本月已创作1篇作品')
  await app.misses('确认将文章提交审核')
  // `more` has to be empty: neither the detour to the convention nor the double tap may create a
  // second article.
  const [article, ...more] = app.services.articles.records.find({ userId: app.user.id })
  expect([article, more]).toMatchObject([{ status: 3, title: '投递以前', topics: ['简历技巧'] }, []])
  // Takes the part of the staff: finds the queue for articles and approves this one, which puts it
  // into the feed.
  app.services.desk.queues.find(({ title }) => title.includes('文章'))!.decide(article.id, '通过', '')
  void openPage('/pages/community/index')
  await app.tap('最新')
  await app.tap('投递以前')
  await app.sees('#简历技巧')
  // The article is deleted, but the page never learns of it. The second attempt meets an article
  // that is already gone and still has to end with 文章已删除.
  app.loseAnswer('articleinfo/delete')
  await app.tap('更多操作')
  await app.tap('删除')
  await app.tap('确定')
  await app.sees('网络不给力')
  await app.tap('更多操作')
  await app.tap('删除')
  await app.tap('确定')
  await app.sees('文章已删除')
  await app.at('pages/community/index')
  await app.misses('投递以前')
})

it('what was written outlives a lost connection and a closed app', async () => {
  const app = await openApp('/pages/community/publishArticle', { as: student, given: known })
  await app.type('请输入标题', '没有网络的时候')
  // Cuts the connection until `lose(false)` restores it. From here on the title can only be kept
  // on the device.
  app.lose()
  // Not awaited, because the page first asks what to do with the text, and the next tap answers
  // that.
  void closeAndBack()
  await app.tap('保存草稿并退出')
  // Saving fails without a connection, so a second question lets the user leave and keep the text
  // on the device.
  await app.tap('先离开')
  await app.at('pages/index/index')
  app.lose(false)
  void openPage('/pages/community/publishArticle')
  await app.sees('没有网络的时候')
  void closeAndBack()
  await app.tap('保存草稿并退出')
  await app.at('pages/index/index')
  expect(app.services.articles.records.find({ userId: app.user.id })).toMatchObject([{ title: '没有网络的时候', status: 0 }])
  // The text is now a draft on the server and no longer waits on the device. A new page therefore
  // starts empty and only points to the one draft.
  void openPage('/pages/community/publishArticle')
  await app.tap('草稿箱里有 1 篇没写完的内容')
  await app.sees('没有网络的时候')
})

it('what is typed after a text couldn\'t be published is handed in with it, also after a reload', async () => {
  const app = await openApp('/pages/community/publishArticle', { as: student, given: known })
  await app.type('请输入标题', '投递以前')
  await app.type('开始输入...', text)
  await app.tap('发布')
  await app.tap('同意并继续创作')
  await app.tap('发布')
  // Waits for the dialog before the connection is cut, so that it is the submission itself that
  // fails.
  await app.sees('确定')
  app.lose()
  await app.tap('确定')
  await app.sees('网络不给力')
  await app.type('请输入标题', '投递以前先改三行')
  // Restarts at the address the page has now, as when a phone has dropped the app. The changed
  // title must survive that and be the one that is handed in.
  await restartAt(addressOf(top.value!))
  app.lose(false)
  await app.sees('投递以前先改三行')
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('提交成功，等待审核')
  expect(app.services.articles.records.find({ userId: app.user.id })).toMatchObject([{ title: '投递以前先改三行', status: 3 }])
})

it('what was handed in at once, without an answer, isn\'t handed in a second time with other words', async () => {
  // With the convention already accepted, 发布 leads straight to the confirmation.
  const app = await openApp('/pages/community/publishArticle', { as: { ...student, ifReadConvention: 1 }, given: known })
  // The draft is created, but the page doesn't get its id. Later saves must still find that
  // record, which is why each check below expects exactly one.
  app.loseAnswer('articleinfo/save')
  await app.type('请输入标题', '投递')
  await app.sees('保存失败，内容已暂存在本机')
  await app.type('请输入标题', '投递以前')
  await app.type('开始输入...', text)
  // The submission arrives as well, so the status is already 3 while the page shows a network
  // error.
  app.loseAnswer('articleinfo/update')
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('网络不给力')
  const own = () => app.services.articles.records.find({ userId: app.user.id })
  expect(own()).toMatchObject([{ title: '投递以前', status: 3 }])
  // A look at another app saves what stands there, which changes nothing.
  top.value!.hooks.hide.forEach(work => work())
  await app.sees('草稿已保存')
  expect(own()).toMatchObject([{ title: '投递以前', status: 3 }])
  // Whoever goes on writing has nothing in review, as far as they know.
  await app.type('请输入标题', '投递以前先改')
  await app.sees('草稿已保存')
  // Going on writing turns the submitted article back into a draft, so the staff doesn't review
  // words that are being changed.
  expect(own()).toMatchObject([{ title: '投递以前先改', status: 0 }])
  app.loseAnswer('articleinfo/update')
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('网络不给力')
  await app.type('请输入标题', '投递以前先改三行')
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('提交成功，等待审核')
  expect(own()).toMatchObject([{ title: '投递以前先改三行', status: 3 }])
})

it('two devices that write the same draft replace nothing of each other\'s unasked', async () => {
  // The time is fixed, so that `clock` can later place the changes of the other device after the
  // ones made here.
  const app = await openApp('/pages/my/my', { as: student, at: '2026-12-22T10:00:00', given: known })
  const { articles, questions } = app.services
  // Without an id `keep` starts a new draft; with one, as below, it changes just the given fields.
  const { id: articleId } = articles.keep(app.user, { title: '开了个头', content: text })
  void openPage('/pages/community/publishArticle', { articleId })
  await app.sees('先把最近的一段经历改成三行')
  app.clock('2026-12-22T11:00:00')
  // Only the content changes there and only the title here. As the two don't collide, both are
  // kept without a question.
  articles.keep(app.user, { id: articleId, content: '<p>电脑上写了一晚。</p>' })
  await app.type('请输入标题', '路上想到的标题')
  await app.sees('电脑上写了一晚。')
  await expect.poll(() => articles.records.get(articleId)).toMatchObject({ title: '路上想到的标题', content: '<p>电脑上写了一晚。</p>' })
  app.clock('2026-12-22T12:00:00')
  // Now both devices change the title, so the page has to ask which one counts.
  articles.keep(app.user, { id: articleId, title: '电脑上的标题' })
  await app.type('请输入标题', '手机上的标题')
  await app.tap('用这里写的')
  await expect.poll(() => articles.records.get(articleId)!.title).toBe('手机上的标题')
  // Leaving without saving brings back the title from the other device, which the choice above had
  // replaced, and not 开了个头 from the start.
  void closeAndBack()
  await app.tap('不保存')
  await app.at('pages/my/my')
  expect(articles.records.get(articleId)).toMatchObject({ title: '电脑上的标题', content: '<p>电脑上写了一晚。</p>' })

  // The same rules for an answer. It has a single text, so changes on both sides collide at once.
  questions.keep(app.user, 1, text)
  await restartAt('/pages/community/questionReply?questionId=1')
  await app.sees('先把最近的一段经历改成三行')
  app.clock('2026-12-22T13:00:00')
  const newer = '<p>电脑上又写了一晚，写了很多很多字。</p>'
  questions.keep(app.user, 1, newer)
  await app.type('200字以上回答审核通过后可获赠50积分，兑换会员，书籍等奖励', `${text}<p>补一句。</p>`)
  // The opposite choice: the paragraph that was added here is dropped, and the other text appears
  // in the editor and stays in the record.
  await app.tap('用别处改的')
  await app.sees('电脑上又写了一晚')
  expect(questions.answerOf(app.user, 1, -1)).toMatchObject({ replyInfo: newer })
  // Whoever is about to leave chooses first, and what they keep is saved.
  app.clock('2026-12-22T14:00:00')
  questions.keep(app.user, 1, text)
  await app.type('200字以上回答审核通过后可获赠50积分，兑换会员，书籍等奖励', `${newer}<p>补一句。</p>`)
  void closeAndBack()
  await app.tap('用这里写的')
  await app.at('pages/index/index')
  expect(questions.answerOf(app.user, 1, -1)).toMatchObject({ replyInfo: `${newer}<p>补一句。</p>` })
})

it('what a slow line brings after a text was saved replaces nothing', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: known })
  const { articles } = app.services
  const { id: articleId } = articles.keep(app.user, { title: '开了个头', content: text })
  // The real function is kept, as the replacement below still has to make the calls.
  const { fetch } = globalThis
  let isSlow = true
  const late: ((now: unknown) => void)[] = []
  globalThis.fetch = async (input, init) => {
    // The call is made at once and only its result is held back. What arrives late is therefore
    // the draft as it was before the later saves.
    const answer = await fetch(input, init)
    // Only reading the draft is slow. Other calls pass through, so that saving can work in the
    // meantime.
    if (isSlow && String(input).includes('getArticleAndDraftById'))
      await new Promise(come => late.push(come))
    return answer
  }
  // Only these two timers are faked. `shouldAdvanceTime` lets them also follow real time, so the
  // waiting inside the test's own steps doesn't stand still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  void openPage('/pages/community/publishArticle', { articleId })
  await app.type('请输入标题', '路上想到的')
  // Long enough for the page to give up on the first reading and report that saving failed.
  await vi.advanceTimersByTimeAsync(12_000)
  await app.sees('保存失败')
  await app.type('请输入标题', '路上想到的标题')
  // Gives the page time to try again after the next change, which leads to a second reading that
  // is held back too.
  await vi.advanceTimersByTimeAsync(2000)
  vi.useRealTimers()
  await expect.poll(() => late.length).toBe(2)
  // Set before anything is released, so that later readings are no longer held.
  isSlow = false
  // Released in reverse order: the second reading lets the draft be saved, and the first one
  // arrives only after that.
  late[1](0)
  await app.sees('草稿已保存')
  late[0](0)
  // A fixed pause, as there is nothing to wait for. The late result gets time to do damage, which
  // an immediate check would miss.
  await new Promise(shown => setTimeout(shown, 100))
  await app.sees('路上想到的标题')
  expect(articles.records.get(articleId)).toMatchObject({ title: '路上想到的标题', content: text })
})

it('a phone that drops the page of a new text opens its draft again', async () => {
  const app = await openApp('/pages/community/publishArticle', { as: student, given: known })
  await app.type('请输入标题', '写到一半')
  await app.sees('草稿已保存')
  // The first title is in the draft and the second one only on the device. Opening the page again
  // must show the second.
  app.lose()
  await app.type('请输入标题', '又写了一些')
  app.lose(false)
  await restartAt(addressOf(top.value!))
  await app.sees('又写了一些')
})

it('a new text whose first answer got lost is one draft, also after a reload', async () => {
  const app = await openApp('/pages/community/publishArticle', { as: student, given: known })
  // The draft exists, but its id is lost with the answer. After the reload the page has to save
  // into the same record instead of starting another.
  app.loseAnswer('articleinfo/save')
  await app.type('请输入标题', '写到一半')
  await app.sees('保存失败，内容已暂存在本机')
  await app.reload()
  await app.type('请输入标题', '写完了')
  await app.sees('草稿已保存')
  expect(app.services.articles.records.find({ userId: app.user.id })).toMatchObject([{ title: '写完了' }])
})

it('what waits on a phone changes no article that was handed in elsewhere meanwhile', async () => {
  const app = await openApp('/pages/community/publishArticle', { as: student, given: known })
  const { articles } = app.services
  const own = () => articles.records.find({ userId: app.user.id })
  await app.type('请输入标题', '开了个头')
  await app.sees('草稿已保存')
  app.lose()
  await app.type('请输入标题', '路上想到的')
  // Leaves the page while its last change still waits on the device.
  await restartAt('/pages/my/my')
  app.lose(false)
  // The other device finishes the same draft and hands it in, so the waiting title no longer has a
  // draft to go into.
  articles.submit(app.user, { id: own()[0].id, title: '电脑上写完的', content: text })
  void openPage('/pages/community/publishArticle')
  await app.sees('路上想到的')
  await app.type('开始输入...', text)
  // The waiting text becomes a draft of its own. Writing it into the first record would have
  // changed an article that is in review.
  await expect.poll(own).toMatchObject([{ title: '电脑上写完的', status: 3 }, { title: '路上想到的', status: 0 }])
})

it('what is not to be saved is gone, and nothing that stood there before', async () => {
  const app = await openApp('/pages/community/homepage', {
    as: student,
    given(services, user) {
      known(services, user)
      // The order matters: the article is published and gets a comment, is then submitted again
      // and given back. It therefore has a history that must survive 不保存.
      const { id } = services.articles.submit(user!, { title: '三年前的春招', content: text })
      const article = services.articles.records.get(id)!
      services.articles.publish(article)
      services.reactions.say('article', article, user!, '后来呢？')
      services.articles.submit(user!, { id, title: '三年前的春招' })
      services.articles.giveBack(article, '请去掉公司的名字')
    },
  })
  const { articles, reactions } = app.services
  const own = () => articles.records.find({ userId: app.user.id })
  const [{ id }] = own()
  void openPage('/pages/community/publishArticle', { articleId: id })
  await app.sees('请去掉公司的名字')
  await app.type('请输入标题', '改到一半')
  await expect.poll(() => own()[0].title).toBe('改到一半')
  // Saving while typing changes the title but neither resubmits the article nor removes the reason
  // for its return.
  expect(own()[0]).toMatchObject({ status: 2, reason: '请去掉公司的名字' })
  void closeAndBack()
  await app.tap('不保存')
  await app.at('pages/community/homepage')
  expect(own()).toMatchObject([{ title: '三年前的春招', status: 2 }])
  // The comment still belongs to the article, so its old state was put back into the same record.
  expect(reactions.to('article', id).commentNum).toBe(1)

  void openPage('/pages/community/publishArticle')
  await app.type('请输入标题', '刚刚想到的')
  // Waits until the new text really is a second record, since otherwise there would be nothing for
  // 不保存 to remove.
  await expect.poll(own).toHaveLength(2)
  void closeAndBack()
  await app.tap('不保存')
  await app.at('pages/community/homepage')
  expect(own()).toMatchObject([{ title: '三年前的春招' }])

  // An older draft that another device hands in meanwhile stays as it is there.
  const older = articles.keep(app.user, { title: '旧稿' })
  void openPage('/pages/community/publishArticle', { articleId: older.id })
  await app.sees('旧稿')
  await app.type('请输入标题', '旧稿新改')
  await expect.poll(() => articles.records.get(older.id)!.title).toBe('旧稿新改')
  articles.submit(app.user, { id: older.id, title: '电脑上写完的', content: text })
  void closeAndBack()
  await app.tap('不保存')
  await app.at('pages/community/homepage')
  expect(articles.records.get(older.id)).toMatchObject({ title: '电脑上写完的', status: 3 })
})

it('an older draft replaces nothing that was published on another device meanwhile', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: known })
  const { articles, questions } = app.services
  const { id: articleId } = articles.keep(app.user, { title: '旧稿', content: text })
  const question = questions.records.get(1)!
  const { id: replyId } = questions.keep(app.user, question.id, text)
  const newer = `${text}<p>电脑上又写了一晚。</p>`

  void openPage('/pages/community/publishArticle', { articleId })
  await app.sees('先把最近的一段经历改成三行')
  // The other device submits the draft and gets it published, while the page here still shows the
  // older text.
  articles.publish(articles.submit(app.user, { id: articleId, content: newer }))
  // Nothing was typed here, so this would hand in the older text. The page has to refuse and leave
  // the published content alone.
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('文章已发布，请重新打开后修改')
  expect(articles.records.get(articleId)).toMatchObject({ status: 1, content: newer })

  await restartAt(`/pages/community/questionReply?questionId=${question.id}`)
  await app.sees('先把最近的一段经历改成三行')
  // Passing `replyId` turns the existing draft into the published answer, so the open page and the
  // other device work on the same record.
  questions.answer(app.user, question, newer, replyId)
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('您已经回答过这个问题，再次发布会替换原来的回答')
  expect(questions.answers.get(replyId)).toMatchObject({ ifReply: 1, replyInfo: newer })
  // Here stands what was published, and can be changed.
  await app.sees('电脑上又写了一晚')

  // A call that got no answer has published it: what is added goes into the same answer.
  await restartAt('/pages/community/questionReply?questionId=2')
  // The editor is found by its placeholder.
  const field = '200字以上回答审核通过后可获赠50积分，兑换会员，书籍等奖励'
  await app.type(field, text)
  await app.sees('草稿已保存')
  // The answer is published and the page doesn't know it. The next 发布 must change that answer, so
  // one record with the longer text is expected.
  app.loseAnswer('answerQuestion')
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('网络不给力')
  await app.type(field, newer)
  await app.tap('发布')
  await app.tap('确定')
  await app.at('pages/community/answerInfo')
  const all = questions.answers.find({ userId: app.user.id, questionId: 2 })
  expect(all).toMatchObject([{ ifReply: 1, replyInfo: newer }])
})

it('what is changed here replaces nothing that was changed and published on another device meanwhile', async () => {
  const app = await openApp('/pages/community/questionReply?questionId=1', {
    as: student,
    at: '2026-12-22T10:00:00',
    given(services, user) {
      known(services, user)
      services.questions.answer(user!, services.questions.records.get(1)!, text, 0)
    },
  })
  const { articles, questions } = app.services
  const newer = '<p>电脑上又写了一晚，写了很多很多字。</p>'
  const { id: replyId } = questions.answerOf(app.user, 1)!
  await app.sees('先把最近的一段经历改成三行')
  app.clock('2026-12-22T11:00:00')
  // Replaces the published answer an hour later than the text that the page has loaded.
  questions.answer(app.user, questions.records.get(1)!, newer, replyId)
  await app.type('200字以上回答审核通过后可获赠50积分，兑换会员，书籍等奖励', `${text}<p>补一句。</p>`)
  await app.tap('发布')
  await app.tap('确定')
  // For an answer the page offers a choice. Taking the other version leaves the record as that
  // device wrote it.
  await app.tap('用别处改的')
  expect(questions.answers.get(replyId)).toMatchObject({ replyInfo: newer })

  const { id: articleId } = articles.submit(app.user, { title: '投递以前', content: text })
  const article = () => articles.records.get(articleId)!
  articles.publish(article())
  await restartAt(`/pages/community/publishArticle?articleId=${articleId}`)
  await app.sees('先把最近的一段经历改成三行')
  app.clock('2026-12-22T12:00:00')
  // Only the content is passed, so the title stays. After publishing, the article is newer than
  // what is open here.
  articles.submit(app.user, { id: articleId, content: newer })
  articles.publish(article())
  await app.type('请输入标题', '投递以前先改三行')
  await app.tap('发布')
  await app.tap('确定')
  // An article that is already published isn't offered as a choice: the submission is stopped, and
  // the page then shows the newer content.
  await app.sees('文章在别处更新过，请看过后再提交')
  expect(article()).toMatchObject({ status: 1, content: newer })
  await app.sees('电脑上又写了一晚')
})

it('what was handed in on another device meanwhile is not deleted with its facts', async () => {
  const app = await openApp('/pages/community/publishInterview', { as: student, given: known })
  const { articles } = app.services
  await app.tap('面试公司简称')
  await app.type('请输入公司名称', '禾木')
  // Picks the full name from the suggestions for 禾木, while the position below is taken as typed
  // with 确认.
  await app.tap('禾木科技')
  await app.at('pages/community/publishInterview')
  await app.sees('禾木科技')
  await app.tap('面试岗位')
  await app.type('请输入岗位', '养猫')
  await app.tap('确认')
  await app.at('pages/community/publishInterview')
  await app.sees('养猫')
  // The facts chosen so far have already created a draft, and its id is used to submit it from
  // elsewhere.
  const [{ id }] = articles.records.find({ userId: app.user.id })
  await app.tap('下一步')
  await app.at('pages/community/publishInterview2')
  // What waits on the device isn't taken for facts.
  app.lose()
  await app.type('一共几轮？每轮问了什么？你是怎么答的？', text)
  await app.tap('返回')
  await app.tap('先离开')
  await app.at('pages/community/publishInterview')
  app.lose(false)
  await app.tap('下一步')
  await app.sees('先把最近的一段经历改成三行')
  await app.tap('返回')
  await app.at('pages/community/publishInterview')
  // The first step is still open and believes it has a draft. 不保存 would normally delete it, but it
  // must leave an article that was handed in.
  articles.submit(app.user, { id, content: text })
  await app.tap('返回')
  await app.tap('不保存')
  await app.at('pages/index/index')
  expect(articles.records.find({ userId: app.user.id })).toMatchObject([{ id, status: 3 }])
})

it('the story of an interview keeps its company when its draft is deleted on another device', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: known })
  const { articles } = app.services
  const { id } = articles.keep(app.user, { from: 3, interviewCompany: '禾木科技', interviewPosition: '会计' })
  void openPage('/pages/community/publishInterview2', { articleId: id })
  await app.sees('禾木科技 · 会计')
  // Removed while the second step is open, which shows the company but has no field for it. The
  // next save must create a new draft and take company and position along.
  articles.remove(articles.records.get(id)!)
  await app.type('一共几轮？每轮问了什么？你是怎么答的？', '<p>第一轮</p>')
  await app.sees('草稿已保存')
  // What is typed then without a connection is still there when the phone has dropped the page.
  app.lose()
  await app.type('一共几轮？每轮问了什么？你是怎么答的？', text)
  app.lose(false)
  // The page must come back with the new draft and with the text that was typed while the
  // connection was cut.
  await app.reload()
  await app.sees('先把最近的一段经历改成三行')
  await app.sees('禾木科技 · 会计')
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('提交成功，等待审核')
  const own = articles.records.find({ userId: app.user.id })
  // One record with everything in it: handing in has neither lost the facts nor left a second
  // draft behind.
  expect(own).toMatchObject([{ status: 3, interviewCompany: '禾木科技', interviewPosition: '会计', content: text }])
})

it('the facts of an interview go on, with its story, when their draft is deleted on another device', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: known })
  const { articles } = app.services
  const { id } = articles.keep(app.user, { from: 3, interviewCompany: '禾木科技', interviewPosition: '会计', content: text })
  void openPage('/pages/community/publishInterview', { articleId: id })
  await app.sees('禾木科技')
  await app.tap('下一步')
  await app.sees('禾木科技 · 会计')
  // The draft disappears while both steps are open, so the first step has to write it anew when
  // the user returns.
  articles.remove(articles.records.get(id)!)
  await app.tap('返回')
  await app.at('pages/community/publishInterview')
  // Allows up to 4 seconds, as the new draft only appears some time after the page is shown again.
  await vi.waitFor(() => expect(articles.records.find({ userId: app.user.id })).toMatchObject([{ interviewCompany: '禾木科技' }]), 4000)
  const [anew] = articles.records.find({ userId: app.user.id })
  // The address must take on the new id, or the reload below would ask for the deleted draft.
  await vi.waitFor(() => expect(top.value!.query.articleId).toBe(String(anew.id)))
  await app.reload()
  await app.sees('禾木科技')
  await app.tap('下一步')
  await app.sees('禾木科技 · 会计')
  // The story was never shown in the first step, yet it has to be carried over into the new draft.
  await app.sees('先把最近的一段经历改成三行')
})

it('what was chosen for an older draft can be taken back', async () => {
  const app = await openApp('/pages/community/homepage?checkState=0', {
    as: student,
    at: '2026-12-22T10:00:00',
    given(services, user) {
      known(services, user)
      services.articles.keep(user!, { from: 3, interviewCompany: '禾木科技', interviewPosition: '会计' })
    },
  })
  // Without a title of its own, the draft is listed under company, position and 面经 put together.
  await app.tap('禾木科技会计面经')
  await app.tap('面试公司简称')
  await app.type('请输入公司名称', '山脚书店')
  await app.tap('确认')
  await app.at('pages/community/publishInterview')
  await app.sees('山脚书店')
  await app.tap('下一步')
  app.clock('2026-12-22T11:00:00')
  await app.type('一共几轮？每轮问了什么？你是怎么答的？', text)
  await app.tap('返回')
  await app.at('pages/community/publishInterview')
  await app.tap('返回')
  // Drops what was changed in both steps, the company and the story. The list then shows the draft
  // under 禾木科技 again, not under 山脚书店.
  await app.tap('不保存')
  await app.sees('禾木科技会计面经')
})

it('an interview is told in two steps, and changed without a second record', async () => {
  const app = await openApp('/pages/community/publishInterview', { as: student, given: known })
  await app.tap('下一步')
  await app.sees('请填写面试公司名称！')
  await app.tap('面试公司简称')
  await app.type('请输入公司名称', '禾木')
  // Reading the draft fails just after the company was chosen. The page reports it, but the choice
  // must not be lost.
  app.loseAnswer('getArticleAndDraftById')
  await app.tap('禾木科技')
  await app.at('pages/community/publishInterview')
  await app.sees('网络不给力')
  await app.tap('面试岗位')
  // Spaces and brackets in the position must come through unchanged; they reappear in the title
  // that is checked below.
  await app.type('请输入岗位', '养猫 (夜班)')
  await app.tap('确认')
  await app.at('pages/community/publishInterview')
  await app.sees('养猫 (夜班)')
  // Whoever looks up meanwhile what makes a good one goes on with the same one.
  await app.tap('发布后如被精选, 有机会获得100～300元稿费')
  await app.tap('写面经')
  await app.at('pages/community/publishInterview')
  await app.sees('禾木科技')
  await app.tap('下一步')
  await app.sees('#面试经验')
  await app.type('一共几轮？每轮问了什么？你是怎么答的？', text)
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('提交成功，等待审核')
  const [article] = app.services.articles.records.find({ userId: app.user.id })
  // The user never typed a title: it is made of 禾木科技, 养猫 (夜班) and 面经.
  expect(article).toMatchObject({ status: 3, title: '禾木科技养猫 (夜班)面经', from: 3 })
  app.services.articles.publish(article)
  // The first step is closed, too: nothing there asks whether to keep it.
  expect(stack.map(({ route }) => route.path)).toEqual(['pages/community/publishSuccess'])

  // Opens the published article again with its id, so the city has to be added to this record and
  // the article goes back into review.
  void openPage('/pages/community/publishInterview', { articleId: article.id })
  await app.tap('岗位所在城市')
  await app.type('请输入岗位所在城市', '杭州')
  await app.tap('确认')
  await app.at('pages/community/publishInterview')
  await app.sees('杭州')
  await app.tap('下一步')
  await app.sees('先把最近的一段经历改成三行')
  await app.tap('发布')
  await app.tap('确定')
  // A single entry with the same id proves that no copy was made, and the company shows that the
  // older facts are still there.
  await vi.waitFor(() =>
    expect(app.services.articles.records.find({ userId: app.user.id })).toMatchObject([
      { id: article.id, status: 3, offerCity: '杭州', interviewCompany: '禾木科技' },
    ]),
  )
})

it('whoever leaves an invitation to write empty gets a hint how to begin', async () => {
  // The account is almost a year old at the time that is set, so the user isn't a new member.
  const app = await openApp('/pages/index/index', { as: { ...student, gmtCreate: '2026-01-01 08:00:00' }, at: '2026-12-22T10:00:00', given: known })
  await app.tap('写文章')
  await app.at('pages/community/publishArticle')
  // Can be awaited here: nothing was written, so no question about saving stands in the way.
  await closeAndBack()
  await app.sees('不知道写什么？')
})
