import type { Chapter, Course, CourseInfo, CourseStudy, CourseTutor, Draft, Lesson, ShownCourse, ShownLesson, Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { operator } from '@domain/operator'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { lecturing } from '../tutors/tutors'
import { howLessonsLook } from './films'

/** That a course is a user's own, and by which order: also as part of something larger. */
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

type Caller = Pick<User, 'id' | 'ifCourseMember'> | undefined

export const lessonsOf = (course: { onlineCourseContentsList: Chapter[] }) =>
  course.onlineCourseContentsList.flatMap(chapter => chapter.onlineCourseContentsList)

/** Who may watch which course, and how far they have come. */
export class Courses {
  readonly records: Records<Course>
  readonly studies: Records<CourseStudy>
  readonly collected: Marks
  private rights: Records<CourseRight>

  constructor(private services: Pick<Services, 'evaluations' | 'films' | 'materials' | 'store' | 'tutors'>) {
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

  /** The lesson of this id, and its course. */
  lesson(id: number) {
    const course = this.get(Math.floor(id / 100))
    const lesson = lessonsOf(course).find(lesson => lesson.id === id)
    if (!lesson)
      throw new Refusal('这节课不存在或已下架', 404)
    return { course, lesson }
  }

  /** Puts in a course; its lessons are numbered by it. */
  add(course: Draft<Course>) {
    const { id } = this.records.insert(course)
    let count = 0
    const numbered = (lesson: Lesson) => ({ ...lesson, id: id * 100 + ++count })
    return this.records.update(id, {
      onlineCourseContentsList: course.onlineCourseContentsList.map(chapter => ({
        ...chapter,
        onlineCourseContentsList: chapter.onlineCourseContentsList.map(numbered),
      })),
    })
  }

  /** Makes a course a user's own: by its order, or by that of something it comes with. */
  open(user: { id: number }, courseId: number, orderId: number) {
    this.rights.insert({ userId: user.id, courseId, orderId })
    this.study(user, courseId)
  }

  /** Takes back whatever came with an order. A course that nobody has begun is no longer being studied. */
  close(orderId: number) {
    const taken = this.rights.find({ orderId })
    this.rights.remove({ orderId })
    for (const { userId, courseId } of taken) {
      if (!this.rights.count({ userId, courseId }))
        this.studies.remove({ userId, courseId, lastDirectoryId: 0, finishPercentage: 0 })
    }
  }

  right(user: Caller, courseId: number) {
    return user && this.rights.first({ userId: user.id, courseId }, { latestFirst: true })
  }

  /** The order for this very course, which can be evaluated: of a camp the whole is, and not each course of it. */
  evaluation(user: { id: number } | undefined, courseId: number) {
    const id = user ? this.rights.find({ userId: user.id, courseId }).map(({ orderId }) => orderId) : []
    const order = this.services.store.records('memberOrder').first({ id, orderType: orderTypes.course })
    return { orderId: order?.id ?? 0, ifEvaluate: !!order && !!this.services.evaluations.about(order) }
  }

  /** Bought, or part of a membership that runs. */
  mayWatchAll(user: Caller, courseId: number) {
    return !!user && (!!user.ifCourseMember || !!this.right(user, courseId))
  }

  mayWatch(user: Caller, { course, lesson }: ReturnType<Courses['lesson']>) {
    return !!lesson.ifSample || this.mayWatchAll(user, course.id)
  }

  /** What a user has done in a course; begins with nothing. */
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

  /** Keeps where a user has stopped, on whatever device, and the seconds played since the last time. */
  stopAt(user: User, lessonId: number, second: number, played: number) {
    const found = this.lesson(lessonId)
    if (!this.mayWatch(user, found))
      throw new Refusal('购买后可继续学习', 403)
    const { id, playTime } = this.study(user, found.course.id)
    const longest = this.services.films.story(found).seconds
    this.studies.update(id, {
      lastDirectoryId: lessonId,
      lastPlayTime: Math.min(Math.max(second, 0), longest),
      // Nobody plays more of a lesson at once than three times at double speed.
      playTime: playTime + Math.min(Math.max(Math.round(played), 0), longest * 3),
      gmtStudy: formatLongDate(this.services.store.now()),
    })
  }

  /** Marks a lesson as seen. With the last one the course is finished. */
  see(user: User, lessonId: number) {
    const { course } = this.lesson(lessonId)
    if (!this.mayWatchAll(user, course.id))
      throw new Refusal('购买后可继续学习', 403)
    const { id, viewed: before } = this.study(user, course.id)
    const viewed = [...new Set([...before, lessonId])]
    this.studies.update(id, { viewed, finishPercentage: Math.round(viewed.length / lessonsOf(course).length * 100) })
  }

  /** Teachers are known by their name. One without a page of their own has no id. */
  private tutorsOf({ teacher }: Course): CourseTutor[] {
    if (!teacher)
      return []
    const tutor = this.services.tutors.records.first({ tutorNameEn: teacher, status: lecturing })
    const { company = '', job = '', photo = '' } = tutor ?? {}
    return [{ id: tutor?.status === 1 ? tutor.id : 0, tutorNameEn: teacher, company, job, photo }]
  }

  byTutor(tutorId: number) {
    const teacher = this.services.tutors.get(tutorId)?.tutorNameEn
    return teacher ? this.records.find({ teacher }) : []
  }

  /** As lists show it. */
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
      // Samples say something about a course that they have learned before our time.
      stuNum: this.studies.count({ courseId: id }) + evaluations({ orderId: 0 }),
      stuNumActual: 0,
      collectNum: this.collected.count(id),
      praise: Math.round(evaluations({ userScore: [4, 5] }) / (evaluations() || 1) * 100),
    }
  }

  /**
   * Others for whoever likes this one, and none that they have bought: those for everybody or for the same trade first,
   * and of them those of the same part.
   */
  related(user: Caller, courseId: number, part = '') {
    const liked = this.records.get(courseId)
    const segment = part || liked?.segment
    const likeness = (course: Course) =>
      2 * Number(['通用', liked?.industry].includes(course.industry)) + Number(course.segment === segment)
    return this.records
      .find()
      .filter(({ id }) => id !== courseId && !this.right(user, id))
      .sort((a, b) => likeness(b) - likeness(a))
      .slice(0, 3)
      .map(this.shown)
  }

  /** Everything about a course, and about its caller in it. */
  info(course: Course, user?: User): CourseInfo {
    const { name: _, teacher: __, ...told } = course
    const study = user && this.studies.first({ userId: user.id, courseId: course.id })
    const withFilm = (lesson: Lesson): ShownLesson => {
      const ifView = !!study?.viewed.includes(lesson.id)
      return {
        ...lesson,
        videoId: lesson.id,
        videoDuration: this.services.films.story({ course, lesson }).seconds,
        ifView,
        viewStatus: ifView ? 1 : 0,
      }
    }
    const chapters = course.onlineCourseContentsList.map((chapter, index) => ({
      ...chapter,
      id: index + 1,
      onlineCourseContentsList: chapter.onlineCourseContentsList.map(withFilm),
    }))
    const chapterOf = (lessonId: number) =>
      chapters.find(({ onlineCourseContentsList: lessons }) => lessons.some(({ id }) => id === lessonId))?.id ?? 0
    return {
      ...told,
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
      ...this.evaluation(user, course.id),
      questions: [howLessonsLook, ...course.questions],
      related: this.related(user, course.id),
    }
  }
}
