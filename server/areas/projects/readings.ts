/*
 * Answers the calls for articles by passing each query to the `readings` service: `page` serves
 * lists by category or flag, `search` those by keyword.
 */
import type { Area } from '../../api'
import { testimonials } from '../../services/projects/readings'

/** Articles about finding work, and reports about projects. */
export const readingsArea: Area = ({ guest }, { readings }) => {
  guest.get('app/article/articlecategory/select', () => ({ list: readings.tree() }))
  guest.get('app/article/articleinfo/getIndexRecommendArticle', ({ query }) => ({ list: readings.page({ ifHot: true }, query) }))
  guest.get('app/article/articleinfo/getArticleListByCategoryId', ({ query }) => ({ list: readings.page(query, query) }))
  guest.get('app/article/articleinfo/list', ({ query }) => readings.search(query.keyWord, query))
  // This client can't turn pages, so it gets one page of up to 100 records without the paging
  // data.
  guest.get('app/article/articleinfo/listNoPage', ({ query }) => ({ list: readings.search(query.keyWord, { limit: 100 }).list.records }))
  guest.get('article/articleinfo/getFeaturedProjectTestimonials', () =>
    ({ list: readings.page({ categoryId: readings.category(testimonials).id }, { limit: 4 }).records }))
}
