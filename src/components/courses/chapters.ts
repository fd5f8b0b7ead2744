import type { CourseInfo, ShownChapter, ShownLesson } from '@domain/records'

/** The directory of a course. Lessons that stand in no chapters stand in one here. */
export function chaptersOf({ directoryType, onlineCourseContentsList: list }: CourseInfo): ShownChapter[] {
  return directoryType === 1
    ? [{ id: 0, directoryName: '全部课时', onlineCourseContentsList: list as unknown as ShownLesson[] }]
    : list
}
