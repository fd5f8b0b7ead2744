/*
 * Checks comments and likes, which articles, community answers and answers to interview questions
 * share. Most steps go through the app's calls as different members, while the test of paging
 * calls the `reactions` service directly to create many comments. Threads are compared as whole
 * lists, so order, nesting and number are checked together.
 */
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'

it('comments form threads, and can be deleted by their author or the author of the article', async () => {
  const { fetch, services } = createServer()
  // An id selects an existing user, which the test needs to act as the author of an article that
  // is already there. Without an id a new user is created.
  function member(name: string, id?: unknown) {
    const user = services.users.get(id) ?? services.users.create({ nickName: name })
    services.profiles.records.update(services.profiles.of(user).id, { name, headImg: 'me.png' })
    const call = callsFrom(services.sessions.start(user), fetch)
    return (path: string, body?: object) => call(`app/${path}`, body)
  }
  const [anna, ben] = [member('安娜'), member('小本')]
  const author = member('作者', services.articles.records.get(1)!.userId)
  const say = (who: typeof anna, commentInfo: string, replyCommentId = 0, articleId = 1) =>
    who('article/articleinfo/saveComment', { articleId, commentInfo, replyCommentId })
  // Loaded as a given member, because `ifCanDelete` and `ifLike` depend on who reads the comments.
  const tree = async (who = anna) => (await who('article/articleinfo/getArticleCommentById?articleId=1')).articleInfoCommentList

  const before = services.reactions.comments.first({}, { latestFirst: true })!.id
  // Ids are predicted from the newest existing comment, in the order of the four calls below. If
  // that comment is 10, they are 11, 12, 13 and 14, so `second` is 14. Another comment in between
  // would shift them.
  const [first, reply, second] = [before + 1, before + 2, before + 4]
  await say(anna, '第一')
  await say(ben, '答第一', first)
  await say(anna, '再答', reply)
  await say(ben, '第二')
  // Threads are listed newest first, but the replies within one oldest first. A reply to a reply
  // stays in the same flat list: its `parentId` is the start of the thread, and `replyCommentId`
  // is the comment it answers.
  expect(await tree()).toMatchObject([
    { commentInfo: '第二', ifCanDelete: false, questionReplyCommentSonList: [] },
    { commentInfo: '第一', ifCanDelete: true, questionReplyCommentSonList: [
      { commentInfo: '答第一', level: 1, parentId: first, replyCommentId: first },
      { commentInfo: '再答', level: 2, parentId: first, replyCommentId: reply, replyUserHomepageVo: { name: '小本' } },
    ] },
  ])

  // A copy of article 1 that isn't published, to check that it can be neither read nor commented
  // on by someone else.
  const draft = services.articles.records.insert({ ...services.articles.records.get(1)!, status: 0 }).id
  // In the order of the codes below: a blank comment, one of 501 characters, a reply to a comment
  // of another article, a comment on the draft, reading the draft, and deleting someone else's
  // comment.
  const refused = [
    say(anna, ' '),
    say(anna, '字'.repeat(501)),
    say(anna, '答别处的', first, 2),
    say(anna, '草稿', 0, draft),
    anna(`article/articleinfo/getArticleByIdV2?id=${draft}`),
    ben(`project/questioninfo/deleteReplyComment/${first}`),
  ]
  expect((await Promise.all(refused)).map(({ code }) => code)).toEqual([1, 1, 404, 404, 404, 403])

  await ben('project/questioninfo/addHelpReplyComment', { commentId: second })
  // Liking twice must count once and must not take the like back.
  await ben('project/questioninfo/addHelpReplyComment', { commentId: second })
  expect((await tree(ben))[0]).toMatchObject({ likeNum: 1, ifLike: true })

  // Deleting the start of a thread removes its two replies as well. Of the four comments one is
  // left, which `commentNum` has to match.
  await author(`project/questioninfo/deleteReplyComment/${first}`)
  expect((await tree()).map(({ commentInfo }: { commentInfo: string }) => commentInfo)).toEqual(['第二'])
  expect(await anna('article/articleinfo/getArticleByIdV2?id=1')).toMatchObject({
    articleInfoEntity: { commentNum: 1 },
    articleCategoryEntity: { name: '简历' },
  })
})

it('thousands of comments are loaded page by page', () => {
  const { services: { reactions, users } } = createServer()
  // The service needs only the id and owner of the content here, so no article has to be stored.
  const content = { id: 99, userId: 1 }
  const user = users.create({})
  const first = reactions.addComment('article', content, user, '第0')
  for (let index = 1; index < 70; index++)
    reactions.addComment('article', content, user, `第${index}`)
  // Written last, but it belongs to the oldest thread, so it must appear at the very end of the
  // last page.
  reactions.addComment('article', content, user, '答', first)
  const pages = [1, 2, 3].map(page => reactions.commentPage('article', content, { page }))
  // The total of 71 counts the reply too, while the pages are filled with the 70 threads. Only the
  // third page reports that nothing follows.
  expect(pages.map(({ commentNum, ifMore }) => [commentNum, ifMore])).toEqual([[71, true], [71, true], [71, false]])
  const read = pages.flatMap(({ list }) => list)
  // Read in sequence, the pages run from `第69` down to `第0`, so no thread is lost or repeated
  // where two pages meet.
  expect(read.map(({ commentInfo }) => commentInfo)).toEqual(Array.from({ length: 70 }, (_, index) => `第${69 - index}`))
  expect(read.at(-1)!.questionReplyCommentSonList).toMatchObject([{ commentInfo: '答' }])
})

it('answers to interview questions are liked and commented on by the calls for community answers', async () => {
  const { fetch, services } = createServer()
  const user = services.users.create({ nickName: '安娜' })
  services.profiles.records.update(services.profiles.of(user).id, { name: '安娜', headImg: 'me.png' })
  const call = callsFrom(services.sessions.start(user), fetch)
  const [question] = services.bank.search('自我介绍')
  const { records: [tip] } = (await call(`app/project/interviewinfo/getRecommendQuestionAndAnswerByQuestionIdLoginFromAnswer?questionId=${question.id}`)).list
  // Shows that the tip isn't stored among the community answers, so the calls below must find it
  // elsewhere by the same kind of id.
  expect(services.questions.answers.get(tip.id)).toBeUndefined()

  await call('app/project/questioninfo/addHelpReply', { replyId: tip.id })
  await call('app/project/questioninfo/saveReplyComment', { replyId: tip.id, commentInfo: '记下了' })
  const talk = await call(`app/project/questioninfo/getAndAnswerCommentByAnswerId?answerId=${tip.id}`)
  expect(talk.questionReply).toMatchObject({ id: tip.id, helpNum: 1 })
  expect(talk.questionReplyCommentList).toMatchObject([{ replyId: tip.id }])
  const [{ id: replyCommentId }] = talk.questionReplyCommentList
  // Replying to a comment must work as well, which needs the thread to be found under the tip's
  // id.
  expect(await call('app/project/questioninfo/saveReplyComment', { replyId: tip.id, commentInfo: '同感', replyCommentId })).toMatchObject({ code: 0 })
})
