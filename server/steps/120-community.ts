import type { ArticleInfo, Flag, Placed } from '@domain/records'
import type { Step } from '.'
import type { Services } from '../services'
import { wordsIn } from '@domain/community/writing'
import { formatLongDate } from '@domain/dates'
import { simpleHtml } from '@domain/outline'
import { educationNames } from '@domain/people/profileText'
import { cityTable } from '@domain/tables/cities'
import { provinceOf } from '@domain/tables/regions'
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
const words = (simpleHtml: string) => simpleHtml.replace(/<[^>]+>/g, ' ').trim()

/** The bare text, without the marks of headings and lists. */
const bare = (text: string) => text.replace(/^(?:- |## )/gm, '')

/** Articles and comments that were there before there were posts. */
export const change: Step = ({ articles, posts, reactions }) => {
  for (const comment of reactions.comments.find())
    reactions.comments.updateQuietly(comment, { about: `${comment.kind}-${comment.linkId}` })
  for (const { id, ...article } of articles.records.find()) {
    const topics = topicsBefore.filter(([word]) => article.title.includes(word)).map(([, topic]) => topic)
    articles.records.update(id, { ...blankArticle, ...article, topics, wordsNum: wordsIn(article.content) })
    posts.put('article', { ...article, topics, id, html: article.content, published: article.gmtModify })
  }
}

/** The members who write, by their names. They do it at home. */
function addMembers({ users, profiles }: Services) {
  const authors: Members = new Map()
  // A real member may bear one of these names.
  const samples = profiles.records.find({ ifLogOff: 0 }).filter(({ headImg }) => headImg.startsWith('sample/'))
  const members = new Map(samples.map(({ id, name, userId }) => [name, { id, userId }]))
  const known = [...peopleTexts.matchAll(/^\+ (.+)$/gm)]
    .map(([, line]) => fieldsOf(line))
    .map(([name, ...facts]) => [name, '', ...facts])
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
    const { userId } = members.get(name)!
    users.changeJobInfo({ id: userId }, { identityType: studies ? 1 : 2, preferenceIndustry: industry })
    const city = cityTable.find(({ cityName }) => cityName === nowCityName)
    authors.set(name, { userId, ipTerritory: city && provinceOf(city) })
  }
  return authors
}

type Entry = ReturnType<typeof entries>[number]
interface Work { fields: Partial<ArticleInfo>, text: string, author: string, hours: number }

function articleIn({ fields: [title, author, topics, hours], text }: Entry, index: number): Work {
  const [summary, ...rest] = text.split('\n')
  const fields = { title, summary, topics: topics.split(','), coverPic: `sample/cover${index + 9}.svg` }
  return { fields, text: rest.join('\n').trim(), author, hours: Number(hours) }
}

function interviewIn({ fields, text }: Entry): Work {
  const [company, position, city, round, days, result, difficulty, pay, author] = fields
  const [title, ...rest] = text.split('\n')
  const those = (mark: string) => rest.filter(line => line.startsWith(mark)).map(line => line.slice(2))
  const story = rest.filter(line => !/^[?!] /.test(line))
  const [, lowest = '', limit = ''] = /(\d+)-(\d+)K/.exec(pay) ?? []
  return {
    fields: {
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
    text: [
      ...story,
      '## 问了什么',
      ...those('? ').map(line => `- ${line}`),
      '## 给后来人的话',
      ...those('! '),
      `${round} · ${difficulty} · ${result}`,
    ].join('\n'),
    author,
    hours: Number(days) * 24,
  }
}

const written = (time: string) => ({ gmtCreate: time, gmtModify: time })
const inLists = (inFeed: boolean, isBest: boolean) =>
  ({ inFeed: Number(inFeed) as Flag, isBest: Number(isBest) as Flag })

type Ago = (hours: number) => string
type Members = Map<string, Placed & { userId: number }>

/** Puts in what members have written; answers how it stands among the posts, and its topics. */
function addArticles({ articles }: Services, members: Members, ago: Ago) {
  const works = [...entries(articleTexts).map(articleIn), ...entries(interviewTexts).map(interviewIn)]
    .map(({ fields, text, author, hours }): Omit<ArticleInfo, 'id'> => ({
      ...blankArticle,
      ...fields,
      content: simpleHtml(text),
      wordsNum: bare(text).length + 1,
      status: 1,
      ...members.get(author)!,
      ...written(ago(hours)),
    }))
  const first = articles.records.insertAll(works)
  const shown = works.map((work, index) => ({
    ...entry('article', {
      ...work,
      id: first + index,
      html: work.content,
      text: words(work.content),
      published: work.gmtModify,
    }),
    ...inLists(true, true),
    worth: worthOf('article', 0, work.gmtModify),
  }))
  return { posts: shown, topics: works.flatMap(({ topics }) => topics) }
}

function questionIn({ fields: [question, asker, topics, days], text }: Entry, index: number, members: Members) {
  const [questionDesc, ...answers] = text.split(/^> /m).map(part => part.trim())
  const answerers = answers.map(answer => answer.split('\n')[0])
  const others = [...members.keys()].filter(name => !answerers.includes(name))
  const ifAnonymous = asker === '匿名'
  const author = members.get(ifAnonymous ? others[index % others.length] : asker)!
  return { question, questionDesc, answers, ifAnonymous, topics: topics.split(','), ...author, hours: Number(days) * 24 }
}

/** An answer, and in `talk` what was said about it. */
function answerIn(answer: string, hours: number, members: Members, ago: Ago) {
  const [author, ...rest] = answer.split('\n')
  const talk = rest.filter(line => /^--? /.test(line))
  return {
    ...members.get(author)!,
    text: rest.filter(line => !/^--? /.test(line)).join('\n'),
    talk,
    hours,
    worth: worthOf('answer', 2 * talk.length, ago(hours)),
  }
}

function addTalk(
  { reactions }: Services,
  members: Members,
  linkId: number,
  talk: string[],
  at: (turn: number) => string,
) {
  let above: { id: number, by: string }[] = []
  talk.forEach((line, turn) => {
    const [, dashes, by, to, commentInfo] = /^(--?) ([^：@]+)(?:@([^：]+))?：(.+)$/.exec(line)!
    if (dashes === '-')
      above = []
    const answered = above.findLast(comment => comment.by === to) ?? above[0]
    const { id } = reactions.comments.insert({
      about: `answer-${linkId}`,
      kind: 'answer',
      linkId,
      ...members.get(by)!,
      commentInfo,
      level: !answered ? 0 : answered === above[0] ? 1 : 2,
      parentId: above[0]?.id ?? 0,
      replyCommentId: answered?.id ?? 0,
      ...written(at(turn)),
    })
    above.push({ id, by })
  })
}

/** The same for questions, each with its answers and what was said about them. */
function addQuestions(services: Services, members: Members, ago: Ago) {
  const { questions } = services
  const asked = entries(questionTexts).map((text, index) => questionIn(text, index, members))
  const firstQuestion = questions.records.insertAll(asked.map(({ answers: _, hours, ...question }) => (
    { ...question, projectType: -1, status: 1, rejectionReason: '', ifReviewed: 1, views: 0, ...written(ago(hours)) })))

  const answers = asked.flatMap((question, index) => question.answers.map((answer, place) => ({
    ...answerIn(answer, question.hours / (place + 1.3), members, ago),
    question,
    questionId: firstQuestion + index,
  })))
  const firstAnswer = questions.answers.insertAll(answers.map(({ questionId, userId, ipTerritory, text, hours }) => ({
    questionId,
    userId,
    ipTerritory,
    replyInfo: simpleHtml(text),
    wordsNum: text.length + 1,
    ifReply: 1,
    linkId: 0,
    gmtReply: ago(hours),
    ifReviewed: 1,
    views: 0,
    ...written(ago(hours)),
  })))
  answers.forEach(({ talk, hours }, index) =>
    addTalk(services, members, firstAnswer + index, talk, turn => ago(hours * 0.8 ** (turn + 1))))

  const shown = [
    ...asked.map(({ question: title, questionDesc: text, ifAnonymous, topics, userId, hours }, index) => ({
      ...entry('question', { id: firstQuestion + index, userId: ifAnonymous ? 0 : userId, title, html: '', text, topics, published: ago(hours) }),
      ...inLists(false, false),
      worth: worthOf('question', 0, ago(hours)),
    })),
    ...answers.map(({ question: { question: title, topics }, questionId, userId, text, worth, hours }, index) => ({
      ...entry('answer', { id: firstAnswer + index, userId, questionId, title, html: '', text, topics, published: ago(hours) }),
      ...inLists(true, answers.every(other => other.questionId !== questionId || other.worth <= worth)),
      worth,
    })),
  ]
  return { posts: shown, topics: asked.flatMap(({ topics }) => topics) }
}

/**
 * Questions with answers and comments, interview experiences and articles, and the members who wrote them. Each test
 * begins with them, so they are inserted as they shall stand, and nothing is asked meanwhile.
 */
export const fill: Step = (services) => {
  const { now, posts, topics } = services
  const ago = (hours: number) => formatLongDate(new Date(now().getTime() - hours * hour))
  const members = addMembers(services)
  const [articles, questions] = [addArticles, addQuestions].map(add => add(services, members, ago))
  posts.records.insertAll([...articles.posts, ...questions.posts])
  topics.use([...articles.topics, ...questions.topics])
}
