import type { IncludedService, ProjectLesson, ProjectTask, WholeProjectTask } from '@domain/projects/workspace'
import type { ServiceOffer, Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Place } from './workspaces'
import { orderTypes } from '@domain/money/orders'
import { standardOffers } from '@domain/tutors/services'
import { lessonsOf } from '../courses/courses'
import { freeQuestion, usable } from './workspaces'

/** That a tutor's service was ordered as part of a project. Whether it is paid stands with its order. */
interface IncludedOrder extends Stored { participationId: number, name: string, tutorOrderId: number }

declare module '../../store' {
  interface Kinds { includedOrder: IncludedOrder }
}

declare module '..' {
  interface Services { workspaceTasks: WorkspaceTasks }
}

export const provides: Provides = { workspaceTasks: services => new WorkspaceTasks(services) }

type Content = Partial<WholeProjectTask>
/** How a kind of task stands with somebody: what is left, what is done, and what its own page shows. */
interface Reader {
  /** Nothing where the project has no such task. */
  count: (place: Place) => [left: number, done: number] | undefined
  content?: (place: Place, user: User) => Content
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

const some = (list: unknown[]): [number, number] | undefined => list.length ? [list.length, 0] : undefined
const isTalk = (name: string) => !/简历|点评/.test(name)

/**
 * All that somebody has to do and may use in a project, read from one table. Nothing of it is stored: it is counted
 * where it happens.
 */
export class WorkspaceTasks {
  readonly included: Records<IncludedOrder>

  constructor(private house: Services) {
    this.included = house.store.records('includedOrder')
  }

  private meetings = (taskId: number): Reader => {
    const lessons = ({ group }: Place) =>
      this.house.projectClasses.lessons(group).filter(lesson => lesson.taskId === taskId)
    return {
      count(place) {
        const all = lessons(place)
        const done = all.filter(({ ifEnd }) => ifEnd === -1).length
        return all.length ? [all.length - done, done] : undefined
      },
      content: place => ({ projectAdmitCourseDateList: byDay(lessons(place)) }),
    }
  }

  private resources = (kind: 'materials' | 'books' | 'software'): Reader => ({
    count: ({ programme }) => some(programme[kind]),
    content: ({ programme }) => ({ projectResourcesInfoList: programme[kind] }),
  })

  private uses = (taskId: number): Reader => ({
    ifAdd: 1,
    count: ({ participation: { rights }, programme }) => {
      const num = programme.benefits.find(({ kind }) => usable[kind as keyof typeof usable]?.[0] === taskId)?.num
      const left = this.house.makings.timesLeft(rights[taskId])
      return num ? [left, num - left] : undefined
    },
  })

  private services = (fits: (name: string) => boolean): Reader => ({
    ifAdd: 1,
    count: (place) => {
      const all = this.servicesOf(place).filter(({ name }) => fits(name))
      const sum = (of: 'left' | 'used') => all.reduce((total, one) => total + one[of], 0)
      return all.length ? [sum('left'), sum('used')] : undefined
    },
    content: (place) => {
      const includedServices = this.servicesOf(place).filter(({ name }) => fits(name))
      const orderId = this.included
        .find({ participationId: place.participation.id })
        .filter(({ name }) => fits(name))
        .map(({ tutorOrderId }) => tutorOrderId)
      return {
        includedServices,
        userOrderRelateServiceList: this.house.work.records.find({ orderId }, { latestFirst: true }),
      }
    },
  })

  private readers: Record<number, Reader> = {
    1: {
      ifAdd: 1,
      count: (place) => {
        const [all, seen] = this.coursesOf(place).reduce(
          ([all, seen], course) => [all + lessonsOf(course).length, seen + this.seen(place, course.id)],
          [0, 0],
        )
        return all ? [all - seen, seen] : undefined
      },
      content: place => ({
        onlineCourseInfoList: this.coursesOf(place).map((course) => {
          const order = this.house.orders.records.get(
            this.house.courses.right({ id: place.participation.userId, ifCourseMember: 0 }, course.id)?.orderId,
          )
          // Of a camp the whole is evaluated, and not a course of it.
          const orderId = order?.orderType === orderTypes.course ? order.id : 0
          return {
            ...this.house.courses.shown(course),
            viewedNum: this.seen(place, course.id),
            orderId,
            ifEvaluate: !!orderId && !!this.house.evaluations.about({ id: orderId }),
          }
        }),
      }),
    },
    2: this.meetings(2),
    3: this.meetings(3),
    4: this.meetings(4),
    5: this.uses(5),
    7: this.services(name => !isTalk(name)),
    8: {
      count: (place) => {
        const all = this.house.practices.all(place)
        const done = all.filter(({ projectPracticeSubmit }) => projectPracticeSubmit?.status).length
        return all.length ? [all.length - done, done] : undefined
      },
      content: place => ({ projectPracticalInfoList: this.house.practices.all(place) }),
    },
    11: { count: () => [1, 0] },
    12: this.resources('materials'),
    13: {
      count: () => [0, 0],
      content: ({ participation: { userId, id: linkApplyId }, programme }) => ({
        questionInfoList: this.house.questions.records.find(
          { userId, linkApplyId, status: [0, 1] },
          { latestFirst: true },
        ),
        askedBefore: programme.asked,
        answerer: programme.answerer,
      }),
    },
    14: this.resources('software'),
    15: this.resources('books'),
    // Camps lead to interviews.
    16: { count: ({ group }) => group.offer.startsWith('camp') ? [0, 0] : undefined },
    18: this.services(isTalk),
    19: this.uses(19),
  }

  private coursesOf(place: Place) {
    return this.house.courses.records.find({ courseName: this.house.workspaces.courseNames(place) })
  }

  private seen({ participation: { userId } }: Place, courseId: number) {
    return this.house.courses.studies.first({ userId, courseId })?.viewed.length ?? 0
  }

  /** What is ordered of tutors: so many times, whether it was paid by the project or the package. */
  servicesOf({ participation, programme, entry }: Place): IncludedService[] {
    const wanted = new Map<string, number>()
    const add = (name: string, num: number) => wanted.set(name, (wanted.get(name) ?? 0) + num)
    programme.benefits.filter(({ kind }) => kind === '导师服务').forEach(({ name, num }) => add(name, num))
    // "面试辅导再加3次" belongs to "面试辅导1次".
    entry.contents.forEach((content) => {
      const num = /(\d+)次$/.exec(content)
      if (num)
        add(content.slice(0, num.index).replace(/再加$/, ''), Number(num[1]))
    })
    return [...wanted].flatMap(([name, num]): IncludedService[] => {
      if (name === freeQuestion) {
        const used = this.house.coupons.records.get(participation.couponId)?.status === 1 ? 1 : 0
        return [{ name, left: num - used, used, offer: null }]
      }
      const offer = this.offerOf(name)
      if (!offer)
        return []
      const used = this.included
        .find({ participationId: participation.id, name })
        .filter(({ tutorOrderId }) => this.house.tutorSales.orderOf({ id: tutorOrderId })?.status === 1)
        .length
      return [{ name, left: Math.max(num - used, 0), used, offer: { tutorId: offer.tutorId, serviceId: offer.id } }]
    })
  }

  /** The house's own service of this name, or else that of the tutor who has it. */
  private offerOf(name: string): ServiceOffer | undefined {
    return standardOffers.find(({ serviceName }) => serviceName === name)
      ?? this.house.market.offers.find({ serviceName: name }).find(({ tutorId }) => this.house.tutors.get(tutorId))
  }

  private task(place: Place, taskId: number): ProjectTask | undefined {
    const reader = this.readers[taskId]
    const counts = reader?.count(place)
    const { id: linkId, projectType } = place.participation
    return (
      counts && { taskId, projectType, linkId, firstNum: counts[0], secondNum: counts[1], ifAdd: reader.ifAdd ?? 0 }
    )
  }

  all(place: Place) {
    return Object.keys(this.readers).flatMap(taskId => this.task(place, Number(taskId)) ?? [])
  }

  /** One with what its page shows; nothing where the project has no such task. */
  whole(place: Place, taskId: number, user: User): WholeProjectTask | undefined {
    const task = this.task(place, taskId)
    return task && { ...task, ...this.readers[taskId].content?.(place, user) }
  }
}
