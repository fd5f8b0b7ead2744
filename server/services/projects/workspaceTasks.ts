import type { ProjectLesson, ProjectTask, WholeProjectTask } from '@domain/projects/workspace'
import type { Stored } from '@domain/records'
import type { Provides, Services } from '..'
import type { Place } from './workspaces'
import { taskKinds } from '@domain/projects/workspace'
import { found } from '../../refusals'

/** Somebody has taken a material along. */
interface TakenMaterial extends Stored { userId: number, offer: string, name: string }

declare module '../../store' {
  interface Kinds { takenMaterial: TakenMaterial }
}

declare module '..' {
  interface Services { workspaceTasks: WorkspaceTasks }
}

export const provides: Provides = {
  workspaceTasks: services => new WorkspaceTasks(services),
}

/** How a kind of task stands with somebody: what is left, what is done, and what its own page shows. */
interface Reader {
  /** Nothing where the project has no such task. */
  count: (place: Place) => [left: number, done: number] | undefined
  content?: (place: Place) => Partial<WholeProjectTask>
  ifAdd?: 1
}

/** Lessons under their days. */
export function byDay(lessons: ProjectLesson[]) {
  const days = [...new Set(lessons.map(({ classDate }) => classDate))]
  return days.map(classDate => ({
    classDate,
    projectAdmitCourseDetailsList: lessons.filter(lesson => lesson.classDate === classDate),
  }))
}

/** What is left and what is done of a list, if there is anything in it. */
function counted<T>(list: T[], isDone: (entry: T) => unknown = () => false): [number, number] | undefined {
  const done = list.filter(isDone).length
  return list.length ? [list.length - done, done] : undefined
}

const isTalk = (name: string) => !/简历|点评/.test(name)

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'practices' | 'projectClasses' | 'questions' | 'store' | 'workspaceBenefits' | 'workspaceServices'
  | 'workspaces'
>

/**
 * All that somebody has to do and may use in a project, read from one table. Nothing of it is stored: it is counted
 * where it happens.
 */
export class WorkspaceTasks {
  constructor(private services: Needed) {}

  private meetings = (taskId: number): Reader => {
    const lessons = ({ group }: Place) =>
      this.services.projectClasses.lessons(group).filter(lesson => lesson.taskId === taskId)
    return {
      count: place => counted(lessons(place), ({ ifEnd }) => ifEnd === -1),
      content: place => ({ projectAdmitCourseDateList: byDay(lessons(place)) }),
    }
  }

  private resources = (kind: 'materials' | 'books' | 'software'): Reader => ({
    count: ({ programme }) => counted(programme[kind]),
    content: ({ programme, group: { offer } }) => ({
      projectResourcesInfoList: programme[kind]
        .map(one => ({ ...one, downloadNum: this.taken.count({ offer, name: one.name }) })),
    }),
  })

  private get taken() {
    return this.services.store.records('takenMaterial')
  }

  /** Counts each of them once. */
  take({ participation: { userId }, group: { offer }, programme }: Place, resourceId: number) {
    const one = { userId, offer, name: found(programme.materials.find(({ id }) => id === resourceId)).name }
    if (!this.taken.count(one))
      this.taken.insert(one)
  }

  private uses = (taskId: number): Reader => ({
    ifAdd: 1,
    count: place => this.services.workspaceBenefits.uses(place, taskId),
  })

  private membership = (term: 'resumeTerm' | 'jobTerm'): Reader => ({
    ifAdd: 1,
    count: ({ participation }) => participation.granted?.[term] ? [0, 0] : undefined,
  })

  private included = (fits: (name: string) => boolean): Reader => {
    const services = (place: Place) =>
      this.services.workspaceServices.of(place).filter(({ serviceName }) => fits(serviceName))
    return {
      ifAdd: 1,
      count: (place) => {
        const all = services(place)
        const sum = (of: 'left' | 'used') => all.reduce((total, one) => total + one[of], 0)
        return all.length ? [sum('left'), sum('used')] : undefined
      },
      content: place => ({
        tutorServiceItemEntityList: services(place),
        userOrderRelateServiceList: this.services.workspaceServices.underway(place, fits),
      }),
    }
  }

  private readers: Record<number, Reader> = {
    1: {
      ifAdd: 1,
      count: place => this.services.workspaceBenefits.lessons(place),
      content: place => ({ onlineCourseInfoList: this.services.workspaceBenefits.shownCourses(place) }),
    },
    2: this.meetings(2),
    3: this.meetings(3),
    4: this.meetings(4),
    5: this.uses(5),
    7: this.included(name => !isTalk(name)),
    8: {
      count: place =>
        counted(this.services.practices.all(place), ({ projectPracticeSubmit }) => projectPracticeSubmit?.status),
      content: place => ({ projectPracticalInfoList: this.services.practices.all(place) }),
    },
    11: { count: () => [1, 0] },
    12: this.resources('materials'),
    13: {
      count: () => [0, 0],
      content: ({ participation: { userId, classId: linkApplyId } }) => ({
        questionInfoList: this.services.questions.records.find(
          { userId, linkApplyId, status: [0, 1] },
          { latestFirst: true },
        ),
      }),
    },
    14: this.resources('software'),
    15: this.resources('books'),
    // Camps lead to interviews.
    16: { count: ({ group }) => group.offer.startsWith('camp') ? [0, 0] : undefined },
    18: this.included(isTalk),
    19: this.uses(19),
    20: this.uses(20),
    // Memberships are used everywhere: there is nothing to count.
    22: this.membership('resumeTerm'),
    23: this.membership('jobTerm'),
  }

  private task(place: Place, taskId: number): ProjectTask | undefined {
    const kind = taskKinds.find(kind => kind.taskId === taskId)
    const reader = this.readers[taskId]
    const counts = reader?.count(place)
    if (!kind || !counts)
      return undefined
    const { id: linkId, projectType } = place.participation
    const [firstNum, secondNum] = counts
    return {
      ...kind,
      id: linkId * 100 + taskId,
      projectType,
      linkId,
      firstNum,
      secondNum,
      ifAdd: reader.ifAdd ?? 0,
      ...taskId === 11 && this.certificate(place),
    }
  }

  /** How far somebody is on the way to their certificate. */
  certificate(place: Place): Pick<ProjectTask, 'ifStart' | 'certCondition' | 'articleInfo'> {
    const article = this.services.workspaces.reflection(place)
    return {
      ifStart: this.services.workspaces.stateOf(place) === 0 ? 0 : 1,
      certCondition: 1,
      articleInfo: article ? { id: article.id, status: article.status } : null,
    }
  }

  all(place: Place) {
    return taskKinds.flatMap(({ taskId }) => this.task(place, taskId) ?? [])
  }

  /** One with what its page shows; nothing where the project has no such task. */
  whole(place: Place, taskId: number): WholeProjectTask | undefined {
    const task = this.task(place, taskId)
    return task && { ...task, ...this.readers[taskId].content?.(place) }
  }
}
