import type { Flag } from './people'
import type { Stored } from './stored'
import type { TutorInfo } from './tutors'

/** One lesson: its whole text is spoken and drawn in a film. */
export interface Lesson {
  id: number
  directoryName: string
  summary: string
  /** For film and exercise together. */
  minutes: number
  /** Anybody may look into it. */
  ifSample: Flag
}

export interface Chapter { directoryName: string, onlineCourseContentsList: Lesson[] }

/** A course as it is stored. Learners, collections and what is said of it are counted where they are kept. */
export interface Course extends Stored {
  /** Its texts and its cover go by this name. */
  name: string
  courseName: string
  subtitle: string
  introduction: string
  /** The name under which its tutor is shown. */
  teacher: string
  /** In yuan. */
  price: number
  priceMember: number
  industry: string
  /** What part of looking for work it belongs to. */
  segment: string
  courseTags: string[]
  /** For whom it is, and what they can do afterwards. */
  suits: string[]
  gains: string[]
  questions: { question: string, answer: string }[]
  onlineCourseContentsList: Chapter[]
  courseCoverImg: string
  /** How often it was opened from a list. */
  clicks: number
}

/** A tutor as a course names them; without an id where they have no page. */
export type CourseTutor = Pick<TutorInfo, 'id' | 'tutorNameEn' | 'company' | 'job' | 'photo'>

/** A course as lists show it. */
export interface ShownCourse extends Pick<Course, 'id' | 'courseName' | 'subtitle' | 'courseCoverImg' | 'price' | 'priceMember' | 'segment'> {
  /** A lighter picture for lists, where there is one. */
  courseCoverImgSmall?: string
  /** Joined by "，". */
  courseTags: string
  onlineCourseTutorList: CourseTutor[]
  lessonNum: number
  /** Learners. Lists add up both: there may be some that `stuNum` doesn't know of. */
  stuNum: number
  stuNumActual: number
  collectNum: number
  /** How many of a hundred were pleased; 0 while nobody has said anything. */
  praise: number
}

/** Something to print or to fill in that belongs to a course. */
export interface CourseFile { id: number, name: string, suffix: string, materialUrl: string }

/** A lesson with what the caller has made of it. */
export interface ShownLesson extends Lesson {
  /** What its film is asked for by. */
  videoId: number
  /** In seconds. */
  videoDuration: number
  ifView: boolean
  viewStatus: Flag
}

/** With its number in the course. */
export interface ShownChapter { id: number, directoryName: string, onlineCourseContentsList: ShownLesson[] }

/** Where a user stopped: the lesson, and the second of it. */
export interface CoursePlace { lastDirectoryId: number, lastPlayTime: number }

/** Everything about a course, and about its caller in it. */
export interface CourseInfo extends Omit<Course, 'onlineCourseContentsList' | 'name' | 'teacher' | 'courseTags'>, ShownCourse {
  /** 2: its lessons stand in chapters. 1: they stand in the list themselves. */
  directoryType: 1 | 2
  onlineCourseContentsList: ShownChapter[]
  onlineCourseMaterialList: CourseFile[]
  /** Who helps with its files: an account in WeChat, and its picture where there is one. */
  comminicateId: string
  comminicateImgUrl: string
  /** It is the caller's own, whatever becomes of a membership, with which every lesson plays, too. */
  ifBuy: boolean
  ifCollect: boolean
  /** `parentId` is the lesson's chapter. */
  onlineCourseUser: (CoursePlace & Pick<CourseStudy, 'gmtStudy'> & { parentId: number }) | null
  /** The order by which it was bought, for its evaluation. */
  orderId: number
  ifEvaluate: boolean
  /** Others that are alike. */
  related: ShownCourse[]
}

/** What a user has done in a course. */
export interface CourseStudy extends Stored, CoursePlace {
  userId: number
  courseId: number
  /** The lessons that count as seen. */
  viewed: number[]
  /** Seconds played in all. */
  playTime: number
  /** 100 once every lesson was seen. */
  finishPercentage: number
  gmtStudy: string
}

export interface ShownStudy extends Pick<CourseStudy, 'id' | 'courseId' | 'finishPercentage'> { onlineCourseInfo: ShownCourse }
