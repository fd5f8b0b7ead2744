import type { Chapter, Course, CourseInfo, CourseStudy, CourseTutor, Draft, Lesson, ShownCourse, ShownLesson, Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { operator } from '@domain/operator'
import { kindCodes, kindNames } from '@domain/projects/kinds'
import { teachingStates, tutorStates } from '@domain/tutors/tutorStates'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { sorted } from '../projects/offers'
import { searchEntries } from '../searchRanking'
import { howLessonsLook } from './videos'

/** A user's access to a course, and the order that gave it: for the course itself, or for a camp that includes it. */
interface CourseRight extends Stored { userId: number, courseId: number, orderId: number }

declare module '../../store' {
  interface Kinds {
    course: Course
    courseRight: CourseRight
    courseStudy: CourseStudy
  }
}

declare module '..' {
  interface Services { courses: Courses }
}

export const provides: Provides = {
  courses: services => new Courses(services),
}

/** The filters of 求职微课 and of the courses in the projects tab. */
interface CourseFilters { industry?: string, segment?: string }
interface CourseSearch extends CourseFilters { sortType?: number, keywords?: string }

type Caller = Pick<User, 'id' | 'ifCourseMember'> | undefined

export const lessonsOf = (course: { onlineCourseContentsList: Chapter[] }) =>
  course.onlineCourseContentsList.flatMap(chapter => chapter.onlineCourseContentsList)

/** Courses, the access to them, and users' progress. */
export class Courses {
  readonly records: Records<Course>
  readonly studies: Records<CourseStudy>
  readonly collected: Marks
  private rights: Records<CourseRight>

  constructor(private services: Pick<Services, 'evaluations' | 'materials' | 'store' | 'tutors' | 'videos'>) {
    const { store } = services
    this.records = store.records('course')
    this.studies = store.records('courseStudy')
    this.rights = store.records('courseRight')
    this.collected = new Marks(store, 'collected_course')
  }

  get(id: unknown) {
    const course = this.records.get(id)
    if (!course)
      throw new Refusal('课程不存在或已下架', 404)
    return course
  }

  /** The lesson with this id, and its course. */
  lesson(id: number) {
    const course = this.get(Math.floor(id / 100))
    const lesson = lessonsOf(course).find(lesson => lesson.id === id)
    if (!lesson)
      throw new Refusal('这节课不存在或已下架', 404)
    return { course, lesson }
  }

  /** Adds a course. The id of a lesson consists of the course's id and the lesson's position. */
  add(course: Draft<Course>) {
    const { id } = this.records.insert(course)
    let count = 0
    const withId = (lesson: Lesson) => ({ ...lesson, id: id * 100 + ++count })
    return this.records.update(id, {
      onlineCourseContentsList: course.onlineCourseContentsList.map(chapter => ({
        ...chapter,
        onlineCourseContentsList: chapter.onlineCourseContentsList.map(withId),
      })),
    })
  }

  /** `orderId` is the id of the order for the course, or for a camp that includes the course. */
  giveAccess(user: { id: number }, courseId: number, orderId: number) {
    this.rights.insert({ userId: user.id, courseId, orderId })
    this.study(user, courseId)
  }

  /**
   * Revokes the access to courses that came with an order. Courses that were never started also leave the user's list.
   */
  takeBackAccess(orderId: number) {
    const removed = this.rights.find({ orderId })
    this.rights.remove({ orderId })
    for (const { userId, courseId } of removed) {
      if (!this.rights.count({ userId, courseId }))
        this.studies.remove({ userId, courseId, lastDirectoryId: 0, finishPercentage: 0 })
    }
  }

  right(user: Caller, courseId: number) {
    return user && this.rights.first({ userId: user.id, courseId }, { latestFirst: true })
  }

  /** The order of this course that the user can evaluate. Courses of a camp are evaluated together with the camp. */
  orderToEvaluate(user: { id: number } | undefined, courseId: number) {
    const id = user ? this.rights.find({ userId: user.id, courseId }).map(({ orderId }) => orderId) : []
    const order = this.services.store.records('memberOrder').first({ id, orderType: orderTypes.course })
    return { orderId: order?.id ?? 0, ifEvaluate: !!order && !!this.services.evaluations.ofOrder(order) }
  }

  /** Whether the user has bought the course, or has a membership that includes it. */
  mayWatchAll(user: Caller, courseId: number) {
    return !!user && (!!user.ifCourseMember || !!this.right(user, courseId))
  }

  mayWatch(user: Caller, { course, lesson }: ReturnType<Courses['lesson']>) {
    return !!lesson.ifSample || this.mayWatchAll(user, course.id)
  }

  /** A user's progress in a course. It is created if there is none. */
  private study(user: { id: number }, courseId: number) {
    return (
      this.studies.first({ userId: user.id, courseId })
      ?? this.studies.insert({
        userId: user.id,
        courseId,
        lastDirectoryId: 0,
        lastPlayTime: 0,
        viewed: [],
        playTime: 0,
        finishPercentage: 0,
        gmtStudy: formatLongDate(this.services.store.now()),
      })
    )
  }

  /** Saves where the user has stopped, and the seconds played since the last call. */
  stopAt(user: User, lessonId: number, second: number, played: number) {
    const found = this.lesson(lessonId)
    if (!this.mayWatch(user, found))
      throw new Refusal('购买后可继续学习', 403)
    const { id, playTime } = this.study(user, found.course.id)
    const length = this.services.videos.story(found).seconds
    this.studies.update(id, {
      lastDirectoryId: lessonId,
      lastPlayTime: Math.min(Math.max(second, 0), length),
      // Limits wrong values from the client. Three times the length allows for repetitions.
      playTime: playTime + Math.min(Math.max(Math.round(played), 0), length * 3),
      gmtStudy: formatLongDate(this.services.store.now()),
    })
  }

  /** Marks a lesson as watched. After the last one the course is finished. */
  markWatched(user: User, lessonId: number) {
    const { course } = this.lesson(lessonId)
    if (!this.mayWatchAll(user, course.id))
      throw new Refusal('购买后可继续学习', 403)
    const { id, viewed: before } = this.study(user, course.id)
    const viewed = [...new Set([...before, lessonId])]
    this.studies.update(id, { viewed, finishPercentage: Math.round(viewed.length / lessonsOf(course).length * 100) })
  }

  /** Courses refer to their tutor by name. The id is 0 for tutors without a page. */
  private tutorsOf({ teacher }: Course): CourseTutor[] {
    if (!teacher)
      return []
    const tutor = this.services.tutors.records.first({ tutorNameEn: teacher, status: teachingStates })
    const { company = '', job = '', photo = '' } = tutor ?? {}
    return [{ id: tutor?.status === tutorStates.selling ? tutor.id : 0, tutorNameEn: teacher, company, job, photo }]
  }

  byTutor(tutorId: number) {
    const teacher = this.services.tutors.get(tutorId)?.tutorNameEn
    return teacher ? this.records.find({ teacher }) : []
  }

  /** A course for lists. */
  shown = (course: Course): ShownCourse => {
    const { id, courseName, subtitle, courseCoverImg, price, priceMember, segment, courseTags } = course
    const evaluations = (where = {}) => this.services.evaluations.records.count({ about: `course-${id}`, ...where })
    return {
      id,
      courseName,
      subtitle,
      courseCoverImg,
      price,
      priceMember,
      segment,
      courseTags: courseTags.join('，'),
      onlineCourseTutorList: this.tutorsOf(course),
      lessonNum: lessonsOf(course).length,
      // Authors of sample evaluations count as learners.
      stuNum: this.studies.count({ courseId: id }) + evaluations({ orderId: 0 }),
      stuNumActual: 0,
      collectNum: this.collected.count(id),
      praise: Math.round(evaluations({ userScore: [4, 5] }) / (evaluations() || 1) * 100),
    }
  }

  filtered({ industry, segment }: CourseFilters) {
    return this.records.find({ ...industry && { industry }, ...segment && { segment } })
  }

  /** The courses that match a search, in its sort order. */
  search({ sortType, keywords = '', ...filters }: CourseSearch) {
    const courses = sorted(this.filtered(filters), sortType, course =>
      ({ ...course, taken: this.studies.count({ courseId: course.id }) }))
    return searchEntries(keywords, courses, course => [
      course.courseName,
      [kindNames[kindCodes.course], course.subtitle, course.teacher, ...course.courseTags, course.introduction].join(' '),
    ], !!sortType)
  }

  /**
   * Up to three similar courses that the user hasn't bought. Courses for everybody or for the same industry come first,
   * then those about the same stage of the job search: `wantedSegment`, or that of the course.
   */
  related(user: Caller, courseId: number, wantedSegment = '') {
    const course = this.records.get(courseId)
    const segment = wantedSegment || course?.segment
    const similarity = (other: Course) =>
      2 * Number(['通用', course?.industry].includes(other.industry)) + Number(other.segment === segment)
    return this.records
      .find()
      .filter(({ id }) => id !== courseId && !this.right(user, id))
      .sort((a, b) => similarity(b) - similarity(a))
      .slice(0, 3)
      .map(this.shown)
  }

  /** Everything about a course, with the user's progress and purchase. */
  details(course: Course, user?: User): CourseInfo {
    const { name: _, teacher: __, ...details } = course
    const study = user && this.studies.first({ userId: user.id, courseId: course.id })
    const withProgress = (lesson: Lesson): ShownLesson => {
      const ifView = !!study?.viewed.includes(lesson.id)
      return {
        ...lesson,
        videoId: lesson.id,
        videoDuration: this.services.videos.story({ course, lesson }).seconds,
        ifView,
        viewStatus: ifView ? 1 : 0,
      }
    }
    const chapters = course.onlineCourseContentsList.map((chapter, index) => ({
      ...chapter,
      id: index + 1,
      onlineCourseContentsList: chapter.onlineCourseContentsList.map(withProgress),
    }))
    const chapterOf = (lessonId: number) =>
      chapters.find(({ onlineCourseContentsList: lessons }) => lessons.some(({ id }) => id === lessonId))?.id ?? 0
    return {
      ...details,
      ...this.shown(course),
      directoryType: 2,
      onlineCourseContentsList: chapters,
      onlineCourseMaterialList: this.services.materials.of(course),
      comminicateId: operator.chatAccount,
      comminicateImgUrl: operator.assistantCode,
      ifBuy: !!this.right(user, course.id),
      ifCollect: this.collected.has(user, course.id),
      onlineCourseUser: study?.lastDirectoryId
        ? {
            lastDirectoryId: study.lastDirectoryId,
            parentId: chapterOf(study.lastDirectoryId),
            lastPlayTime: study.lastPlayTime,
            gmtStudy: study.gmtStudy,
          }
        : null,
      ...this.orderToEvaluate(user, course.id),
      questions: [howLessonsLook, ...course.questions],
      related: this.related(user, course.id),
    }
  }
}
