/*
 * Plays through asking, answering, searching, liking and deleting in the community, with the
 * emphasis on what goes wrong: lost responses, reloads, refused or deleted questions, and changes
 * from another device. `openApp` starts at a page with the records that `given` has put in place.
 * What other members, reviewers or devices do is played by calling `app.services` directly between
 * two taps. The tests then compare the screen, the visible page's query and the stored records.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { expect, it } from 'vitest'
import { closeAndBack, openPage, restartAt, switchTab } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

/**
 * Counts as 19 characters including punctuation, which is the 19 字 that a test below waits for.
 */
const text = '<p>先把最近的一段经历改成三行，再去投递。</p>'

/** Gives the user a complete community profile. */
const completeProfile = ({ profiles }: Services, user?: User) => profiles.records.update(profiles.of(user!).id, { name: '小红', headImg: 'me.png' })

it('a question is asked from the home tab and answered, and both users get messages', async () => {
  const app = await openApp('/pages/index/index', { as: student, given: completeProfile })
  await app.tap('关闭')
  await app.tap('发布')
  await app.tap('提问题')
  // Tapped while the field is empty, to see that nothing is sent without a question.
  await app.tap('发布问题')
  await app.sees('请填写问题')
  await app.type('写下你的问题', '实习证明丢了怎么办？')
  await app.tap('发布问题')
  await app.sees('提问成功，有人回答时会通知你')
  await app.sees('位答主回答')
  await app.tap('查看问题')
  await app.tap('发给朋友')
  await app.tap('关闭')

  const { services } = app
  const [question] = services.questions.records.find({ userId: app.user.id })
  // The 0 stands for a new answer; the id of an existing one would be passed to change it.
  services.questions.answer(services.users.get(1)!, question, text, 0)
  await switchTab('/pages/index/index')
  await app.tap('最新')
  await app.tap('实习证明丢了怎么办？')
  await app.at('pages/community/answerInfo')
  await app.tap('点赞')
  // Polled, because the like reaches the service some time after the tap. User 1 wrote the answer
  // and therefore gets the message.
  await expect.poll(() => services.messages.unread({ id: 1 }).messageType1).toBe(1)
  await app.tap('查看问题')
  await app.sees('1 赞')
  await app.tap('写回答')
  await app.type('200字以上回答审核通过后可获赠50积分，兑换会员，书籍等奖励', text)
  await app.tap('发布')
  await app.tap('确定')
  await app.at('pages/community/answerInfo')
  await app.tap('更多操作')
  await app.tap('删除')
  await app.tap('确定')
  await app.at('pages/community/questionInfo')
  // The user's own answer was just deleted, so the one that is left is by user 1.
  await app.sees('1 个回答')
  // The one message is about the answer by user 1. The answer that users give to their own
  // question leaves none.
  expect(services.messages.unread(app.user).messageType2).toBe(1)
})

it('if the response to a question got lost, sending it again after a reload leads to it', async () => {
  const app = await openApp('/pages/community/askQuestion', { as: student, given: completeProfile })
  await app.type('写下你的问题', '实习证明丢了怎么办？')
  // The service still handles the call and only its response is dropped. The page reports a
  // failure although the question exists.
  app.loseResponse('askQuestionFromCommunityV3')
  await app.tap('发布问题')
  await app.sees('网络不给力')
  // Starts the app anew on another page, so the text can only come back from what was kept on the
  // device.
  await restartAt('/pages/community/index')
  await app.tap('发布')
  await app.tap('提问题')
  await app.sees('实习证明丢了怎么办？')
  // Text that is typed after publishing belongs to a new question.
  await app.type('写下你的问题', '群面时一直插不上话，该说什么？')
  // The first question was stored after all and used up the free one. This different question is
  // refused and no second record appears.
  await app.tap('发布问题')
  await app.sees('免费提问次数已用完')
  expect(app.services.questions.records.find({ userId: app.user.id })).toMatchObject([{ question: '实习证明丢了怎么办？' }])
  await app.reload()
  // Now the text replaces that of the stored question instead of counting as another one: there is
  // still one record, and its text ends in 怎么补.
  await app.type('写下你的问题', '实习证明丢了怎么补？')
  await app.tap('发布问题')
  await app.sees('提问成功，有人回答时会通知你')
  expect(app.services.questions.records.find({ userId: app.user.id })).toMatchObject([{ question: '实习证明丢了怎么补？' }])
  void openPage('/pages/community/askQuestion')
  await app.sees('免费提问次数已用完')
})

it('a guest can search posts and members, and returns to the answer after signing in', async () => {
  const app = await openApp('/pages/community/search')
  await app.sees('大家在看')
  await app.type('搜索文章', '手轮')
  await app.tap('大专能投写着“本科”的岗位吗？')
  await app.sees('手轮是朝下装的')
  await app.tap('查看全部 4 个回答')
  await app.tap('写回答')
  await app.at('pages/user/login/login')
  // The page that needed an account is remembered with its query, so that signing in can lead back
  // to question 8.
  expect(storage.get('backUrl')).toBe('/pages/community/questionReply?questionId=8')
})

it('changing a question keeps it anonymous if that was set on another device', async () => {
  const app = await openApp('/pages/community/askQuestion?questionId=1', {
    as: student,
    given(services, user) {
      completeProfile(services, user)
      // Question 1 is handed to the user, so that they may change it. It starts out as not
      // anonymous.
      services.questions.records.update(1, { userId: user!.id, question: '怎么转行？', ifAnonymous: false })
    },
  })
  // A function, so that each check reads the record as it is then.
  const mine = () => app.services.questions.records.get(1)!
  await app.sees('怎么转行？')
  await app.type('写下你的问题', '三十岁怎么转行？')
  // Nothing was saved yet, so the new wording has to come back from the device.
  await app.reload()
  await app.sees('三十岁怎么转行？')
  // Done behind the back of the open page, which still knows the old value `false`. Saving must
  // send the new wording without overwriting this.
  app.services.questions.change(mine(), { ifAnonymous: true })
  await app.tap('保存')
  await app.sees('已保存')
  expect(mine()).toMatchObject({ question: '三十岁怎么转行？', ifAnonymous: true })

  // A question that was taken down is returned to its author.
  app.services.questions.refuse(mine(), '请写清楚想转去哪里')
  void openPage('/pages/community/questionInfo', { questionId: 1 })
  await app.sees('未通过审核：请写清楚想转去哪里')
  await app.misses('写回答')
  await app.tap('修改')
  // Saving a refused question submits it again. Until `accept` is called it waits for review, and
  // only then does 写回答 appear.
  await app.type('写下你的问题', '三十岁怎么转行做护士？')
  await app.tap('保存')
  await app.sees('已重新提交，正在等待审核')
  app.services.questions.accept(mine())
  await app.reload()
  await app.sees('写回答')
})

it('an answer that waits for review must be submitted again after it was edited', async () => {
  const app = await openApp('/pages/community/questionReply?questionId=1', {
    as: student,
    given(services, user) {
      completeProfile(services, user)
      const { questions } = services
      // The inner call runs first and returns the new answer, which is then given back with a
      // reason that the page has to show.
      questions.returnToAuthor(questions.answer(user!, questions.records.get(1)!, text, 0), '电话请去掉。')
    },
  })
  const mine = () => app.services.questions.answerOf(app.user, 1, -1)!
  await app.sees('未通过审核：电话请去掉。')
  // The submission arrives but its response doesn't. That is why the reason already says 正在等待审核
  // while the page reports a network error.
  app.loseResponse('answerQuestion')
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('网络不给力')
  expect(mine().reason).toContain('正在等待审核')
  // Publishing the same text a second time must succeed rather than complain that it is already
  // waiting.
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('已重新提交')
  void openPage('/pages/community/questionReply', { questionId: 1 })
  await app.sees('已重新提交，正在等待审核。')
  // An edit takes the answer out of the queue, so the notice changes from waiting to a request to
  // submit it again.
  await app.type('200字以上回答审核通过后可获赠50积分，兑换会员，书籍等奖励', `${text}<p>还有</p>`)
  await app.sees('未通过审核：改好后请重新提交。')

  // Old records of answers that were taken down have no reason.
  app.services.questions.answers.updateQuietly(mine(), { reason: undefined })
  await app.reload()
  await app.sees('还有')
  // Without a stored reason the answer must still be recognized as one that can be submitted
  // again.
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('已重新提交')
  void openPage('/pages/community/homepage', { tab: 'answers', checkIfReply: 2 })
  await app.tap('更多操作')
  await app.tap('删除')
  await app.sees('删除后将无法重新回答')
  await app.tap('确定')
  await app.sees('回答已删除')
  // Deleting this answer is final: the service refuses another one to question 1 and says why.
  expect(app.services.questions.refusalFor(app.user, 1)).toContain('无法重新回答')
})

it('users still find their answer to a question that was taken down or deleted, with the reason', async () => {
  const app = await openApp('/pages/community/homepage?tabIndex=1', {
    as: student,
    given(services, user) {
      completeProfile(services, user)
      const { questions, users } = services
      const question = questions.ask(users.get(1)!, { question: '张三经理为什么压价？', questionDesc: '', ifAnonymous: false, topics: [], projectType: 0 })
      questions.answer(user!, question, text, 0)
      // Refused first and then removed, so the reviewer's reason must outlive the question itself.
      questions.refuse(question, '请不要写真名')
      questions.remove(question)
    },
  })
  await app.tap('回答')
  await app.tap('已回答 1')
  await app.tap('原问题没有通过审核')
  await app.sees('请不要写真名')
  await app.sees('先把最近的一段经历改成三行')
  // The title contains the name that led to the refusal, so the page shows 原问题没有通过审核 in its place.
  await app.misses('张三')
  await app.tap('更多操作')
  await app.tap('删除')
  await app.tap('确定')
  await app.sees('已回答 0')
})

it('a draft of an answer remains when its question is deleted', async () => {
  const app = await openApp('/pages/community/homepage?tab=answers', {
    as: student,
    given(services, user) {
      completeProfile(services, user)
      const { questions, users } = services
      const question = questions.ask(users.get(1)!, { question: '第一份工作怎么谈薪？', questionDesc: '', ifAnonymous: false, topics: [], projectType: 0 })
      questions.saveDraft(user!, question.id, text)
      // Removed without being refused. Unlike in the test above, the title may still be shown.
      questions.remove(question)
    },
  })
  await app.tap('草稿 1')
  await app.tap('第一份工作怎么谈薪？')
  await app.sees('提问者已删除这个问题，你写的草稿仍然保留')
  // Writing and saving go on as before; only publishing is turned down, as there is no question to
  // answer.
  await app.type('200字以上回答审核通过后可获赠50积分，兑换会员，书籍等奖励', `${text}<p>再补一句。</p>`)
  await app.sees('草稿已保存')
  await app.tap('发布')
  await app.tap('确定')
  await app.sees('提问者已删除这个问题，暂时无法回答')
})

it('after publishing a changed answer, going back doesn\'t lead to the old one', async () => {
  const app = await openApp('/pages/community/answerInfo?replyId=1&questionId=1', {
    as: student,
    given(services, user) {
      completeProfile(services, user)
      services.questions.answer(user!, services.questions.records.get(2)!, text, 0)
    },
  })
  // A string, since it is compared with a value from the page's query.
  const mine = String(app.services.questions.answerOf(app.user, 2)!.id)
  async function publish() {
    // Waits until the stored text is in the editor. Publishing earlier could send an empty field.
    await app.sees('19 字')
    await app.tap('发布')
    await app.tap('确定')
    await expect.poll(() => visiblePage.value!.query.replyId).toBe(mine)
  }
  await app.sees('大猫招人')
  void openPage('/pages/community/questionReply', { questionId: 2 })
  await publish()
  await app.tap('更多操作')
  await app.tap('编辑')
  await publish()
  // Own answer, editor and own answer again were opened on top of answer 1. A single step back has
  // to reach answer 1, so neither the editor nor the older copy may be left in between.
  await closeAndBack()
  expect(visiblePage.value!.query.replyId).toBe('1')
})

it('a like on a post\'s own page also shows on the page below', async () => {
  const app = await openApp('/pages/community/answerInfo?replyId=1&questionId=1', { as: student, given: completeProfile })
  await app.sees('大猫招人')
  // The picture from the community profile, next to the field for a comment.
  await expect.poll(() => document.querySelector('img[src$="me.png"]')).toBeTruthy()
  // Opens another answer to the same question on top, so the page of answer 1 stays alive below.
  void openPage('/pages/community/answerInfo', { replyId: 2, questionId: 1 })
  await app.sees('我在招聘会上一天收两百份')
  await app.tap('点赞')
  // Waits until the like is stored before the page is closed.
  await expect.poll(() => app.services.reactions.of('answer', 2).helpNum).toBe(1)
  await closeAndBack()
  await app.at('pages/community/answerInfo')
  // Exactly one: the liked answer has changed on the page below, and answer 1 hasn't.
  await expect.poll(() => document.querySelectorAll('article [aria-label=取消点赞]')).toHaveLength(1)
})

it('comments are shown as plain text', async () => {
  const app = await openApp('/pages/community/answerInfo?replyId=1&questionId=1', {
    // The comment is put in through the service, as it would arrive from another member. The
    // reader is a guest.
    given: ({ questions, reactions, users }) => reactions.addComment('answer', questions.published(1), users.get(2)!, '<img src=x onerror=alert(1)>'),
  })
  await app.sees('<img src=x onerror=alert(1)>')
  // The visible text alone doesn't prove enough, so this makes sure that no image element was
  // built from it.
  expect(document.querySelector('img[src="x"]')).toBeNull()
})
