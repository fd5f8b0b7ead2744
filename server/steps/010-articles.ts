import type { Step } from '.'
import { editorTextLength } from '@domain/community/writing'
import { formatLongDate } from '@domain/dates'
import { simpleHtml } from '@domain/outline'
import { blankArticle } from '../services/community/articles'
import { people, articles as texts } from './texts/articles'

/** Adds sample articles and their authors. */
export const fill: Step = ({ now, users, profiles, articles }) => {
  const authors = people.map(([name, introduction], index) => {
    const headImg = `sample/person${index + 1}.svg`
    const { id } = users.create({ nickName: name, headImg })
    profiles.records.insert({ userId: id, name, introduction, headImg, ifLogOff: 0 })
    return id
  })

  texts.forEach(({ title, topics, summary, by, cover, hours, text }) => {
    const publishedAt = formatLongDate(new Date(now().getTime() - hours * 3_600_000))
    const content = simpleHtml(text)
    articles.show(articles.records.insert({
      ...blankArticle,
      userId: authors[by],
      title,
      topics,
      summary,
      content,
      wordsNum: editorTextLength(content),
      coverPic: cover ? `sample/cover${cover}.svg` : '',
      status: 1,
      ...{ gmtCreate: publishedAt, gmtModify: publishedAt },
    }))
  })
}
