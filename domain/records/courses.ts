import type { Flag } from './people'
import type { Stored } from './stored'
import type { TutorInfo } from './tutors'

/** A lesson. Its video is generated from its text. */
export interface Lesson {
  id: number
  /** The title of the lesson. */
  directoryName: string
  summary: string
  /** The duration of video and exercise together. */
  minutes: number
  /** 1: a free sample that everybody can watch. */
  ifSample: Flag
}

export interface Chapter { directoryName: string, onlineCourseContentsList: Lesson[] }

/** A course as it is stored. Learners, collections and evaluations are counted from their own records. */
export interface Course extends Stored {
  /** The base name of the files with its texts and its cover. */
  name: string
  courseName: string
  /** A line of text below the course's name. (The subtitles of videos are called captions.) */
  subtitle: string
  introduction: string
  /** The tutor's display name. */
  teacher: string
  /** In yuan. */
  price: number
  priceMember: number
  industry: string
  /** The stage of a job search that the course helps with, such as 笔试面试. */
  segment: string
  courseTags: string[]
  /** Who the course is for. */
  suits: string[]
  /** What learners gain from the course. */
  gains: string[]
  questions: { question: string, answer: string }[]
  onlineCourseContentsList: Chapter[]
  courseCoverImg: string
  /** How often users opened the course from a list. */
  clicks: number
}

/** A course's tutor; without an id if the tutor has no page. */
export type CourseTutor = Pick<TutorInfo, 'id' | 'tutorNameEn' | 'company' | 'job' | 'photo'>

/** A course in a list. */
export interface ShownCourse extends Pick<Course, 'id' | 'courseName' | 'subtitle' | 'courseCoverImg' | 'price' | 'priceMember' | 'segment'> {
  /** A smaller version of the cover, if there is one. */
  courseCoverImgSmall?: string
  /** The course's tags, joined by "，". */
  courseTags: string
  onlineCourseTutorList: CourseTutor[]
  lessonNum: number
  /** The number of learners. */
  stuNum: number
  /** Always 0. Lists of courses show the sum of `stuNum` and this number. */
  stuNumActual: number
  collectNum: number
  /** The share of good evaluations in percent; 0 without evaluations. */
  praise: number
}

/** A worksheet or template that belongs to a course. */
export interface CourseFile { id: number, name: string, suffix: string, materialUrl: string }

/** A lesson with the caller's progress. */
export interface ShownLesson extends Lesson {
  /** The id by which clients request the lesson's video. */
  videoId: number
  /** The length of the video in seconds. */
  videoDuration: number
  /** Whether the caller has watched the lesson. `viewStatus` says the same as a number. */
  ifView: boolean
  viewStatus: Flag
}

/** A chapter of a course. `id` is the chapter's position in the course. */
export interface ShownChapter { id: number, directoryName: string, onlineCourseContentsList: ShownLesson[] }

/** Where the user stopped: the lesson, and the position in its video in seconds. */
export interface CoursePlace { lastDirectoryId: number, lastPlayTime: number }

/** Everything about a course, with the caller's progress and purchase. */
export interface CourseInfo extends Omit<Course, 'onlineCourseContentsList' | 'name' | 'teacher' | 'courseTags'>, ShownCourse {
  /** 2: `onlineCourseContentsList` has chapters with lessons. 1: it has the lessons themselves. */
  directoryType: 1 | 2
  onlineCourseContentsList: ShownChapter[]
  onlineCourseMaterialList: CourseFile[]
  /** The WeChat account that helps with the course's files. */
  comminicateId: string
  /** The QR code of the WeChat account that helps with the course's files, if there is one. */
  comminicateImgUrl: string
  /** Whether the caller has bought the course. Members can watch every lesson without buying it. */
  ifBuy: boolean
  ifCollect: boolean
  /** `parentId` is the id of the lesson's chapter. */
  onlineCourseUser: (CoursePlace & Pick<CourseStudy, 'gmtStudy'> & { parentId: number }) | null
  /** The order with which the caller bought the course. Needed to evaluate the course. */
  orderId: number
  ifEvaluate: boolean
  /** Similar courses. */
  related: ShownCourse[]
}

/** A user's progress in a course. */
export interface CourseStudy extends Stored, CoursePlace {
  userId: number
  courseId: number
  /** Ids of the lessons that count as watched. */
  viewed: number[]
  /** Total playing time in seconds. */
  playTime: number
  /** The share of watched lessons, in percent. */
  finishPercentage: number
  gmtStudy: string
}

export interface ShownStudy extends Pick<CourseStudy, 'id' | 'courseId' | 'finishPercentage'> { onlineCourseInfo: ShownCourse }
