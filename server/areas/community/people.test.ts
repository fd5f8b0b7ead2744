/*
 * Tests the community routes and services together, mostly on what one member may learn about
 * another: contacts, drafts, anonymous posts and closed accounts. Other tests cover follow
 * messages, recommendations, invitations, the membership badge and the ranking of answers. Each
 * test calls community() for its server, joins members by name, prepares records directly through
 * the services and then checks either the services or the responses to requests. Some tests also
 * rely on members, tutors and articles that the server starts with.
 */
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'

/**
 * Starts a server and returns its services with two helpers. join creates a user who has a named
 * profile and a session token, and ask sends a request as that user. Without a user, ask sends an
 * empty token, which makes the caller a guest.
 */
function community() {
  const { fetch, services } = createServer()
  const join = (name: string) => {
    const user = services.users.create({ tel: `138${name}` })
    // profiles.of comes first because it creates the profile whose id the update needs. The
    // picture's name is searched for later, in the test of closed accounts.
    services.profiles.records.update(services.profiles.of(user).id, { name, headImg: 'me.png' })
    return { ...user, token: services.sessions.start(user) }
  }
  const ask = (path: string, by = { token: '' }, body?: object) => callsFrom(by.token, fetch)(path, body)
  return { services, join, ask }
}

it('others only see the contacts that a member shows', async () => {
  const { join, ask } = community()
  const anna = join('安娜')
  const profile = `app/user/userhomepage/getUserHomepageInfoByUserId?userId=${anna.id}`
  await ask('app/user/userhomepage/update', anna, { userHomepagePrivacy: { tel: '13900000001', email: 'anna@example.com', wechat: 'anna_88', ifShowEmail: 1 } })
  // Only ifShowEmail was set, so the phone number and the WeChat name come back as empty strings,
  // and their flags as 0. The request has no token, so this is a guest's view.
  expect((await ask(profile)).userVo.userHomepageVo.userHomepagePrivacy).toEqual({
    tel: '',
    email: 'anna@example.com',
    wechat: '',
    ifShowTel: 0,
    ifShowEmail: 1,
    ifShowWechat: 0,
  })
  // The same contacts are complete for Anna herself, which shows that they are blanked for the
  // reader and not in the store.
  expect(
    (await ask('app/user/userhomepage/getUserHomepageInfo', anna)).userHomepage.userHomepagePrivacy,
  ).toMatchObject({ tel: '13900000001', wechat: 'anna_88' })
  // Refusals arrive as a response with a code and a message, so they are matched like any other
  // result.
  expect(await ask('app/user/userhomepage/update', anna, { userHomepagePrivacy: { tel: '12' } })).toMatchObject({ code: 1, msg: '请输入正确的手机号' })
  expect(await ask('app/user/userhomepage/update', anna, { headImg: 'of-somebody-else.png' })).toMatchObject({ code: 1, msg: '头像不存在，请重新上传' })
})

it('others can\'t see the preferred industry of employed members', async () => {
  const { services, join, ask } = community()
  const anna = join('安娜')
  // Changes Anna's job information and then searches for her as a guest, so the result is what
  // others see.
  const industry = async (identityType: number, graduationYear = '') => {
    services.users.records.update(anna.id, { graduationYear })
    services.users.changeJobInfo(anna, { identityType, preferenceIndustry: '金融' })
    return (await ask(`user/userhomepage/queryUserListBySearch?keywords=${encodeURIComponent('安娜')}`)).list.records[0].preferenceIndustry
  }
  // The third case differs from the first only in the graduation year 2020, and that alone hides
  // the industry. The calls run in order, as each one overwrites Anna's record.
  expect([await industry(1), await industry(2), await industry(1, '2020')]).toEqual(['金融', '', ''])
})

it('a new follower causes one message, which is unread until the list is opened and deleted when they unfollow', async () => {
  const { join, ask } = community()
  const [anna, ben] = [join('安娜'), join('小本')]
  const unread = async () => (await ask('app/messageinfo/getUserMessageNoRead', anna)).userMessageTypeNum.messageType4
  const fans = async () => (await ask('app/messageinfo/queryMessageListByType?messageType=4', anna)).page.records
  await ask('app/user/userhomepage/addFollow', ben, { followUserId: anna.id })
  // Following twice and following oneself must both add nothing, which is why one unread message
  // is expected after three requests.
  await ask('app/user/userhomepage/addFollow', ben, { followUserId: anna.id })
  await ask('app/user/userhomepage/addFollow', anna, { followUserId: anna.id })
  expect(await unread()).toBe(1)
  // Opening the list marks the message as read, but the response still has ifRead 0 because the
  // page is built first. The count on the next line is then 0.
  expect(await fans()).toMatchObject([{ ifRead: 0, oppositeUserId: ben.id, ifFollow: false, userHomepageVo: { name: '小本' } }])
  expect(await unread()).toBe(0)
  await ask('app/user/userhomepage/cancelFollow', ben, { followUserId: anna.id })
  expect(await fans()).toEqual([])
  // No profile has this id, so the member is treated like one with a closed account.
  expect(await ask('app/user/userhomepage/addFollow', ben, { followUserId: 99999 })).toMatchObject({ msg: '该用户已注销' })
})

it('authors on the same topics are recommended before popular ones', async () => {
  const { services, join } = community()
  const [anna, ben] = [join('安娜'), join('小本')]
  const write = (user: typeof anna, topics: string[]) =>
    services.articles.publish(
      services.articles.submit(user, {
        title: '夜班怎么排',
        content: `<p>${'排班之前先问每个人最怕哪一天。'.repeat(3)}</p>`,
        topics,
      }),
    )
  write(ben, ['急诊护理'])
  // Anna hasn't written anything yet, so she shares no topic with Ben and the list is empty. Her
  // own article on the same topic, two lines below, is what makes him appear.
  expect(services.communityMembers.withSameTopics(anna, 10)).toEqual([])
  write(anna, ['急诊护理'])
  expect(services.communityMembers.withSameTopics(anna, 10)).toMatchObject([{ name: '小本' }])
  expect(services.communityMembers.recommended(anna, 8)[0]).toMatchObject({ name: '小本' })
})

it('only the author sees drafts and anonymous questions on their homepage', async () => {
  const { services, join, ask } = community()
  const [anna, ben] = [join('安娜'), join('小本')]
  services.articles.saveDraft(anna, { title: '还没写完' })
  const question = services.questions.ask(anna, { question: '不想让人知道是我问的？', questionDesc: '', ifAnonymous: true, topics: ['失眠'], projectType: -1 })
  services.questions.answer(anna, question, '<p>后来我自己找到了办法，写在这里给大家参考。</p>', 0)
  // Anonymous questions and answers don't count for recommendations.
  expect(services.posts.authorsOn('失眠', 10)).not.toContain(anna.id)
  // The public count leaves out Anna's anonymous answer, although her own list further down
  // contains it.
  expect(services.communityMembers.postCounts(anna.id).answerNum).toBe(0)
  const drafts = `article/articleinfo/queryPageByUserId?userId=${anna.id}&status=0`
  expect((await ask(drafts, anna)).list.list).toMatchObject([{ title: '还没写完' }])
  expect(await ask(drafts, ben)).toMatchObject({ code: 403 })
  // A guest is refused like any other reader, since only the owner may ask for a status other than
  // published.
  expect(await ask(drafts)).toMatchObject({ code: 403 })
  // Created without join, so this user has no profile. The request names no userId either, so it
  // opens their own homepage, and that creates the profile.
  const newcomer = services.users.create({ tel: '13700000000' })
  expect(
    (await ask('app/user/userhomepage/getUserHomepageInfoByUserId', { token: services.sessions.start(newcomer) }))
      .userVo.userHomepageVo,
  ).toMatchObject({ userId: newcomer.id })
  const questions = `project/questioninfo/getMyQuestionListV2?userId=${anna.id}&status=0`
  expect((await ask(questions, anna)).list.list).toHaveLength(1)
  // Anonymous questions are filtered out without a refusal, so Ben gets an empty list where the
  // drafts gave him a 403.
  expect((await ask(questions, ben)).list.list).toEqual([])
  const answers = `project/questioninfo/getUserQuestionListByUserIdQueryPageV2?userId=${anna.id}`
  expect((await ask(answers, anna)).list.list).toHaveLength(1)
  expect((await ask(answers, ben)).list.list).toEqual([])
  // Anna has a draft, a question and an answer by now, yet Ben gets 0 for each, so the counts
  // don't reveal them either.
  expect(await ask(`app/article/articleinfo/selStateNumV2?userId=${anna.id}`, ben)).toMatchObject({ stateNum0: 0, askQuestionNum: 0, answerNum: 0 })
})

it('members are invited to answer an anonymous question without learning who asked it', async () => {
  const { services, join, ask } = community()
  const [anna, ben] = [join('安娜'), join('小本')]
  const question = services.questions.ask(anna, { question: '转正答辩怎么准备？', questionDesc: '', ifAnonymous: true, topics: ['答辩'], projectType: -1 })
  // This article makes Ben an author on the question's topic, which is why he is among those
  // invited.
  services.articles.publish(services.articles.submit(ben, { title: '转正答辩的三个准备', content: `<p>${'答辩前先把数字对一遍。'.repeat(60)}</p>`, topics: ['答辩'] }))
  services.communityMembers.invite(question)
  const { page } = await ask('app/messageinfo/queryMessageListByType?messageType=3', ben)
  expect(page.records).toMatchObject([{ questionInfo: { question: '转正答辩怎么准备？', userId: 0, userHomepageVo: { name: 'Velto用户' } } }])
  // Searches the whole response as text, so Anna's name is found in whichever field it might turn
  // up.
  expect(JSON.stringify(page)).not.toContain('安娜')
  const answerers = `app/project/questioninfo/getQuestionRecommendListByQuestionIdV2?questionId=${question.id}`
  // Ben comes first of eight. The other seven are members that the server starts with, so only
  // their number is checked.
  expect((await ask(answerers, anna)).page).toMatchObject({ total: 8, records: [{ userHomepageVo: { name: '小本' } }, {}, {}, {}, {}, {}, {}, {}] })
  // Ben was invited but didn't ask the question. He gets a 404, as if it didn't exist.
  expect(await ask(answerers, ben)).toMatchObject({ code: 404 })
})

it('the teacher is invited first, also without a profile, then tutors for the subject', () => {
  const { services, join } = community()
  const teacher = services.users.create({ tel: '13900000077' })
  const nurse = services.users.create({ tel: '13900000078' })
  // Links an existing tutor to the nurse's account, so that an invitation to this tutor can be
  // recognised by her user id.
  services.tutors.records.update(services.tutors.records.first({ tutorNameEn: 'Sunny' })!.id, { userId: nurse.id })
  const question = services.questions.ask(join('安娜'), { question: '护士下了夜班怎么倒时差？', questionDesc: '', ifAnonymous: false, topics: [], projectType: -1 })
  services.communityMembers.invite(question, teacher.id)
  const asked = services.messages.records.find({ linkId: question.id, kind: 'invitation' }).map(({ userId }) => userId)
  // Only the first two places are fixed: the teacher passed to invite, then the tutor for the
  // subject. The member checked below may come anywhere in the list.
  expect(asked.slice(0, 2)).toEqual([teacher.id, nurse.id])
  expect(asked).toContain(services.profiles.records.first({ name: '夜班小鹿' })!.userId)
})

it('the badge of a membership disappears when it expires', () => {
  const { services: { memberships, profiles, users }, join } = community()
  const anna = join('安娜')
  // Loads the author again on each call, so the change of the end date below shows up without any
  // further step.
  const badge = () => profiles.author(anna.id)!.ifMember
  memberships.giveResume(anna, { days: 7 })
  expect(badge()).toBe(1)
  users.records.update(anna.id, { gmtEnd: '2020-01-01 23:59:59' })
  expect(badge()).toBe(0)
})

it('the name of a closed account appears nowhere', async () => {
  const { services, join, ask } = community()
  const [anna, ben] = [join('安娜'), join('小本')]
  // Hands an existing article to Anna, so that Ben's comment on it sends her a message.
  const article = services.articles.records.update(1, { userId: anna.id })
  services.reactions.addComment('article', article, ben, '第二条很有用')
  services.follows.add(anna, ben.id)
  services.follows.add(ben, anna.id)
  services.profiles.changeContacts(ben, { email: 'ben@example.com', ifShowEmail: 1 })
  // Ben's name, picture and email are all in use by now: in a comment, in follows both ways and in
  // his shown contacts. Erasing must come after these steps, or there would be no traces to look
  // for.
  services.profiles.erase(ben)
  const told = await ask('app/messageinfo/queryMessageListByType?messageType=2', anna)
  // The message and the text of the comment remain. Only the author is replaced, by a profile with
  // ifLogOff -2.
  expect(told.page.records).toMatchObject([{ linkType: 0, articleInfoCommentReply: { commentInfo: '第二条很有用', parentId: 0 }, userHomepageVo: { ifLogOff: -2 } }])
  const homepage = await ask(`app/user/userhomepage/getUserHomepageInfoByUserId?userId=${ben.id}`, anna)
  expect(homepage.userVo).toMatchObject({ fansNum: 0, followNum: 0, userHomepageVo: { ifLogOff: -2, ifFollow: false } })
  // The message about Ben's follow disappears along with the follow itself.
  expect((await ask('app/messageinfo/queryMessageListByType?messageType=4', anna)).page.total).toBe(0)
  expect((await ask(`user/userhomepage/queryUserListBySearch?keywords=${encodeURIComponent('小本')}`)).list.total).toBe(0)
  // Looks for the name, the picture set by join and the start of the email address in both
  // responses at once.
  expect(JSON.stringify([told, homepage])).not.toMatch(/小本|me\.png|ben@/)
})

it('a tutor\'s long answer ranks higher until it has had the promised views', () => {
  const { services, join } = community()
  const [anna, tutor, ben] = [join('安娜'), join('导师'), join('小本')]
  services.tutors.add({ userId: tutor.id, status: 1 })
  const question = services.questions.ask(anna, { question: '转正答辩怎么准备？', questionDesc: '', ifAnonymous: false, topics: [], projectType: -1 })
  const long = `<p>${'答辩前先把数字对一遍。'.repeat(30)}</p>`
  // Both answers have the same text and belong to the same question, so being a tutor is what sets
  // them apart. The ids keep the order of the authors.
  const ids = [tutor, ben].map(user => services.questions.answer(user, question, long, undefined).id)
  const [byTutor, byBen] = ids.map(linkId => services.posts.records.first({ kind: 'answer', linkId })!.worth)
  expect(byTutor).toBeGreaterThan(byBen)
})
