/*
 * Publishes sample articles and files them under reading categories, then adds banners. `publish`
 * stores an article and finds its author through `authorOf`, which creates an account if
 * necessary; the returned id and date go to `readings.add`. Covers of reflections come from stored
 * projects and camps, so those should exist before this step runs.
 */
import type { Step } from '.'
import type { Services } from '../services'
import { editorTextLength } from '@domain/community/writing'
import { addDays, formatLongDate } from '@domain/dates'
import { parseOutline, simpleHtml } from '@domain/outline'
import { blankArticle } from '../services/community/articles'
import { testimonials } from '../services/projects/readings'
import texts from './texts/advice.md?raw'
import reflections from './texts/reflections.md?raw'

/** The account of the author with this name: a tutor's, a sample user's, or a new one. */
function authorOf({ users, profiles, tutors }: Services, name: string) {
  const tutor = tutors.records.first({ tutorNameEn: name })
  // The account linked to a tutor comes first. Otherwise a profile with this name counts only if
  // it has no photo or a sample photo, which keeps articles away from users with photos of their
  // own.
  const existingId = tutor?.userId ?? profiles.records.find({ name }).find(({ headImg }) => !headImg || headImg.startsWith('sample/'))?.userId
  if (existingId)
    return existingId
  const { photo: headImg = '', job: introduction = '' } = tutor ?? {}
  const { id: userId } = users.create({ headImg })
  // Later articles by the same author find this account again: through the `userId` set below for
  // a tutor, or else through this profile, whose photo is empty.
  profiles.records.insert({ userId, name, introduction, headImg, ifLogOff: 0 })
  if (tutor)
    tutors.records.update(tutor.id, { userId })
  return userId
}

/** Adds articles with career advice, reflections of project participants, and banners. */
export const fill: Step = (services) => {
  const { store, now, readings, articles } = services

  // The first line of the text becomes the summary and isn't part of the content.
  function publish(title: string, author: string, topic: string, [summary, ...text]: string[], daysAgo: number, coverPic = '') {
    const publishedAt = formatLongDate(addDays(now(), -daysAgo))
    const content = simpleHtml(text.join('\n'))
    return articles.records.insert({
      ...blankArticle,
      userId: authorOf(services, author),
      title,
      summary,
      content,
      coverPic,
      topics: [topic],
      wordsNum: editorTextLength(content),
      status: 1,
      gmtPublish: publishedAt,
      ...{ gmtCreate: publishedAt, gmtModify: publishedAt },
    })
  }

  for (const { fields: [name, topic], below } of parseOutline(texts, '= #', '+')) {
    // The inner call runs first, as the category of the topic needs the id of the category above
    // it.
    const category = readings.category(topic, readings.category(name).id).id
    below('#').forEach(({ fields: [title, author, days, hot], text }) => {
      const { id, gmtPublish } = publish(title, author, topic, text.split('\n'), Number(days))
      // Any text in the fourth field marks the article as hot.
      readings.add(id, category, gmtPublish, !!hot)
    })
    // Lines with "+" name articles that are in the community already. They are only added to the category.
    below('+').forEach(({ fields: [title] }) => {
      // Titles without a published article are skipped. An article without a publishing date is
      // listed by its modification date.
      const article = articles.records.first({ title, status: 1 })
      if (article)
        readings.add(article.id, category, article.gmtPublish || article.gmtModify)
    })
  }

  const testimonialsId = readings.category(testimonials).id
  const products = [...store.records('veltoProject').find(), ...store.records('jobTrainingCamp').find()]
  parseOutline(reflections, '#').forEach(({ fields: [title, author, product], text }, index) => {
    const [summary] = text.split('\n')
    // If no product has this name, the cover is undefined and `publish` uses its default, an empty
    // string.
    const cover = products.find(({ projectName }) => projectName === product)?.projectCoverImg
    // The first line is passed twice because `publish` takes it off as the summary; here it should
    // also stay in the content. The dates are 4, 13, 22 and more days ago.
    const { id, gmtPublish } = publish(title, author, product, [summary, ...text.split('\n')], 9 * index + 4, cover)
    readings.add(id, testimonialsId, gmtPublish)
  })

  const pictures = ['interview', 'talk', 'project', 'job']
  // Pictures are assigned by position, so a fifth "@" line would need a fifth name in `pictures`.
  const slides = parseOutline(texts, '@').map(({ fields: [title, jumpUrl] }, index) => ({ title, jumpUrl, imgUrl: `advice/${pictures[index]}.svg` }))
  slides.forEach(slide => store.records('banner').insert({ ...slide, location: 102, ruleId: 0, jumpUrlType: 1 }))
  store.records('banner').insert({ ...slides[2], location: 103, ruleId: 0, jumpUrlType: 1 })
}
