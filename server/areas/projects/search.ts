import type { Area } from '../../api'
import type { Answers } from '../../services/answers'
import { kindCodes, kindNames } from '@domain/projects/kinds'
import { answering, foundPage } from '../../services/answers'
import { sorted } from '../../services/projects/offers'

interface CourseWish { sortType?: number, keywords?: string, industry?: string, segment?: string }

/** Courses as the projects tab lists them, and the search through all that it offers. */
export const searchArea: Area = ({ guest }, { camps, courses, projects }) => {
  function coursesFor({ sortType, keywords = '', industry, segment }: CourseWish) {
    const fitting = courses.records.find().filter(course =>
      (!industry || course.industry === industry) && (!segment || course.segment === segment))
    const offered = sorted(fitting, sortType, course =>
      ({ ...course, taken: courses.studies.count({ courseId: course.id }) }))
    return answering(keywords, offered, course => [
      course.courseName,
      [kindNames[kindCodes.course], course.subtitle, course.teacher, ...course.courseTags, course.introduction].join(' '),
    ], !!sortType)
  }

  guest.get('course/onlinecourseinfo/queryCourseListHome', () => ({ list: coursesFor({}).found.slice(0, 4).map(courses.shown) }))
  guest.get('course/onlinecourseinfo/queryCourseListByPage', ({ query }) =>
    foundPage(
      coursesFor({ ...query, industry: query.chooseIndustryId, segment: query.chooseSegmentsId }),
      query,
      courses.shown,
    ))

  /** A few of each kind. What only comes close stays away where anything says it all. */
  function offersFor(keywords: string) {
    const [training, volunteer, research] = [kindCodes.training, kindCodes.volunteer, kindCodes.research]
      .map(projectCategory => projects.search({ projectCategory, keywords }))
    const [course, camp] = [coursesFor({ keywords }), camps.search({ keywords })]
    const all = [course, training, camp, volunteer, research].filter(({ found }) => found.length)
    const isNear = all.length > 0 && all.every(({ ifNear }) => ifNear)
    const few = <Offer>({ found, ifNear }: Answers<Offer>) => ifNear === isNear ? found.slice(0, 3) : []
    return {
      ifSearchResult: all.length > 0,
      ifNear: isNear,
      onlineCourseInfoList: few(course).map(courses.shown),
      veltoProjectInfoListTraining: few(training).map(projects.listed),
      jobTrainingCampList: few(camp).map(camps.listed),
      veltoProjectInfoListVolunteer: few(volunteer).map(projects.listed),
      veltoProjectInfoListResearch: few(research).map(projects.listed),
    }
  }
  guest.get('project/veltoprojectinfo/queryProjectListHomeBySearch', ({ query: { keywords } }) => {
    const offers = offersFor(keywords)
    return offers.ifSearchResult ? offers : { ...offersFor(''), ifSearchResult: false }
  })
}
