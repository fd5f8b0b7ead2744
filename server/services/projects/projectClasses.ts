import type { ProjectClass, ProjectLesson } from '@domain/projects/workspace'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatDate, oneDay, parseDate } from '@domain/dates'
import { awaitsMeetingLink, lessonState, workspaceTaskIds } from '@domain/projects/workspace'
import { programmeOf } from './programmes'

declare module '../../store' {
  interface Kinds { projectClass: ProjectClass }
}

declare module '..' {
  interface Services { projectClasses: ProjectClasses }
}

export const provides: Provides = {
  projectClasses: services => new ProjectClasses(services),
}

/**
 * Ids of lessons and homework consist of the class's id and their position in the programme's text. New ones must be
 * added at its end, so that the existing ids stay the same.
 */
export const idInClass = ({ id }: ProjectClass, index: number) => id * 1000 + index + 1
export const classIdOf = (id: number) => Math.floor(id / 1000)

/** Classes and their timetables. A class consists of the users who begin a project or a camp on the same day. */
export class ProjectClasses {
  readonly records: Records<ProjectClass>

  constructor(private services: Pick<Services, 'camps' | 'projects' | 'store' | 'tutors'>) {
    const { store } = services
    this.records = store.records('projectClass')
  }

  /** The project or camp of a class. */
  projectOrCamp(offer: ProjectClass['offer']) {
    const [kind, id] = offer.split('-')
    return kind === 'camp' ? this.services.camps.get(id) : this.services.projects.get(id)
  }

  nextStart(offer: ProjectClass['offer']) {
    const projectOrCamp = this.projectOrCamp(offer)
    const [next]
      = 'projectDays' in projectOrCamp ? this.services.projects.openTerms(projectOrCamp) : this.services.camps.openTerms(projectOrCamp)
    return next?.gmtStart ?? formatDate(addDays(this.services.store.now(), 1))
  }

  /** The programme of a class. It keeps its length, even if the project has become longer since. */
  programme({ offer, gmtStart, gmtEnd }: Pick<ProjectClass, 'offer'> & Partial<ProjectClass>) {
    const projectOrCamp = this.projectOrCamp(offer)
    return programmeOf('projectDays' in projectOrCamp && gmtStart && gmtEnd
      ? { ...projectOrCamp, projectDays: (Date.parse(gmtEnd) - Date.parse(gmtStart)) / oneDay + 1 }
      : projectOrCamp)
  }

  dateOf({ gmtStart }: Pick<ProjectClass, 'gmtStart'>, day: number) {
    return formatDate(addDays(parseDate(`${gmtStart} 12:00:00`), day - 1))
  }

  /** The class that begins on this day. It is created for its first participant. */
  startingOn(offer: ProjectClass['offer'], gmtStart: string) {
    const existing = this.records.first({ offer, gmtStart })
    if (existing)
      return existing
    const projectOrCamp = this.projectOrCamp(offer)
    const { lessons, practices } = this.programme({ offer })
    const length
      = 'projectDays' in projectOrCamp ? projectOrCamp.projectDays : Math.max(...[...lessons, ...practices].map(({ day }) => day))
    return this.records.insert({ offer, gmtStart, gmtEnd: this.dateOf({ gmtStart }, length), meetingUrl: '' })
  }

  lessons(group: ProjectClass): ProjectLesson[] {
    const now = this.services.store.now()
    return this.programme(group)
      .lessons
      .map(({ day, ...lesson }, index): ProjectLesson => {
        const classDate = this.dateOf(group, day)
        return {
          ...lesson,
          id: idInClass(group, index),
          classDate,
          ifLecture: lesson.taskId === workspaceTaskIds.onlineLessons && day < 1,
          address: awaitsMeetingLink(lesson.address) && group.meetingUrl ? group.meetingUrl : lesson.address,
          ifEnd: lessonState({ ...lesson, classDate }, now),
        }
      })
      .sort((a, b) => `${a.classDate} ${a.startTime}`.localeCompare(`${b.classDate} ${b.startTime}`))
  }

  /** The leading tutor of a camp. Projects are led by people who have no account. */
  tutorOf({ offer }: ProjectClass) {
    const projectOrCamp = this.projectOrCamp(offer)
    return 'tutorNames' in projectOrCamp ? this.services.camps.tutorsOf(projectOrCamp)[0] : undefined
  }

  /** The classes that the user leads. */
  ledBy(user: { id: number }) {
    const name = this.services.tutors.teacherOf(user)?.tutorNameEn
    const camps = name ? this.services.camps.records.find().filter(({ tutorNames }) => tutorNames.includes(name)) : []
    return camps
      .flatMap(({ id }) => this.records.find({ offer: `camp-${id}` }))
      .filter(group => this.tutorOf(group)?.userId === user.id)
  }

  /** An assignment by its id, and the name of its project. */
  practice(practiceId: number) {
    const group = this.records.get(classIdOf(practiceId))!
    return { projectName: this.projectName(group), practice: this.programme(group).practices[practiceId % 1000 - 1] }
  }

  projectName({ offer }: ProjectClass) {
    return this.projectOrCamp(offer).projectName
  }
}
