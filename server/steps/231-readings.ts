import type { Step } from '.'
import type { Services } from '../services'
import { wordsIn } from '@domain/community/writing'
import { addDays, formatLongDate } from '@domain/dates'
import { parseOutline, simpleHtml } from '@domain/outline'
import { blankArticle } from '../services/community/articles'
import { testimonials } from '../services/projects/readings'
import texts from './texts/advice.md?raw'
import reflections from './texts/reflections.md?raw'

/** The account by which somebody writes: a tutor's own, that of a member, or a new one. */
function authorOf({ users, profiles, tutors }: Services, name: string) {
  const tutor = tutors.records.first({ tutorNameEn: name })
  const known = tutor?.userId ?? profiles.records.find({ name }).find(({ headImg }) => !headImg || headImg.startsWith('sample/'))?.userId
  if (known)
    return known
  const { photo: headImg = '', job: introduction = '' } = tutor ?? {}
  const { id: userId } = users.create({ headImg })
  profiles.records.insert({ userId, name, introduction, headImg, ifLogOff: 0 })
  if (tutor)
    tutors.records.update(tutor.id, { userId })
  return userId
}

/**
 * Articles that help to find work, the reflections of people who took part in projects, and what is advertised beside
 * them.
 */
export const fill: Step = (services) => {
  const { store, now, readings, articles } = services

  function publish(title: string, author: string, topic: string, [summary, ...text]: string[], daysAgo: number, coverPic = '') {
    const written = formatLongDate(addDays(now(), -daysAgo))
    const content = simpleHtml(text.join('\n'))
    return articles.records.insert({
      ...blankArticle,
      userId: authorOf(services, author),
      title,
      summary,
      content,
      coverPic,
      topics: [topic],
      wordsNum: wordsIn(content),
      status: 1,
      gmtPublish: written,
      ...{ gmtCreate: written, gmtModify: written },
    })
  }

  for (const { fields: [name, below], below: inside } of parseOutline(texts, '= #', '+')) {
    const category = readings.category(below, readings.category(name).id).id
    inside('#').forEach(({ fields: [title, author, days, hot], text }) => {
      const { id, gmtPublish } = publish(title, author, below, text.split('\n'), Number(days))
      readings.add(id, category, gmtPublish, !!hot)
    })
    // These are the community's own.
    inside('+').forEach(({ fields: [title] }) => {
      const article = articles.records.first({ title, status: 1 })
      if (article)
        readings.add(article.id, category, article.gmtPublish || article.gmtModify)
    })
  }

  const told = readings.category(testimonials).id
  const offered = [...store.records('veltoProject').find(), ...store.records('jobTrainingCamp').find()]
  parseOutline(reflections, '#').forEach(({ fields: [title, author, about], text }, index) => {
    const [first] = text.split('\n')
    const cover = offered.find(({ projectName }) => projectName === about)?.projectCoverImg
    const { id, gmtPublish } = publish(title, author, about, [first, ...text.split('\n')], 9 * index + 4, cover)
    readings.add(id, told, gmtPublish)
  })

  const pictures = ['interview', 'talk', 'project', 'job']
  const slides = parseOutline(texts, '@').map(({ fields: [title, jumpUrl] }, index) => ({ title, jumpUrl, imgUrl: `advice/${pictures[index]}.svg` }))
  slides.forEach(slide => store.records('banner').insert({ ...slide, location: 102, ruleId: 0, jumpUrlType: 1 }))
  store.records('banner').insert({ ...slides[2], location: 103, ruleId: 0, jumpUrlType: 1 })
}
