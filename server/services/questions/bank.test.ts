/*
 * Exercises the question bank and the answers to its questions, partly through HTTP requests and
 * partly by calling the services. The tests above the last one share one server, so questions,
 * users and answers made by one of them are still there for the next. The last test changes
 * built-in content and therefore creates a server of its own.
 */
import type { User } from '@domain/records'
import { answerTypes } from '@domain/questions/bank'
import { expect, it } from 'vitest'
import { declaredCalls } from '../../api'
import { createServer } from '../../app'
import { Containing } from '../../store'
import { newQuestion } from './builtInQuestions'

const { fetch, services } = createServer()
const { bank, interviewReplies, points, reactions, sessions, users } = services

/**
 * Starts a new session for each call with a user; without one the token is empty. A body turns the
 * request into a POST.
 */
async function ask(path: string, user?: User, body?: object) {
  const token = user ? sessions.start(user) : ''
  const answer = await fetch(
    new Request(`http://here/halvorin/app/${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { token, 'content-type': 'application/json' },
      body: body && JSON.stringify(body),
    }),
  )
  // A response body can be read only once, so the text is taken from a clone. The reply must be
  // JSON, or the call throws.
  return { text: await answer.clone().text(), reply: await answer.json() as any }
}

it('locked answers aren\'t sent by any call, and are unlocked with one payment', async () => {
  // Takes the second question. The next test takes the third, so these four answers don't change
  // its count of locked ones.
  const [, question] = bank.records.find({ status: 1 })
  for (const name of ['一', '二', '三', '四']) {
    // The number in each text shows the checks below which answer a response contains.
    const { id } = interviewReplies.answer(users.create({ nickName: name }), question, `第${name}位职友的完整回答，写得很长很长`)
    interviewReplies.records.update(id, { status: 1 })
  }
  const reader = users.create({ nickName: '小红' })
  points.add(reader, 10, '测试')
  const [first] = interviewReplies.records.find({ questionId: question.id, replyType: answerTypes.answer })

  for (const extra of ['', '&page=2&limit=100', '&page=1&limit=100', `&replyId=${first.id}`]) {
    // The empty `extra` stands for a visitor without an account, the other values for the
    // signed-in reader, who hasn't paid yet.
    const path = `project/interviewinfo/queryInterviewAnswerList${extra ? 'Login' : 'NoLogin'}?questionId=${question.id}${extra}`
    const { text } = await ask(path, extra ? reader : undefined)
    expect(text).not.toContain('第一位')
    expect(text).not.toContain('第二位')
  }

  // Other calls don't return locked answers either, for example the message about a like for a comment on one.
  reactions.addComment('interviewAnswer', first, reader, '怎么解锁？')
  // The comment's author is the reader, so the like has to come from somebody else to give the
  // reader a message.
  reactions.likeComment(reactions.comments.first({ userId: reader.id })!, users.create({}))
  expect((await ask('messageinfo/queryMessageListByType?messageType=1', reader)).reply.page.records)
    .toMatchObject([{ interviewReply: { id: first.id, replyInfo: '' } }])
  const shown: string[] = []
  // Goes through the declared calls, so that a new call with a matching path is tested without a
  // change here.
  for (const [path, { fields }] of [...declaredCalls].filter(([path]) => /question|interview|message/.test(path))) {
    for (const id of [first.id, question.id]) {
      // Each declared field gets the same id, whatever it means. Only `messageType` needs a fixed
      // value.
      const query = new URLSearchParams(Object.keys(fields).map(name => [name, name === 'messageType' ? '1' : String(id)]))
      // `ask` adds `app/` itself, so it is cut off here. Path parameters become the id, including
      // an optional mark or pattern: with id 7, `app/x/:id{[0-9]+}` becomes `x/7`.
      const address = `${path.replace(/^app\//, '').replace(/:\w+\??(?:\{[^}]*\})?/g, String(id))}?${query}`
      for (const user of [undefined, reader]) {
        if (/第[一二]位/.test((await ask(address, user)).text))
          shown.push(path)
      }
    }
  }
  // Comparing the collected paths with an empty list makes a failure name the calls concerned.
  expect(shown).toEqual([])

  const unlock = (spend: number) => ask('taskuserfinish//unlockAnswerByIntegral', reader, { interviewId: question.id, spend })
  expect((await unlock(0)).reply.code).toBe(1)
  await unlock(3)
  await unlock(5)
  // 10 points less the first payment of 3 leave 7. If the second payment were taken as well, only
  // 2 would be left.
  expect(points.balance(reader)).toBe(7)
  const list = `project/interviewinfo/queryInterviewAnswerList`
  const linked = `questionId=${question.id}&replyId=${first.id}`
  const { reply } = await ask(`${list}Login?${linked}`, reader)
  expect(reply).toMatchObject({
    ifUnlock: true,
    lockedNum: 0,
    list: { total: 4, records: [{ id: first.id }, {}, {}, {}] },
  })
  // A shared link opens only this answer.
  const shared = await ask(`${list}NoLogin?${linked}&replyCode=${reply.list.records[0].replyCode}`)
  expect(shared.text).toContain('第一位')
  expect(shared.text).not.toContain('第二位')
})

it('the user\'s own answer doesn\'t count as locked', () => {
  const [, , question] = bank.records.find({ status: 1 })
  const answer = (user: User) =>
    interviewReplies.records.update(interviewReplies.answer(user, question, '先讲最难的那一步，再讲结果如何').id, { status: 1 })
  const reader = users.create({ nickName: '小红' })
  answer(reader)
  // Two answers by others stay open, and the third locks one. If the reader's own answer counted,
  // one would already be locked in the second round.
  const locked = [1, 2, 3].map(() => {
    answer(users.create({ nickName: '职友' }))
    return interviewReplies.answers(question.id, {}, reader).lockedNum
  })
  expect(locked).toEqual([0, 0, 1])
})

it('questions about a job are only suggested to people who know it', () => {
  const [question] = bank.search('护士长')
  const names = services.answerers.suggest(question, users.create({})).map(({ userHomepageVo }) => userHomepageVo?.name)
  expect(names).toContain('夜班小鹿')
  expect(names).not.toContain('老秦写代码')
  // For a job that isn't in the table, there are no users to suggest.
  expect(services.answerers.suggest({ ...question, jobName: '历史研究员', jobOneId: 0 }, users.create({}))).toEqual([])
})

it('questions are found by parts of their text, company or job, but only if they are public', () => {
  const texts = (found: { question: string }[]) => found.map(({ question }) => question)
  const draft = bank.records.insert({ ...newQuestion, question: '你会怎样安慰一只淋湿的水獭？', companyName: '星河互动', jobName: 'Java开发工程师' })
  // `indexAll` has indexed the draft by now, as it takes rows in any state. `loadPublic` is what
  // keeps it out of the result.
  expect(bank.search('水獭')).toEqual([])
  bank.decide(draft.id)
  for (const words of ['水獭', '獭', '淋湿的水獭', '星河 水獭', 'java 水獭', 'JAV 水獭', '安慰淋湿水獭'])
    expect(texts(bank.search(words))).toContain(draft.question)
  expect(bank.search('水獭 会计')).toEqual([])
  // The suffix is cut off first: both 护士面试题 and 护士面试一般会问什么 become 护士.
  for (const words of ['护士面试题', '成都护士面试', '护士面试一般会问什么', '实习护士'])
    expect(bank.search(words)[0].jobName).toBe('护士')
  expect(texts(bank.search('为什么离职'))[0]).toBe('你为什么离开上一家公司？')
  expect(texts(bank.search('到岗时间'))[0]).toBe('最快什么时候可以到岗？')
  for (const words of ['团队协作', '同事矛盾', '人际关系', '怎么和领导相处'])
    expect(texts(bank.search(words))).toContain('和队友意见不一致，你会怎么处理？')
  expect(texts(bank.search('家长投诉'))[0]).toContain('家长')
  expect(bank.search('历史专业')[0].jobName).toBe('中学历史教师')
  // Without the words around it, the subject of this text is 专业, which is then searched on its
  // own.
  expect(texts(bank.search('介绍一下你的专业'))[0]).toBe('你为什么选择这个专业？')
  expect(texts(bank.search('你怎么看待加班'))).toEqual(['你能接受加班吗？'])
  expect(texts(bank.search('你的职业规划是什么'))[0]).toBe('未来三到五年你有什么打算？')
  expect(texts(bank.search('怎么介绍自己'))[0]).toBe('请用一分钟介绍一下自己。')
  // 入职 has topics of its own, but the entry for 介绍自己 stands earlier in `topicsByWords`, and the
  // first match wins.
  expect(texts(bank.search('入职怎么介绍自己'))[0]).toBe('请用一分钟介绍一下自己。')
  expect(texts(bank.search('愿意倒班吗'))).toContain('你能接受加班吗？')
  expect(bank.search('考研复试怎么介绍自己')[0].topics).toContain('研究生面试')
  expect(bank.search('保安夜班')[0].jobName).toBe('保安员')
  expect(texts(bank.search('你平时怎么学习新东西'))[0]).toBe('讲一次你很快学会新东西的经历。')
  expect(bank.search('你觉得护士最重要的是什么')[0].jobName).toBe('护士')
  expect(texts(bank.search('家属吵闹怎么办'))[0]).toContain('家属')
  expect(texts(bank.search('优缺点'))).toContain('你最大的缺点是什么？')
  for (const words of ['应届生', '应届毕业生常见面试题', '大学生实习', '国企', '退伍军人面试'])
    expect(texts(bank.search(words))[0]).toBe('请用一分钟介绍一下自己。')
  // The last text contains 待遇 across two words, 看待 and 遇到. The pattern for pay skips 待遇 before 到,
  // so 挫折 decides.
  expect(['裸辞', '谈薪', '单休', '二本', '如何看待遇到的挫折'].map(words => texts(bank.search(words))[0]))
    .toEqual(['你为什么离开上一家公司？', '你期望的薪资是多少？', '你能接受加班吗？', '我们更想招学历高一些的人，你怎么看？', '讲一次失败的经历。'])
  expect(texts(bank.search('三年没工作'))).toContain('简历上有一段时间是空白的，你在做什么？')
  expect(texts(bank.similar('怎么安慰淋湿的水獭呢'))[0]).toBe(draft.question)
  // `remove` looks at the status, which `decide` has changed, so it gets the current record
  // instead of `draft`.
  bank.remove(bank.records.get(draft.id)!)
  expect(bank.search('水獭')).toEqual([])
})

it('an upgrade updates the built-in questions and answers, and keeps those with users\' content', () => {
  const { bank, interviewRecords: { replies }, profiles, store, users } = createServer().services
  const count = bank.records.count()
  bank.records.remove({ id: bank.records.first({ jobName: '高铁乘务员' })!.id })
  const tip = replies.first({ userId: 0, replyType: answerTypes.tip, replyInfo: new Containing('风筒接长') })!
  replies.update(tip.id, { replyInfo: '风机往前移', views: 3 })
  const moved = bank.search('你能接受加班吗')[0]
  bank.records.update(moved.id, { topics: ['别的'], views: 5 })
  // These have `userId` 0 but aren't in the text files, so the update treats them as obsolete.
  // Only the first gets a follower below, which saves it.
  const [kept] = ['你会用算盘吗？', '你会发电报吗？'].map(question =>
    bank.records.insert({ ...newQuestion, question, status: 1, auditStatus: 1 }))
  // Has the name of a sample user but can sign in, so the sample user's answers must not be given
  // to this account.
  const namesake = users.create({ tel: '13900000001' })
  profiles.records.update(profiles.of(namesake).id, { name: '一颗土豆' })
  bank.followed.add(namesake, kept.id)
  // An erased account must not disturb the search for sample users during the update.
  const gone = users.create({})
  profiles.of(gone)
  users.erase(gone)
  // Renaming the mark makes `fill` find none for the current texts, so the next access to the
  // records runs the update again.
  store.records('seeded').find().filter(({ name }) => name.startsWith('interviewQuestions')).forEach(({ id }) =>
    store.records('seeded').update(id, { name: 'moreInterviewQuestions' }))
  // The deleted question comes back and the one without a follower goes, so only the followed one
  // is added to the old count.
  expect(bank.records.count()).toBe(count + 1)
  expect(bank.records.get(kept.id)).toBeDefined()
  // The update writes the built-in fields but leaves out `views`, so the topics are restored and
  // the 5 views stay.
  expect(bank.records.get(moved.id)).toMatchObject({ topics: moved.topics, views: 5 })
  expect(replies.get(tip.id)).toMatchObject({ replyInfo: tip.replyInfo, views: 3 })
  expect(replies.count({ userId: namesake.id })).toBe(0)
})
