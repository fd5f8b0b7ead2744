import type { ArticleInfo } from '@domain/records'
import type { Step } from '.'
import { formatLongDate } from '@domain/dates'
import { people, articles as texts } from './texts/articles'
import { html } from './texts/html'

/** What there is to read before the community writes. Nobody has liked or read it yet. */
export default (({ now, users, profiles, articles }) => {
  const authors = people.map(([name, introduction], index) => {
    const headImg = `sample/person${index + 1}.svg`
    const { id } = users.create({ nickName: name, headImg })
    profiles.records.insert({ userId: id, name, introduction, headImg, ifLogOff: 0 })
    return id
  })

  texts.forEach(({ title, summary, by, cover, hours, text }) => {
    const written = formatLongDate(new Date(now().getTime() - hours * 3_600_000))
    articles.records.insert({
      userId: authors[by],
      title,
      summary,
      content: html(text),
      coverPic: cover ? `sample/cover${cover}.svg` : '',
      from: 1,
      status: 1,
      views: 0,
      gmtCreate: written,
      gmtModify: written,
    } as ArticleInfo)
  })
}) satisfies Step
