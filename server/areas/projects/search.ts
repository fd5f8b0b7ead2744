import type { Area } from '../../api'
import { kindCodes, kindNames } from '@domain/projects/kinds'
import { paged } from '../../listPage'
import { holds, sorted } from '../../services/projects/offers'

interface CourseWish { sortType?: number, keywords?: string, ifNear?: boolean, industry?: string, segment?: string }

/** Courses as the projects tab lists them, and the search through all that it offers. */
export const searchArea: Area = ({ guest }, { camps, courses, projects }) => {
  function coursesFor({ sortType, keywords, ifNear, industry, segment }: CourseWish) {
    const fitting = courses.records.find().filter(course =>
      (!industry || course.industry === industry)
      && (!segment || course.segment === segment)
      && holds(
        [
          kindNames[kindCodes.course],
          course.courseName,
          course.subtitle,
          course.teacher,
          ...course.courseTags,
          course.introduction,
        ].join(' '),
        keywords,
        ifNear,
      ))
    return sorted(fitting, sortType, ({ id, price, clicks }) => ({
      id,
      price,
      clicks,
      taken: courses.studies.count({ courseId: id }),
    }))
  }

  guest.get('course/onlinecourseinfo/queryCourseListHome', () => ({ list: coursesFor({}).slice(0, 4).map(courses.shown) }))
  guest.get('course/onlinecourseinfo/queryCourseListByPage', ({ query }) => ({
    list: paged(
      coursesFor({ ...query, industry: query.chooseIndustryId, segment: query.chooseSegmentsId }),
      query,
      courses.shown,
    ),
  }))

  guest.get('project/veltoprojectinfo/queryProjectListHomeBySearch', ({ query }) => {
    const found = (wish: { keywords?: string, ifNear?: boolean }) => {
      const of = (projectCategory: number) => projects.search({ projectCategory, ...wish }).slice(0, 3)
      return {
        onlineCourseInfoList: coursesFor(wish).slice(0, 3).map(courses.shown),
        veltoProjectInfoListTraining: of(kindCodes.training),
        jobTrainingCampList: camps.search(wish).slice(0, 3),
        veltoProjectInfoListVolunteer: of(kindCodes.volunteer),
        veltoProjectInfoListResearch: of(kindCodes.research),
      }
    }
    const isAny = (lists: ReturnType<typeof found>) => Object.values(lists).some(list => list.length)
    const exact = found(query)
    if (isAny(exact))
      return { ifSearchResult: true, ifNear: false, ...exact }
    const near = found({ ...query, ifNear: true })
    return isAny(near)
      ? { ifSearchResult: true, ifNear: true, ...near }
      : { ifSearchResult: false, ifNear: false, ...found({}) }
  })
}
