/*
 * The tests act as several members through the app's calls and play the staff by deciding entries
 * of the desk's queues directly. Each one builds its own server through `community`, so no user,
 * question or message carries over to the next test. Results are checked in the replies that
 * different readers get and in the services' records. Many checks turn a whole reply into JSON
 * text and search it, so a name or title is found wherever it turns up. Steps within a test build
 * on each other and must stay in order.
 */
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { codeTo } from '../../../tests/codes'
import { createServer } from '../../app'

/**
 * Long enough to be published as an answer, unlike `先写`, which is refused below. Later tests
 * search for `最近的一段经历`, so that part must stay in the text.
 */
const words = '先把简历里最近的一段经历改成三行，再去投递。'

/**
 * Returns a fresh server's services, `ask` for calls without a login, and `member`, which creates
 * a user who is ready to ask and answer.
 */
function community() {
  const { fetch, services } = createServer()
  const ask = (path: string, body?: object, token = '', address?: string) => callsFrom(token, fetch, address)(path, body)
  function member(name: string, address?: string) {
    const user = services.users.create({ nickName: name })
    // Asking and publishing an answer are refused with `请先完善社区身份` while the profile is incomplete,
    // so the name and picture are filled in before the first call.
    services.profiles.records.update(services.profiles.of(user).id, { name, headImg: 'me.png' })
    const token = services.sessions.start(user)
    // The returned function adds the common prefix of the question calls to `path` and sends the
    // member's address along.
    return Object.assign((path: string, body?: object) => ask(`app/project/questioninfo/${path}`, body, token, address), {
      user,
      // Takes the path without adding the prefix, for calls of other areas, and doesn't pass on
      // the address.
      all: (path: string, body?: object) => ask(path, body, token),
    })
  }
  return { services, ask, member }
}

it('no response reveals the name or region of a user who asked anonymously', async () => {
  const { ask, member, services } = community()
  // Two addresses, so that the regions can be told apart in the replies: `四川` is expected for what
  // ben writes, while `广东` must not appear.
  const [anna, ben] = [member('安娜', '120.24.78.68'), member('小本', '61.139.2.69')]
  // The repeated tag and the markup in the description are deliberate: the tag has to come back
  // once.
  const { questionId } = await anna('askQuestionFromCommunityV3', {
    question: '被裁员了怎么跟家里说？',
    questionDesc: '<img src=x onerror=alert(1)>',
    ifAnonymous: true,
    tagList: ['情绪', '情绪'],
  })
  const { replyId } = await ben('answerQuestion', { questionId, replyInfo: `<p>${words}</p><script>alert(1)</script>` })
  // The asker also answers her own question, because her answer could give her away as well. The
  // search for `三个月以后` below looks for this text.
  const own = await anna('answerQuestion', { questionId, replyInfo: '<p>被裁员了三个月以后，我还是跟家里说了实话。</p>' })
  // Returns the id of the newest comment, which is the one just saved only if comments are made
  // one after another. Running two of these calls in parallel could mix up the ids.
  const say = async (who: typeof anna, replyId: number, commentInfo: string, replyCommentId = 0) => {
    await who('saveReplyComment', { replyId, commentInfo, replyCommentId })
    return services.reactions.comments.first({}, { latestFirst: true })!.id
  }
  // Both of anna's comments here contain `被裁员了`, the words that each collected reply must contain.
  const comment = await say(anna, replyId, '我被裁员了也能这么写吗？')
  // The inner call runs first, so the thread grows in turns: anna's question, ben's `能`, this
  // reply by anna, and then ben's `多`.
  const reply = await say(anna, replyId, '被裁员了的人多吗？', await say(ben, replyId, '能', comment))
  await say(ben, replyId, '多', reply)
  await say(anna, own.replyId, '谢谢', await say(ben, own.replyId, '说得好'))

  const talk = `getAndAnswerCommentByAnswerId?answerId=${replyId}`
  // Collects what others can see: ben's view of the comments and his messages, searches and lists
  // without a login, the question's own pages, and the invitations. Each invited user gets a new
  // session, because only they can read their invitation.
  const seen = [
    await ben(talk),
    await ben.all('app/messageinfo/queryMessageListByType?messageType=2'),
    await ask('community/queryCommunityListBySearch?keywords=三个月以后'),
    await ask('community/queryLastListFromApp'),
    await ask('community/queryCommunityListBySearch?keywords=家里说'),
    await ask(`app/project/questioninfo/getQuestionAndAnswerByQuestionIdNoLogin?questionId=${questionId}`),
    await ben(`getQuestionAndAnswerByQuestionIdLogin?questionId=${questionId}`),
    await ben(`getQuestionByQuestionIdAndUserId?questionId=${questionId}`),
    ...await Promise.all(services.messages.records.find({ linkId: questionId, kind: 'invitation' }).map(async ({ userId }) =>
      ask('app/messageinfo/queryMessageListByType?messageType=3', undefined, services.sessions.start(services.users.get(userId)!)))),
  ].map(reply => JSON.stringify(reply))
  // Guards the checks that follow: an empty or refused reply would contain no name either, and
  // would pass them without showing anything.
  expect(seen.every(text => text.includes('被裁员了'))).toBe(true)
  expect(seen.join()).not.toContain('安娜')
  expect(seen.join()).not.toContain('广东')
  // Matches the three things ben wrote under this answer: the answer itself and his comments `能`
  // and `多`.
  expect(seen[0].match(/"ipTerritory":"四川"/g)).toHaveLength(3)
  // The comma ends the number. Without it, user 1 would also be found in the id 12.
  expect(seen.join()).not.toContain(`"userId":${anna.user.id},`)
  expect(seen.join()).not.toContain('alert(1)</script>')
  // The asker still sees her own id. The list must match in length too, so the tag sent twice is
  // stored once.
  expect((await anna(`getQuestionAndAnswerByQuestionIdLogin?questionId=${questionId}`)).questionInfo).toMatchObject({
    userId: anna.user.id,
    tagList: [{ tagName: '情绪' }],
  })
  // One entry at the top level, because the later comments are replies within anna's thread. She
  // can recognise and delete her own comment.
  expect((await anna(talk)).questionReplyCommentList).toMatchObject([{ userId: anna.user.id, ifCanDelete: true }])
  // Ben's answer, his replies `能` and `多`, and his comment `说得好` on her answer make four. What
  // anna wrote herself isn't counted.
  expect(services.messages.unread(anna.user)).toMatchObject({ messageType2: 4 })
})

it('each member has one answer, which they change through a draft and keep when the question is deleted', async () => {
  const { ask, member, services } = community()
  const [anna, ben] = [member('安娜'), member('小本')]
  const asked = { question: '第一份简历从哪里开始写？', questionDesc: '我刚被河湾小学辞退' }
  const { questionId } = await anna('askQuestionFromCommunityV3', asked)
  // The first question used up the single free one, so this is refused although its text differs.
  expect(await anna('askQuestionFromCommunityV3', { question: '再问一个？' })).toMatchObject({ code: 1, msg: '免费提问次数已用完，开通会员后可以继续提问' })

  // The draft's id stays the id of the published answer, which the checks on `draft` below rely
  // on.
  const draft = (await ben('answerQuestionTemp', { questionId, replyInfo: '<p>先写</p>' })).replyId
  expect(await ben('answerQuestion', { id: draft, questionId, replyInfo: '<p>先写</p>' })).toMatchObject({ msg: '回答内容太少了，再写一点吧!' })
  const sent = { id: draft, questionId, replyInfo: `<p>${words}</p>` }
  // Sending the same answer twice, as after a double tap, gives the same id both times and must
  // not create a second answer.
  expect([(await ben('answerQuestion', sent)).replyId, (await ben('answerQuestion', sent)).replyId]).toEqual([draft, draft])
  // Without an id the call doesn't say that it means the existing answer, so the member is warned
  // instead of losing the published text.
  expect(await ben('answerQuestion', { questionId, replyInfo: `<p>${words}另一台手机上写的。</p>` })).toMatchObject({ msg: '您已经回答过这个问题，再次发布会替换原来的回答' })
  // Neither the repeated call nor the refused one told the asker about another answer.
  expect(services.messages.unread(anna.user)).toMatchObject({ messageType2: 1 })

  // Saving a draft over a published answer keeps the changes apart: readers get the old text until
  // `answerQuestion` is called with the id.
  await ben('answerQuestionTemp', { questionId, replyInfo: `<p>${words}改过</p>` })
  const shown = async () => (await ask(`app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin?replyId=${draft}`))
  expect((await shown()).questionInfo.questionReplyList[0].replyInfo).toBe(`<p>${words}</p>`)
  await ben('answerQuestion', { id: draft, questionId, replyInfo: `<p>${words}改过</p>` })
  // Publishing the changes uses up the draft, so none is offered for editing any more.
  expect((await ben(`getQuestionByQuestionIdAndUserId?questionId=${questionId}`)).questionReplyDraft).toBeNull()

  // To someone who isn't the owner, the question is reported as not found.
  expect((await ben(`deleteQuestion/${questionId}`)).code).toBe(404)
  await anna(`deleteQuestion/${questionId}`)
  expect((await anna('askQuestionFromCommunityUpdate', { id: questionId, question: '还是想问？' })).code).toBe(404)
  // The answer is still readable by its own id, with the changed text, while `ifDel` tells that
  // the question isn't open.
  expect(await shown()).toMatchObject({ ifDel: true, questionInfo: { questionReplyList: [{ replyInfo: `<p>${words}改过</p>` }] } })
  // Neither the asker's name nor the description, which contains `辞退`, may remain on the page of
  // the answer.
  expect(JSON.stringify(await shown())).not.toMatch(/安娜|辞退/)
  expect(await ask(`app/project/questioninfo/getQuestionAndAnswerByQuestionIdNoLogin?questionId=${questionId}`)).toMatchObject({ code: 404, msg: '问题已删除，或者正在修改和审核' })
  const late = member('晚来')
  expect(await late('answerQuestion', { questionId, replyInfo: `<p>${words}</p>` })).toMatchObject({ msg: '提问者已删除这个问题，暂时无法回答' })

  // The second call repeats a finished deletion. The checks below expect the same result as after
  // a single one.
  await ben(`deleteQuestionreply/${draft}`)
  await ben(`deleteQuestionreply/${draft}`)
  expect((await shown()).code).toBe(404)
  expect(services.questions.refusalFor(ben.user, questionId)).toContain('无法重新回答')
})

it('answers remain when their question is deleted or taken down, or its author closes the account', async () => {
  const { ask, member, services: { codes, outbox, posts, questions, users } } = community()
  const [anna, ben] = [member('安娜'), member('小本')]
  users.records.update(anna.user.id, { tel: '13900000001' })
  // Asked through the service, because the call would refuse a second question from a user without
  // a membership. The first question stays open, `back` is deleted by its author and `down` is
  // refused by the staff.
  const [, back, down] = ['还在？', '删了？', '退回了？'].map((question) => {
    const asked = questions.ask(anna.user, { question, questionDesc: '', ifAnonymous: false, topics: [], projectType: -1 })
    return { asked, answer: questions.answer(ben.user, asked, `<p>${words}</p>`, 0) }
  })
  questions.remove(back.asked)
  questions.refuse(down.asked, '请不要写真名')
  // Closing the account needs a code sent to the user's phone number, so the number is stored
  // first and the code is read from the outbox.
  codes.send('13900000001', 'cancel', '')
  const reply = await anna.all('app/user/logoutUser', { smsCode: codeTo('13900000001', { outbox }), feedbackContent: '不需要了' })
  expect([reply.code, users.get(anna.user.id)]).toEqual([0, undefined])

  const own = async () => (await ben.all('project/questioninfo/getUserQuestionListByUserIdQueryPageV2?ifReply=1')).list.records
  // Sorted, so that the checks don't depend on the order of the list.
  const named = async () => (await own()).map(({ question }: { question: string }) => question).sort()
  // A deleted question keeps its title in the list of the person who answered it, while a refused
  // one is replaced by a placeholder.
  expect(await named()).toEqual(['删了？', '原问题没有通过审核', '还在？'])
  // Older versions deleted the question together with the account.
  questions.records.remove({ id: back.asked.id })
  expect(await named()).toEqual(['原问题已删除', '原问题没有通过审核', '还在？'])
  const path = 'app/project/questioninfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin'
  // The list of further answers reads the question of each answer it shows, so an answer whose
  // question is gone must not make it fail.
  expect((await ask(`${path}?replyId=${posts.bestAnswers(1)[0]}`)).code).toBe(0)
})

// Covers the three outcomes of a later change: unchanged text isn't reviewed again, changed text
// is, and an answer that has already been rewarded isn't.
it('authors learn why a long answer wasn\'t rewarded, and it is reviewed again after a change', async () => {
  const { member, services: { desk, messages } } = community()
  const [anna, ben] = [member('安娜'), member('小本')]
  const { questionId } = await anna('askQuestionFromCommunityV3', { question: '第一份简历从哪里开始写？' })
  // Five characters repeated 60 times give 300, above the 200 that an answer must exceed to be
  // reviewed for points.
  const write = (id: number, text: string) => ben('answerQuestion', { id, questionId, replyInfo: `<p>${text.repeat(60)}</p>` })
  const { replyId } = await write(0, '先写经历。')
  const queue = desk.queues.find(({ choices }) => choices.includes('不奖励'))!
  const waits = () => queue.waiting({ id: replyId }).length
  queue.decide(replyId, '不奖励', '同一句话写了很多遍')
  expect(JSON.stringify(messages.records.find({ userId: ben.user.id }))).toContain('同一句话写了很多遍')
  // The same text again leaves the earlier decision in place, so resubmitting alone doesn't bring
  // the answer back to the staff.
  await write(replyId, '先写经历。')
  expect(waits()).toBe(0)
  await write(replyId, '先写教育。')
  expect(waits()).toBe(1)
  queue.decide(replyId, '通过', '')
  // Once the points are paid, a further change must not queue the answer, or it could earn them
  // twice.
  await write(replyId, '先写技能。')
  expect(waits()).toBe(0)
})

it('taking down a question hides its answers as well, until it is approved again', async () => {
  const { ask, member, services } = community()
  const [anna, ben, cleo] = [member('安娜'), member('小本'), member('可可')]
  const { questionId } = await anna('askQuestionFromCommunityV3', { question: '张三经理为什么压价？', tagList: ['谈薪', '压价'] })
  const { replyId } = await ben('answerQuestion', { questionId, replyInfo: `<p>${words}</p>` })
  // Ben gets an invitation and cleo collects the question, so that the title also reaches messages
  // and collections.
  services.messages.tell('invitation', { to: ben.user.id, by: anna.user, about: 'question', linkId: questionId })
  await cleo.all('app/communitycollection/addCollect', { linkId: questionId, linkType: 2 })
  // Joins everything that guests, cleo and ben can load about the question. The single answer page
  // is asked for without a login, so it shows what a stranger gets.
  const lists = async () => JSON.stringify(await Promise.all([
    ask('community/queryLastListFromApp'),
    ask('community/queryCommunityListBySearch?keywords=最近的一段经历'),
    ask(`project/questioninfo/getUserQuestionListByUserIdQueryPageV2?userId=${ben.user.id}&ifReply=1`),
    ask(`app/project/questioninfo/getQuestionAndAnswerByQuestionIdLoginFromAnswerNoLogin?replyId=${replyId}`),
    cleo.all('community/queryCommunityCollect'),
    ...[1, 2, 3].map(type => ben.all(`app/messageinfo/queryMessageListByType?messageType=${type}`)),
  ]))
  // Splitting at a word gives one part more than its occurrences, so more than four parts means
  // that the title appears at least four times. This proves that the lists did show it before it
  // was taken down.
  expect((await lists()).split('张三').length).toBeGreaterThan(4)
  const queue = services.desk.queues.find(({ title }) => title === '新提问')!
  queue.decide(questionId, '退回', '请不要写真名')
  expect(await lists()).not.toContain('张三')
  // Counts the suggestions for the topic, which must disappear along with the only question that
  // uses it.
  const offered = () => services.topics.search('压价').length
  expect(offered()).toBe(0)
  // Authors can still read their own answers.
  const own = () => Promise.all([
    ben(`getQuestionAndAnswerByQuestionIdLoginFromAnswer?replyId=${replyId}`),
    ben.all(`project/questioninfo/getUserQuestionListByUserIdQueryPageV2?ifReply=1`),
  ]).then(found => found.map(one => JSON.stringify(one)))
  // Each of the two replies must hold both the staff's reason and ben's text. The pattern accepts
  // either order, because the replies may place the fields differently.
  expect(await own()).toEqual(Array.from({ length: 2 }, () => expect.stringMatching(/请不要写真名.*最近的一段经历|最近的一段经历.*请不要写真名/)))
  expect((await own()).join()).not.toContain('张三')
  // Resubmitting the refused title unchanged must not make the question public.
  await anna('askQuestionFromCommunityUpdate', { id: questionId, question: '张三经理为什么压价？' })
  expect(await lists()).not.toContain('张三')
  queue.decide(questionId, '退回', '请不要写真名')
  await anna('askQuestionFromCommunityUpdate', { id: questionId, question: '经理为什么压价？' })
  // The corrected question waits for the staff, and only their approval brings it back into the
  // lists.
  expect(queue.waiting({ id: questionId })).toHaveLength(1)
  queue.decide(questionId, '没有问题', '')
  expect((await lists()).split('经理为什么压价').length).toBeGreaterThan(4)
  expect(offered()).toBe(1)
  // The author of an approved question changes it without another decision, and the old title must
  // vanish from the lists at once.
  await anna('askQuestionFromCommunityUpdate', { id: questionId, question: '怎么谈加薪？' })
  expect(await lists()).not.toContain('经理为什么压价')
  // The words are in a different order than in the title, so the search must match more than the
  // exact text.
  const found = await ask(`community/queryCommunityListBySearch?keywords=${encodeURIComponent('加薪怎么谈')}`)
  expect(found.list.records[0].title).toBe('怎么谈加薪？')

  // Members who have deleted their answer aren't invited to this question again.
  await ben(`deleteQuestionreply/${replyId}`)
  expect(await ben(`getQuestionByQuestionIdAndUserId?questionId=${questionId}`)).toMatchObject({ code: 1, msg: '您已删除对这个问题的回答，无法重新回答' })
  const { page } = await ben.all('app/messageinfo/queryMessageListByType?messageType=3')
  // The invitation stays in the list and shows that ben has no answer, but it no longer counts as
  // one he still has to answer.
  expect(page.records).toMatchObject([{ questionReply: { ifReply: 0 } }])
  expect((await ben.all('app/article/articleinfo/selStateNumV2')).noAnswerNum).toBe(0)
  // Anna's message about ben's answer remains, without the subject it pointed to.
  expect((await anna.all('app/messageinfo/queryMessageListByType?messageType=2')).page.records[0].subject).toBeUndefined()

  // The topic stays if another question has it.
  await cleo('askQuestionFromCommunityV3', { question: '底薪怎么谈？', tagList: ['压价'] })
  queue.decide(questionId, '退回', '请写清楚')
  expect(offered()).toBe(1)
})

it('changes to a published article are saved separately until the staff approve them', async () => {
  const { ask, member, services } = community()
  const anna = member('安娜')
  const write = async (path: string, body: object) => (await anna.all(`app/article/articleinfo/${path}`, body))
  // The content carries an `onclick` attribute and there are six tags. After approval the heading
  // remains, the attribute is gone and five tags are left.
  const {
    articleInfo: { id },
  } = await write('save', {
    title: '我的春招',
    content: `<h1>一</h1><p onclick="x()">${words}</p>`,
    tagList: ['春招', '1', '2', '3', '4', '5'],
    status: 0,
    from: 1,
  })
  // Hands the article to the staff: until they decide, it can't be opened by others or changed by
  // its author.
  await write('update', { id, title: '我的春招', status: 3, from: 1 })
  const [queue] = services.desk.queues.filter(({ title }) => title.includes('文章'))
  const open = async () => (await ask(`app/article/articleinfo/getArticleByIdNoLoginV2?id=${id}`))
  expect((await open()).code).toBe(404)
  expect(await write('update', { id, title: '等不及', status: 0, from: 1 })).toMatchObject({ msg: '审核中，请耐心等待' })
  queue.decide(id, '通过', '')
  expect(await open()).toMatchObject({ articleInfoEntity: { title: '我的春招', content: `<h1>一</h1><p>${words}</p>` }, articleTagsList: { length: 5 } })

  // `linkId` ties the draft to the published article. Saving again with the same `linkId` returns
  // the same draft, so an article doesn't collect several.
  const { articleInfo: draft } = await write('save', { linkId: id, title: '我的秋招', content: `<p>${words}</p>`, status: 0, from: 1 })
  expect((await write('save', { linkId: id, title: '我的秋招', status: 0, from: 1 })).articleInfo.id).toBe(draft.id)
  expect((await open()).articleInfoEntity.title).toBe('我的春招')
  // Submitting under the article's own id removes the separate draft, and the next decision is
  // made on the article's id.
  await write('update', { id, title: '我的秋招', status: 3, from: 1 })
  expect(services.articles.records.get(draft.id)).toBeUndefined()
  queue.decide(id, '退回', '请补充过程')
  expect(services.articles.records.get(id)).toMatchObject({ status: 2, reason: '请补充过程', gmtCreate: expect.any(String) })
  // For other members the article counts as not found when they try to delete it.
  expect((await member('别人').all(`app/article/articleinfo/delete/${id}`)).code).toBe(404)
})

it('an answer that waits for review doesn\'t reveal the text of a question that was taken down and deleted', async () => {
  const { member, services: { desk, questions } } = community()
  const [anna, ben] = [member('安娜'), member('小本')]
  const { questionId } = await anna('askQuestionFromCommunityV3', { question: '张三经理为什么压价？' })
  const replyInfo = `<p>${words}</p>`
  const { replyId } = await ben('answerQuestion', { questionId, replyInfo })
  // The answer is taken down first and then sent again, which is what puts it into the queue for
  // resubmitted answers.
  questions.returnToAuthor(questions.published(replyId), '电话请去掉')
  await ben('answerQuestion', { id: replyId, questionId, replyInfo })
  const waiting = () => desk.queues.find(({ title }) => title === '下架后重新提交的回答')!.waiting()
  // Shows that the entry is listed while the question is open, so the empty queue below is due to
  // the question.
  expect(waiting()).toHaveLength(1)
  questions.refuse(questions.records.get(questionId)!, '请不要写真名')
  await anna(`deleteQuestion/${questionId}`)
  expect(waiting()).toEqual([])
  // Authors can still read their hidden answer, and why it is hidden.
  const { questionInfo } = await ben(`getQuestionAndAnswerByQuestionIdLoginFromAnswer?replyId=${replyId}`)
  // The placeholder replaces the title with the name in it, while ben still gets the reason and
  // his own full text.
  expect(questionInfo).toMatchObject({ question: '原问题没有通过审核', rejectionReason: '请不要写真名', questionReplyList: [{ replyInfo }] })
})
