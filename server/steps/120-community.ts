/*
 * Brings stored articles and comments up to the shape that the community lists read, and fills the
 * community with samples from four Markdown texts. In `fill`, the data flows one way: `entries`
 * cuts a text into records, `addMembers` turns the people into a map by name, and `addArticles`
 * and `addQuestions` look up authors in that map, store their records and hand back posts and
 * topics, which are stored last. Ages in the texts become dates through `ago`, so the samples are
 * equally old whenever the step runs.
 */
import type { ArticleInfo, Flag, WithIpTerritory } from '@domain/records'
import type { Step } from '.'
import type { Services } from '../services'
import { editorTextLength } from '@domain/community/writing'
import { formatLongDate } from '@domain/dates'
import { simpleHtml } from '@domain/outline'
import { educationNames } from '@domain/people/profileText'
import { cityTable } from '@domain/tables/cities'
import { provinceOf } from '@domain/tables/regions'
import { blankArticle } from '../services/community/articles'
import { postFields, scoreOf } from '../services/community/posts'
import articleTexts from './texts/community/articles.md?raw'
import interviewTexts from './texts/community/interviews.md?raw'
import peopleTexts from './texts/community/people.md?raw'
import questionTexts from './texts/community/questions.md?raw'

const hour = 3_600_000

/**
 * Spaces around the bars don't count: "甲 | 男" gives ['甲', '男'].
 */
const fieldsOf = (line: string) => line.split('|').map(field => field.trim())
/** The entries of a text. Each begins with "# " and a line of fields. */
const entries = (text: string) => text.trim().split(/^# /m).slice(1).map((entry) => {
  // Anything before the first "# " has been dropped by `slice(1)`; otherwise it would be read as
  // an entry of its own.
  const [line, ...rest] = entry.trim().split('\n')
  return { fields: fieldsOf(line), text: rest.join('\n').trim() }
})

/** Topics for older articles, which have none, by a word in the title. */
const topicsByWord = [['简历', '简历技巧'], ['面', '面试技巧'], ['实习', '实习'], ['offer', '选offer'], ['秋招', '校招'], ['行业', '行业科普']]

const withoutTags = (html: string) => html.replace(/<[^>]+>/g, ' ').trim()

/** Removes the Markdown characters of headings (`## `) and lists (`- `). */
const withoutMarks = (text: string) => text.replace(/^(?:- |## )/gm, '')

/**
 * The lists of the community now read `post` records, which exist for articles, questions and answers. Adds those of
 * existing articles. Also adds to comments what they are about, such as "article-3".
 */
export const change: Step = ({ articles, posts, reactions }) => {
  for (const comment of reactions.comments.find())
    reactions.comments.updateQuietly(comment, { about: `${comment.kind}-${comment.linkId}` })
  for (const { id, ...article } of articles.records.find()) {
    // An article gets the topic of each word found, in the order of the table: "秋招简历怎么写" gets 简历技巧
    // and 校招. Without a match, the list is empty.
    const topics = topicsByWord.filter(([word]) => article.title.includes(word)).map(([, topic]) => topic)
    // The order matters: the defaults come first, the stored values replace them, and the two
    // computed fields replace both.
    articles.records.update(id, { ...blankArticle, ...article, topics, wordsNum: editorTextLength(article.content) })
    // The loop has taken `id` out of `article`, so it must be passed separately.
    posts.put('article', { ...article, topics, id, html: article.content, published: article.gmtModify })
  }
}

/** Creates the sample authors. Returns them by name, with the province of their city as the location of their posts. */
function addMembers({ users, profiles }: Services) {
  const authors: Members = new Map()
  // Real users may have the same names.
  const samples = profiles.records.find({ ifLogOff: 0 }).filter(({ headImg }) => headImg.startsWith('sample/'))
  const members = new Map(samples.map(({ id, name, userId }) => [name, { id, userId }]))
  // Lines with "+" have no introduction. An empty one is put after the name, so that the other
  // facts stand at the positions that the loop below expects.
  const earlierAuthors = [...peopleTexts.matchAll(/^\+ (.+)$/gm)]
    .map(([, line]) => fieldsOf(line))
    .map(([name, ...facts]) => [name, '', ...facts])
  for (const [name, introduction, gender, nowCityName, education, identity, job, industry] of [
    ...entries(peopleTexts).map(({ fields }) => fields),
    ...earlierAuthors,
  ]) {
    const isStudent = identity === '在校生'
    const facts = {
      gender: gender === '男' ? 1 : 2,
      nowCityName,
      nowJob: isStudent ? '' : job,
      educationBackground: Object.keys(educationNames).find(code => educationNames[code] === education),
    } as const
    const existing = members.get(name)
    if (existing) {
      // Only the facts change, so existing authors keep their introduction and photo.
      profiles.records.update(existing.id, facts)
    }
    else {
      // The map grows with each new author, which keeps the numbers going: after three known
      // samples, the next ones get person4.svg and person5.svg.
      const headImg = `sample/person${members.size + 1}.svg`
      const { id: userId } = users.create({ nickName: name, headImg })
      members.set(name, profiles.records.insert({ userId, name, introduction, headImg, ifLogOff: 0, ...facts }))
    }
    const { userId } = members.get(name)!
    users.changeJobInfo({ id: userId }, { identityType: isStudent ? 1 : 2, preferenceIndustry: industry })
    // For a city that isn't in the table, `ipTerritory` stays undefined.
    const city = cityTable.find(({ cityName }) => cityName === nowCityName)
    authors.set(name, { userId, ipTerritory: city && provinceOf(city) })
  }
  return authors
}

type Entry = ReturnType<typeof entries>[number]
interface NewArticle { fields: Partial<ArticleInfo>, text: string, author: string, hours: number }

/**
 * The first line of the text becomes the summary and is left out of the body. Covers count from 9,
 * so the first article has cover9.svg.
 */
function articleIn({ fields: [title, author, topics, hours], text }: Entry, index: number): NewArticle {
  const [summary, ...rest] = text.split('\n')
  const fields = { title, summary, topics: topics.split(','), coverPic: `sample/cover${index + 9}.svg` }
  return { fields, text: rest.join('\n').trim(), author, hours: Number(hours) }
}

/**
 * The text starts with the title. Lines with "? " (questions) and "! " (advice) may stand anywhere
 * after it: they are taken out of the story and collected under headings of their own. The first
 * line of the story is also the summary, but stays in the text.
 */
function interviewIn({ fields, text }: Entry): NewArticle {
  const [company, position, city, round, days, result, difficulty, pay, author] = fields
  const [title, ...rest] = text.split('\n')
  const linesWith = (mark: string) => rest.filter(line => line.startsWith(mark)).map(line => line.slice(2))
  const story = rest.filter(line => !/^[?!] /.test(line))
  // "15-20K" gives '15' and '20'. If the pay has another form, `exec` returns null and both limits
  // become empty strings.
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
      ...linesWith('? ').map(line => `- ${line}`),
      '## 给后来人的话',
      ...linesWith('! '),
      `${round} · ${difficulty} · ${result}`,
    ].join('\n'),
    author,
    hours: Number(days) * 24,
  }
}

const datedAt = (time: string) => ({ gmtCreate: time, gmtModify: time })
const inLists = (inFeed: boolean, isBest: boolean) =>
  ({ inFeed: Number(inFeed) as Flag, isBest: Number(isBest) as Flag })

type Ago = (hours: number) => string
/**
 * The key is the name as written in the texts. The value is spread into records to give them their
 * author and location, so each author named in a text must have an entry here.
 */
type Members = Map<string, WithIpTerritory & { userId: number }>

/** Adds articles and interview experiences. Returns their posts, which aren't stored yet, and their topics. */
function addArticles({ articles }: Services, members: Members, ago: Ago) {
  const newArticles = [...entries(articleTexts).map(articleIn), ...entries(interviewTexts).map(interviewIn)]
    .map(({ fields, text, author, hours }): Omit<ArticleInfo, 'id'> => ({
      ...blankArticle,
      ...fields,
      content: simpleHtml(text),
      wordsNum: withoutMarks(text).length + 1,
      status: 1,
      ...members.get(author)!,
      ...datedAt(ago(hours)),
    }))
  // The posts below derive their ids by counting on from this one, so they must keep the order in
  // which the articles were inserted.
  const firstId = articles.records.insertAll(newArticles)
  const posts = newArticles.map((article, index) => ({
    ...postFields('article', {
      ...article,
      id: firstId + index,
      html: article.content,
      text: withoutTags(article.content),
      published: article.gmtModify,
    }),
    ...inLists(true, true),
    worth: scoreOf('article', 0, article.gmtModify),
  }))
  return { posts, topics: newArticles.flatMap(({ topics }) => topics) }
}

function questionIn({ fields: [question, asker, topics, days], text }: Entry, index: number, members: Members) {
  // The part before the first "> " describes the question; each later part is an answer that
  // starts with its author's name.
  const [questionDesc, ...answers] = text.split(/^> /m).map(part => part.trim())
  const answerers = answers.map(answer => answer.split('\n')[0])
  const others = [...members.keys()].filter(name => !answerers.includes(name))
  const ifAnonymous = asker === '匿名'
  // An anonymous question still needs an account. It gets one that doesn't answer the question, so
  // nobody replies to themselves. The index spreads these questions over the members: with 10
  // candidates, the question with index 12 goes to `others[2]`.
  const author = members.get(ifAnonymous ? others[index % others.length] : asker)!
  return { question, questionDesc, answers, ifAnonymous, topics: topics.split(','), ...author, hours: Number(days) * 24 }
}

/** An answer, with the lines of its comments. */
function answerIn(answer: string, hours: number, members: Members, ago: Ago) {
  const [author, ...rest] = answer.split('\n')
  const comments = rest.filter(line => /^--? /.test(line))
  return {
    ...members.get(author)!,
    text: rest.filter(line => !/^--? /.test(line)).join('\n'),
    comments,
    hours,
    worth: scoreOf('answer', 2 * comments.length, ago(hours)),
  }
}

function addComments(
  { reactions }: Services,
  members: Members,
  linkId: number,
  comments: string[],
  timeOf: (index: number) => string,
) {
  let thread: { id: number, by: string }[] = []
  comments.forEach((line, index) => {
    // "- 甲：你好" starts a thread, and "-- 乙@甲：谢谢" replies to 甲 in it. The colon must be the
    // full-width one: a line that doesn't match makes the destructuring of null throw.
    const [, dashes, by, to, commentInfo] = /^(--?) ([^：@]+)(?:@([^：]+))?：(.+)$/.exec(line)!
    if (dashes === '-')
      thread = []
    // A reply goes to the latest comment of the person after "@", or to the first comment of the
    // thread if no one is named or found. In an empty thread this is undefined, which makes the
    // comment a top-level one.
    const repliedTo = thread.findLast(comment => comment.by === to) ?? thread[0]
    // Level 0 is a top-level comment, 1 a reply to it, and 2 a reply to a reply. `parentId` is the
    // top-level comment even at level 2, while `replyCommentId` is the comment that is answered
    // directly.
    const { id } = reactions.comments.insert({
      about: `answer-${linkId}`,
      kind: 'answer',
      linkId,
      ...members.get(by)!,
      commentInfo,
      level: !repliedTo ? 0 : repliedTo === thread[0] ? 1 : 2,
      parentId: thread[0]?.id ?? 0,
      replyCommentId: repliedTo?.id ?? 0,
      ...datedAt(timeOf(index)),
    })
    // Added only after the insertion, so that a comment can't be found as its own parent.
    thread.push({ id, by })
  })
}

/** Adds questions with their answers and comments. Returns their posts and topics like `addArticles`. */
function addQuestions(services: Services, members: Members, ago: Ago) {
  const { questions } = services
  const newQuestions = entries(questionTexts).map((text, index) => questionIn(text, index, members))
  const firstQuestion = questions.records.insertAll(newQuestions.map(({ answers: _, hours, ...question }) => (
    { ...question, projectType: -1, status: 1, rejectionReason: '', ifReviewed: 1, views: 0, ...datedAt(ago(hours)) })))

  // Dividing by more than 1 makes each answer newer than its question, and newer than the answer
  // before it: for a question from 48 hours ago, the answers are about 37 and 21 hours old.
  const answers = newQuestions.flatMap((question, index) => question.answers.map((answer, place) => ({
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
    ...datedAt(ago(hours)),
  })))
  // Each comment has 0.8 times the age of the one before: below an answer from 100 hours ago, they
  // are 80, 64 and 51.2 hours old. They thus follow the answer in order and never lie in the
  // future.
  answers.forEach(({ comments, hours }, index) =>
    addComments(services, members, firstAnswer + index, comments, place => ago(hours * 0.8 ** (place + 1))))

  // The post of an anonymous question has user 0, although the question record keeps the account.
  // Only answers go into the feed. The best answer is the one with the highest worth for its
  // question; if several share it, all of them count as best.
  const posts = [
    ...newQuestions.map(({ question: title, questionDesc: text, ifAnonymous, topics, userId, hours }, index) => ({
      ...postFields('question', { id: firstQuestion + index, userId: ifAnonymous ? 0 : userId, title, html: '', text, topics, published: ago(hours) }),
      ...inLists(false, false),
      worth: scoreOf('question', 0, ago(hours)),
    })),
    ...answers.map(({ question: { question: title, topics }, questionId, userId, text, worth, hours }, index) => ({
      ...postFields('answer', { id: firstAnswer + index, userId, questionId, title, html: '', text, topics, published: ago(hours) }),
      ...inLists(true, answers.every(other => other.questionId !== questionId || other.worth <= worth)),
      worth,
    })),
  ]
  return { posts, topics: newQuestions.flatMap(({ topics }) => topics) }
}

/**
 * Adds sample articles, interview experiences, and questions with answers and comments. Nearly every test runs this, so
 * for speed it inserts complete records in bulk instead of calling the services for each one.
 */
export const fill: Step = (services) => {
  const { now, posts, topics } = services
  const ago = (hours: number) => formatLongDate(new Date(now().getTime() - hours * hour))
  const members = addMembers(services)
  // Both functions need the finished `members`. Articles come first in the result because `map`
  // keeps the order.
  const [articles, questions] = [addArticles, addQuestions].map(add => add(services, members, ago))
  posts.records.insertAll([...articles.posts, ...questions.posts])
  // Topics aren't made unique before this call: one that is used by three articles is in the list
  // three times.
  topics.countUses([...articles.topics, ...questions.topics])
}
