/*
 * Tests the question bank from the user's side: answering, unlocking, drafts, filters, publishing
 * questions and signing in halfway through an action. Pages are driven by their visible texts,
 * while `app.services` approves answers, makes changes as if from another device and reads what
 * was stored. Many steps lose a response, reload or restart on purpose, since drafts and retries
 * are what is being checked. The guest tests share `known` and `signIn`: the first prepares an
 * account with an earlier answer, the second signs in to it once the page has asked for that.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { answerTypes } from '@domain/questions/bank'
import { hashed } from '@server/services/people/passwords'
import { newQuestion } from '@server/services/questions/builtInQuestions'
import { expect, it } from 'vitest'
import { openPage, restartAt } from '@/platform/pages'
import { runHooks, visiblePage } from '@/platform/stack'
import { openApp, student } from '../../../../tests/kit'

const named = { ...student, headImg: 'sample/person1.svg' }
const text = '我会先说结论，再用一件事证明它。'

it('an answer is reviewed and rewarded, and the answers of others are unlocked with one payment', async () => {
  const app = await openApp('/pages/interview/interviewInfo?interviewId=2&from=myAnswerAndEdit', {
    as: named,
    given({ bank, interviewReplies, points, users }, user) {
      // Exactly the price of unlocking. A retry that charged again couldn't be paid, and the
      // balance has to end at 0.
      points.add(user!, 3, '测试')
      for (const name of ['甲', '乙', '丙']) {
        const answer = `${name}的回答：先讲最难的那一步，再讲结果。`
        // Status 1 makes the answers visible to others at once, without a decision by the staff.
        interviewReplies.answer(users.create({ nickName: name }), bank.records.get(2)!, answer, { status: 1, ipTerritory: '四川' })
      }
    },
  })
  await app.type('先自己答一遍', text)
  await app.tap('提交回答')
  await app.tap('确定')
  await app.sees('回答已提交，审核通过后获得5个AI点数')
  await app.tap('我的回答')
  await app.sees('审核中')

  await app.tap('职友回答')
  // The latest answers come first. Of the three, 甲's is the oldest and the one that stays locked.
  await app.sees('丙的回答')
  await app.sees('刚刚 · IP 四川 · 1 浏览')
  await app.sees('还有 1 条职友回答')
  await app.misses('甲的回答')
  // Switching between tabs doesn't count as another view.
  await app.tap('应答技巧')
  await app.sees('Velto面试指南')
  await app.tap('职友回答')
  await app.sees('刚刚 · IP 四川 · 1 浏览')
  await app.tap('解锁全部回答')
  await app.sees('当前共有3积分')
  // After a lost response, a retry doesn't complain about missing points.
  app.loseResponse('unlockAnswerByIntegral')
  await app.tap('确定')
  await app.sees('网络')
  await app.tap('解锁全部回答')
  await app.sees('甲的回答')
  // The first attempt had already taken the 3 points although its response got lost, so the retry
  // opened the answers without a second charge.
  expect(app.services.points.balance(app.user)).toBe(0)

  const [queue] = app.services.desk.queues.filter(({ title }) => title.startsWith('面试题回答'))
  const [matter] = queue.waiting()
  queue.decide(matter.id, '通过', '')
  // The points come with the approval, not with the submission.
  expect(app.services.aiPoints.balance(app.user)).toBe(5)
  // Changing tabs and back loads the answers again, now with the approved one and its menu.
  await app.tap('应答技巧')
  await app.tap('职友回答')
  await app.tap('编辑或删除回答')
  // Closing the menu without a choice must leave the list as it was.
  await app.tap('取消')
  await app.sees('甲的回答')
  await app.tap('编辑或删除回答')
  await app.tap('编辑回答')
  // A draft survives a reload.
  await app.type('先自己答一遍', `${text}再说一遍。`)
  await app.reload()
  await app.sees(`${text}再说一遍。`)
  await app.tap('职友回答')
  await app.tap('编辑或删除回答')
  await app.tap('编辑回答')
  await app.sees(`${text}再说一遍。`)
  // Cancelling with unsaved changes asks first. After discarding them, the approved text is shown
  // again, without the added sentence.
  await app.tap('取消')
  await app.tap('放弃')
  await app.misses('提交回答')
  await app.sees(text)
  // Submitting an answer without changes doesn't send it to the staff again.
  await app.tap('编辑或删除回答')
  await app.tap('编辑回答')
  await app.tap('提交回答')
  await app.misses('提交回答')
  expect(queue.waiting()).toEqual([])

  // Another answer to the same question earns no points.
  await app.tap('编辑或删除回答')
  await app.tap('删除回答')
  await app.tap('确定')
  // The user's own answer no longer counts after it is deleted, which leaves those of the other
  // three.
  await app.sees('职友回答 3')
  await app.type('先自己答一遍', text)
  await app.tap('提交回答')
  await app.tap('确定')
  await app.sees('回答已提交审核')
  // The second approval leaves the balance at 5, so deleting and rewriting an answer can't be used
  // to collect points.
  queue.decide(queue.waiting()[0].id, '通过', '')
  expect(app.services.aiPoints.balance(app.user)).toBe(5)
})

it('an answer that was changed on another device is only replaced if the user agrees', async () => {
  // Stores an answer directly through the service, behind the back of the open page, as another
  // device would.
  const write = ({ bank, interviewReplies }: Services, user: User, more = '') =>
    interviewReplies.answer(user, bank.records.get(2)!, text + more)
  const app = await openApp('/pages/interview/interviewInfo?interviewId=2&from=myAnswerAndEdit', {
    as: named,
    at: '2026-12-24T10:00:00',
    given: (services, user) => void write(services, user!),
  })
  await app.type('先自己答一遍', `${text}这里`)
  // The other version is stored five minutes after the one that the page started from, so the two
  // differ in time as well as in text.
  app.clock('2026-12-24T10:05:00')
  write(app.services, app.user, '那里')
  await app.tap('提交回答')
  await app.tap('确定')
  await app.tap('用别处改的')
  await app.sees(`${text}那里`)
  // Choosing the other version must also leave the stored answer alone, not just change what the
  // page shows.
  expect(app.services.interviewReplies.of(app.user, 2)!.replyInfo).toContain('那里')

  // The user can also choose between two versions if both are new answers.
  await restartAt('/pages/interview/interviewInfo?interviewId=1')
  await app.type('先自己答一遍', `${text}这里`)
  // Leaves the question with an unsent draft. The first answer is then stored elsewhere, so the
  // page finds both when it opens again.
  await restartAt('/pages/my/my')
  app.services.interviewReplies.answer(app.user, app.services.bank.records.get(1)!, `${text}那里`)
  void openPage('/pages/interview/interviewInfo', { interviewId: 1, from: 'myAnswer' })
  await app.tap('用别处改的')
  await app.sees(`${text}那里`)
})

it('a question is submitted in two steps, and published after a review', async () => {
  const app = await openApp('/pages/interview/index', {
    as: named,
    at: '2026-03-01T10:00:00',
    given: ({ profiles }, user) => profiles.records.update(profiles.of(user!).id, { name: '小红', headImg: 'sample/person1.svg' }),
  })
  await app.tap('分享一道面试题')
  await app.type('请输入面试问题', '你会怎样安慰一只淋湿的水獭？')
  await app.tap('下一步')
  await app.at('pages/interview/publishInterview2')
  await app.tap('岗位')
  await app.type('请输入岗位', '出纳')
  await app.tap('确认')
  await app.sees('出纳')
  // The draft is still there after leaving the page.
  app.clock('2026-03-04T10:00:00')
  // The draft was begun under `pages/interview`, but has to be found under this older-style path
  // too.
  await restartAt('/pages/mockInterview/publishInterview')
  await app.sees('你会怎样安慰一只淋湿的水獭？')
  await app.tap('下一步')
  await app.tap('公司')
  await app.type('请输入公司名称', '星河互动娱乐有限公司')
  await app.tap('确认')
  await app.tap('岗位')
  // The job was 出纳 in the draft and is now picked from the list, so the stored question must have
  // 会计.
  await app.tap('财务审计')
  await app.tap('会计')
  app.loseResponse('publishInterview')
  await app.tap('提交面试题')
  await app.tap('确定')
  await app.sees('网络')
  // The question was submitted, although the response got lost. The user can still change it.
  await app.tap('添加话题')
  await app.type('搜索或创建话题', '水獭')
  await app.tap('完成')
  await app.tap('提交面试题')
  await app.tap('确定')
  await app.at('pages/interview/publishInterviewSuccess')
  await app.tap('返回')
  await app.at('pages/interview/index')
  // One record in the array means that the second submission changed the first question instead of
  // adding another. The typed company name was also matched to company 1.
  expect(app.services.bank.records.find({ userId: app.user.id })).toMatchObject([{ companyName: '星河互动娱乐有限公司', companyId: 1, jobName: '会计' }])
  await app.tap('分享一道面试题')
  await app.at('pages/interview/publishInterview')
  // A successful submission clears the draft, so a new question starts empty.
  await app.misses('水獭')
  await app.tap('返回')

  const [queue] = app.services.desk.queues.filter(({ title }) => title === '面试题')
  app.clock('2026-03-07T10:00:00')
  queue.decide(queue.waiting()[0].id, '通过', '')
  await app.tap('搜索')
  await app.type('搜索面试问题', '水獭')
  await app.sees('你会怎样安慰一只淋湿的水獭？')
  void openPage('/pages/interview/myInterview', { createType: 1 })
  // The draft was begun on 1 March, submitted on 4 March and approved on 7 March. The list shows
  // the day of the submission.
  await app.sees('03-04')
})

it('the filters of the question bank survive a reload', async () => {
  const app = await openApp('/pages/interview/index', {})
  await app.tap('产品')
  await app.tap('公司真题')
  await app.tap('金融')
  await app.reload()
  // Reads the chosen chips from the page each time it is called, so `expect.poll` can wait for
  // them to change.
  const chosen = () => [...document.querySelectorAll('[aria-checked=true]')].map(chip => chip.textContent!.trim())
  // Only the industry is chosen on this tab. The job chosen earlier belongs to the tab of the
  // latest questions and reappears there.
  await expect.poll(chosen).toEqual(['金融'])
  await app.tap('最新面试题')
  await expect.poll(chosen).toEqual(['产品'])
  // Changing the filter while pulling down to refresh doesn't leave the indicator turning.
  await app.misses('家公司')
  // Holds back the responses and collects a function for releasing each. Polling for a length of 1
  // makes sure that the refresh has sent its request before the filter changes.
  const late = app.delayResponses('queryLastListFromApp')
  const pulled = runHooks(visiblePage.value!, 'pullDown')
  await expect.poll(() => late.length).toBe(1)
  app.delayResponses('')
  await app.tap('设计')
  // The outdated response arrives only after the new filter was chosen. Awaiting `pulled` then
  // fails by timeout if the refresh never finishes.
  late[0]()
  await pulled
  // Choosing a company resets the other filters.
  await app.tap('公司')
  await app.at('pages/interview/companySearch')
  await app.reload()
  await app.type('搜索目标企业', '星河')
  await app.sees('星河互动娱乐有限公司')
  // Key code 13 is Enter. The event is sent to the search field directly, as the kit's steps here
  // only tap and type.
  document.querySelector('[placeholder=搜索目标企业]')!.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
  // Gives the list time to be drawn again after the search, so the tap doesn't hit an entry that
  // is about to be replaced.
  await new Promise(drawn => setTimeout(drawn, 200))
  await app.tap('星河互动娱乐有限公司')
  await expect.poll(chosen).toEqual(['不限行业'])
})

it('an exam set shows one question at a time, and keeps drafts', async () => {
  const app = await openApp('/pages/interview/choosePosition?companyId=1', { as: student })
  await app.tap('产品经理')
  await app.sees('1/5')
  await app.type('先自己答一遍', text)
  // Leaves the first question on the tab with the tips, to see that the next one doesn't open on
  // that tab.
  await app.tap('应答技巧')
  await app.tap('下一题')
  await app.sees('2/5')
  // The next question also begins with the user's own answer.
  await app.sees('提交回答')
  // The draft belongs to the first question and must not show up in the second.
  await app.misses(text)
  await app.reload()
  await app.sees('2/5')
  // The position and the draft are kept separately: the reload stays at 2/5, and going back still
  // finds the text of question 1.
  await app.tap('上一题')
  await app.sees(text)
})

it('after the first answer to a user\'s question, the app suggests other questions', async () => {
  const app = await openApp('/pages/interview/myInterview', { as: named })
  const { bank, users } = app.services
  const { id: userId } = users.create({ nickName: '甲' })
  // Inserted as already published, so that it can be answered without a review.
  const { id } = bank.records.insert({ ...newQuestion, userId, question: '你怎么看加班？', status: 1, auditStatus: 1 })
  void openPage('/pages/interview/interviewInfo', { interviewId: id })
  await app.type('先自己答一遍', text)
  await app.tap('提交回答')
  await app.tap('确定')
  await app.tap('看看别的面试题')
  await app.at('pages/interview/index')
})

// Runs the same steps for both cases. The difference lies only in `given`, and the page must treat
// them alike.
it.each(['taken down', 'deleted'])('if a question is %s, users keep their answers to it', async (how) => {
  const app = await openApp('/pages/interview/myInterview', {
    as: named,
    given({ bank, interviewReplies, users }, user) {
      const asked = { userId: users.create({ nickName: '甲' }).id, question: '张三为什么被开除？' }
      const question = bank.records.insert({ ...newQuestion, ...asked, status: 1, auditStatus: 1 })
      // The text is long and ends in a sentence of its own, so seeing that sentence shows that the
      // answer isn't cut short.
      const { id } = interviewReplies.answer(user!, question, `${text.repeat(10)}最后一句。`)
      // The deleted question gets an answer with status -1, the other one an approved answer. Both
      // must stay readable and editable for their author.
      interviewReplies.records.update(id, { status: how === 'deleted' ? -1 : 1 })
      if (how === 'deleted')
        bank.remove(question)
      else
        bank.decide(question.id, '请不要写真名')
    },
  })
  await app.tap('这道面试题已下架')
  await app.sees('最后一句。')
  // The name appears in the question only, so its absence shows that the text of the question is
  // hidden while the answer remains.
  await app.misses('张三')
  await app.tap('编辑或删除回答')
  await app.tap('编辑回答')
  await app.sees('提交回答')
  await app.sees('仅自己可见')
  await app.type('先自己答一遍', text)
  await app.tap('提交回答')
  await app.tap('确定')
  await app.sees('回答已保存，仅自己可见')
  // After deleting the answer, the user can't write another one here.
  await app.tap('编辑或删除回答')
  await app.tap('删除回答')
  await app.tap('确定')
  await app.sees('看看别的面试题')
  await app.misses('提交回答')
})

/**
 * Hashed once for the whole file, as each call of `known` can reuse the result.
 */
const pwd = await hashed('secret-1')
/** Creates a user who has answered the second question and unlocked the other answers, but isn't signed in. */
function known({ bank, interviewReplies, points, users }: Services) {
  const user = users.create({ ...named, pwd })
  users.changeJobInfo(user, { identityType: 1, preferenceJob: '产品经理' })
  // The user's own answer comes first, followed by three others, which makes the four answers that
  // the tab counts.
  for (const one of [user, ...['甲', '乙', '丙'].map(nickName => users.create({ nickName }))]) {
    const { id } = interviewReplies.answer(one, bank.records.get(2)!, `${one.nickName}的回答：先讲最难的那一步，再讲结果。`)
    interviewReplies.records.update(id, { status: 1 })
  }
  // The points have to be there before `unlock` spends some of them.
  points.add(user, 10, '测试')
  interviewReplies.unlock(user, 2, 3)
}
/**
 * Expects the login page to be open already, after an action that guests can't finish. The
 * password only works together with the user from `known`.
 */
async function signIn(app: Awaited<ReturnType<typeof openApp>>) {
  await app.tap('密码登录')
  await app.type('请输入手机号或邮箱', student.tel!)
  await app.type('请输入密码', 'secret-1')
  await app.tap('登录')
  await app.tap('同意并继续')
}

it('an answer by a guest doesn\'t silently replace an earlier one of the same user', async () => {
  const app = await openApp('/pages/interview/interviewInfo?interviewId=2', { given: known })
  await app.tap('我的回答')
  await app.type('先自己答一遍', text)
  await app.tap('提交回答')
  await signIn(app)
  // The submission goes on after signing in, without typing the answer again.
  await app.tap('确定')
  await app.sees('用哪一份？')
  // A function, so that each check reads the current record instead of one found before the
  // choice.
  const mine = () => app.services.interviewReplies.records.find({ questionId: 2, replyType: answerTypes.answer })[0]
  // Nothing may be overwritten while the question about the two versions is still open.
  expect(mine()).toMatchObject({ status: 1, replyInfo: expect.stringContaining('小红的回答') })
  await app.tap('用这里写的')
  await app.sees('回答已提交')
  // The replacement is back at status 0, as a changed answer needs another review.
  expect(mine()).toMatchObject({ status: 0, replyInfo: text })
})

it('guests don\'t have to unlock answers again after signing in', async () => {
  const app = await openApp('/pages/interview/interviewInfo?interviewId=2', { given: known })
  await app.tap('职友回答 4')
  await app.tap('登录后解锁')
  await signIn(app)
  await app.sees('小红的回答')
  // `misses` could pass before a dialog had the chance to open, so the test waits a moment first.
  await new Promise(done => setTimeout(done, 200))
  await app.misses('当前共有')
})

it('a guest\'s like counts after signing in', async () => {
  // `replyType=1` opens the page with the answers of others, so no tab has to be tapped.
  const app = await openApp('/pages/interview/interviewInfo?interviewId=2&replyType=1', { given: known })
  await app.sees('乙的回答')
  await app.tap('点赞')
  await signIn(app)
  // The label for taking back a like only appears once the like counts, so the guest's single tap
  // was enough.
  await app.tap('取消点赞')
})

it('a guest who wants to comment on an answer can do so after signing in', async () => {
  const app = await openApp('/pages/interview/interviewInfo?interviewId=2&replyType=1', { given: known })
  await app.sees('乙的回答')
  await app.tap('评论')
  await signIn(app)
  // The comment is taken up again after signing in. This user has no community profile yet, so the
  // app asks for one.
  await app.sees('请先完善社区身份')
})

it('the author of an answer can be followed from its comments', async () => {
  const app = await openApp('/pages/interview/interviewInfo?interviewId=2&replyType=1', {
    as: named,
    given({ bank, interviewReplies, profiles, reactions, users }, user) {
      // With a name and a picture in the profile, the user isn't stopped by the request to
      // complete it.
      profiles.records.update(profiles.of(user!).id, { name: '小红', headImg: 'me.png' })
      const author = users.create({ nickName: '乙' })
      const answer = interviewReplies.answer(author, bank.records.get(2)!, '先讲最难的那一步，再讲结果。')
      interviewReplies.records.update(answer.id, { status: 1 })
      // The author comments on their own answer, which puts them in the list of comments where
      // they can be followed.
      reactions.addComment('interviewAnswer', answer, author, '还有要问的吗')
    },
  })
  await app.sees('先讲最难的那一步')
  await app.tap('评论')
  await app.sees('还有要问的吗')
  // The button is found by its classes inside the popup, so that a similar one on the page behind
  // isn't clicked.
  document.querySelector<HTMLElement>('.van-popup .pill')!.click()
  await app.sees('已关注')
})
