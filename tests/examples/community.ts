/*
 * Gives the user a small social life with one other account: they follow each other, and exchange
 * a question, an answer, likes and comments. The pages are then opened with the ids of these
 * records. User 1 and article 1 must exist before this runs.
 */
import type { SubjectExamples } from '.'

const text = '<p>先把最近的一段经历改成三行，再去投递。</p>'

export default (({ articles, follows, communityMembers, messages, profiles, questions, reactions, users }, user) => {
  profiles.records.update(profiles.of(user).id, { name: user.nickName, headImg: 'sample/person1.svg' })
  const friend = users.get(1)!
  follows.add(friend, user.id)
  // Now that the user follows somebody, `followRecommend` redirects, as listed below.
  follows.add(user, friend.id)

  const question = questions.ask(user, { question: '实习证明丢了怎么办？', questionDesc: '', ifAnonymous: false, topics: [], projectType: -1 })
  communityMembers.invite(question)
  messages.tell('invitation', { to: user.id, by: friend, about: 'question', linkId: 1 })
  const answer = questions.answer(friend, question, text, 0)
  const article = articles.published(1)
  // The text has 19 characters without its tags, so 20 copies give 380, close to the `wordsNum`
  // passed by hand.
  const own = articles.submit(user, { title: '第一次面试以前', content: text.repeat(20), wordsNum: 400, from: 1 })
  articles.publish(own)
  reactions.like('article', own, friend)
  const comment = reactions.addComment('article', article, user, '第二条很有用')
  // The last argument is the comment being replied to, so that one has to be created first.
  reactions.addComment('article', article, friend, '谢谢', comment)
  reactions.like('answer', answer, user)
  reactions.collect('article', article, user)

  return {
    pages: {
      'pages/community/articleInfo': { id: article.id },
      'pages/community/answerInfo': { replyId: answer.id, questionId: question.id },
      'pages/community/questionInfo': { questionId: question.id },
      'pages/community/questionReply': { questionId: 1 },
      'pages/community/askQuestionSuccess': { questionId: question.id },
      'pages/community/askQuestionRecommend': { questionId: question.id },
      'pages/community/userInfo': { userId: user.id },
    },
    // This page is only for users who don't follow anyone yet.
    redirects: { 'pages/community/followRecommend': 'pages/community/index' },
  }
}) satisfies SubjectExamples
