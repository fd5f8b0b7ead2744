import type { ArticleInfo, Flag } from '@domain/records'
import type { Step } from '.'
import { wordsIn } from '@domain/community/writing'
import { formatLongDate } from '@domain/dates'
import { html } from '@domain/marked'
import { educationNames } from '@domain/people/profileText'
import { blankArticle } from '../services/community/articles'
import { entry, worthOf } from '../services/community/posts'
import articleTexts from './texts/community/articles.md?raw'
import interviewTexts from './texts/community/interviews.md?raw'
import peopleTexts from './texts/community/people.md?raw'
import questionTexts from './texts/community/questions.md?raw'

const hour = 3_600_000

const fieldsOf = (line: string) => line.split('|').map(field => field.trim())
/** Each entry begins with a line of fields behind "# ". */
const entries = (text: string) => text.trim().split(/^# /m).slice(1).map((entry) => {
  const [line, ...rest] = entry.trim().split('\n')
  return { fields: fieldsOf(line), text: rest.join('\n').trim() }
})

/** What articles were about before they said it themselves. */
const topicsBefore = [['简历', '简历技巧'], ['面', '面试技巧'], ['实习', '实习'], ['offer', '选offer'], ['秋招', '校招'], ['行业', '行业科普']]

/** The text of our own simple HTML. */
const words = (html: string) => html.replace(/<[^>]+>/g, ' ').trim()

/** The bare text, without the marks of headings and lists. */
const bare = (text: string) => text.replace(/^(?:- |## )/gm, '')

/** Articles and comments that were there before there were posts. */
export const change: Step = ({ articles, posts, reactions }) => {
  for (const comment of reactions.comments.find())
    reactions.comments.note(comment, { about: `${comment.kind}-${comment.linkId}` })
  for (const { id, ...article } of articles.records.find()) {
    const topics = topicsBefore.filter(([word]) => article.title.includes(word)).map(([, topic]) => topic)
    articles.records.update(id, { ...blankArticle, ...article, topics, wordsNum: wordsIn(article.content) })
    posts.put('article', { ...article, topics, id, html: article.content, published: article.gmtModify })
  }
}

/**
 * Questions with answers and comments, interview experiences and articles, and the members who wrote them. Each test
 * begins with them, so they are inserted as they shall stand, and nothing is asked meanwhile.
 */
export const fill: Step = ({ now, users, profiles, articles, posts, questions, reactions, topics }) => {
  const ago = (hours: number) => formatLongDate(new Date(now().getTime() - hours * hour))

  // Members
  // A real member may bear one of these names.
  const members = new Map(profiles.records.find({ ifLogOff: 0 }).filter(({ headImg }) => headImg.startsWith('sample/')).map(profile => [profile.name, profile]))
  const known = [...peopleTexts.matchAll(/^\+ (.+)$/gm)].map(([, line]) => fieldsOf(line)).map(([name, ...facts]) => [name, '', ...facts])
  for (const [name, introduction, gender, nowCityName, education, identity, job, industry] of [
    ...entries(peopleTexts).map(({ fields }) => fields),
    ...known,
  ]) {
    const studies = identity === '在校生'
    const facts = {
      gender: gender === '男' ? 1 : 2,
      nowCityName,
      nowJob: studies ? '' : job,
      educationBackground: Object.keys(educationNames).find(code => educationNames[code] === education),
    } as const
    const before = members.get(name)
    if (before) {
      profiles.records.update(before.id, facts)
    }
    else {
      const headImg = `sample/person${members.size + 1}.svg`
      const { id: userId } = users.create({ nickName: name, headImg })
      members.set(name, profiles.records.insert({ userId, name, introduction, headImg, ifLogOff: 0, ...facts }))
    }
    users.changeJobInfo(
      { id: members.get(name)!.userId },
      { identityType: studies ? 1 : 2, preferenceIndustry: industry },
    )
  }
  const idOf = (name: string) => members.get(name)!.userId

  // Articles
  const works: Omit<ArticleInfo, 'id'>[] = []
  function publish(fields: Partial<ArticleInfo>, text: string, author: string, hours: number) {
    const written = ago(hours)
    works.push({
      ...blankArticle,
      ...fields,
      content: html(text),
      wordsNum: bare(text).length + 1,
      status: 1,
      userId: idOf(author),
      gmtCreate: written,
      gmtModify: written,
    })
  }
  entries(articleTexts).forEach(({ fields: [title, author, topics, hours], text }, index) => {
    const [summary, ...rest] = text.split('\n')
    publish({ title, summary, topics: topics.split(','), coverPic: `sample/cover${index + 9}.svg` }, rest.join('\n').trim(), author, Number(hours))
  })
  entries(interviewTexts).forEach(
    ({ fields: [company, position, city, round, days, result, difficulty, pay, author], text }) => {
      const [title, ...rest] = text.split('\n')
      const those = (mark: string) => rest.filter(line => line.startsWith(mark)).map(line => line.slice(2))
      const story = rest.filter(line => !/^[?!] /.test(line))
      const [, lowest = '', limit = ''] = /(\d+)-(\d+)K/.exec(pay) ?? []
      publish(
        {
          from: 3,
          title,
          summary: story[0],
          topics: ['面试经验'],
          interviewCompany: company,
          interviewPosition: position,
          offerCity: city,
          salaryMoneyLowest: lowest,
          salaryMoneyLimit: limit,
        },
        [
          ...story,
          '## 问了什么',
          ...those('? ').map(line => `- ${line}`),
          '## 给后来人的话',
          ...those('! '),
          `${round} · ${difficulty} · ${result}`,
        ].join('\n'),
        author,
        Number(days) * 24,
      )
    },
  )

  const firstWork = articles.records.insertAll(works)
  const shown = works.map((work, index) => ({
    ...entry('article', { ...work, id: firstWork + index, html: work.content, text: words(work.content), published: work.gmtModify }),
    inFeed: 1 as Flag,
    isBest: 1 as Flag,
    worth: worthOf('article', 0, work.gmtModify),
  }))

  // Questions, each with its answers and what was said about them
  const asked = entries(questionTexts).map(({ fields: [question, asker, topics, days], text }, index) => {
    const [questionDesc, ...answers] = text.split(/^> /m).map(part => part.trim())
    const answerers = answers.map(answer => answer.split('\n')[0])
    const others = [...members.keys()].filter(name => !answerers.includes(name))
    const ifAnonymous = asker === '匿名'
    return { question, questionDesc, answers, ifAnonymous, topics: topics.split(','), userId: idOf(ifAnonymous ? others[index % others.length] : asker), hours: Number(days) * 24 }
  })
  const firstQuestion = questions.records.insertAll(asked.map(({ answers: _, hours, ...question }) => (
    { ...question, projectType: -1, status: 1, rejectionReason: '', ifReviewed: 1, views: 0, gmtCreate: ago(hours), gmtModify: ago(hours) })))

  const answers = asked.flatMap((question, index) => question.answers.map((answer, place) => {
    const [author, ...rest] = answer.split('\n')
    const talk = rest.filter(line => /^--? /.test(line))
    const hours = question.hours / (place + 1.3)
    return {
      question,
      questionId: firstQuestion + index,
      userId: idOf(author),
      text: rest.filter(line => !/^--? /.test(line)).join('\n'),
      talk,
      hours,
      worth: worthOf('answer', 2 * talk.length, ago(hours)),
    }
  }))
  const firstAnswer = questions.answers.insertAll(answers.map(({ questionId, userId, text, hours }) => ({
    questionId,
    userId,
    replyInfo: html(text),
    wordsNum: text.length + 1,
    ifReply: 1,
    linkId: 0,
    gmtReply: ago(hours),
    ifReviewed: 1,
    views: 0,
    gmtCreate: ago(hours),
    gmtModify: ago(hours),
  })))

  answers.forEach(({ talk, hours }, index) => {
    let above: { id: number, by: string }[] = []
    talk.forEach((line, turn) => {
      const [, dashes, by, to, commentInfo] = /^(--?) ([^：@]+)(?:@([^：]+))?：(.+)$/.exec(line)!
      if (dashes === '-')
        above = []
      const answered = above.findLast(comment => comment.by === to) ?? above[0]
      const said = ago(hours * 0.8 ** (turn + 1))
      const { id } = reactions.comments.insert({
        about: `answer-${firstAnswer + index}`,
        kind: 'answer',
        linkId: firstAnswer + index,
        userId: idOf(by),
        commentInfo,
        level: !answered ? 0 : answered === above[0] ? 1 : 2,
        parentId: above[0]?.id ?? 0,
        replyCommentId: answered?.id ?? 0,
        ...{ gmtCreate: said, gmtModify: said },
      })
      above.push({ id, by })
    })
  })

  posts.records.insertAll([
    ...shown,
    ...asked.map(({ question, questionDesc, topics, userId, answers, hours }, index) => ({
      ...entry('question', { id: firstQuestion + index, userId, title: question, html: '', text: questionDesc, topics, published: ago(hours) }),
      inFeed: (answers.length ? 0 : 1) as Flag,
      isBest: (answers.length ? 0 : 1) as Flag,
      worth: worthOf('question', 0, ago(hours)),
    })),
    ...answers.map(({ question, questionId, userId, text, worth, hours }, index) => ({
      ...entry('answer', { id: firstAnswer + index, userId, questionId, title: question.question, html: '', text, topics: question.topics, published: ago(hours) }),
      inFeed: 1 as Flag,
      isBest: (answers.every(other => other.questionId !== questionId || other.worth <= worth) ? 1 : 0) as Flag,
      worth,
    })),
  ])
  topics.use([...works, ...asked].flatMap(({ topics }) => topics))
}
