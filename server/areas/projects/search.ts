/*
 * Lists courses, and searches courses, camps and three categories of projects with one set of
 * keywords. `offersFor` runs all the searches, decides whether exact or similar results are shown,
 * and shapes each kind with its own service.
 */
import type { Area } from '../../api'
import type { SearchResults } from '../../services/searchRanking'
import { kindCodes } from '@domain/projects/kinds'
import { resultPage } from '../../services/searchRanking'

/** The list of courses in the projects tab, and the search in all its offers. */
export const searchArea: Area = ({ guest }, { camps, courses, projects }) => {
  guest.get('course/onlinecourseinfo/queryCourseListHome', () => ({ list: courses.search({}).found.slice(0, 4).map(courses.shown) }))
  guest.get('course/onlinecourseinfo/queryCourseListByPage', ({ query }) =>
    resultPage(
      courses.search({ ...query, industry: query.chooseIndustryId, segment: query.chooseSegmentsId }),
      query,
      courses.shown,
    ))

  /** Up to three results of each kind. Similar results are left out if there are exact ones. */
  function offersFor(keywords: string) {
    const [training, volunteer, research] = [kindCodes.training, kindCodes.volunteer, kindCodes.research]
      .map(projectCategory => projects.search({ projectCategory, keywords }))
    const [course, camp] = [courses.search({ keywords }), camps.search({ keywords })]
    const all = [course, training, camp, volunteer, research].filter(({ found }) => found.length)
    // `every` is true for an empty list, so the length is checked first; otherwise a search
    // without results would count as near.
    const isNear = all.length > 0 && all.every(({ ifNear }) => ifNear)
    // If courses match exactly and camps only nearly, `isNear` is false, so up to three courses
    // are returned and no camps. If all kinds with results are near, the near ones are shown.
    const firstOf = <Offer>({ found, ifNear }: SearchResults<Offer>) => ifNear === isNear ? found.slice(0, 3) : []
    return {
      ifSearchResult: all.length > 0,
      ifNear: isNear,
      onlineCourseInfoList: firstOf(course).map(courses.shown),
      veltoProjectInfoListTraining: firstOf(training).map(projects.listed),
      jobTrainingCampList: firstOf(camp).map(camps.listed),
      veltoProjectInfoListVolunteer: firstOf(volunteer).map(projects.listed),
      veltoProjectInfoListResearch: firstOf(research).map(projects.listed),
    }
  }
  guest.get('project/veltoprojectinfo/queryProjectListHomeBySearch', ({ query: { keywords } }) => {
    const offers = offersFor(keywords)
    // Without results, the client gets offers for empty keywords instead. The flag is set after
    // the spread, so that it still says that nothing was found.
    return offers.ifSearchResult ? offers : { ...offersFor(''), ifSearchResult: false }
  })
}
