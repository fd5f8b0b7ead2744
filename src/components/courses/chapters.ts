import type { CourseInfo, ShownChapter, ShownLesson } from '@domain/records'

/** The chapters of a course. Lessons without chapters are put into one. */
export function chaptersOf({ directoryType, onlineCourseContentsList: list }: CourseInfo): ShownChapter[] {
  return directoryType === 1
    ? [{ id: 0, directoryName: '全部课时', onlineCourseContentsList: list as unknown as ShownLesson[] }]
    : list
}
