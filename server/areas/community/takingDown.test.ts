/*
 * Plays one long scenario on a single server: content of several kinds is published, taken down
 * through the staff's queue, and in part corrected and published again. The steps build on each
 * other, since later expectations rely on records, notices and queue entries left by earlier ones,
 * so their order matters. Most steps call the services directly, and a few go through `fetch` to
 * see what guests and users receive.
 */
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'
import { newQuestion } from '../../services/questions/builtInQuestions'

/**
 * Used both as content and as the search term, so a search for it shows whether any post with this
 * text is still public.
 */
const text = '先把最近的一段经历改成三行，再去投递。'

it('the staff can take down any content and its comments, and the author learns the reason', async () => {
  const { fetch, services } = createServer()
  const { articles, bank, desk, evaluations, files, communityMembers, interviewReplies, messages } = services
  const { posts, profiles, questions, reactions, topics, tutors, users } = services
  const [anna, ben] = ['安娜', '小本'].map(nickName => users.create({ nickName }))
  const ask = callsFrom('', fetch)
  const queue = desk.queues.find(({ title }) => title === '下架内容')!
  // Puts the address in the middle of a sentence, as in a pasted message. The Chinese comma after
  // it ends the part that is read as the address.
  const standing = (address: string) => queue.waiting({}, undefined, `看这个https://velto.example/pages/${address}，有人骂我`)
  // `place` is the position in the list: 0 is the content named by the address, followed by its
  // answers and then the comments. Returns the newest notice, which is the one this decision has
  // just sent.
  function takeDown(address: string, place = 0) {
    queue.decide(standing(address)[place].id, '下架', '含有他人电话。')
    return messages.records.first({ kind: 'notice' }, { latestFirst: true })!
  }

  const article = articles.submit(anna, { title: '我的春招', content: `<p>${text.repeat(20)}</p>`, topics: ['小本欠钱'], from: 1, linkApplyId: 5 })
  const review = desk.queues.find(({ title }) => title === '待审核的文章和面经')!
  review.decide(article.id, '通过', '')
  // The staff publish the article again, as after a change by its author.
  review.decide(article.id, '通过', '')
  // Saved while the article is public, so the article now has a published text and a newer draft.
  const { id: draftId } = articles.saveDraft(anna, { linkId: article.id, title: '我的秋招', content: '<p>重写</p>' })
  const comment = reactions.addComment('article', article, ben, '打我电话13800000000')
  reactions.addComment('article', article, anna, '请删掉', comment)
  const address = `community/articleInfoShare?id=${article.id}`
  // The article comes first, then the comments with the latest on top, so Anna's reply precedes
  // the comment it answers.
  expect(standing(address).map(({ title }) => title)).toEqual(['文章《我的春招》', '评论“请删掉”', '评论“打我电话13800000000”'])
  // A second page shows the same article, and its address leads to the same three entries.
  expect(standing(`pro-sch/detailsShare?id=${article.id}`)).toHaveLength(3)
  expect(takeDown(address, 2)).toMatchObject({ userId: ben.id, content: '评论“打我电话13800000000”已下架：含有他人电话。' })
  // The count falls from 2 to 0, because Anna's reply disappears together with the comment it
  // answers.
  expect(reactions.of('article', article.id).commentNum).toBe(0)
  expect(takeDown(address)).toMatchObject({ userId: anna.id, page: `/pages/community/publishArticle?articleId=${article.id}` })
  // The author gets back the newer draft with the reason, while the text that was public is kept
  // in a record with status 0.
  expect(articles.records.find({ userId: anna.id })).toMatchObject([
    { status: 2, title: '我的秋招', reason: '含有他人电话。' },
    { status: 0, title: '我的春招', content: article.content },
  ])
  expect(articles.records.count({ linkApplyId: 5 })).toBe(1)
  // The topic came from this article alone, so it must vanish from the search as well.
  expect(topics.search('小本')).toEqual([])
  // An open editor continues with the same article.
  expect(articles.saveDraft(anna, { id: draftId, linkId: article.id, title: '我的夏招' })).toMatchObject({ id: article.id, status: 2 })
  expect(articles.saveDraft(anna, { linkId: article.id, title: '我的冬招' })).toMatchObject({ id: article.id, status: 2 })

  const question = questions.ask(anna, { question: '春招从哪里开始？', questionDesc: '', ifAnonymous: 0, topics: [], projectType: -1 } as any)
  const answer = questions.answer(ben, question, `<p>${text}</p>`, 0)
  expect(standing(`community/questionInfo?questionId=${question.id}`)).toHaveLength(2)
  expect(takeDown(`community/answerInfo?replyId=${answer.id}&questionId=${question.id}`).content).toContain('修改以后可以再次发布')
  // Editing after the takedown keeps both the id of the answer and the reason.
  expect(questions.saveDraft(ben, question.id, `<p>${text}草稿</p>`)).toMatchObject({ id: answer.id, reason: '含有他人电话。' })
  expect(communityMembers.postCounts(ben.id).answerNum).toBe(0)
  expect(posts.search(text, {}).list.records).toEqual([])
  // The corrected answer waits for review. If its author edits it during the review, it has to be submitted again.
  const again = desk.queues.find(({ title }) => title === '下架后重新提交的回答')!
  const resubmit = (more = '') => questions.answer(ben, question, `<p>${text}${more}</p>`, 0)
  resubmit()
  again.decide(answer.id, '退回', '电话还在。')
  // Sending the answer back replaces the earlier reason and empties the queue.
  expect([questions.answers.get(answer.id)!.reason, again.waiting()]).toEqual(['电话还在。', []])
  resubmit('改过')
  // Saving a draft during the review withdraws the answer from the queue, until it is submitted
  // again below.
  questions.saveDraft(ben, question.id, `<p>${text}改到一半</p>`)
  expect(again.waiting()).toEqual([])
  resubmit('改过')
  expect(again.waiting().map(({ details }) => details)).toEqual([`${text}改过`])
  // Submitting alone doesn't make the answer public. That takes the approval in the next step.
  expect(posts.search(text, {}).list.records).toEqual([])
  again.decide(answer.id, '通过', '')
  expect(questions.published(answer.id)).toMatchObject({ replyInfo: `<p>${text}改过</p>`, reason: '' })
  expect(posts.search(text, {}).list.records).toHaveLength(1)

  const asked = bank.records.insert({ ...newQuestion, userId: anna.id, question: '你家里几口人？', status: 1, auditStatus: 1 })
  interviewReplies.answer(ben, asked, text, { status: 1 })
  bank.followed.add(ben, asked.id)
  const place = `interview/interviewInfo?interviewId=${asked.id}`
  // Place 0 is the question itself, so 1 is Ben's answer to it.
  takeDown(place, 1)
  expect(interviewReplies.of(ben, asked.id)).toMatchObject({ status: -1, rejectionReason: '含有他人电话。' })
  interviewReplies.answer(anna, asked, text)
  takeDown(place)
  expect(interviewReplies.records.count({ status: 0 })).toBe(0)
  expect(await ask(`app/project/interviewinfo/getInterviewAndAnswerByInterviewIdNoLogin?interviewId=${asked.id}`)).toMatchObject({ code: 404 })
  const own = callsFrom(services.sessions.start(ben), fetch)
  // Ben both follows and answered the question, so it could still show up in either of these
  // lists.
  const lists = ['queryMyFollowInterviewByPage', 'queryMyAnswerInterviewByPage'].map(path => own(`app/project/interviewinfo/${path}`))
  expect(JSON.stringify(await Promise.all(lists))).not.toContain('几口人')
  // Nothing is left at the address of the question, `my/my` is no page with content, and an empty
  // search finds nothing.
  expect([standing(place), standing('my/my'), queue.waiting()]).toEqual([[], [], []])

  profiles.records.update(profiles.of(ben).id, { name: '小本', headImg: files.save(new Uint8Array([1]), 'anna.png', ben).url })
  const home = `community/homepage?userId=${ben.id}`
  tutors.add({ userId: ben.id, photo: 'at-work.png', status: 1 })
  // The picture comes last in the details because Ben's profile has no other text after it.
  expect(standing(home)[0].details).toMatch(/\/file\/images\/\S+\.png$/)
  expect(takeDown(home)).toMatchObject({ userId: ben.id, content: expect.stringContaining('头像') })
  // The nickname of the account goes, too, since it equals the name in the profile.
  expect([profiles.of(ben).name, users.get(ben.id)!.nickName, profiles.isComplete(ben), standing(home)]).toEqual(['', '', false, []])
  // This photo differs from the profile picture, so it stays.
  expect(tutors.of(ben)!.photo).toBe('at-work.png')

  evaluations.addEvaluation('course-1', ben, { userScore: 2, userEvaluation: '老师电话13800000000', ifAnonymous: 1 }, { goodsName: '简历课' })
  const course = 'course/webview?courseId=1'
  expect(takeDown(course)).toMatchObject({ userId: ben.id, content: '对“简历课”的评价已下架：含有他人电话。' })
  // The two stars remain while the text is emptied, and an evaluation without text is no longer
  // listed for taking down.
  expect([evaluations.page('course-1', {}).records[0], standing(course)]).toMatchObject([{ userScore: 2, userEvaluation: '' }, []])
})
