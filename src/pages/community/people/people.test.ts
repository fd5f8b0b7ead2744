/*
 * Plays through profiles, followers, messages, homepage drafts and invitations as a signed-in
 * student, tapping and typing by the labels on the screen. In each test `openApp` opens a page,
 * and most hand it a `given` function that first puts users, posts or messages into the services.
 * Afterwards the tests check both what the page shows and what the services have stored. The other
 * person is usually made by `friend`, under the name 小林 that the taps and texts then look for.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { expect, it } from 'vitest'
import { openPage } from '@/platform/pages'
import { openApp, student } from '../../../../tests/kit'

/** Gives the user a complete community profile. */
function completeProfile({ files, profiles }: Services, user: { id: number }, name = '小红') {
  // One byte is enough, as the picture is never looked at here. The profile gets the address that
  // `save` returns.
  const { url } = files.save(new Uint8Array([1]), 'me.png', user)
  profiles.records.update(profiles.of(user).id, { name, headImg: url })
}

function friend(services: Services) {
  const user = services.users.create({ tel: '13900000000' })
  completeProfile(services, user, '小林')
  return user
}

it('a profile is validated and saved, and others only see the contacts that are shown', async () => {
  const app = await openApp('/pages/community/homepage', { as: student, given: (services, user) => completeProfile(services, user!) })
  await app.tap('编辑资料')
  await app.type('昵称', '小红同学')
  await app.type('公司', '蓝湾科技')
  // Too short on purpose, so that the first 保存 ends in the message about the phone number and
  // nothing is saved yet.
  await app.type('移动电话', '138')
  await app.type('邮箱', 'hong@example.com')
  await app.tap('公开邮箱')
  await app.tap('保存')
  await app.sees('请输入正确的手机号')
  await app.type('移动电话', '13800000000')
  // The connection is cut only after the number is valid. The form must keep its fields when
  // saving fails, because the second 保存 follows without any typing.
  app.disconnect()
  await app.tap('保存')
  await app.sees('网络不给力')
  app.reconnect()
  await app.tap('保存')
  await app.at('pages/community/homepage')
  await app.sees('小红同学')
  await app.tap('查看全部资料')
  // Only the email was made public, so the phone number has to stay hidden although it was saved
  // too.
  await app.sees('hong@example.com')
  await app.misses('13800000000')
})

it('a member sees new followers, and can follow them back', async () => {
  // Assigned inside `given`, which has run by the time `openApp` resolves.
  let other!: User
  const app = await openApp('/pages/index/index', { as: student, given: (services, user) => {
    completeProfile(services, user!)
    other = friend(services)
    // Here the friend follows the user, which causes the one unread message. The check of
    // `follows.has` below asks for the opposite direction.
    services.follows.add(other, user!.id)
  } })
  await app.tap('关闭')
  await app.tap('消息，1条未读')
  await app.tap('新增粉丝')
  await app.sees('关注了你')
  await app.tap('回粉')
  await app.sees('已互关')
  expect(app.services.follows.has(app.user, other.id)).toBe(true)
  await app.tap('小林的主页')
  await app.sees('1 粉丝')
  await app.tap('已关注')
  await app.tap('取消关注')
  await app.sees('0 粉丝')
  // The list was left showing 已互关. It has to show 回粉 again after the follow was undone on the page
  // above it.
  await app.tap('返回')
  await app.sees('回粉')
  expect(app.services.messages.unread(app.user).messageType4).toBe(0)
})

it('a comment can be answered and liked in the messages, and stays readable when its article is deleted', async () => {
  const app = await openApp('/pages/community/commentAnswer', { as: student, given: (services, user) => {
    completeProfile(services, user!)
    // Article 1 is handed to the user, so that the friend's comment on it becomes a message to
    // them.
    const article = services.articles.records.update(1, { userId: user!.id })
    services.reactions.addComment('article', article, friend(services), '第二条很有用')
  } })
  await app.sees('评论了您的文章')
  await app.tap('赞')
  await app.sees('已赞')
  await app.tap('回复')
  await app.type('回复小林', '谢谢')
  await app.tap('发布')
  await app.sees('发布成功!')
  expect(app.services.reactions.comments.first({ commentInfo: '谢谢' })).toMatchObject({ level: 1, userId: app.user.id })
  await app.tap('回复')
  await app.sees('0/500')
  // The article goes while its message remains. `messageSubject` then finds nothing to name, and
  // the page says 内容已删除.
  app.services.articles.remove(app.services.articles.records.get(1)!)
  void openPage('/pages/community/commentAnswer')
  await app.sees('内容已删除')
})

it('the message about an answer quotes its first words', async () => {
  const app = await openApp('/pages/community/commentAnswer', { as: student, given: (services, user) => {
    const asked = { question: '实习证明丢了怎么办？', questionDesc: '', ifAnonymous: false, topics: [], projectType: -1 }
    const question = services.questions.ask(user!, asked)
    // The sentence has 7 characters, so 20 of them make 140, and the excerpt is cut at 60. The two
    // sentences that are tapped below take up 14 and are still inside it.
    services.questions.answer(friend(services), question, `<p>${'先找带你的人。'.repeat(20)}</p>`, 0)
  } })
  await app.sees('回答了您的提问')
  await app.tap('先找带你的人。先找带你的人。')
  await app.at('pages/community/answerInfo')
})

it('a reply below a locked answer leads to the page where that can be unlocked', async () => {
  const app = await openApp('/pages/community/commentAnswer', {
    as: student,
    given({ bank, interviewReplies, users, reactions }, user) {
      // Four members answer the same question of the bank, and `first` is the answer by 甲. The
      // user has unlocked none, so the message can't quote it.
      const [first] = ['甲', '乙', '丙', '丁'].map((nickName) => {
        const author = users.create({ nickName })
        const { id } = interviewReplies.answer(author, bank.records.get(2)!, `${nickName}的回答：先讲最难的那一步。`)
        return { author, reply: interviewReplies.records.update(id, { status: 1 }) }
      })
      reactions.addComment('interviewAnswer', first.reply, user!, '学到了')
      // The last argument is the comment that is replied to. It is looked up by its author, so the
      // user's comment must be added first.
      reactions.addComment('interviewAnswer', first.reply, first.author, '谢谢', reactions.comments.first({ userId: user!.id }))
    },
  })
  await app.tap('这条回答要解锁后才能看')
  await app.at('pages/interview/interviewInfo')
  await app.sees('还有 2 条职友回答')
  await app.misses('甲的回答')
})

it('authors see unpublished posts on their homepage, and can delete them after confirming', async () => {
  const app = await openApp('/pages/community/homepage?checkState=0', { as: student, given: (services, user) => {
    completeProfile(services, user!)
    // One draft of each kind: the article is counted under its own tab, the answer only after 回答
    // is tapped. Each therefore shows 草稿 1.
    services.articles.saveDraft(user!, { title: '没写完的周报', content: '<p>写到一半</p>' })
    services.questions.saveDraft(user!, services.questions.records.first({ status: 1 })!.id, '<p>先说结论</p>')
  } })
  await app.sees('草稿 1')
  await app.tap('更多操作')
  await app.tap('删除')
  await app.tap('确定')
  await app.sees('草稿 0')
  await app.misses('没写完的周报')
  await app.tap('回答')
  await app.tap('草稿 1')
  await app.sees('先说结论')
  await app.tap('更多操作')
  await app.tap('删除')
  await app.tap('确定')
  await app.misses('先说结论')
  // The draft is gone from the records, not just from the list.
  expect(app.services.questions.answers.count({ userId: app.user.id })).toBe(0)
})

it('new members can follow recommended ones', async () => {
  const app = await openApp('/pages/community/followRecommend', { as: student })
  await app.sees('确认关注 (已选8个)')
  // Clears the 8 members that were chosen in advance, so the single follow at the end can only
  // come from the tap on 江晚晚.
  await app.tap('取消勾选')
  await app.sees('进入问答社区 (已选0个)')
  await app.tap('江晚晚')
  await app.tap('确认关注 (已选1个)')
  await app.sees('关注成功！')
  expect(app.services.follows.of(app.user)).toHaveLength(1)
})

it('invitations are grouped by day', async () => {
  const app = await openApp('/pages/community/invitedAnswer', { as: student, given: (services, user) => {
    completeProfile(services, user!)
    const asker = friend(services)
    // The empty date means that the second message keeps the time it was sent and counts as
    // today's.
    for (const [question, gmtCreate] of [['上周的问题？', '2026-01-02 08:00:00'], ['今天的问题？', '']]) {
      const { id } = services.questions.ask(asker, { question, questionDesc: '', ifAnonymous: false, topics: [], projectType: -1 })
      services.messages.tell('invitation', { to: user!.id, by: asker, about: 'question', linkId: id })
      // Only the first pass has a date, so this moves message 1, the invitation to the older
      // question, into the past and thereby under 更早.
      if (gmtCreate)
        services.messages.records.update(1, { gmtCreate } as object)
    }
  } })
  await app.sees('今天的问题？')
  await app.sees('小林的提问等待你的解答')
  await app.sees('更早')
  const { questions } = app.services
  // Only the older question is refused. Its invitation stays in the list with an explanation,
  // while today's can still be answered.
  questions.refuse(questions.records.first({ question: '上周的问题？' })!, '')
  await app.reload()
  await app.sees('问题已删除，或者正在修改和审核')
  await app.tap('抢首答')
  await app.at('pages/community/questionReply')
})
