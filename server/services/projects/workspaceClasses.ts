import type { ProjectClass, ProjectLesson } from '@domain/projects/workspace'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatDate, oneDay, parseLongDate } from '@domain/dates'
import { isOnline, lessonState } from '@domain/projects/workspace'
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

/** Lessons and homework are numbered by their class, in the order of its texts: new ones go to their end. */
export const numbered = ({ id }: ProjectClass, index: number) => id * 1000 + index + 1

/** Those who begin a project or a camp on the same day, and their timetable. */
export class ProjectClasses {
  readonly records: Records<ProjectClass>

  constructor(private services: Pick<Services, 'camps' | 'projects' | 'store' | 'tutors'>) {
    const { store } = services
    this.records = store.records('projectClass')
  }

  /** The project or camp that it belongs to. */
  offered(offer: ProjectClass['offer']) {
    const [kind, id] = offer.split('-')
    return kind === 'camp' ? this.services.camps.get(id) : this.services.projects.get(id)
  }

  nextStart(offer: ProjectClass['offer']) {
    const offered = this.offered(offer)
    const [next]
      = 'projectDays' in offered ? this.services.projects.openTerms(offered) : this.services.camps.openTerms(offered)
    return next?.gmtStart ?? formatDate(addDays(this.services.store.now(), 1))
  }

  /** A class keeps its own length, also where the project has become longer since. */
  programme({ offer, gmtStart, gmtEnd }: Pick<ProjectClass, 'offer'> & Partial<ProjectClass>) {
    const offered = this.offered(offer)
    return programmeOf('projectDays' in offered && gmtStart && gmtEnd
      ? { ...offered, projectDays: (Date.parse(gmtEnd) - Date.parse(gmtStart)) / oneDay + 1 }
      : offered)
  }

  day({ gmtStart }: Pick<ProjectClass, 'gmtStart'>, day: number) {
    return formatDate(addDays(new Date(parseLongDate(`${gmtStart} 12:00:00`)), day - 1))
  }

  /** Whoever begins on the same day is in one class. */
  beginning(offer: ProjectClass['offer'], gmtStart: string) {
    const known = this.records.first({ offer, gmtStart })
    if (known)
      return known
    const offered = this.offered(offer)
    const { lessons, practices } = this.programme({ offer })
    const length
      = 'projectDays' in offered ? offered.projectDays : Math.max(...[...lessons, ...practices].map(({ day }) => day))
    return this.records.insert({ offer, gmtStart, gmtEnd: this.day({ gmtStart }, length), meetingUrl: '' })
  }

  lessons(group: ProjectClass): ProjectLesson[] {
    const now = this.services.store.now()
    return this.programme(group)
      .lessons
      .map(({ day, ...lesson }, index): ProjectLesson => {
        const classDate = this.day(group, day)
        return {
          ...lesson,
          id: numbered(group, index),
          classDate,
          ifLecture: lesson.taskId === 3 && day < 1,
          address: isOnline(lesson.address) && group.meetingUrl ? group.meetingUrl : lesson.address,
          ifEnd: lessonState({ ...lesson, classDate }, now),
        }
      })
      .sort((a, b) => `${a.classDate} ${a.startTime}`.localeCompare(`${b.classDate} ${b.startTime}`))
  }

  /** Camps are led by a tutor of the house; projects by people who have no account here. */
  tutorOf({ offer }: ProjectClass) {
    const offered = this.offered(offer)
    return 'tutorNames' in offered ? this.services.camps.tutorsOf(offered)[0] : undefined
  }

  /** Those that somebody leads. */
  ledBy(user: { id: number }) {
    const name = this.services.tutors.lecturing(user)?.tutorNameEn
    const camps = name ? this.services.camps.records.find().filter(({ tutorNames }) => tutorNames.includes(name)) : []
    return camps
      .flatMap(({ id }) => this.records.find({ offer: `camp-${id}` }))
      .filter(group => this.tutorOf(group)?.userId === user.id)
  }

  /** A homework by its number, and what it belongs to. */
  practice(practiceId: number) {
    const group = this.records.get(Math.floor(practiceId / 1000))!
    return { projectName: this.projectName(group), practice: this.programme(group).practices[practiceId % 1000 - 1] }
  }

  projectName({ offer }: ProjectClass) {
    return this.offered(offer).projectName
  }
}
