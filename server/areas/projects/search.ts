import type { Area } from '../../api'
import type { SearchResults } from '../../services/searchRanking'
import { kindCodes, kindNames } from '@domain/projects/kinds'
import { sorted } from '../../services/projects/offers'
import { resultPage, searchEntries } from '../../services/searchRanking'

interface CourseSearch { sortType?: number, keywords?: string, industry?: string, segment?: string }

/** The list of courses in the projects tab, and the search in all its offers. */
export const searchArea: Area = ({ guest }, { camps, courses, projects }) => {
  function coursesFor({ sortType, keywords = '', industry, segment }: CourseSearch) {
    const fitting = courses.records.find().filter(course =>
      (!industry || course.industry === industry) && (!segment || course.segment === segment))
    const offered = sorted(fitting, sortType, course =>
      ({ ...course, taken: courses.studies.count({ courseId: course.id }) }))
    return searchEntries(keywords, offered, course => [
      course.courseName,
      [kindNames[kindCodes.course], course.subtitle, course.teacher, ...course.courseTags, course.introduction].join(' '),
    ], !!sortType)
  }

  guest.get('course/onlinecourseinfo/queryCourseListHome', () => ({ list: coursesFor({}).found.slice(0, 4).map(courses.shown) }))
  guest.get('course/onlinecourseinfo/queryCourseListByPage', ({ query }) =>
    resultPage(
      coursesFor({ ...query, industry: query.chooseIndustryId, segment: query.chooseSegmentsId }),
      query,
      courses.shown,
    ))

  /** Up to three results of each kind. Similar results are left out if there are exact ones. */
  function offersFor(keywords: string) {
    const [training, volunteer, research] = [kindCodes.training, kindCodes.volunteer, kindCodes.research]
      .map(projectCategory => projects.search({ projectCategory, keywords }))
    const [course, camp] = [coursesFor({ keywords }), camps.search({ keywords })]
    const all = [course, training, camp, volunteer, research].filter(({ found }) => found.length)
    const isNear = all.length > 0 && all.every(({ ifNear }) => ifNear)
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
    return offers.ifSearchResult ? offers : { ...offersFor(''), ifSearchResult: false }
  })
}
